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

  const changes = new MutationObserver(() => {
    if (!first || isThere(first)) return;
    first.end = performance.now();
    changes.disconnect();
  });

  function isSecond({ detail, timeStamp, clientX, clientY }: MouseEvent, first: Tap): boolean {
    // Browsers count the clicks of a mouse by its user's own speed, but not all of them the taps.
    if (!isFinger && detail > 1) return true;
    const { at, start, end = at.timeStamp } = first;
    const isQuick = timeStamp - end < second.pause;
    const isNear = Math.hypot(clientX - at.clientX, clientY - at.clientY) < second.reach;
    return isQuick && isNear && (isFinger || end - start > patience);
  }

  function judge(event: MouseEvent): void {
    // No finger has made it, but a key.
    if (event.detail === 0) return;
    if (first && isSecond(event, first) && !isThere(first)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.type === 'click') {
      // Not its target: a browser passes the click on a caption on to the box, which nobody has hit.
      const target = elementAt(event);
      const hit = target && (target.closest(controls) ?? target);
      // Whoever presses it once more still waits for what the first press was to bring.
      const start = first && !first.end && first.hit === hit ? first.start : event.timeStamp;
      first = hit && { at: event, hit, start };
      changes.observe(document, { childList: true, subtree: true });
    }
  }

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
  /** When something else has taken its place. */
  end?: number;
}

const elementAt = ({ clientX, clientY }: MouseEvent) => document.elementFromPoint(clientX, clientY);
const isThere = ({ at, hit }: Tap) => hit.contains(elementAt(at));
