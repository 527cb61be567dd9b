/** The name of a chosen file. A photo taken in the phone app is no `File`, but its path on the device. */
export const nameOf = (file: File | string) => (typeof file === 'string' ? extractFileName(file) : file.name);

/** The name at the end of a path of any system. */
export function extractFileName(path: string): string {
  const separator = path.includes('\\') ? '\\' : '/';
  return path.slice(path.lastIndexOf(separator) + 1);
}

/**
 * The extension with its dot. A name without a dot counts as an extension, so README renamed to Plan is Plan.README.
 */
export function extractFileExtension(name: string): string {
  return name && `.${name.slice(name.lastIndexOf('.') + 1)}`;
}
