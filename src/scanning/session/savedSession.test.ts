/*
 * Pins down when a saved session goes on, is simply over or has to be given up first, and which
 * stored texts count as no session.
 */
import { expect, test } from 'vitest';
import { kinds } from '../kinds';
import { compareSessions, newSession, readSavedSession } from './savedSession';

const load = (id: string) => newSession(kinds.loadJob, [id]);
const project = (id: string, ...jobs: number[]) => newSession(kinds.unloadProject, jobs, id);

// For a project, every saved job must still be offered: 7 and 9 are among 7, 8 and 9, but 9 is
// missing from 7 and 8.
test.each([
  ['the same load', load('7'), load('7'), 'same'],
  ['the load of the job that is unloaded', load('7'), newSession(kinds.unloadJob, ['7']), 'over'],
  ['the load of another job', load('8'), load('7'), 'another'],
  ['a job of the project', newSession(kinds.unloadJob, ['7']), project('3', 7), 'another'],
  ['some of the offered jobs', project('3', 7, 9), project('3', 7, 8, 9), 'same'],
  ['a job that is no longer offered', project('3', 7, 9), project('3', 7, 8), 'over'],
  [
    'jobs that nobody has chosen',
    { ...project('3', 7, 8), AwaitsChoice: true as const },
    project('3', 7, 8),
    'over',
  ],
  ['another project', project('4', 10), project('3', 7), 'another'],
])('saved with %s', (_name, saved, opened, relation) => {
  expect(compareSessions(saved, opened)).toBe(relation);
});

// `null` is what `saveSession(null)` leaves behind; the last record is complete but for a
// `LoadTyp` that no kind has.
test.each(['null', '{"IdJobs', '7', '{"IdJobs":["7"]}', JSON.stringify({ ...load('7'), LoadTyp: 9 })])(
  '%s is no saved session',
  (text) => {
    localStorage.setItem('LastLoadSession', text);
    expect(readSavedSession()).toBeUndefined();
  },
);
