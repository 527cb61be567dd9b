import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { e_Table } from '../../core/enumerations';
import { distinctReasons, textOrRethrow, type Reason } from '../../core/server/failures';
import { pageMessage } from '../../core/pageMessage.svelte';
import { getDataWait, RequestFailure } from '../../core/server/requests';
import { noteStep, reloadAfterSteps } from '../../core/session/steps';
import { toWireDate } from '../../core/server/wireDates';
import type { Position } from '../../platform/position';
import { FormState, type Message } from '../../ui';
import { clockingPath, coordinatesOf, locate, postClocking } from '../clock/position';
import type { WorkTraceStartRequest } from '../records';
import { onDay, timeOf } from '../times';
import * as selections from './selection';
import type { Group, Person, Selection } from './selection';

/** The server's own work type for a crew at its job. */
const crewWorkType = 11;

function arrive({ IdResourceAllocation }: Person, moment: Date, position: Position | undefined) {
  const body: WorkTraceStartRequest = {
    IdObject: IdResourceAllocation,
    IdTable: e_Table.TableResourceAllocation,
    IdTimeCardWorkType: crewWorkType,
    ...coordinatesOf(position),
    StartDate: moment,
  };
  return postClocking('TimeCard/StartWorkTrace', body);
}

function depart({ IdTimeCardUser }: Person, moment: Date, position: Position | undefined) {
  const query = [`idtcu=${IdTimeCardUser}`, 'force=1', `d=${toWireDate(moment)}`];
  return postClocking(clockingPath('TimeCard/CloseWorkTime/', query, position), {});
}

/** Returns the text of the request's failure, or undefined if it has succeeded. */
async function refusalOf(request: Promise<unknown>): Promise<Reason | undefined> {
  try {
    await request;
    return undefined;
  } catch (failure) {
    return textOrRethrow(failure);
  }
}

/** What went wrong with some of them, as one failure. */
function throwRefusals(texts: (Reason | undefined)[]): void {
  const Message = texts.filter(Boolean).join('\n');
  if (Message) throw new RequestFailure(200, 'OK', { Success: false, Message });
}

/** One visit of a job's crew: who is selected, and at which moment they come or go. */
export class Crew extends FormState {
  readonly list: NewestAnswer<Person[] | null>;
  selection = $state.raw<Selection>(new Set());
  /** The present, until the user enters another moment. */
  readonly input = $state({ day: new Date(), time: timeOf(new Date()) });
  /** Whether it was entered for a departure; nothing while it is the present. */
  #enteredFor: boolean | undefined;
  refusals = $state.raw<Message>();
  warning = $state.raw<Message>();

  readonly people = $derived.by(() => this.list.answer ?? []);
  readonly groups = $derived(selections.buildTimeCardUsers2JobList(this.people));
  /** Whether the selected have arrived; nothing while nobody is selected. */
  readonly isListTypeCheckedOut = $derived(selections.stateOf(this.people, this.selection));
  readonly plannedStart = $derived(
    this.groups.find(({ people }) => selections.selectedOf(people, this.selection).length > 0)?.startDate,
  );
  /** Ends when the rows show who was clocked before this visit. */
  readonly #earlierSteps;

  /** `steps` are those that were under way as the people were asked for. */
  constructor(IdJob: number, people: Person[] | null, steps: Promise<unknown> | undefined) {
    super();
    const path = `Timecard/TimeCardUsers2JobList/${IdJob}`;
    const ask = (signal: AbortSignal) =>
      getDataWait<Person[] | null>(path, { d: toWireDate(new Date()) }, signal);
    this.list = new NewestAnswer(ask, this.opening.signal);
    this.list.answer = people;
    this.#earlierSteps = reloadAfterSteps('clocking', () => this.reloadTimeCardUsers2JobList(), steps);
  }

  /** What the user enters holds for everybody who is selected, before or after it, until they are clocked. */
  enter(moment: Partial<typeof this.input>): void {
    Object.assign(this.input, moment);
    this.#enteredFor = this.isListTypeCheckedOut;
  }

  isSelectable(person: Person): boolean {
    return selections.fitsState(this.isListTypeCheckedOut, person);
  }

  toggleUserSelection(person: Person): void {
    this.#select(selections.toggleUserSelection(this.people, this.selection, person));
  }

  selectGroup(group: Group): void {
    this.#select(selections.selectGroup(this.people, this.selection, group, new Date()));
  }

  unselectGroup(group: Group): void {
    this.#select(selections.unselectGroup(this.selection, group));
  }

  /** Who was clocked by somebody else meanwhile leaves the selection. */
  async reloadTimeCardUsers2JobList(): Promise<void> {
    const state = this.isListTypeCheckedOut;
    await this.list.load();
    const selected = selections.selectedOf(this.people, this.selection);
    if (state === undefined) return;
    this.selection = selections.selectionOf(
      selected.filter((person) => selections.isCheckOut(person) === state),
    );
  }

  /** Unless the user has entered another moment. */
  showPresent(): void {
    if (this.sending || this.#enteredFor !== undefined) return;
    const now = new Date();
    Object.assign(this.input, { day: now, time: timeOf(now) });
  }

  async saveResourceAllocationsItems(): Promise<void> {
    this.showPresent();
    await this.send(() => this.#clockSelected(), { staysOpen: true });
  }

  async #clockSelected(): Promise<void> {
    this.refusals = this.warning = undefined;
    await this.#earlierSteps;
    const selected = selections.selectedOf(this.people, this.selection);
    if (selected.length === 0) return;
    const isDeparture = this.isListTypeCheckedOut;
    const moment = onDay(this.input.day, this.input.time);

    // Somebody who stands in two groups has one work time to end.
    const keyOf = (person: Person) => (isDeparture ? person.IdTimeCardUser : person.IdResourceAllocation);
    const clocked = [...new Map(selected.map((person) => [keyOf(person), person])).values()];
    const send = isDeparture ? depart : arrive;
    const clocking = locate().then(({ position, warning }) => {
      if (warning) this.warning = { kind: 'warning', lines: [warning] };
      return Promise.all(clocked.map((person) => refusalOf(send(person, moment, position))));
    });
    void noteStep('clocking', clocking.then(throwRefusals));
    const texts = await clocking;

    // A second press must not clock the others again.
    const failed = new Set(clocked.filter((_person, index) => texts[index] !== undefined).map(keyOf));
    this.selection = selections.selectionOf(selected.filter((person) => failed.has(keyOf(person))));
    if (failed.size === 0) this.#enteredFor = undefined;
    const lines = distinctReasons(texts.filter((text) => text !== undefined));
    if (lines.length > 0 && this.isOpen) this.refusals = { kind: 'error', lines };
    else if (lines.length > 0) pageMessage.show(lines.join('\n'));
    const reloaded = this.reloadTimeCardUsers2JobList();
    // After a failure the next try does not wait for it, since the line may have gone silent.
    if (lines.length === 0) await reloaded;
  }

  #select(selection: Selection): void {
    if (this.sending) return;
    // Whoever begins anew after a refusal, perhaps hours later, means the present again.
    if (this.refusals && this.isListTypeCheckedOut === undefined) this.#enteredFor = undefined;
    this.selection = selection;
    const isDeparture = this.isListTypeCheckedOut;
    if (isDeparture === undefined || isDeparture === this.#enteredFor) return;
    this.#enteredFor = undefined;
    this.showPresent();
  }
}
