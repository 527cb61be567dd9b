/** Raises the ones or the tens of a count without a carry, so that two buttons reach every count from 1 to 99. */
export function barcodeIntAdder(count: number, step: 1 | 10): number {
  const tens = count - (count % 10);
  const next = step === 1 ? tens + ((count + 1) % 10) : (tens + 10) % 100;
  return next || 1;
}

export interface Count {
  readonly Quantity: number;
}

/** The quantity of the next scan. */
export class Counter {
  value = $state(1);
  /** What was taken last, as long as nothing has followed. */
  #taken: Count | undefined;

  add(step: 1 | 10): void {
    this.value = barcodeIntAdder(this.value, step);
    this.#taken = undefined;
  }

  take(): Count {
    this.#taken = { Quantity: this.value };
    this.value = 1;
    return this.#taken;
  }

  /** For a scan that came to nothing. A count that was set or taken since then stays; another counter's is ignored. */
  giveBack(count: Count): void {
    if (count === this.#taken) this.value = count.Quantity;
  }
}
