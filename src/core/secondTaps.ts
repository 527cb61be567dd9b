/** What takes a tap or click as a whole, whatever part of it was hit. */
const controls = 'a, button, input, select, textarea, label, [role], [tabindex]';
/** In milliseconds. */
const pause = 500;
/** In pixels. The keys of a keypad lie further apart, and the mouse of somebody who only waits hardly moves. */
const reach = { finger: 30, mouse: 10 };
/** In fewer milliseconds nobody has read what is new, such as the question of the next scan. */
const reaction = 300;

/**
 * Many people tap or click twice. What the first has brought then lies under the second, which was not meant for it. So
 * of two quick ones at one place the second is dropped if something else lies there by then. People also press again while
 * an answer is awaited: that counts once what lies there has been in sight for a moment. A mouse is quick, so of its
 * clicks only these are dropped, and the second half of a double click.
 */
export function dropSecondTaps(): void {
  let isFinger = false;
  let first: Tap | null = null;
  /** The press under way. The click of a mouse comes only when its button is let go. */
  let isDropped = false;
  /** Since the last look. What has moved by scrolling has not just come. */
  let hasChanged = false;

  /** Notes since when there has been what lies under the first press now. */
  function look(): void {
    const there = hasChanged && first && controlAt(first.at);
    hasChanged = false;
    if (!first || !there || there === first.there) return;
    first.there = there;
    first.since = performance.now();
    first.end ??= first.since;
  }

  function isSecond({ detail, timeStamp, clientX, clientY }: MouseEvent, first: Tap): boolean {
    // Browsers count the clicks of a mouse by its user's own speed, but not all of them the taps.
    if (!isFinger && detail > 1) return true;
    const { at, end = at.timeStamp, since } = first;
    const distance = Math.hypot(clientX - at.clientX, clientY - at.clientY);
    if (distance >= (isFinger ? reach.finger : reach.mouse)) return false;
    return timeStamp - since < reaction || (isFinger && timeStamp - end < pause);
  }

  function judge(event: MouseEvent): void {
    // No finger has made it, but a key.
    if (event.detail === 0) return;
    look();
    const hit = controlAt(event);
    const isClick = event.type === 'click';
    // What was hit may also have moved, as when an answer comes above it.
    isDropped =
      (isClick && isDropped) ||
      (first !== null && first.hit !== hit && !isThere(first) && isSecond(event, first));
    if (isDropped) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (isClick) {
      first = hit && { at: event, hit, there: hit, since: event.timeStamp };
      // Not from the start, which changes the whole page.
      changes.observe(document, { childList: true, subtree: true });
    }
  }

  const changes = new MutationObserver(() => {
    hasChanged = true;
    // The page is laid out once for each frame, not for each change.
    requestAnimationFrame(look);
  });
  addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      isFinger = pointerType === 'touch';
      // Where this event is cancelled, as by a keypad, no `mousedown` comes.
      isDropped = false;
    },
    true,
  );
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
  /** When something else has taken its place. */
  end?: number;
  /** What lies there now, and since when. */
  there: Element;
  since: number;
}

const elementAt = ({ clientX, clientY }: MouseEvent) => document.elementFromPoint(clientX, clientY);
const isThere = ({ at, hit }: Tap) => hit.contains(elementAt(at));

/** Not the event's target: a browser passes the click on a caption on to the box, which nobody has hit. */
function controlAt(event: MouseEvent): Element | null {
  const element = elementAt(event);
  return element && (element.closest(controls) ?? element);
}
