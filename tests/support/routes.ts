/** Every route as a location to open, so that a test over all screens has a new one from its first day. */
import { Window } from 'happy-dom';
import { vi } from 'vitest';
import { startPages, type StartPage } from '../../build/startPages';
import type { Data } from '../../demo/data';
import type { App } from '../../src/core/app.svelte';
import type { Route } from '../../src/core/routing/router.svelte';
import type { PageOptions } from './page';

function first<Row>(rows: Iterable<Row>, fits: (row: Row) => boolean = () => true): Row {
  const row = [...rows].find(fits);
  if (!row) throw new Error('The demonstration data has no such record.');
  return row;
}

/** A value for each parameter of a route. The job is one of the project, the device one of the item, and so on. */
function samplesOf(data: Data): Record<string, string | number | undefined> {
  const job = first(data.jobs.values());
  const device = first(data.devices.values());
  const customer = first(data.addresses.values(), (address) => !data.staff.includes(address));
  return {
    project_id: job.Project.IdProject,
    job_id: job.IdJob,
    stockitem_id: device.StockType.IdStockType,
    device_id: device.IdStockItem,
    address_id: customer.IdAddress,
    adress_id: customer.IdAddress,
    contact_id: first(customer.Contacts).IdContact,
    lead_id: first(data.leads.keys()),
    activity_id: first(data.activities.keys()),
    workflowtrigger_id: first(data.messages.keys()),
    room_id: 1,
    date_millis: Date.now(),
    table_id: 3,
    object_id: job.Project.IdProject,
    action_type: 'open',
    version: 'updateApp',
    error: 'nowhere',
    errortype: 'notallowed',
    // The server refuses both, and the logins say so.
    auth_code: 'spent',
    access_token: 'spent',
  };
}

/** `src/routes.ts` asks its page what kind it is and for which version, so it is read in a page like that. */
async function routesOf({ version, flags }: StartPage): Promise<readonly Route[]> {
  const window = new Window({ url: 'http://localhost/' });
  Object.assign(window.document.documentElement.dataset, { version, flags: flags.join(' ') });
  for (const name of ['window', 'document', 'location', 'localStorage', 'sessionStorage'] as const) {
    vi.stubGlobal(name, window[name]);
  }
  vi.resetModules();
  try {
    return (await import('../../src/routes')).routes;
  } finally {
    vi.unstubAllGlobals();
  }
}

export interface SampleLocation {
  route: Route;
  startPage: StartPage;
  /** With start page and values, such as `/V6.1/index.html#/adress/1001`. */
  path: string;
  /** Who opens it, and where. */
  options: Pick<PageOptions, 'user' | 'desktopHost'>;
}

/** Each route of each start page, the newest version first. */
export async function everyLocation(data: Data): Promise<SampleLocation[]> {
  const samples = samplesOf(data);
  const sampleOf = (name: string): string => {
    if (samples[name] === undefined) throw new Error(`tests/support/routes.ts has no sample for ${name}.`);
    return String(samples[name]);
  };
  const locations: SampleLocation[] = [];
  for (const startPage of [...startPages].reverse()) {
    const isHosted = startPage.flags.includes('IszvObjectView');
    const query = isHosted ? `?idt=${sampleOf('table_id')}&id=${sampleOf('object_id')}` : '';
    for (const route of await routesOf(startPage)) {
      const hash = route.path.replace(/[:*](\w+)/g, (_parameter, name: string) => sampleOf(name));
      // The room plan signs in by itself.
      const user = route.open || startPage.flags.includes('isRoomplanMode') ? null : 'anna';
      const options = isHosted ? { desktopHost: { webapiclient: 'ZvDesktop' } } : { user };
      locations.push({ route, startPage, path: `/${startPage.path}${query}#${hash}`, options });
    }
  }
  return locations;
}

/** Each route of each kind of page once, on the newest version that has it. */
export async function sampleLocations(data: Data): Promise<SampleLocation[]> {
  const keyOf = ({ route, startPage }: SampleLocation) =>
    `${startPage.flags.join()} ${route.name} ${route.path}`;
  const locations = await everyLocation(data);
  return locations.filter(
    (location) => locations.find((other) => keyOf(other) === keyOf(location)) === location,
  );
}

/** Runs in the page: a screen is drawn, and waits for nothing. */
export function isAtRest(): boolean {
  const main = document.querySelector('main');
  const isDrawn = main ? main.childElementCount > 0 : document.body.innerText.trim() !== '';
  const requests = (globalThis as { App?: typeof App }).App?.currentOpenConnections;
  return isDrawn && requests === 0 && !document.querySelector('[role=progressbar]');
}
