import type { Reason } from '../core/server/failures';
import { choicesOf } from '../common/choices';
import { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { screenTitles } from '../common/screenTitles';
import { App } from '../core/app.svelte';
import { e_RoomplanViewType } from '../core/enumerations';
import { getDataWait } from '../core/server/requests';
import { NothingToShow, router, type Screen, type Visit } from '../core/routing/router.svelte';
import type { Plan } from './planEntries';
import type { RoomCalendarEntry, RoomCalendarFormData } from './records';
import { roomEntries } from './roomEntries';
import { rules } from './rules';
import { Span } from './span.svelte';

export { default as view } from './Roomplan.svelte';

const jobStates = { confirmed: 1, offer: 2, rejected: 3 };

/** The filters of one visit, and what the server has answered to them. A group or room of 0 stands for all. */
class RoomSearch {
  readonly span: Span;
  /** 0 until the server has named one. */
  selectedStock = $state(0);
  selectedRoomGroup = $state(0);
  selectedRoom = $state(0);
  selectedRoomUseTypes = $state.raw<readonly number[]>([]);
  offerChecked = $state(true);
  confirmedChecked = $state(true);
  rejectedChecked = $state(true);
  includeRoomUseChecked = $state(true);
  includeRoomBookChecked = $state(true);

  readonly formData: NewestAnswer<RoomCalendarFormData> = new NewestAnswer((signal) =>
    this.#askFormData(signal),
  );
  readonly plan = new NewestAnswer((signal) => this.#askPlan(signal));

  readonly stocks = $derived(choicesOf(this.formData.answer?.StockSelection, 'IdStock'));
  readonly roomGroups = $derived(choicesOf(this.formData.answer?.RoomGroupSelection, 'IdRoomGroup') ?? []);
  readonly rooms = $derived(choicesOf(this.formData.answer?.RoomSelection, 'IdRoom') ?? []);
  readonly useTypes = $derived(choicesOf(this.formData.answer?.RoomUseTypeSelection, 'IdRoomUseType'));

  #changes = 0;

  constructor(
    readonly screen: Pick<Controller, 'selectedView'>,
    { params, signal }: Visit,
  ) {
    this.span = new Span(7, () => this.reloadRoomPlan(), signal);
    this.selectedRoom = Math.max(0, parseInt(params['room_id'] ?? '', 10) || 0);
    this.formData.endWith(signal);
    this.plan.endWith(signal);
  }

  get errorMessage(): Reason {
    return this.formData.errorHandling || this.plan.errorHandling;
  }

  /** The first plan is loaded even if the choices of the filters have failed. */
  async open(): Promise<void> {
    await this.formData.load();
    await this.reloadRoomPlan();
  }

  /** Loads the choices of the filters again, and then the plan, after a change of a filter that others depend on. */
  async reloadFormData(): Promise<void> {
    this.plan.abort();
    const change = ++this.#changes;
    await this.formData.load();
    if (change === this.#changes && !this.formData.errorHandling) await this.reloadRoomPlan();
  }

  reloadRoomPlan(): Promise<void> {
    return this.plan.load();
  }

  async chooseRoom(): Promise<void> {
    const path = `${App.isRoomplanMode ? '' : '/roomplan'}/room/${this.selectedRoom}`;
    if (router.overtake(path)) return;
    router.writeLocation(path);
    await this.reloadRoomPlan();
  }

  async #askFormData(signal: AbortSignal): Promise<RoomCalendarFormData> {
    // The first request names the room from the location, so that the server can choose that room's site.
    const idroom = this.formData.answer ? 0 : this.selectedRoom;
    const query = { idstock: this.selectedStock, idroomgroup: this.selectedRoomGroup, idroom };
    const answer = await getDataWait<RoomCalendarFormData | null>(
      'Rooms/GetCalendarFormData/',
      query,
      signal,
    );
    const { IdStockDefault, RoomGroupSelection: groups, RoomSelection: rooms } = answer ?? {};
    this.selectedStock ||= IdStockDefault ?? 0;
    if (!groups?.some(({ IdRoomGroup }) => IdRoomGroup === this.selectedRoomGroup))
      this.selectedRoomGroup = 0;
    if (!rooms?.some(({ IdRoom }) => IdRoom === this.selectedRoom)) this.selectedRoom = 0;
    this.plan.errorHandling = '';
    return answer ?? {};
  }

  get #jobStates(): number[] {
    return [
      ...(this.offerChecked ? [jobStates.offer] : []),
      ...(this.confirmedChecked ? [jobStates.confirmed] : []),
      ...(this.rejectedChecked ? [jobStates.rejected] : []),
    ];
  }

  async #askPlan(signal: AbortSignal): Promise<Plan> {
    const { range } = this.span;
    const useTypes = this.selectedRoomUseTypes;
    const query = {
      idstock: this.selectedStock,
      idroomgroup: this.selectedRoomGroup,
      idroom: this.selectedRoom,
      startdate: range.start,
      enddate: range.end,
      idjobstates: this.#jobStates,
      showroomuse: this.includeRoomUseChecked,
      ...(rules.hasUseTypes && { idroomusetypes: useTypes.length > 0 ? useTypes : null }),
    };
    const answer = await getDataWait<RoomCalendarEntry[] | null>('Rooms/Calendar/', query, signal);
    // A failure of the choices is cleared by a loaded plan, unless there have never been any choices.
    if (this.formData.answer) this.formData.errorHandling = '';
    const isRoomView = this.screen.selectedView === e_RoomplanViewType.Room;
    return {
      ...range,
      entries: roomEntries(answer, range, { isRoomView, showsBookings: this.includeRoomBookChecked }),
    };
  }
}

export class Controller implements Screen<RoomSearch> {
  /** The one filter that outlives the visit. */
  selectedView = $state<number>(e_RoomplanViewType.Job);
  search = $state.raw<RoomSearch>();

  get title(): string {
    return screenTitles.roomplan;
  }

  async load(visit: Visit): Promise<RoomSearch> {
    if (App.GlobalWebSettings?.AllowRoomplanView !== true)
      throw new NothingToShow('Roomplan module is not activated.');
    const search = new RoomSearch(this, visit);
    await search.open();
    return search;
  }

  enter(_visit: Visit, search: RoomSearch): void {
    this.search = search;
  }

  /** The guest on the wall has signed in again. */
  refreshContent(): Promise<void> | undefined {
    return this.search?.reloadFormData();
  }
}
