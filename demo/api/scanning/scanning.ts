/*
 * Answers what the screens for loading and unloading ask for: which jobs can be picked, what they
 * still lack, what lies in a case and what the dialogs offer. Apart from the booking route, which
 * hands its request to `process`, the routes here only read. The counts come from the shared
 * warehouse, so a booking shows in the next list. The client names its jobs in each request, and a
 * flag in the query tells the two directions apart; no choice is remembered on the server.
 */
import type {
  Admission,
  ContainerContentRow,
  DeviceListEntry,
  FinishDialogFormData,
  LoadDashboardEntry,
  LoadListRow,
  LoadSelectEntry,
  LoadTransaction,
  RowsFormData,
  ScanChildRow,
  SelectGroupRow,
} from '../../../src/scanning/records';
import type { ItemLine } from '../../data/bills';
import type { Item } from '../../data/items';
import { jobStates, type Job } from '../../data/projects';
import { isContainer, stillOut, type Packed, type Warehouse } from '../../data/warehouse';
import { day } from '../../dates';
import { found, type Answer, type Feature } from '../../feature';
import { searchOf } from '../../search';
import { numbered, say } from '../../texts';
import { captionOf, codeOf } from './barcodes';
import { projectOf } from '../projects/projectRights';
import { finishOptions } from './scanningFinish';
import { process, whyNot } from './scanningProcess';

const isUnload = (query: URLSearchParams): boolean => query.get('unload') === '1';

/**
 * The rows are built before they are filtered, so the search sees exactly the caption that the
 * user sees. A row without a caption is searched as empty text.
 */
function searched<Row extends { Caption: string | null }>(rows: Row[], query: URLSearchParams): Row[] {
  const isFound = searchOf(query);
  return rows.filter(({ Caption }) => isFound(Caption ?? ''));
}

function listOf(warehouse: Warehouse, jobs: Job[], query: URLSearchParams): LoadListRow[] {
  const unloads = isUnload(query);
  const mode = Number(query.get('displaymode'));
  const inside = warehouse.inside(Number(query.get('idcase')));
  // The position in this list is the display mode: 0 what is missing, 1 what has been processed, 2
  // everything, 3 containers, 4 the content of one case. Inserting an entry in the middle would
  // shift the modes that clients send. Without the parameter the mode is 0.
  const byMode: ((line: ItemLine) => boolean)[] = [
    (line) => warehouse.missingOf(line, unloads) > 0,
    (line) => warehouse.progressOf(line, unloads).Processed > 0,
    () => true,
    (line) => isContainer(line.item as Item),
    (line) => inside.some((loading) => loading.line === line),
  ];
  const lines = warehouse.linesOf(jobs).filter(found(byMode[mode]));

  const rowsOf = (line: ItemLine): LoadListRow[] => {
    // In mode 4 the loadings outside the chosen case must not count, so they are left out before
    // anything is summed.
    const loadings =
      mode === 4 ? inside.filter((loading) => loading.line === line) : warehouse.loadingsOf(line);
    const progress = warehouse.progressOf(line, unloads);
    // Replaces the line's overall count by what is still in this case: of 5 loaded pieces with 2
    // in the case, the row says 2.
    if (mode === 4) progress.Processed = loadings.reduce((sum, loading) => sum + stillOut(loading), 0);
    // Loadings that were merely counted have no device and get no row of their own; they show in
    // the line's figures.
    const devices = query.get('showitems') === '1' ? loadings.filter(({ device }) => device) : [];
    return [
      { Type: 1, ...progress, Caption: line.Caption },
      ...devices.map(({ device, unloaded }) => ({
        Type: 2,
        Quantity: null,
        Processed: unloads ? unloaded : 1,
        Caption: `– ${device?.Inventorynumber}, #${device?.Sequence}`,
      })),
    ];
  };
  // A set keeps the order in which groups first occur, so the list follows the order of the lines.
  // Lines without a group share the entry null and are listed without a heading.
  return [...new Set(lines.map(({ group }) => group))].flatMap((group) => {
    // The job's caption goes in front when several jobs are listed together, as their groups may
    // have the same names.
    const Caption = jobs.length > 1 ? `${group?.job.Caption}: ${group?.Caption}` : (group?.Caption ?? null);
    const heading = group ? [{ Type: 0, Quantity: 0, Processed: 0, Caption }] : [];
    return [...heading, ...lines.filter((line) => line.group === group).flatMap(rowsOf)];
  });
}

