import { accounts, type Account } from '../users';

export interface Data {
  accounts: Account[];
}

/** A fresh copy of everything that the server holds. */
export function makeData(): Data {
  return { accounts: structuredClone(accounts) };
}
