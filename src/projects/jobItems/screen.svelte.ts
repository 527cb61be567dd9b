/*
 * Runs the screen on which a job's items are booked. `load` gathers the job, its bill and a
 * catalogue, `enter` puts them into state, and `leave` clears them again. A picked catalogue item
 * or a line to edit opens a dialog whose form is built from freshly loaded data. The editors start
 * through `#beginEditing`, which closes the previous one and yields no job between visits. Saved
 * changes come back through `#reloadBill`, and hooks show the controller to a customizing script
 * before a line's pane shows and after a save.
 */
import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer, type Key } from '../../common/answers/newestAnswer.svelte';
import { numbered } from '../../common/numbered';
import type { Opening } from '../../common/opening.svelte';
import { pathSegment } from '../../common/links/pathSegment';
import { terms } from '../../common/terms';
import { hooks } from '../../core/globals';
import { Aborted, getData, getDataWait } from '../../core/server/requests';
import { router, type Screen, type Visit } from '../../core/routing/router.svelte';
import { keptOverLogin } from '../../core/session/interruption.svelte';
import { ItemCatalogue, type BillOfItemsRow, type ItemDetails, type ListTypes } from '../../items';
import { WorkflowDialog } from '../../workflow';
import { loadJob } from '../job';
import type { JobDetails } from '../records';
import { FreeLineForm } from './freeLine.svelte';
import { ItemLineForm } from './itemLine.svelte';
import { NewGroupForm } from './newGroup.svelte';
import { openBookedLine, openNewLine } from './openLine';
import type { LineItemDetails } from './records';
import { loadGroups, loadLine } from './requests';
import { rules } from './rules';

export { default as view } from './JobItems.svelte';

type Bill = BillOfItemsRow[] | null;
/**
 * `load` resolves to this order and `enter` takes it apart by position, so both must change
 * together.
 */
type Loaded = [job: JobDetails, bill: Bill, catalogue: ItemCatalogue];

const salesJobType = 3;
const salesListTypes: ListTypes = { first: 'BookSales', search: 'BookSales', category: 'BookSales' };

/**
 * Without the leading `#`, as the router takes it; `titleUrl` adds the `#` for a link.
 */
const pathOf = ({ Project, IdJob }: JobDetails) => `/project/${Project?.IdProject}/job/${IdJob}`;

export class Controller implements Screen<Loaded> {
  /** These three are missing between two visits. */
  jobData = $state.raw<JobDetails>();
  bill = $state.raw<NewestAnswer<Bill>>();
  catalogue = $state.raw<ItemCatalogue>();

  itemLine = $state.raw<Dialog<ItemLineForm>>();
  freeLine = $state.raw<Dialog<FreeLineForm>>();
  newGroup = $state.raw<Dialog<NewGroupForm>>();
  workflow = $state.raw<WorkflowDialog>();
  readonly drafts = keptOverLogin(this, 'itemLine', 'freeLine', 'newGroup', 'workflow');

  /** How the panes were opened, which is known before they are loaded. */
  itemNewAdded = $state(false);
  freeitemNewAdded = $state(false);
  /** The forms are also kept here for the hooks that run before a pane shows, when its dialog has no content yet. */
  #itemForm: ItemLineForm | undefined;
  #freeForm: FreeLineForm | undefined;

  get title(): string {
    return numbered(this.jobData);
  }

  get titleUrl(): string | undefined {
    return this.jobData && `#${pathOf(this.jobData)}`;
  }

  get documentTitle(): string {
    return `${this.title} ${terms.LabelItem}`;
  }

  get sidePanel(): Screen['sidePanel'] {
    return this.catalogue?.sidePanel;
  }

  /**
   * False until the job is there. `#openFreeLine` checks it too, so a call from elsewhere cannot
   * get round it.
   */
  get allowEditFreeLines(): boolean {
    return rules.hasFreeLines && this.jobData?.AllowEditFreeLines === true;
  }

  /**
   * Undefined between visits, whereas null can be the server's own answer.
   */
  get billOfItems(): Bill | undefined {
    return this.bill?.answer;
  }

  get itemDetailModel(): ItemDetails | null {
    return this.#itemForm?.line.StockType ?? null;
  }

  get itemDetailModelIds(): LineItemDetails | null {
    return this.#itemForm?.line ?? null;
  }

  get freeLineDetails(): LineItemDetails | null {
    return this.#freeForm?.line ?? null;
  }

  /**
   * Job and bill are asked for at once. The catalogue joins them unless its list types depend on
   * the job, in which case it waits for the job alone. One failure fails the whole load.
   */
  async load({ params, signal }: Visit): Promise<Loaded> {
    const id = pathSegment(params['job_id']);
    const loadCatalogue = (listTypes: ListTypes) =>
      ItemCatalogue.load({ listTypes, adds: true, onpick: (item) => this.addItem(item) }, signal);
    const bill = getData<Bill>(`Items/BillOfItems/${id}`, {}, signal);
    const job = loadEditableJob(id, signal);
    const catalogue = rules.hasSalesCatalogue
      ? job.then(({ JobState }) =>
          loadCatalogue(JobState?.IdJobType === salesJobType ? salesListTypes : rules.listTypes),
        )
      : loadCatalogue(rules.listTypes);
    return Promise.all([job, bill, catalogue]);
  }

  /**
   * The loaded rows become the first answer without a second request. Later loads ask by the job's
   * own id and are bound to the visit's signal.
   */
  enter({ signal }: Visit, [job, rows, catalogue]: Loaded): void {
    this.jobData = job;
    this.catalogue = catalogue;
    this.bill = new NewestAnswer((own) => getDataWait(`Items/BillOfItems/${job.IdJob}`, {}, own), signal);
    this.bill.answer = rows;
  }

