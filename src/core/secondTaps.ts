/** What takes a tap or click as a whole, whatever part of it was hit. */
const controls = 'a, button, input, select, textarea, label, [role], [tabindex]';
/** In milliseconds and pixels. The keys of a keypad lie further apart. */
const finger = { pause: 400, reach: 30 };

/**
 * Many people tap or click twice. What the first has brought then lies under the second, which was not meant for it. So
 * of two quick ones at one place the second is dropped if something else lies there by then. Fingers also tap again
 * while an answer is awaited: theirs counts once what lies there has been in sight for a moment.
 */
export function dropSecondTaps(): void {
  let isFinger = false;
  let first: Tap | null = null;

  const changes = new MutationObserver(() => {
    if (!first || isThere(first)) return;
    first.end = performance.now();
    changes.disconnect();
  });

  function judge(event: MouseEvent): void {
    // No finger has made it, but a key.
    if (event.detail === 0) return;
    const isSecond = isFinger ? isQuickAndNear : isDoubleClick;
    if (first && isSecond(event, first) && !isThere(first)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.type === 'click') {
      // Not its target: a browser passes the click on a caption on to the box, which nobody has hit.
      const hit = elementAt(event);
      first = hit && { at: event, hit: hit.closest(controls) ?? hit, end: event.timeStamp };
      if (isFinger) changes.observe(document, { childList: true, subtree: true });
    }
  }

  addEventListener('pointerdown', ({ pointerType }) => (isFinger = pointerType === 'touch'), true);
  // The finger scrolls: what it has hit goes by its own doing.
  addEventListener('pointercancel', () => (first = null), true);
  // A list of choices opens at `mousedown`, which a tap brings too.
  addEventListener('mousedown', judge, true);
  addEventListener('click', judge, true);
}

interface Tap {
  at: MouseEvent;
  hit: Element;
  /** When something else has taken its place. */
  end: number;
}

/** Browsers count the clicks of a mouse by its user's own speed, but not all of them the taps. */
const isDoubleClick = ({ detail }: MouseEvent) => detail > 1;
const isQuickAndNear = ({ timeStamp, clientX, clientY }: MouseEvent, { at, end }: Tap) =>
  timeStamp - end < finger.pause && Math.hypot(clientX - at.clientX, clientY - at.clientY) < finger.reach;

const elementAt = ({ clientX, clientY }: MouseEvent) => document.elementFromPoint(clientX, clientY);
const isThere = ({ at, hit }: Tap) => hit.contains(elementAt(at));
