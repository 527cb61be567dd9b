import type { Attachment } from 'svelte/attachments';

/** Where the pointer is in the window, and how far from where it was pressed. */
export interface DragPoint {
  x: number;
  y: number;
  dx: number;
  dy: number;
}

/** What one press does once it has become a drag. After `start` comes exactly one of `drop` and `cancel`. */
export interface Drag {
  start?(): void;
  move(point: DragPoint): void;
  drop?(point: DragPoint): unknown;
  /** Escape was pressed, the system took the pointer, or the element is gone: put everything back. */
  cancel?(): void;
}

/** How many pixels the pointer may move before a click becomes a drag. */
const slip = { mouse: 4, finger: 8 };

/** The presses that already belong to a drag. Of nested elements, such as a bar on its timeline, the innermost wins. */
const taken = new WeakSet<PointerEvent>();

/**
 * Dragging by mouse, pen or finger: `{@attach draggable((press) => ({ move, drop, cancel }))}`.
 *
 * `take` is asked at each press. What it does not take stays the browser's, so that a finger scrolls there. A
 * press that hardly moves stays a click; the end of a drag is none. Where rows come and go while scrolling,
 * attach it to their list and look at `press.target`.
 */
export function draggable(take: (press: PointerEvent) => Drag | undefined): Attachment<HTMLElement> {
  return (element) => {
    let gesture: Gesture | undefined;

    function press(event: PointerEvent) {
      if (!event.isPrimary || event.button !== 0) return;
      gesture?.cancel();
      const drag = taken.has(event) ? undefined : take(event);
      gesture = drag && new Gesture(element, event, drag);
      if (drag) taken.add(event);
    }

    function click(event: MouseEvent) {
      const isByKeyboard = event.detail === 0;
      if (gesture?.hasStarted && !isByKeyboard) swallow(event);
    }

    function keepFromScrolling(event: TouchEvent) {
      if (gesture?.isPressed) event.preventDefault();
    }

    const attached = new AbortController();
    const { signal } = attached;
    element.addEventListener('pointerdown', press, { signal });
    element.addEventListener('click', click, { signal, capture: true });
    // Registered in advance: phones ignore `preventDefault` in a listener that is added after the touch has begun.
    element.addEventListener('touchmove', keepFromScrolling, { signal, passive: false });
    return () => {
      attached.abort();
      gesture?.cancel();
    };
  };
}

/** One press, until its release. */
class Gesture {
  hasStarted = false;
  readonly #pressed = new AbortController();

  constructor(
    readonly element: HTMLElement,
    readonly press: PointerEvent,
    readonly drag: Drag,
  ) {
    const options = { signal: this.#pressed.signal, capture: true };
    const follow = (type: 'pointermove' | 'pointerup' | 'pointercancel', step: (point: DragPoint) => void) =>
      window.addEventListener(
        type,
        ({ pointerId, clientX: x, clientY: y }) => {
          if (pointerId === press.pointerId) step({ x, y, dx: x - press.clientX, dy: y - press.clientY });
        },
        options,
      );
    follow('pointermove', (point) => this.#move(point));
    follow('pointerup', (point) => this.#drop(point));
    follow('pointercancel', () => this.cancel());
    window.addEventListener('keydown', (event) => this.#escape(event), options);
    // The browser would mark text, or carry a link or picture away.
    window.addEventListener('selectstart', swallow, options);
    window.addEventListener('dragstart', swallow, options);
    // The release goes to a menu that opens meanwhile, and never reaches the page.
    window.addEventListener('contextmenu', () => this.cancel(), options);
  }

  get isPressed(): boolean {
    return !this.#pressed.signal.aborted;
  }

  cancel(): void {
    if (!this.isPressed) return;
    this.#pressed.abort();
    if (this.hasStarted) this.drag.cancel?.();
  }

  #move(point: DragPoint): void {
    if (!this.hasStarted) {
      const threshold = this.press.pointerType === 'mouse' ? slip.mouse : slip.finger;
      if (Math.hypot(point.dx, point.dy) < threshold) return;
      this.hasStarted = true;
      // Captured only now, because capturing at the press would redirect a plain click to this element.
      this.element.setPointerCapture(this.press.pointerId);
      this.drag.start?.();
    }
    this.drag.move(point);
  }

  #drop(point: DragPoint): void {
    this.#pressed.abort();
    if (this.hasStarted) this.drag.drop?.(point);
  }

  #escape(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || !this.hasStarted) return;
    // Escape ends only the drag, and must not close the pane around it.
    swallow(event);
    this.cancel();
  }
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
