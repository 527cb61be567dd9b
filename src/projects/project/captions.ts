/** The letters that all job tabs together may have. */
const room = 400;
const gap = '...';

/** Where the captions are too long together, each gets its share of the room: its beginning and its end. */
export function shortenCaptions(captions: readonly string[]): readonly string[] {
  if (captions.join('').length <= room + gap.length * captions.length) return captions;
  const share = Math.round(room / captions.length);
  const half = Math.round(share / 2);
  return captions.map((caption) =>
    caption.length <= share ? caption : caption.slice(0, half) + gap + caption.slice(caption.length - half),
  );
}
