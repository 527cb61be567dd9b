import { pageMessage } from '../core/pageMessage.svelte';
import { Aborted } from '../core/server/requests';
import { texts } from '../core/language/texts';

const labels = texts({
  lost: [
    'Diese Scans wurden nicht abgeschlossen:',
    'These scans were not completed:',
    "Ces scans n'ont pas été terminés :",
  ],
});

export interface Named {
  /** What the user calls the step, such as its code. Steps without a name are not reported when they are lost. */
  readonly name?: string;
}

export const namesOf = (steps: readonly Named[]): string[] => steps.flatMap(({ name }) => name ?? []);

/** Says on the page which scans have come to nothing. */
export function tellLost(names: readonly string[]): void {
  if (names.length > 0) pageMessage.show(`${labels.lost} ${names.join(', ')}`);
}

/**
 * Works on one step at a time, in the order in which they came: a scanner is faster than the line. No step goes
 * missing in silence: the page names those that were broken off or never begun.
 */
export class Queue<Step extends Named> {
  waiting = $state.raw<readonly Step[]>([]);
  current = $state.raw<Step>();
  readonly #work: (step: Step) => Promise<void>;
  readonly #onidle: (() => void) | undefined;
  #isClosed = false;
  #lost: readonly Step[] = [];
  /** The steps that the running step has taken out with `take`. If it fails, they count as lost too. */
  #taken: Step[] = [];
  #wake: (() => void) | undefined;

  constructor(work: (step: Step) => Promise<void>, onidle?: () => void) {
    this.#work = work;
    this.#onidle = onidle;
  }

  /** The one at work, and those that wait. */
  get steps(): readonly Step[] {
    return this.current ? [this.current, ...this.waiting] : this.waiting;
  }

  add(step: Step, place: 'last' | 'first' = 'last'): void {
    if (this.#isClosed) return this.#tellLost([...this.#lost, step]);
    this.waiting = place === 'last' ? [...this.waiting, step] : [step, ...this.waiting];
    this.#wake?.();
    void this.#workOnNext();
  }

  /** For the step at work, where later ones belong to it: takes out the first that fits, as soon as there is one. */
  async take(fits: (step: Step) => boolean): Promise<Step> {
    while (!this.#isClosed) {
      const index = this.waiting.findIndex(fits);
      const step = this.waiting[index];
      if (step) {
        this.waiting = this.waiting.filter((_, place) => place !== index);
        this.#taken.push(step);
        return step;
      }
      await new Promise<void>((resolve) => (this.#wake = resolve));
    }
    throw new Aborted();
  }

  /** Those that wait are somebody else's from now on. */
  takeAll(): readonly Step[] {
    const { waiting } = this;
    this.waiting = [];
    return waiting;
  }

  /** Nothing more is begun. */
  close(): void {
    this.#isClosed = true;
    this.#tellLost([...this.#lost, ...this.waiting]);
    this.waiting = [];
    this.#wake?.();
  }

  async #workOnNext(): Promise<void> {
    if (this.current || this.#isClosed) return;
    const [step, ...rest] = this.waiting;
    if (!step) return this.#onidle?.();
    this.current = step;
    this.waiting = rest;
    try {
      await this.#work(step);
    } catch (failure) {
      const brokenOff = [step, ...this.#taken];
      // Keeps the order of scanning: these steps came before the waiting ones that `close` has already reported.
      this.#tellLost(this.#isClosed ? [...brokenOff, ...this.#lost] : [...this.#lost, ...brokenOff]);
      throw failure;
    } finally {
      this.current = undefined;
      this.#taken = [];
      void this.#workOnNext();
    }
  }

  #tellLost(steps: readonly Step[]): void {
    this.#lost = steps;
    tellLost(namesOf(steps));
  }
}
