import { App } from '../core/app.svelte';
import { convertToCurrencyString } from '../core/language/culture';

type Unit = string | null | undefined;

/**
 * An amount with two decimals, followed by its currency symbol or percent sign. A missing amount gives an empty text.
 */
export function amountText(amount: number | null | undefined, unit: Unit): string {
  const number = convertToCurrencyString(amount);
  return number && unit ? `${number} ${unit}` : number;
}

/** Adds the currency to the label of a column or field, such as "Price (€)", so that its amounts need no symbol. */
export const withCurrency = (label: string, symbol: Unit): string =>
  symbol ? `${label} (${symbol})` : label;

/** The symbol of the user's own currency, which applies to amounts that belong to no job. */
export const userCurrencySymbol = (): string =>
  App.CurrenciesPlotter.get(App.GlobalWebSettings?.IdCurrencyUser ?? 0)?.Symbol ?? '';
