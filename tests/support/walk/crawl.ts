/** Goes where no table of states leads: it presses whatever a user is offered, and then whatever that has brought up. */
import { hashOf } from '../page';
import type { Place, Walk } from './walk';

/**
 * Runs in the page. Names what can be pressed in the topmost menu or pane, or else on the page, and presses the
 * wanted one. A name tells a control from those that act differently: most rows of a list have none.
 */
function offerControls(wanted?: string): string[] {
  const rowsOfAKind = 2;
  const shown = (css: string, within: ParentNode = document) =>
    [...within.querySelectorAll<HTMLElement>(css)].filter(
      (element) => element.checkVisibility({ visibilityProperty: true }) && !element.closest('[inert]'),
    );
  const layer = shown('[role=menu]').at(-1) ?? shown(':popover-open').at(-1) ?? shown('[role=dialog]').at(-1);
  // These leave the client.
  const isExit = (label: string) => /^(Sign Out|User logoff|Acknowledge receipt)$/.test(label);
  // What the Tab key passes by belongs to a field or an editor, and asks the server nothing.
  const passed =
    ':disabled, [tabindex="-1"]:not([role]), [role=toolbar] *, [role=columnheader] *, [href="#/connectionsetting"]';
  const counts = new Map<string, number>();
  const names: string[] = [];
  for (const control of shown('button, a[href^="#"], summary, [type=checkbox]', layer)) {
    const label = (control.ariaLabel ?? (control.closest('label') ?? control).textContent).trim();
    if (control.matches(passed) || isExit(label)) continue;
    const isRow = control.closest('[role=listitem], [data-row], td, .bar, main li, [role=dialog] li');
    const place = control.closest('nav, :popover-open')
      ? []
      : [
          control.closest('[role=dialog]')?.id ?? location.hash,
          control.closest('[role=tabpanel]')?.ariaLabelledByElements?.[0]?.textContent.trim(),
          control.closest('section')?.querySelector('h2, h3')?.textContent.trim(),
        ];
    const kindIcon = control.querySelector('.kind');
    const icon =
      kindIcon?.textContent.trim() || control.querySelector('path')?.getAttribute('d')?.slice(0, 12);
    const look = isRow ? ['row', control.classList[0], control.getAttribute('href'), icon] : [label];
    const kind = [...place, ...look].filter(Boolean).join(' > ').replace(/\d+/g, '0');
    const count = (counts.get(kind) ?? 0) + 1;
    counts.set(kind, count);
    if (count > rowsOfAKind) continue;
    names.push(`${kind} (${count})`);
    if (names.at(-1) !== wanted) continue;
    control.focus();
    control.click();
    break;
  }
  return names;
}

/** Where a control was found: a location, and what had been pressed there. */
interface Way {
  hash: string;
  presses: string[];
}

/** Calls `inspect` after each press, and gives the names of all that it has pressed. */
export async function crawl(
  walk: Walk,
  start: Place,
  inspect: (control: string, way: Way) => Promise<void>,
): Promise<string[]> {
  const { page } = walk;
  page.on('popup', (popup) => void popup.close());

  const pressed: string[] = [];
  const found = new Set<string>();
  const waiting = new Map<string, Way>();
  let way: Way = { hash: start.location.replace(/^[^#]*/, ''), presses: [] };

  let hasSaved = false;
  page.on('request', (request) => {
    if (request.method() !== 'GET' && !/keepalive/i.test(request.url())) hasSaved = true;
  });

  async function press(control: string): Promise<boolean> {
    const before = hashOf(page);
    if (!(await page.evaluate(offerControls, control)).includes(control)) return false;
    await walk.settle();
    const hash = hashOf(page);
    way = hash === before ? { ...way, presses: [...way.presses, control] } : { hash, presses: [] };
    return true;
  }

  async function goBackTo({ hash, presses }: Way): Promise<void> {
    if (hasSaved) walk.resetData();
    hasSaved = false;
    way = { hash, presses: [] };
    await walk.enter({ ...start, location: start.location.replace(/#.*/, hash) });
    for (const control of presses) await press(control);
    // All of these have been inspected before, and the screen that was left may have asked for what the reset took.
    await walk.takeRequests();
  }

  await walk.enter(start);
  await inspect('the start', way);
  for (;;) {
    // A location that a save has led to may name a record that fresh data lack.
    const isDeadEnd = hasSaved && way.presses.length === 0;
    const offered = isDeadEnd ? [] : await page.evaluate(offerControls, undefined);
    for (const control of offered.filter((each) => !found.has(each))) {
      found.add(control);
      waiting.set(control, way);
    }
    const next = [...waiting].at(-1);
    if (!next) return pressed;
    const [control, wayThere] = next;
    waiting.delete(control);
    if (!offered.includes(control) || (hasSaved && wayThere !== way)) await goBackTo(wayThere);
    const from = way;
    if (!(await press(control))) continue;
    pressed.push(control);
    await inspect(control, from);
  }
}
