/** What a `Walk` does inside the page. Each function is handed over as text, so it uses nothing from around it. */
import type { Line } from './line';

/** Ends when these scripts are ready to run, no request is under way and the page has stood still for two frames. */
export async function comeToRest(scripts: string[]): Promise<void> {
  // A busy machine takes many frames to compile a script that has arrived. Only a preload tells when that is done.
  const compile = (href: string) =>
    new Promise((done) => {
      const link = { rel: 'modulepreload', href, onload: done, onerror: done };
      document.head.append(Object.assign(document.createElement('link'), link));
    });
  await Promise.all(scripts.map(compile));

  /** Where no request is on its way, the code of what shows next is: a busy machine takes many frames to bring it. */
  const isAwaiting = () =>
    window.line.underWay > 0 ||
    (window.line.waiting === 0 &&
      [...document.querySelectorAll('.isAwaited, .room[aria-busy=true]')].some((sign) =>
        sign.checkVisibility(),
      ));

  let stillFrames = 0;
  const changes = new MutationObserver(() => (stillFrames = 0));
  changes.observe(document, { childList: true, subtree: true });
  const end = performance.now() + 30_000;
  while (stillFrames < 2) {
    if (performance.now() > end) throw new Error(`${location.href} does not come to rest.`);
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    stillFrames = isAwaiting() ? 0 : stillFrames + 1;
  }
  changes.disconnect();
}

