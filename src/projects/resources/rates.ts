import type { Given, RatePrices, RateValues } from './records';

/** What is billed, each by an amount, a price and the company's own costs. */
export const rateLines = {
  Days: { amount: 'DaysInAction', Billing: 'DayPayment', OwnCosts: 'FixedCostDayPayment' },
  Hours: { amount: 'HoursInAction', Billing: 'HourPayment', OwnCosts: 'FixedCostHourPayment' },
  Distance: { amount: 'DistanceInAction', Billing: 'DistancePayment', OwnCosts: 'FixedCostDistancePayment' },
} as const;

type RateLine = (typeof rateLines)[keyof typeof rateLines];
type PriceColumn = 'Billing' | 'OwnCosts';

export const startValues: Readonly<RateValues> = {
  DaysInAction: 1,
  DayPayment: 0,
  FixedCostDayPayment: 0,
  HoursInAction: 1,
  HourPayment: 0,
  FixedCostHourPayment: 0,
  DistanceInAction: 0,
  DistancePayment: 0,
  FixedCostDistancePayment: 0,
};

const names = Object.keys(startValues) as (keyof RateValues)[];

const valuesOf = (valueOf: (name: keyof RateValues) => number | null | undefined) =>
  Object.fromEntries(names.map((name) => [name, valueOf(name)])) as Given<RateValues>;

/** A rate brings its prices, and the amounts start anew. */
export const valuesOfRate = (rate: Given<RatePrices> = {}): Given<RateValues> =>
  valuesOf((name) => rate[name as keyof RatePrices] ?? startValues[name]);

/** What the server has left open stays so. */
export const storedValues = (record: Given<RateValues>): Given<RateValues> =>
  valuesOf((name) => record[name]);

/** An input that has just been emptied counts as 0. */
export const lineTotal = (values: Given<RateValues>, line: RateLine, column: PriceColumn): number =>
  (values[line.amount] ?? 0) * (values[line[column]] ?? 0);

/** For one of the function, whatever its quantity. */
export const sumOf = (values: Given<RateValues>, column: PriceColumn): number =>
  Object.values(rateLines).reduce((sum, line) => sum + lineTotal(values, line, column), 0);
