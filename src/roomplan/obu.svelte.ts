/*
 * Shows event calendars and appointments on a timeline and reacts to clicks on them. Each visit
 * gets its own `ObuSearch`, which holds the filters, the period and the newest answer. A load
 * reads the filters, asks the server and makes both the entries and the choice of calendars from
 * the one answer. A click on a calendar sets the filter and loads again, while one on an
 * appointment opens its job.
 */
import { openObjectByTableId } from '../common/links/links';
import { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { screenTitles } from '../common/screenTitles';
import { App } from '../core/app.svelte';
import { e_Table } from '../core/enumerations';
import { textOrRethrow, type Reason } from '../core/server/failures';
import { getDataWait } from '../core/server/requests';
import { NothingToShow, type Screen, type Visit } from '../core/routing/router.svelte';
import { texts } from '../core/language/texts';
import { obuEntries } from './obuEntries';
import type { Plan } from './planEntries';
import { obuKinds, type ObuCalendarEntry } from './records';
import { Span } from './span.svelte';
import type { MultiTimelineEntry } from './timeline/entry';

export { default as view } from './Obu.svelte';

export const labels = texts({
  LabelFrom: ['Von', 'Start', 'de'],
  LabelTo: ['Bis', 'Until', "jusqu'à"],
  LabelEvents: ['Veranstaltungen', 'Events', 'Événements'],
  LabelAppointments: ['Termine', 'Appointments', 'Dates'],
  LabelShowJobAppointments: ['Job Termine anzeigen', 'View Job Appointments', 'Afficher Job Dates limite'],
});

interface ObuPlan extends Plan {
  /** The event calendars to choose from, after the entry "-" for all. Empty if there are none. */
  calendars: { id: number; caption: string }[];
}

/** A calendar, or an appointment with a job that the user may see. */
export function isClickable({ IdTable, IdJob }: MultiTimelineEntry): boolean {
  // An appointment whose job id is missing or 0 leads nowhere and can't be clicked.
  const leadsToJob = (IdJob ?? 0) > 0 && App.GlobalWebSettings?.AllowProjectView === true;
  return IdTable === obuKinds.calendar || (IdTable === obuKinds.appointment && leadsToJob);
}

/** The filters of one visit, and what the server has answered to them. */
class ObuSearch {
  readonly span: Span;
  /** 0 stands for all. */
  selectedEventCalendar = $state(0);
  showJobAppointments = $state(false);
  readonly plan: NewestAnswer<ObuPlan>;
  /** The job that could not be opened, until the plan is asked for again. */
  #failedJob = $state.raw<{ entry: MultiTimelineEntry; text: Reason }>();

  constructor(end: AbortSignal) {
    // The callback needs `plan`, which is set only on the next line, so it must not run before the
    // constructor is done.
    this.span = new Span(14, () => this.reloadObuCalender(), end);
    this.plan = new NewestAnswer((signal) => this.#ask(signal), end);
  }

  get errorMessage(): Reason {
    // A job that failed to open hides an error of the plan.
    return this.#failedJob?.text ?? this.plan.errorHandling;
  }

  reloadObuCalender(): Promise<void> {
    // Cleared first, or the old message would still stand over the new plan.
    this.#failedJob = undefined;
    return this.plan.load();
  }

  retry(): Promise<void> {
    // Only jobs are ever remembered as failed, so this repeats either the opening of that job or
    // the load of the plan.
    return this.#failedJob ? this.open(this.#failedJob.entry) : this.reloadObuCalender();
  }

  async open(entry: MultiTimelineEntry): Promise<void> {
    if (entry.IdTable === obuKinds.calendar) {
      // `IdObject` is the id that the server gave the calendar, the same one that the choices in
      // `calendars` carry.
      this.selectedEventCalendar = entry.IdObject;
      return this.reloadObuCalender();
    }
    try {
      await openObjectByTableId(e_Table.TableJob, entry.IdJob);
    } catch (failure) {
      this.#failedJob = { entry, text: textOrRethrow(failure) };
    }
  }

  async #ask(signal: AbortSignal): Promise<ObuPlan> {
    // Taken before the request, so that the entries are made for the range and the setting that
    // were asked for, even if the user changes a filter meanwhile.
    const { range } = this.span;
    const { showJobAppointments, selectedEventCalendar: idEventCalendar } = this;
    const query = { startdate: range.start, enddate: range.end, showJobAppointments, idEventCalendar };
    const answer = (await getDataWait<ObuCalendarEntry[] | null>('Obus/Calendar/', query, signal)) ?? [];
    const entries = obuEntries(answer, range, {
      showsJobs: showJobAppointments,
      eventsCaption: labels.LabelEvents,
    });
    return { ...range, entries, calendars: this.#calendarsOf(answer) };
  }

  /**
   * The chosen calendar stays in the list even if the answer lacks it. Otherwise its filter could not be switched off.
   */
  #calendarsOf(answer: readonly ObuCalendarEntry[]): ObuPlan['calendars'] {
    // While a request runs, `plan.answer` is still the one before it, and that is where the
    // caption comes from. The entry for all, 0, is left out here because it is added anew below.
    const chosen = this.plan.answer?.calendars.filter(
      ({ id }) => id !== 0 && id === this.selectedEventCalendar,
    );
    const answered = answer
      .filter(({ IdT }) => IdT === obuKinds.calendar)
      .map(({ Id, Caption }) => ({ id: Id, caption: Caption ?? '' }));
    // The map keeps one calendar for each id, and the later one wins: if the answer has the chosen
    // calendar too, its new caption replaces the old.
    const calendars = new Map([...(chosen ?? []), ...answered].map((calendar) => [calendar.id, calendar]));
    return calendars.size > 0 ? [{ id: 0, caption: '-' }, ...calendars.values()] : [];
  }
}

export class Controller implements Screen<ObuSearch> {
  search = $state.raw<ObuSearch>();

  get title(): string {
    return screenTitles.obu;
  }

  async load({ signal }: Visit): Promise<ObuSearch> {
    // Settings that are missing refuse the screen as well, before anything is requested.
    if (App.GlobalWebSettings?.AllowOBUView !== true) throw new NothingToShow('OBU module is not activated.');
    const search = new ObuSearch(signal);
    await search.reloadObuCalender();
    return search;
  }

  enter(_visit: Visit, search: ObuSearch): void {
    this.search = search;
  }
}