/** Loading and unloading: what there is to do, and what the dialogs ask. */
export const scanning: Feature = (server) => {
  const { data } = server;
  // Binds the right once for the reading routes; the booking route below goes past this helper and
  // has to name the right itself.
  const get = (path: string, answer: Answer) => server.get(path, answer, 'AllowLoadUnload');
  // Clients may send the ids as `idjobs` or as `idjobs[]`; both are read, the plain ones first.
  const jobsOf = (query: URLSearchParams): Job[] =>
    [...query.getAll('idjobs'), ...query.getAll('idjobs[]')].map((id) => found(data.jobs.get(Number(id))));
  const nameOf = (job: Job): string => `${numbered(job)} (${projectOf(data, job).Caption})`;
  /** Those that are due first stand first. */
  const offered = (unloads: boolean): Job[] =>
    [...data.jobs.values()]
      .filter((job) => !whyNot(job, unloads) && (unloads || job.JobState !== jobStates.out))
      .sort((one, other) => one.DayTimeOut.localeCompare(other.DayTimeOut));

  get('Load/Dashboard', ({ user }): LoadDashboardEntry[] => {
    const format = new Intl.DateTimeFormat(user.GlobalizeCulture ?? 'en', {
      day: '2-digit',
      month: '2-digit',
      hour: 'numeric',
      minute: '2-digit',
    });
    // `finish` puts each check-out and check-in at the front of `recent`, so the first twenty are
    // the latest.
    return data.warehouse.recent.slice(0, 20).map(({ at, Action, job }) => ({
      Time: format.format(new Date(at)),
      Action,
      Caption: nameOf(job),
      IdJob: job.IdJob,
    }));
  });

  get('Load/SelectJob/:id?', ({ id, query }): LoadSelectEntry[] => {
    // The result is dropped: the call is there to check the project before any job is listed.
    if (id) found(data.projects.get(id));
    // When loading, `offered` leaves out jobs that are already out, although `whyNot` would still
    // admit them.
    const jobs = offered(isUnload(query)).filter(({ Project }) => !id || Project.IdProject === id);
    // Hides the imported function of the same name within this route. Inside one project the
    // project's caption would repeat on every row, so it is left off.
    const captionOf = (job: Job) => (id ? numbered(job) : nameOf(job));
    return searched(
      jobs.map((job) => ({ Id: job.IdJob, Caption: captionOf(job) })),
      query,
    );
  });

  get('Load/SelectProject', ({ query }): LoadSelectEntry[] => {
    // Asks for the unloading side whatever the query says, so a project appears if at least one of
    // its jobs is checked out. The set drops the repeats.
    const projects = [...new Set(offered(true).map((job) => projectOf(data, job)))];
    return searched(
      projects.map(({ IdProject, Number, Caption }) => ({ Id: IdProject, Caption: `${Number} ${Caption}` })),
      query,
    );
  });

  get('Load/Allow', ({ query }): Admission => {
    // `whyNot` gives undefined for a job without objection, which `?? []` turns into no entry. The
    // first objection among the jobs is shown, and null means that all may proceed.
    const [Message = null] = jobsOf(query).flatMap((job) => whyNot(job, isUnload(query)) ?? []);
    return { Success: Message === null, Message };
  });

  get('Load/List', ({ query }) => listOf(data.warehouse, jobsOf(query), query));

  server.post<LoadTransaction>('Load/Process', ({ body }) => process(data, body), 'AllowLoadUnload');

  get('Load/GetFinishDialogFormData', ({ query }): FinishDialogFormData => {
    const [jobs, unloads] = [jobsOf(query), isUnload(query)];
    // One total over all chosen jobs: it words the caption and enables the options, which have no
    // purpose when nothing is missing.
    const missing = data.warehouse
      .linesOf(jobs)
      .reduce((sum, line) => sum + data.warehouse.missingOf(line, unloads), 0);
    const state = missing
      ? say(
          `Es fehlen noch ${missing} Stück.`,
          `Pieces still missing: ${missing}.`,
          `Pièces manquantes : ${missing}.`,
        )
      : say('Alles ist vollständig.', 'Everything is complete.', 'Tout est complet.');
    return {
      Caption: `${jobs.map(({ Caption }) => Caption).join(', ')}\n${state}`,
      CheckBoxCaption: unloads
        ? say('Einchecken', 'Check in', 'Valider le retour')
        : say('Auschecken', 'Check out', 'Valider le départ'),
      Options: finishOptions(unloads),
      OptionsEnabled: missing > 0,
      MinDate: day(1),
      SetCheckInDateVisible: unloads,
      SetCheckInDateEnabled: unloads,
      IncludeDrainsVisible: true,
      IncludeDrainsEnabled: true,
    };
  });

  get('Load/GetLoadCaseContentFormData/:id', ({ id }): RowsFormData<ContainerContentRow> => {
    const { warehouse } = data;
    const container = found(data.devices.get(id));
    // A container may have several loadings, and the last one in the collection counts as its
    // current trip. Without any trip the id 0 is looked up below.
    const lastTrip = [...warehouse.loadings.values()].findLast(({ device }) => device === container);
    const travelling = warehouse.inside(lastTrip?.IdStockItem2Job ?? 0).map((loading): Packed => ({
      item: loading.line.item as Item,
      device: loading.device,
      quantity: stillOut(loading),
    }));
    // What is really travelling in the case comes first. When nothing is, its packing list is
    // shown, and without that an empty list.
    const content = travelling.length > 0 ? travelling : (warehouse.contents.get(container) ?? []);
    return {
      List: content.map((packed) => ({
        Quantity: packed.quantity,
        Barcode: codeOf(packed),
        Caption: captionOf(packed),
        IdStockType: packed.item.IdStockType,
        IdStockItem: packed.device?.IdStockItem ?? null,
      })),
    };
  });

  get('Load/GetSelectGroupFormData', ({ query }): RowsFormData<SelectGroupRow> => {
    const jobs = jobsOf(query);
    const lines = data.warehouse
      .linesOf(jobs)
      .filter(({ item }) => item?.IdStockType === Number(query.get('idstocktype')));
    // With `showall` the user also sees groups that lack the item; `Load/Process` adds a line when
    // one of those is chosen.
    const groups = jobs
      .flatMap((job) => data.bills.groupsOf(job))
      .filter((group) => query.get('showall') === '1' || lines.some((line) => line.group === group));
    return { List: groups.map(({ IdStockType2JobGroup, Caption }) => ({ IdStockType2JobGroup, Caption })) };
  });

  get('Load/GetScanChildsFormData/:id', ({ id, query }): RowsFormData<ScanChildRow> => {
    const parent = found(data.bills.lines.get(id));
    // The share of the parent that is being moved: 2 of 4 gives 0.5, so a linked line of 5 pieces
    // suggests 3, rounded up. The suggestion never exceeds what that line still misses.
    const share = Number(query.get('parentquantity')) / parent.Quantity;
    return {
      List: (data.warehouse.linked.get(parent) ?? []).map((line) => ({
        IdStockType2Job: line.IdStockType2Job,
        IdStockType: line.item?.IdStockType ?? 0,
        IdStockItem: 0,
        Quantity: Math.min(Math.ceil(line.Quantity * share), data.warehouse.missingOf(line, isUnload(query))),
        MainOrder: 0,
        Processed: 0,
        CountItems: 0,
        Caption: line.Caption,
      })),
    };
  });

  get('Items/DeviceList/:id', ({ id, query }): DeviceListEntry[] => {
    const item = found(data.items.get(id));
    const devices = [...data.devices.values()].filter(({ StockType }) => StockType.IdStockType === id);
    // The inventory number is part of the caption, so the search finds a device by it too.
    return searched(
      devices.map((device) => ({
        IdStockItem: device.IdStockItem,
        Caption: `${captionOf({ item, device })} (${device.Inventorynumber})`,
      })),
      query,
    );
  });
};
