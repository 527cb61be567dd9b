/**
 * Rounds to so many decimals, which also removes the noise of binary arithmetic: 1 - 0.07 is 0.9299999999999999.
 * Adding 0 turns -0, which would be written with its sign, into 0.
 */
export const roundTo = (number: number, digits: number): number => Number(number.toFixed(digits)) + 0;
