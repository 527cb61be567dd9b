import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { isSameDate } from '../../common/time/dates';
import { tellingStart } from '../../common/time/periods';
import { e_Table } from '../../core/enumerations';
import type { TimeContext } from '../../core/language/typedTexts';
import { distinctReasons, textOrRethrow, type Reason } from '../../core/server/failures';
import { pageMessage } from '../../core/pageMessage.svelte';
import { getData, RequestFailure } from '../../core/server/requests';
import { noteStep, reloadAfterSteps, stepsUnderWay } from '../../core/session/steps';
import { toWireDate } from '../../core/server/wireDates';
import type { Position } from '../../platform/position';
import { FormErrors, type Message } from '../../ui';
import { clockingPath, coordinatesOf, locate, postClocking } from '../clock/position';
import type { WorkTraceStartRequest } from '../records';
import { onDay, timeOf } from '../times';
import * as selections from './selection';
import type { Group, Person, Selection } from './selection';

/** The server's own work type for a crew at its job. */
const crewWorkType = 11;
const minute = 60_000;
const halfADay = 12 * 60 * minute;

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

/** What people are clocked with. */
interface Step {
  readonly people: readonly Person[];
  readonly isDeparture: boolean;
  readonly moment: Date;
  /** The leader has entered that moment, for this try or an earlier one. */
  readonly isEntered: boolean;
}

/** A press of the button takes along whoever is selected at this moment. */
interface Press extends Step {
  readonly isAnswered: boolean;
}

interface FailedStep extends Step {
  readonly reason: Reason;
  readonly failedOn: Date;
}

/** What has failed for one job's crew. It outlasts the visit, since it counts until the person is clocked. */
class Failures {
  steps = $state.raw<readonly FailedStep[]>([]);
  /** The latest one, in whose rows they stand. */
  visit: Opening | undefined;
}

/** Whether it is the person's step, in whichever function, and the row does not show it done. */
const isStepOf = ({ people, isDeparture }: Step, person: Person): boolean =>
  isDeparture === selections.isCheckOut(person) &&
  people.some(({ IdTimeCardUser }) => IdTimeCardUser === person.IdTimeCardUser);

const stepOf = <Kind extends Step>(steps: readonly Kind[], person: Person): Kind | undefined =>
  steps.find((step) => isStepOf(step, person));

/** Who has failed, and why. */
function linesOf(failures: readonly FailedStep[]): Reason[] {
  const names = failures.flatMap(({ people }) => people.map(({ Name }) => Name));
  return names.length > 0 ? [names.join(', '), ...distinctReasons(failures.map(({ reason }) => reason))] : [];
}

/** Fails with all that has failed of a press and of `earlier` ones: a log-out waits for them, and tells it. */
async function throwRefusals(earlier: Promise<unknown> | undefined, sending: Promise<FailedStep[]>) {
  const [before, failures] = await Promise.all([earlier && refusalOf(earlier), sending]);
  const Message = [before ?? [], linesOf(failures)].flat().join('\n');
  if (Message) throw new RequestFailure(200, 'OK', { Success: false, Message });
}

/** One visit of a job's crew: who is selected, at which moment they come or go, and what has come of it. */
export class Crew extends Opening {
  readonly list: NewestAnswer<Person[] | null>;
  selection = $state.raw<Selection>(new Set());
  /** When those who are selected come or go. */
  readonly input = $state({ day: new Date(), time: timeOf(new Date()) });
  /** For which step the user has entered that, as in `isListTypeCheckedOut`. */
  #enteredFor: boolean | undefined;
  #lastSelected = 0;
  /** Several presses can be under way at once, so the fields are never locked. */
  readonly errors = new FormErrors(() => false);
  warning = $state.raw<Message>();

