/** Rounded as the server keeps money. */
export const cents = (amount: number): number => Math.round(amount * 100) / 100;
