/** A colour as the server sends it: a text of CSS, or alpha, red, green and blue in one number. */
export type ServerColor = string | number | null | undefined;

const cssColor = /^(?:#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})|[a-z]+|(?:rgb|hsl)a?\([\w\s.,%/+-]+\))$/i;

/** Every colour of the server must pass through here: a text that holds more than a colour could restyle the page. */
export function toColor(value: ServerColor): string | undefined {
  if (typeof value === 'number') return DecimalColorToHTMLcolor(value);
  const text = value?.trim() ?? '';
  return cssColor.test(text) ? text : undefined;
}

/** A colour of the server, alpha, red, green and blue in one number, as CSS reads it. White when there is none. */
export function DecimalColorToHTMLcolor(color: number | null | undefined): string {
  if (color == null) return '#FFFFFF';
  return `#${(color & 0xffffff).toString(16).padStart(6, '0').toUpperCase()}`;
}

/** Black or white, whichever is easier to read on a ground such as "#FFA", "#FFFFAA" or "rgb(255, 255, 170)". */
export function GetFontColorFromHtmlBackgroundColor(color: string): '#000000' | '#FFFFFF' {
  const digits = color.length < 5 ? color.slice(1).replace(/./g, '$&$&') : color.slice(1);
  const channels = color.startsWith('rgb')
    ? (color.match(/\d+/g) ?? []).map(Number)
    : (digits.match(/[\da-f]{2}/gi) ?? []).map((channel) => parseInt(channel, 16));
  const [red = 0, green = 0, blue = 0] = channels;
  const brightness = Math.sqrt(0.299 * red ** 2 + 0.587 * green ** 2 + 0.114 * blue ** 2);
  return brightness > 127.5 ? '#000000' : '#FFFFFF';
}

/** The text colour for a background that `toColor` has returned, which may also be a name such as "yellow". */
export function textColorOn(ground: string | undefined): string | undefined {
  if (!ground) return undefined;
  if (/^(#|rgb)/.test(ground)) return GetFontColorFromHtmlBackgroundColor(ground);
  // A canvas turns a colour name into hex digits. It ignores an unknown name, so white is set first.
  const canvas = document.createElement('canvas').getContext('2d');
  if (!canvas) return undefined;
  canvas.fillStyle = '#ffffff';
  canvas.fillStyle = ground === 'transparent' ? '#ffffff' : ground;
  return GetFontColorFromHtmlBackgroundColor(canvas.fillStyle);
}
