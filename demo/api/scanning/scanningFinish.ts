/** The check-out and the check-in. */
import { e_ActivityFlagInfo as Flag } from '../../../src/core/enumerations';
import type { LoadTransaction } from '../../../src/scanning/records';
import type { Data } from '../../data';
import type { Item } from '../../data/items';
import { jobStates, type Job } from '../../data/projects';
import { dateTextOf } from '../../dates';
import { say } from '../../texts';
import { jobsOf, projectOf } from '../projects/projectRights';
import { done, stop, type Verdict } from './scanningAnswers';

/**
 * The chosen value returns as `eActivityFlag` of the check-out or check-in, where `finish` acts on
 * it. The third choice depends on the direction; the others serve both.
 */
export const finishOptions = (unloads: boolean): { Value: number; Caption: string }[] => [
  { Value: Flag.None, Caption: say('Nur wenn vollständig', 'Only if complete', 'Seulement si complet') },
  {
    Value: Flag.FastLoad,
    Caption: say('Rest schnell buchen', 'Book the rest at once', 'Enregistrer le reste'),
  },
  unloads
    ? { Value: Flag.SellMissingItems, Caption: say('Rest verkaufen', 'Sell the rest', 'Vendre le reste') }
    : { Value: Flag.SetFactor2Loaded, Caption: say('Rest streichen', 'Drop the rest', 'Supprimer le reste') },
  {
    Value: Flag.JobForMissingItems,
    Caption: say('Job für fehlende Artikel', 'Job for the missing items', 'Job pour les articles manquants'),
  },
];

/**
 * There are 10,000 ticks to a millisecond, and the number subtracted is the count at the start of
 * 1970. So 621,355,968,000,000,000 gives 1970-01-01, and 864,000,000,000 more gives the next day.
 * The day is that of UTC.
 */
const dayOfTicks = (ticks: number): string =>
  new Date(Math.round((ticks - 621_355_968_000_000_000) / 10_000)).toISOString().slice(0, 10);

/** What is missing goes out, or comes back, on a later day. */
function addJobForMissing(data: Data, job: Job, day: string, unloads: boolean): void {
  const { warehouse, bills } = data;
  const project = projectOf(data, job);
  const DayTimeIn = `${day}T18:00:00`;
  // The number is worked out before the job is added: a project 1007 with three jobs gets
  // `1007-4`. The copy also takes over the job's state, so on a check-in it is still out and can
  // be returned later. On a check-out the return moves only if the new day is later; the texts
  // sort like the dates.
  const later = data.jobs.add({
    ...job,
    Number: `${project.Number}-${jobsOf(data, project).length + 1}`,
    Caption: `${job.Caption}, missing items`,
    ...(unloads
      ? { DayTimeIn }
      : { DayTimeOut: `${day}T08:00:00`, DayTimeIn: DayTimeIn > job.DayTimeIn ? DayTimeIn : job.DayTimeIn }),
  });
  const group = bills.groups.add({ job: later, Caption: 'Missing items' });
  for (const line of warehouse.linesOf([job])) {
    const missing = warehouse.missingOf(line, unloads);
    if (missing > 0) bills.addItem(later, group, line.item as Item, missing);
  }
}

export function finish(data: Data, jobs: Job[], request: LoadTransaction, unloads: boolean): Verdict {
  const { warehouse } = data;
  const flags = request.eActivityFlag ?? 0;
  // The two flags removed here can accompany any choice; what remains is one of the values of
  // `finishOptions`.
  const option = flags & ~(Flag.IncludeDrainStockType | Flag.SetDate);
  const isIncomplete = (job: Job) =>
    warehouse.linesOf([job]).some((line) => warehouse.missingOf(line, unloads) > 0);
  // All jobs are checked before the first is changed, so a refusal leaves nothing half done.
  if (option === Flag.None && jobs.some(isIncomplete)) {
    return stop(
      say(
        'Es fehlen noch Artikel. Bitte wählen Sie, was damit geschehen soll.',
        'Some items are still missing. Please choose what is to be done about them.',
        'Il manque encore des articles. Veuillez choisir ce qu’il faut en faire.',
      ),
    );
  }
  if (option === Flag.JobForMissingItems && typeof request.Additional !== 'number') {
    return stop(say('Das Datum fehlt.', 'The date is missing.', 'La date manque.'));
  }

  const at = dateTextOf(new Date());
  for (const job of jobs) {
    const lines = warehouse.linesOf([job]);
    // Must run before the quantities below are set to what was loaded, since afterwards nothing
    // would be missing any more.
    if (option === Flag.JobForMissingItems && isIncomplete(job)) {
      addJobForMissing(data, job, dayOfTicks(Number(request.Additional)), unloads);
    }
    if (!unloads && option === Flag.FastLoad) warehouse.loadRest(lines);
    // On the way back each loading counts as wholly returned. On the way out the plan shrinks to
    // what was loaded: 7 of 10 leaves 7, while `FastLoad` has loaded the rest just before.
    for (const line of lines) {
      if (unloads) for (const loading of warehouse.loadingsOf(line)) loading.unloaded = loading.loaded;
      else line.Quantity = warehouse.count(line, 'loaded');
    }
    // The return is moved to now only if that is after the departure, so the period can't end
    // before it starts.
    if (unloads && flags & Flag.SetDate && at > job.DayTimeOut) job.DayTimeIn = at;
    job.JobState = unloads ? jobStates.returned : jobStates.out;
    // Put at the front, because the dashboard reads the newest first.
    warehouse.recent.unshift({ at, Action: unloads ? 'In' : 'Out', job });
  }
  return done;
}
