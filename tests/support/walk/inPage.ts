/** What a `Walk` does inside the page. Each function is handed over as text, so it uses nothing from around it. */
import type { Line } from './line';

/** Ends when no request is under way and the page has stood still for two frames. */
export async function comeToRest(): Promise<void> {
  let stillFrames = 0;
  const changes = new MutationObserver(() => (stillFrames = 0));
  changes.observe(document, { childList: true, subtree: true });
  const end = performance.now() + 30_000;
  while (stillFrames < 2) {
    if (performance.now() > end) throw new Error(`${location.href} does not come to rest.`);
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    stillFrames = window.line.underWay > 0 ? 0 : stillFrames + 1;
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
  /** How its name begins, in each language. */
  names?: string[];
  /** How the heading of its block begins, in each language. */
  headings?: string[];
  /** As an impatient hand does, with a frame between. */
  twice?: boolean;
}

/** Presses a control of the topmost pane, or else of the page. False where there is none. */
export async function press({ css, names = [], headings, twice }: Wanted): Promise<boolean> {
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
    ? controls[0]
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

/** Writes into every plain text field of the topmost form, and gives what all its fields hold then. */
export function fillForm(text?: string): string[] {
  const form = [...document.querySelectorAll('[role=dialog]')].at(-1) ?? document;
  const fields = [...form.querySelectorAll<HTMLInputElement>('input, textarea, select')];
  const isPlain = (field: HTMLElement) =>
    field.matches(':is(textarea, input[type=text]):not([inputmode], [role], [readonly], :disabled)');
  for (const field of text === undefined ? [] : fields.filter(isPlain)) {
    if (field.value !== '' && field.localName !== 'textarea') continue;
    field.value = text ?? '';
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
  }
  return fields.map(({ value }) => value);
}

/** The locations that the page's links lead to. */
export function readLinks(): string[] {
  return [...document.querySelectorAll<HTMLAnchorElement>('a[href^="#"]')].map(({ hash }) => hash);
}