/** By way of a screen outside the shell, so that nothing of the visit before is left to be pressed. */
export async function visit({ hash, line }: { hash: string; line: Partial<Line> }): Promise<void> {
  Object.assign(window.line, { fails: false, held: undefined });
  location.hash = '/error/notallowed';
  while (document.title !== 'The WebApp module is not enabled.') {
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  localStorage.removeItem('LastLoadSession');
  Object.assign(window.line, line);
  const isTold = new Promise((resolve) => addEventListener('hashchange', resolve, { once: true }));
  if (location.hash === `#${hash}`) return;
  location.hash = hash;
  await isTold;
}

export interface Wanted {
  css?: string;
  /** Among those that `css` finds. */
  index?: number;
  /** How its name begins, in each language. */
  names?: string[];
  /** How the heading of its block begins, in each language. */
  headings?: string[];
  /** As an impatient hand does, with a frame between. */
  twice?: boolean;
}

/** Presses a control of the topmost pane, or else of the page. False where there is none. */
export async function press({ css, index = 0, names = [], headings, twice }: Wanted): Promise<boolean> {
  const pane = [...document.querySelectorAll('[role=dialog]')].at(-1);
  const headingOver = (control: Element) => control.closest('section')?.querySelector('h2')?.innerText.trim();
  const isInBlock = (control: Element) =>
    !headings || headings.some((heading) => headingOver(control)?.startsWith(heading));
  const controls = [...(pane ?? document).querySelectorAll<HTMLElement>(css ?? 'button, a')].filter(
    (control) => control.checkVisibility() && !control.closest('[inert], :disabled') && isInBlock(control),
  );
  const nameOf = (control: Element) => (control.ariaLabel ?? control.textContent).trim();
  // The last one, since a step's content follows that of the steps before it.
  const control = css
    ? controls[index]
    : (controls.findLast((each) => names.includes(nameOf(each))) ??
      controls.find((each) => names.some((name) => nameOf(each).startsWith(name))));
  if (!control) return false;
  const opens = control.ariaExpanded !== null;
  if (control.ariaExpanded === 'true') return true;
  control.focus();
  control.click();
  if (twice && !opens) {
    await new Promise(requestAnimationFrame);
    if (control.isConnected && !control.closest('[inert]')) control.click();
  }
  return true;
}

/** What no screen may show, whatever the server has said. */
export function findFaults(): string[] {
  const faults: string[] = [];
  const all = <Found extends HTMLElement>(css: string) => [...document.querySelectorAll<Found>(css)];

  const texts = [
    document.title,
    ...document.body.innerText.split('\n'),
    ...all<HTMLInputElement>('input:not([type=checkbox], [type=radio]), textarea').map(({ value }) => value),
    ...['aria-label', 'title', 'href', 'src', 'alt', 'style'].flatMap((name) =>
      all(`[${name}]`).map((element) => `${name}=${element.getAttribute(name)}`),
    ),
  ];
  for (const text of texts) {
    if (/\b(undefined|null|NaN|NaNpx|Invalid Date)\b|\[object /.test(text))
      faults.push(`Shows "${text.slice(0, 120)}"`);
  }

  for (const element of all('[data-injected], [href^="javascript:" i], [src^="javascript:" i]')) {
    faults.push(`Of the server: ${element.outerHTML.slice(0, 120)} in .${element.parentElement?.className}`);
  }

  for (const box of all('html, main, [role=dialog] > .content')) {
    const { scrollWidth, clientWidth, localName } = box;
    // A side panel pushes the screen out of the window on purpose.
    if (box.querySelector('button.cover') && localName === 'main') continue;
    if (scrollWidth > clientWidth + 1) faults.push(`<${localName}> is ${scrollWidth} wide in ${clientWidth}`);
  }
  return [...new Set(faults)];
}

/** The failures that show. */
export function readAlerts(): string[] {
  return [...document.querySelectorAll<HTMLElement>('[role=alert]')]
    .filter((alert) => alert.checkVisibility())
    .map((alert) => alert.innerText.trim())
    .filter(Boolean);
}

/**
 * Why the user would miss a failure, or nothing if one stands in its place: in the topmost pane, or else in the tab
 * or section that the focused control has opened, or else in the screen.
 */
export function findMisplacedFailure({ inView, onPage }: { inView: boolean; onPage: boolean }): string[] {
  const alerts = [...document.querySelectorAll<HTMLElement>('[role=alert], [role=status]')].filter(
    (alert) => alert.checkVisibility() && /\b500\b/.test(alert.innerText),
  );
  if (alerts.length === 0) return ['No failure shows.'];
  const place =
    [...document.querySelectorAll('.pane[role=dialog]')].at(-1) ??
    document.getElementById(document.activeElement?.getAttribute('aria-controls') ?? '') ??
    document.querySelector('main') ??
    document.body;
  const inPlace = alerts.filter((alert) =>
    getComputedStyle(alert).position === 'fixed' ? onPage : place.contains(alert),
  );
  if (inPlace.length === 0) return [`The failure stands outside of <${place.localName} id="${place.id}">.`];
  const isInView = (alert: Element) => {
    const { top, bottom, left, right } = alert.getBoundingClientRect();
    return bottom > 0 && top < innerHeight && right > 0 && left < innerWidth;
  };
  return !inView || inPlace.some(isInView) ? [] : ['The failure is out of view.'];
}

/** Writes into the empty text fields of the topmost pane, or else of the page. In a pane it changes numbers too. */
export function fillForm(text: string): void {
  const pane = [...document.querySelectorAll('[role=dialog]')].at(-1);
  const css = ':is(textarea, input[type=text], input[type=password]):not([role], [readonly], :disabled)';
  for (const field of (pane ?? document).querySelectorAll<HTMLInputElement>(css)) {
    const isNumber = ['numeric', 'decimal'].includes(field.inputMode);
    const isText = !field.inputMode && !field.placeholder && (!field.value || field.localName === 'textarea');
    // Outside of a pane a number may be saved at once, and goes back when that fails.
    if (isNumber ? !pane : !isText) continue;
    field.value = isNumber ? '7' : text;
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
  }
}

/** What the fields of the page hold. */
export function readFields(): string[] {
  return [...document.querySelectorAll<HTMLInputElement>('input, textarea, select')].map((field) =>
    ['checkbox', 'radio'].includes(field.type) ? String(field.checked) : field.value,
  );
}

/** The locations that the page's links lead to. */
export function readLinks(): string[] {
  return [...document.querySelectorAll<HTMLAnchorElement>('a[href^="#"]')].map(({ hash }) => hash);
}

/** Each text and each field's content once: of the whole page, or of its panes alone. */
export function readLines(inPanes: boolean): string[] {
  const lines = [...document.querySelectorAll<HTMLElement>(inPanes ? '[role=dialog]' : 'body')].flatMap(
    (part) => [
      ...part.innerText.split(/[\n\t]/),
      ...[...part.querySelectorAll<HTMLInputElement>('input[type=text], textarea')].map(({ value }) => value),
    ],
  );
  return [...new Set(lines.map((line) => line.trim()))].filter(Boolean);
}
