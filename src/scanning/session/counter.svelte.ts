/** Steps one digit of a count from 1 to 99 and carries nothing, so that two buttons reach every count. */
export function barcodeIntAdder(count: number, step: 1 | 10): number {
  const tens = count - (count % 10);
  const next = step === 1 ? tens + ((count + 1) % 10) : (tens + 10) % 100;
  return next || 1;
}

export interface Count {
  readonly Quantity: number;
  /** For a scan that came to nothing. A count that was set or taken since then stays. */
  giveBack(): void;
}

/** The quantity of the next scan. */
export class Counter {
  value = $state(1);
  #changes = 0;

  add(step: 1 | 10): void {
    this.value = barcodeIntAdder(this.value, step);
    this.#changes++;
  }

  take(): Count {
    const Quantity = this.value;
    const change = ++this.#changes;
    this.value = 1;
    return {
      Quantity,
      giveBack: () => {
        if (this.#changes === change) this.value = Quantity;
      },
    };
  }
}
