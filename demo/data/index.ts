import { accounts, timeCardAccount, type Account } from '../users';
import { makeActivities, type Activity } from './activities';
import { makeAddresses, makeLeads, type Address, type Lead } from './addresses';
import { makeBills, type Bills } from './bills';
import { makeCosts, type Costs } from './costs';
import { makeDocuments, type Document } from './documents';
import { makeItems, type Device, type Item } from './items';
import { Layouts } from './views/layouts';
import { makeMessages, type Message } from './messages';
import { makeProjects, type Job, type Project } from './projects';
import { Random } from './random';
import { makeResources, type Resources } from './staff/resources';
import { makeResourceStates, type ResourceState } from './staff/resourceStates';
import type { Table } from './table';
import { TimeCards } from './staff/timeCards';
import { makeVehicles, type Vehicle } from './vehicles';
import type { Warehouse } from './warehouse';
import { addWarehouseJobs, makeWarehouse, type WarehouseJobs } from './warehouseJobs';

/**
 * A rental company at work today. A record that names another one holds that very object, so a change to a
 * customer shows in his projects. States, stocks and other choices belong to all copies: replace them in a
 * record, never change them.
 */
export interface Data extends Resources {
  /** Everybody who can sign in. */
  accounts: Account[];
  /** Staff from 1, customers and suppliers from 1001. */
  addresses: Table<Address, 'IdAddress'>;
  staff: Address[];
  leads: Table<Lead, 'IdLead'>;
  projects: Table<Project, 'IdProject'>;
  jobs: Table<Job, 'IdJob'>;
  /** The project of 40 jobs, on the road for 60 days by now. The project before it has none. */
  tour: Project;
  items: Table<Item, 'IdStockType'>;
  devices: Table<Device, 'IdStockItem'>;
  /** The groups and lines of the jobs; made when first asked for. */
  readonly bills: Bills;
  /** The jobs' fixed costs, discounts and VAT types; made when first asked for. */
  readonly costs: Costs;
  /** What is loaded of these lines. */
  readonly warehouse: Warehouse;
  warehouseJobs: WarehouseJobs;
  vehicles: Table<Vehicle, 'IdVehicle'>;
  /** Holidays and other absences of the staff. */
  resourceStates: Table<ResourceState, 'IdResourceState'>;
  activities: Table<Activity, 'IdActivity'>;
  documents: Table<Document, 'Id'>;
  /** What the staff have clocked and entered. */
  readonly timeCards: TimeCards;
  /** How the users have arranged their views. */
  readonly layouts: Layouts;
  /** What workflows ask and tell people. */
  messages: Table<Message, 'IdWorkflowInstanceTrigger'>;
}

/** A fresh copy of everything that the server holds; the same each time on one day. */
export function makeData(scale: number): Data {
  const random = new Random(1);
  const named = accounts.map(({ user }) => user).filter(({ IszvUser }) => IszvUser);
  const addresses = makeAddresses(
    named.map(({ UserDisplayName }) => UserDisplayName),
    scale,
    random,
  );
  const staff = [...addresses.values()].filter(({ IdAddress }) => IdAddress < 1001);
  const leads = makeLeads(scale, random);
  const { projects, jobs, tour } = makeProjects(addresses, scale, random);
  const { items, devices } = makeItems(scale, random);
  const firstJobs = [...jobs.values()];
  let costs: Costs | undefined;
  const firstItems = [...items.values()];
  let warehouse: Warehouse | undefined;
  let timeCards: TimeCards | undefined;
  const vehicles = makeVehicles();
  const office = named.filter(({ AllowActivityEdit }) => AllowActivityEdit);
  return {
    accounts: [...structuredClone(accounts), ...staff.slice(named.length).map(timeCardAccount)],
    addresses,
    staff,
    leads,
    projects,
    jobs,
    tour,
    items,
    devices,
    get bills() {
      return this.warehouse.bills;
    },
    get warehouse(): Warehouse {
      return (warehouse ??= makeWarehouse(this, makeBills(firstJobs, firstItems, scale), this.warehouseJobs));
    },
    get costs() {
      return (costs ??= makeCosts(firstJobs, addresses));
    },
    vehicles,
    ...makeResources(jobs, addresses, staff, vehicles),
    resourceStates: makeResourceStates(named),
    activities: makeActivities(projects, leads, office, random),
    get timeCards(): TimeCards {
      return (timeCards ??= new TimeCards(this));
    },
    documents: makeDocuments(staff, items, projects),
    layouts: new Layouts(),
    messages: makeMessages(projects, addresses),
    // These come last, so that none of the records above is generated for them.
    warehouseJobs: addWarehouseJobs({ addresses, projects, jobs, items, devices }),
  };
}