  leave(): void {
    // With `jobData` gone no editor can open, and with `bill` gone a late `#reloadBill` does
    // nothing.
    this.jobData = this.bill = this.catalogue = undefined;
  }

  addItem(IdStockType: number): Promise<void> | undefined {
    return this.#openItemLine(true, IdStockType);
  }

  editItem(IdST2J: number): Promise<void> | undefined {
    return this.#openItemLine(false, IdST2J);
  }

  addFreeLine(): Promise<void> | undefined {
    return this.#openFreeLine(undefined);
  }

  editFreeLine(IdST2J: number): Promise<void> | undefined {
    return this.#openFreeLine(IdST2J);
  }

  showAddNewItemGroup(): void {
    const job = this.#beginEditing();
    if (job) this.newGroup = new Dialog((opening) => new NewGroupForm(opening, job.IdJob, this.#reloadBill));
  }

  /**
   * An arrow function in a field, because the forms call it detached from the controller. It looks
   * up `bill` only when called, so it reaches the current one.
   */
  readonly #reloadBill = (savedLine?: Key): void => void this.bill?.loadAfterSave(savedLine);

  /** Closes the other editors, since one may still be loading and would open over the new one. */
  #beginEditing(): JobDetails | undefined {
    for (const editor of [this.itemLine, this.freeLine, this.newGroup]) editor?.close();
    this.#itemForm = this.#freeForm = undefined;
    return this.jobData;
  }

  /**
   * `id` has two meanings: the item's id for a new line, the booked line's id otherwise. The
   * promise settles with the dialog's loading; without a job there is none.
   */
  #openItemLine(isNew: boolean, id: number): Promise<void> | undefined {
    const job = this.#beginEditing();
    if (!job) return undefined;
    this.itemNewAdded = isNew;
    const options = {
      job,
      isNew,
      // The result matters: where the rules have these hooks, the form goes on after a save only
      // if the script returns something truthy.
      afterSave: (answer: unknown) => hooks.customJobItemEditControllerAfterSaveItem(this, answer),
      onchanged: this.#reloadBill,
      // `ItemLineForm` calls this before `onchanged`. If the visit has ended meanwhile, `jobData`
      // is undefined and no workflow dialog is made.
      ondone: () => (this.workflow = this.jobData && new WorkflowDialog()),
    };
    // The form is stored in `#itemForm` inside the callback, so it is already there when
    // `#dialogOf` runs the hook and the script reads `itemDetailModel`.
    this.itemLine = this.#dialogOf('customJobItemEditControllerBeforeShowModal', async (opening) => {
      const opened = await (isNew ? openNewLine : openBookedLine)(job, id, opening.signal);
      return (this.#itemForm = new ItemLineForm(opening, opened, options));
    });
    return this.itemLine.loaded;
  }

  #openFreeLine(id: number | undefined): Promise<void> | undefined {
    // The right is checked first: if it is missing, `#beginEditing` is not called and an open
    // editor stays open.
    const job = this.allowEditFreeLines && this.#beginEditing();
    if (!job) return undefined;
    this.freeitemNewAdded = id === undefined;
    const options = {
      IdJob: job.IdJob,
      afterSave: (answer: unknown) => hooks.customJobItemEditControllerAfterSaveFreeLine(this, answer),
      onchanged: this.#reloadBill,
    };
    this.freeLine = this.#dialogOf('customJobItemEditControllerBeforeShowFreeLineModal', async (opening) => {
      // A new line has no id, so its groups are asked for by the job and no details are loaded;
      // the form then gets `undefined` as its line.
      const [groups, line] = await Promise.all([
        loadGroups(id ?? { idjob: job.IdJob }, opening.signal),
        id === undefined ? undefined : loadLine(id, opening.signal),
      ]);
      return (this.#freeForm = new FreeLineForm(opening, groups, line, options));
    });
    return this.freeLine.loaded;
  }

  /** The script is told before the pane shows, be it with its form or with a failure. */
  #dialogOf<Form>(beforeShow: keyof typeof hooks, ask: (opening: Opening) => Promise<Form>): Dialog<Form> {
    const beforeShowing = (opening: Opening) => {
      // An editor closed while it was loading must neither fold the panel nor call the script,
      // since another may have taken its place.
      if (!opening.isOpen) return;
      // Until now a phone's panel has shown which item was tapped.
      if (this.catalogue) this.catalogue.isPanelOpen = false;
      hooks[beforeShow](this);
    };
    // `finally` passes on the form or the failure unchanged, but only after the hook has run. If
    // the hook itself throws, its error takes the place of both.
    return new Dialog((opening) => ask(opening).finally(() => beforeShowing(opening)));
  }
}

/** Loads the job. If the user may not edit its items, it leads back to the job and throws once that visit has begun. */
async function loadEditableJob(id: string, visit: AbortSignal): Promise<JobDetails> {
  const job = await loadJob(id, visit);
  if (!rules.checksEditRight || job.AllowItemEdit === true) return job;
  // Replaces this entry of the history. Otherwise the back button would lead here and be redirected again.
  router.replace(pathOf(job));
  // Never resolves, so `load` stays pending and `enter` gets no job that may not be edited. The
  // redirect's end of this visit rejects it.
  return new Promise((_resolve, reject) => visit.addEventListener('abort', () => reject(new Aborted())));
}
