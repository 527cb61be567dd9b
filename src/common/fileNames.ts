/** A photo that lies on the phone is known by its address there. */
export const nameOf = (file: File | string) => (typeof file === 'string' ? extractFileName(file) : file.name);

/** The name at the end of a path of any system. */
export function extractFileName(path: string): string {
  const separator = path.includes('\\') ? '\\' : '/';
  return path.slice(path.lastIndexOf(separator) + 1);
}

/** With its point. A name without one counts as an extension: README becomes Plan.README. */
export function extractFileExtension(name: string): string {
  return name && `.${name.slice(name.lastIndexOf('.') + 1)}`;
}
