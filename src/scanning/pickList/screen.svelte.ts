/*
 * Offers the jobs or projects of one kind of work and leads to the session of the chosen one. Each
 * visit gets its own `Candidates`, whose list is loaded before the screen is entered; later
 * searches load the same list again. A scanned code skips the list: it is looked up and, if it
 * fits the kind, opens the session directly.
 */
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { textOrRethrow, type Reason } from '../../core/server/failures';
import { getData, getDataWait } from '../../core/server/requests';
import { router, type Screen, type Visit } from '../../core/routing/router.svelte';
import { startScan } from '../camera';
import { Choice } from '../choice';
import { checkRightToLoad, kindOf, kinds, pathOfSession, titleOfRoute, type Kind } from '../kinds';
import { lookUp, lookupLabels } from '../lookup';
import type { LoadSelectEntry } from '../records';

export { default as view } from './PickList.svelte';

/** The jobs or projects that one visit offers. */
class Candidates {
  readonly choice = Choice.current;
  searchText = $state('');
  errorMessage = $state.raw<Reason>('');
  readonly list;

  constructor(
    readonly kind: Kind,
    readonly signal: AbortSignal,
  ) {
    // The inner `signal` belongs to a single request and hides the outer one, which lasts as long
    // as the visit.
    this.list = new NewestAnswer((signal) => this.ask(getDataWait, signal), signal);
  }

  /**
   * `get` is a parameter because the first load uses `getData` and later searches use
   * `getDataWait`. The search text is read at the moment of asking, so each request carries the
   * current one.
   */
  ask(get: typeof getData, signal: AbortSignal): Promise<LoadSelectEntry[] | null> {
    const searchtext = this.searchText;
    return this.kind === kinds.unloadProject
      ? get('Load/SelectProject/', { searchtext }, signal)
      : get('Load/SelectJob/', { unload: this.kind.unload, searchtext }, signal);
  }

  search(): Promise<void> {
    this.errorMessage = '';
    return this.list.load();
  }

  readBarcode(): Promise<void> {
    this.errorMessage = '';
    return startScan(
      (code) => this.#open(code),
      (text) => (this.errorMessage = text),
    );
  }

  async #open(code: string): Promise<void> {
    try {
      const lookup = await lookUp(code, this.signal);
      // The table must match as well: a project's code is refused in a list of jobs, since its Id
      // would otherwise be taken for a job's.
      if (lookup.outcome !== 'found') this.errorMessage = lookup.text;
      else if (lookup.object.eTable !== this.kind.table) this.errorMessage = lookupLabels.notAllowed;
      else router.go(pathOfSession(this.kind, lookup.object.Id));
    } catch (failure) {
      this.errorMessage = textOrRethrow(failure);
    }
  }
}

export class Controller implements Screen<Candidates> {
  candidates = $state.raw<Candidates>();
  readonly whenFailed = titleOfRoute;

  get title(): string {
    return titleOfRoute.title;
  }

  async load({ route, signal }: Visit): Promise<Candidates> {
    // Comes first, so that a user without the right causes no request.
    checkRightToLoad();
    const candidates = new Candidates(kindOf(route), signal);
    await candidates.list.load((signal) => candidates.ask(getData, signal));
    return candidates;
  }

  enter(_visit: Visit, candidates: Candidates): void {
    this.candidates = candidates;
    const { choice, kind, list } = candidates;
    // Looks into the list when it is called, so it follows the latest search. A location that the
    // list does not contain has no caption.
    choice.captionOf = (location) =>
      list.answer?.find(({ Id }) => pathOfSession(kind, Id) === location)?.Caption;
  }

  leave(): void {
    this.candidates?.choice.end();
  }
}