  /** Until a list shows what has come of them: one that was asked for after their answers. */
  #underWay = $state.raw<readonly Press[]>([]);
  readonly #failures: Failures;
  /** Their rows may be out of sight, and cut a long text. */
  readonly refusals = $derived.by((): Message | undefined => {
    const lines = linesOf(this.#failures.steps);
    return lines.length > 0 ? { kind: 'error', lines } : undefined;
  });

  readonly people = $derived.by(() => this.list.answer ?? []);
  readonly groups = $derived(selections.buildTimeCardUsers2JobList(this.people));
  /** Whether the selected have arrived; nothing while nobody is selected. */
  readonly isListTypeCheckedOut = $derived(selections.stateOf(this.people, this.selection));
  /** The plan tells which half of the day a typed time means. */
  readonly timeContext = $derived.by((): TimeContext => {
    const group = this.groups.find(({ people }) => selections.selectedOf(people, this.selection).length > 0);
    const { startDate = null, endDate = null } = group ?? {};
    if (!this.isListTypeCheckedOut) return { beginsWork: true, planned: startDate };
    // Today nobody has left later than now, whatever was planned.
    const isToday = isSameDate(this.input.day, new Date());
    return { start: tellingStart(startDate), planned: isToday ? undefined : endDate };
  });
  /** Ends when the rows show who was clocked before this visit. */
  readonly #earlierSteps;

  /** `steps` are those that were under way as the people were asked for, `before` is the last visit. */
  constructor(
    readonly IdJob: number,
    people: Person[] | null,
    steps: Promise<unknown> | undefined,
    before?: Crew,
  ) {
    super();
    this.#failures = before?.IdJob === IdJob ? before.#failures : new Failures();
    this.#failures.visit = this;
    const path = `Timecard/TimeCardUsers2JobList/${IdJob}`;
    const ask = (signal: AbortSignal) =>
      getData<Person[] | null>(path, { d: toWireDate(new Date()) }, signal);
    this.list = new NewestAnswer(ask, this.signal);
    this.list.answer = people;
    this.#forgetClocked();
    this.#earlierSteps = reloadAfterSteps('clocking', () => this.reloadTimeCardUsers2JobList(), steps);
  }

  /** What the user enters holds for everybody who is selected, before or after it. */
  enter(moment: Partial<typeof this.input>): void {
    // The fields go with the selection, and one that had the focus still reports its text.
    if (this.selection.size === 0) return;
    Object.assign(this.input, moment);
    this.#enteredFor = this.isListTypeCheckedOut;
  }

  pressOf(person: Person): Press | undefined {
    return stepOf(this.#underWay, person);
  }

  /** After half a day nobody means it any more. */
  failureOf(person: Person): FailedStep | undefined {
    const failure = stepOf(this.#failures.steps, person);
    return failure && Date.now() - failure.failedOn.getTime() < halfADay ? failure : undefined;
  }

  isSelectable(person: Person): boolean {
    return !this.pressOf(person) && selections.fitsState(this.isListTypeCheckedOut, person);
  }

  toggleUserSelection(person: Person): void {
    if (this.isSelectable(person))
      this.#select(selections.toggleUserSelection(this.people, this.selection, person));
  }

  selectGroup(group: Group): void {
    const selection = selections.selectGroup(this.people, this.selection, group, new Date());
    const free = this.people.filter((person) => !this.pressOf(person));
    this.#select(selections.selectionOf(selections.selectedOf(free, selection)));
  }

  unselectGroup(group: Group): void {
    this.#select(selections.unselectGroup(this.selection, group));
  }

  /** Who was clocked by somebody else meanwhile leaves the selection. */
  async reloadTimeCardUsers2JobList(): Promise<void> {
    const before = this.list.answer;
    const answered = this.#underWay.filter(({ isAnswered }) => isAnswered);
    await this.list.load();
    // It has failed, or a later one has overtaken it.
    if (this.list.answer === before) return;
    // Somebody may have been selected while it was on its way.
    const state = selections.stateOf(before ?? [], this.selection);
    const selection = selections.selectionOf(selections.ofState(this.people, this.selection, state));
    // An open clock would turn back under the user's hands.
    if (selection.size < this.selection.size) this.#select(selection);
    this.#underWay = this.#underWay.filter((press) => !answered.includes(press));
    this.#forgetClocked();
  }

  #forgetClocked(): void {
    const shown = this.people.map((person) => this.failureOf(person));
    this.#failures.steps = this.#failures.steps.filter((failure) => shown.includes(failure));
  }

  /** The moment that was entered for all who are selected, and at which each of them has failed. */
  get #failedMoment(): Date | undefined {
    const times = selections.selectedOf(this.people, this.selection).map((person) => {
      const failure = this.failureOf(person);
      return failure?.isEntered ? failure.moment.getTime() : undefined;
    });
    const [first] = times;
    return first !== undefined && times.every((time) => time === first) ? new Date(first) : undefined;
  }

  /** Unless the user has entered another moment, now or for a try that has failed. */
  showPresent(): void {
    if (this.#enteredFor !== undefined) return;
    const shown = this.#failedMoment ?? new Date();
    Object.assign(this.input, { day: shown, time: timeOf(shown) });
  }

  saveResourceAllocationsItems(): void {
    if (!this.errors.check()) return;
    this.showPresent();
    const isDeparture = this.isListTypeCheckedOut;
    if (isDeparture === undefined) return;
    const people = selections.selectedOf(this.people, this.selection);
    const press: Press = {
      people,
      isDeparture,
      moment: onDay(this.input.day, this.input.time),
      isEntered: (this.#enteredFor ?? this.#failedMoment) !== undefined,
      isAnswered: false,
    };
    this.#underWay = [...this.#underWay, press];
    this.#failures.steps = this.#failures.steps.filter(
      (failure) => !people.some((person) => isStepOf(failure, person)),
    );
    this.warning = undefined;
    this.#enteredFor = undefined;
    this.#select(new Set());
    void this.#clock(press);
  }

  async #clock(press: Press): Promise<void> {
    const earlier = stepsUnderWay('clocking');
    const sending = this.#send(press);
    void noteStep('clocking', throwRefusals(earlier, sending));
    const failures = await sending;
    // After a failure the next try does not wait for the list, since the line may have gone silent.
    const people = press.people.filter((person) => !stepOf(failures, person));
    const answered: Press = { ...press, people, isAnswered: true };
    this.#underWay = this.#underWay.map((one) => (one === press ? answered : one));
    this.#failures.steps = [...this.#failures.steps, ...failures];
    if (!this.#failures.visit?.isOpen && failures.length > 0) pageMessage.show(linesOf(failures).join('\n'));
    await this.reloadTimeCardUsers2JobList();
  }

  /** Gives those whom the server has refused, or who may not have reached it. */
  async #send(press: Press): Promise<FailedStep[]> {
    const { people, isDeparture, moment } = press;
    await this.#earlierSteps;
    const due = selections.ofState(this.people, selections.selectionOf(people), isDeparture);
    if (due.length === 0) return [];
    const { position, warning } = await locate();
    if (warning) this.warning = { kind: 'warning', lines: [warning] };

    // Somebody who stands in two groups has one work time to end.
    const keyOf = (person: Person) => (isDeparture ? person.IdTimeCardUser : person.IdResourceAllocation);
    const send = isDeparture ? depart : arrive;
    const clocked = [...new Map(due.map((person) => [keyOf(person), person])).values()];
    const reasons = await Promise.all(clocked.map((person) => refusalOf(send(person, moment, position))));
    return clocked.flatMap((person, index) => {
      const reason = reasons[index];
      return reason ? { ...press, people: [person], reason, failedOn: new Date() } : [];
    });
  }

  #select(selection: Selection): void {
    const now = Date.now();
    if (this.selection.size > 0) this.#lastSelected = now;
    this.selection = selection;
    if (selection.size === 0) this.errors.isUnsaved = false;
    // Whoever has unticked the wrong person soon ticks the right one.
    else if (this.#enteredFor !== this.isListTypeCheckedOut || now - this.#lastSelected > minute)
      this.#enteredFor = undefined;
    this.showPresent();
  }
}
