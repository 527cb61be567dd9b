import { addDay, isSameDate, startOfDay, startOfWeek } from '../../common/time/dates';
import { NewestAnswer, type Key } from '../../common/answers/newestAnswer.svelte';
import { keysOf } from '../../common/entryKey';
import { getMonthNames } from '../../core/language/culture';
import { getData } from '../../core/server/requests';
import { json2date } from '../../core/server/wireDates';
import type { DashboardCalendarEntry } from '../records';
import { rules } from './rules';
import { rememberedWeek, rememberWeek } from './weekMemory';

interface Answered {
  firstDay: Date;
  /** Whether the request named the first day. Otherwise the server has chosen which days to send. */
  wasNamed: boolean;
  entries: DashboardCalendarEntry[];
}

/** The week of today or, when all entries lie ahead, that of the earliest. */
function firstWeekOf(entries: readonly DashboardCalendarEntry[]): Date {
  const starts = entries.flatMap(({ StartDate }) => json2date(StartDate)?.getTime() ?? []);
  const day = new Date(Math.max(Date.now(), starts.length > 0 ? Math.min(...starts) : 0));
  return rules.beginsOnMonday ? startOfWeek(day) : startOfDay(day);
}

/** Seven of the user's days, for a `WeekCalendar`. The days change when their entries have come. */
export class Week {
  readonly entries: NewestAnswer<Answered>;
  readonly #viewName: string;
  readonly #beforeAnswer: Date;
  #askedOn = new Date();
  /** The first day that was asked for last. */
  #asked: Date | undefined;
  /** The first day to keep after a reload whose request names none. */
  #kept: Date | undefined;

  /** Starts loading at once; `end` gives up its requests. A layout's view is remembered by its name. */
  constructor(end: AbortSignal, viewName = '') {
    this.#viewName = viewName;
    this.#asked = rememberedWeek(viewName);
    this.#beforeAnswer = this.#asked ?? firstWeekOf([]);
    this.entries = new NewestAnswer((signal) => this.#ask(signal), end);
    void this.entries.load();
  }

  get firstDay(): Date {
    return this.entries.answer?.firstDay ?? this.#beforeAnswer;
  }

  get title(): string {
    const days = [this.firstDay, addDay(this.firstDay, 6)];
    return `${getMonthNames(days)} ${this.firstDay.getFullYear()}`;
  }

  /** Goes on from a week that is still on its way, so that each press of an arrow counts. */
  async step(weeks: number): Promise<void> {
    if (this.entries.isAwaited) return;
    const from = this.entries.errorHandling ? this.firstDay : (this.#asked ?? this.firstDay);
    this.#asked = addDay(from, 7 * weeks);
    await this.entries.load();
  }

  /** Loads the week again after one of its entries has changed, or the one of today after the night. */
  reload(changed?: Key): Promise<boolean> {
    const { answer } = this.entries;
    const stays = answer?.wasNamed || isSameDate(this.#askedOn, new Date());
    this.#kept = rules.keepsWeek && stays ? answer?.firstDay : undefined;
    this.#asked = answer?.wasNamed ? this.#kept : undefined;
    return this.entries.loadAfterSave(changed, ({ entries }) => keysOf(entries));
  }

  async #ask(signal: AbortSignal): Promise<Answered> {
    const startdate = this.#asked;
    this.#askedOn = new Date();
    const [path, query] = startdate ? ['dashboard/calendar/', { startdate }] : [rules.firstWeekPath, {}];
    const entries =
      (await getData<DashboardCalendarEntry[] | null>(path, { days: 7, ...query }, signal)) ?? [];
    rememberWeek(this.#viewName, startdate);
    return {
      entries,
      firstDay: startdate ?? this.#kept ?? firstWeekOf(entries),
      wasNamed: Boolean(startdate),
    };
  }
}
