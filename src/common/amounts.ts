import { App } from '../core/app.svelte';
import { convertToCurrencyString } from '../core/language/culture';

type Unit = string | null | undefined;

/** With two decimals and the currency's symbol, or a percent sign, behind it; nothing for a missing amount. */
export function amountText(amount: number | null | undefined, unit: Unit): string {
  const number = convertToCurrencyString(amount);
  return number && unit ? `${number} ${unit}` : number;
}

/** The name of a column or field whose amounts stand without their symbol. */
export const withCurrency = (label: string, symbol: Unit): string =>
  symbol ? `${label} (${symbol})` : label;

/** Of the currency in which the user enters amounts that belong to no job. */
export const userCurrencySymbol = (): string =>
  App.CurrenciesPlotter.get(App.GlobalWebSettings?.IdCurrencyUser ?? 0)?.Symbol ?? '';
