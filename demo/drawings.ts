/*
 * Draws SVG pictures as plain text from a document's id, caption and table. The id picks the
 * color, so a record keeps the same one from call to call. The table decides between a square with
 * initials and a larger drawing with the caption in lines; both use `svg` for the frame and `text`
 * for the words.
 */
import { tableIds, type Document } from './data/documents';

const colors = ['#2f6f8f', '#8a5a2b', '#4b7a47', '#7a4b76', '#9c4a3c', '#3d5a99'];

/** A picture for everything that has none: people by their initials, the rest as its case with a label. */
export function drawing({ Id, Caption, table }: Document): string {
  const color = colors[Id % colors.length];
  if (table === tableIds.address) {
    const initials = Caption.split(' ').map((name) => name[0] ?? '');
    return svg(
      200,
      200,
      `<rect width="200" height="200" fill="${color}"/>${text(100, 126, 76, initials.join(''))}`,
    );
  }
  // Up to 18 characters a line, broken at spaces; a longer word stays whole through `\S+`.
  const lines = Caption.match(/.{1,18}(\s|$)|\S+/g) ?? [];
  return svg(
    640,
    480,
    `<rect width="640" height="480" fill="#eef1f4"/>
    <rect x="90" y="90" width="460" height="310" rx="18" fill="${color}"/>
    <path d="M90 190H550M150 90V400M490 90V400" stroke="#fff" stroke-width="6" opacity=".3"/>
    <circle cx="150" cy="412" r="20" fill="#444"/><circle cx="490" cy="412" r="20" fill="#444"/>
    ${lines.map((line, index) => text(320, 262 + index * 46, 38, line.trim())).join('')}`,
  );
}

function svg(width: number, height: number, content: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${content}</svg>`;
}

function text(x: number, y: number, size: number, content: string): string {
  // `&` becomes `&#38;`, so a caption cannot be read as markup.
  const escaped = content.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`);
  return `<text x="${x}" y="${y}" font-family="sans-serif" font-size="${size}" font-weight="600" text-anchor="middle" fill="#fff">${escaped}</text>`;
}
