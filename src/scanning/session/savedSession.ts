import { parseJson } from '../../common/json';
import { compareArrays } from '../../common/values';
import { App } from '../../core/app.svelte';
import { kinds, pathOfSession, type Kind } from '../kinds';
import type { JobId } from '../records';

/** The one session that a device remembers. */
export interface LastLoadSession {
  DisplayMode: number;
  ShowItems: number;
  /** The open transport container, 0 for none. */
  IdFlighCase: number;
  IdJobs: readonly JobId[];
  LoadTyp: number;
  /** 0 in the session of one job. */
  IdProject: string | number;
  /** What the list called the job or project in which it was chosen. */
  Caption?: string | undefined;
  /** The jobs are all that the project offers, since the user has not chosen yet. */
  AwaitsChoice?: true;
}

const key = 'LastLoadSession';

const kindOfSaved = (LoadTyp: unknown): Kind | undefined =>
  Object.values(kinds).find((kind) => kind.LoadTyp === LoadTyp);

function isRecord(value: unknown): value is LastLoadSession {
  const { DisplayMode, ShowItems, IdFlighCase, IdJobs, LoadTyp } = (value ?? {}) as Partial<LastLoadSession>;
  return (
    [DisplayMode, ShowItems, IdFlighCase].every(Number.isInteger) &&
    Array.isArray(IdJobs) &&
    IdJobs.length > 0 &&
    kindOfSaved(LoadTyp) !== undefined
  );
}

export function readSavedSession(): LastLoadSession | undefined {
  const value = parseJson(App.readLocal(key));
  return isRecord(value) ? value : undefined;
}

export function saveSession(record: LastLoadSession | null): void {
  App.GeneratedLocalStorage.setItem(key, JSON.stringify(record));
}

export function newSession(kind: Kind, IdJobs: readonly JobId[], IdProject: string | 0 = 0): LastLoadSession {
  return { DisplayMode: 0, ShowItems: 0, IdFlighCase: 0, IdJobs, LoadTyp: kind.LoadTyp, IdProject };
}

/**
 * What the saved session is to the one that is being opened: the `same`, which goes on; one that is `over`, such as
 * the load of the job that is now unloaded; or `another`, which the user has to give up first.
 */
export function compareSessions(
  saved: LastLoadSession,
  opened: LastLoadSession,
): 'same' | 'over' | 'another' {
  if (String(saved.IdProject) !== String(opened.IdProject)) return 'another';
  if (opened.LoadTyp === kinds.unloadProject.LoadTyp) {
    return !saved.AwaitsChoice && saved.IdJobs.every((id) => opened.IdJobs.includes(id)) ? 'same' : 'over';
  }
  if (!compareArrays(saved.IdJobs, opened.IdJobs)) return 'another';
  return saved.LoadTyp === opened.LoadTyp ? 'same' : 'over';
}

export function pathOfSaved({ LoadTyp, IdJobs, IdProject }: LastLoadSession): string {
  const kind = kindOfSaved(LoadTyp) ?? kinds.loadJob;
  return pathOfSession(kind, (kind === kinds.unloadProject ? IdProject : IdJobs[0]) ?? '');
}
