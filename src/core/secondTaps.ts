/** What takes a tap or click as a whole, whatever part of it was hit. */
const controls = 'a, button, input, select, textarea, label, [role], [tabindex]';
/** In milliseconds and pixels. The keys of a keypad lie further apart. */
const second = { pause: 500, reach: 30 };
/** After so many milliseconds without an answer people press again. */
const patience = 300;

/**
 * Many people tap or click twice. What the first has brought then lies under the second, which was not meant for it. So
 * of two quick ones at one place the second is dropped if something else lies there by then. People also press again
 * while an answer is awaited: that counts once what lies there has been in sight for a moment.
 */
export function dropSecondTaps(): void {
  let isFinger = false;
  let first: Tap | null = null;

  /** Notes since when there has been what lies under the first press now. */
  function look(): void {
    const there = first && controlAt(first.at);
    if (!first || there === first.there) return;
    const now = performance.now();
    Object.assign(first, { there, since: now });
    first.hasWaited ??= now - first.start > patience;
  }

  function isSecond({ detail, timeStamp, clientX, clientY }: MouseEvent, first: Tap): boolean {
    // Browsers count the clicks of a mouse by its user's own speed, but not all of them the taps.
    if (!isFinger && detail > 1) return true;
    const isQuick = timeStamp - first.since < second.pause;
    const isNear = Math.hypot(clientX - first.at.clientX, clientY - first.at.clientY) < second.reach;
    return isQuick && isNear && (isFinger || first.hasWaited === true);
  }

  function judge(event: MouseEvent): void {
    // No finger has made it, but a key.
    if (event.detail === 0) return;
    look();
    if (first && isSecond(event, first) && !isThere(first)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.type === 'click') {
      const { timeStamp } = event;
      const hit = controlAt(event);
      // Whoever presses it once more still waits for what the first press was to bring.
      const start = first?.hit === hit && first?.hasWaited === undefined ? first.start : timeStamp;
      first = hit && { at: event, hit, start, there: hit, since: timeStamp };
    }
  }

  // The page is laid out once for each frame, not for each change.
  new MutationObserver(() => requestAnimationFrame(look)).observe(document, {
    childList: true,
    subtree: true,
  });
  addEventListener('pointerdown', ({ pointerType }) => (isFinger = pointerType === 'touch'), true);
  // Who scrolls or types has gone on: what was hit goes by that.
  for (const type of ['pointercancel', 'wheel', 'keydown']) {
    addEventListener(type, () => (first = null), { capture: true, passive: true });
  }
  // A list of choices opens at `mousedown`, which a tap brings too.
  addEventListener('mousedown', judge, true);
  addEventListener('click', judge, true);
}

interface Tap {
  at: MouseEvent;
  hit: Element;
  /** When it was first pressed. */
  start: number;
  /** What lies there now. */
  there: Element | null;
  since: number;
  /** Whether people have had to wait until something else took its place. */
  hasWaited?: boolean;
}

const elementAt = ({ clientX, clientY }: MouseEvent) => document.elementFromPoint(clientX, clientY);
const isThere = ({ at, hit }: Tap) => hit.contains(elementAt(at));

/** Not the event's target: a browser passes the click on a caption on to the box, which nobody has hit. */
function controlAt(event: MouseEvent): Element | null {
  const element = elementAt(event);
  return element && (element.closest(controls) ?? element);
}
