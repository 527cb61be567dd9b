/** What takes a tap or click as a whole, whatever part of it was hit. */
const controls = 'a, button, input, select, textarea, label, [role], [tabindex]';
/** In milliseconds and pixels. The keys of a keypad lie further apart. */
const finger = { pause: 400, reach: 30 };

/**
 * Many people tap or click twice. What the first has brought then lies under the second, which was not meant for it. So
 * of two quick ones at one place the second is dropped if something else lies there by then.
 */
export function dropSecondTaps(): void {
  let isFinger = false;
  let first: { at: MouseEvent; hit: Element } | null = null;

  function judge(event: MouseEvent): void {
    // No finger has made it, but a key.
    if (event.detail === 0) return;
    const isSecond = isFinger ? isQuickAndNear : isDoubleClick;
    if (first && isSecond(event, first.at) && !first.hit.contains(elementAt(first.at))) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.type === 'click') {
      // Not its target: a browser passes the click on a caption on to the box, which nobody has hit.
      const hit = elementAt(event);
      first = hit && { at: event, hit: hit.closest(controls) ?? hit };
    }
  }

  addEventListener('pointerdown', ({ pointerType }) => (isFinger = pointerType === 'touch'), true);
  // A list of choices opens at `mousedown`, which a tap brings too.
  addEventListener('mousedown', judge, true);
  addEventListener('click', judge, true);
}

/** Browsers count the clicks of a mouse by its user's own speed, but not all of them the taps. */
const isDoubleClick = ({ detail }: MouseEvent) => detail > 1;
const isQuickAndNear = ({ timeStamp, clientX, clientY }: MouseEvent, first: MouseEvent) =>
  timeStamp - first.timeStamp < finger.pause &&
  Math.hypot(clientX - first.clientX, clientY - first.clientY) < finger.reach;

const elementAt = ({ clientX, clientY }: MouseEvent) => document.elementFromPoint(clientX, clientY);
