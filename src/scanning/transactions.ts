import { e_TransactionStatus } from '../core/enumerations';
import { saveData } from '../core/server/requests';
import type { LoadTransaction, LoadTransactionResponse } from './records';

/**
 * Sends a transaction. The barcode is removed from the answer, which may be sent back as the next request: with it, the
 * server would take that for a new scan.
 */
export async function postTransaction(transaction: LoadTransaction): Promise<LoadTransactionResponse> {
  const stamped = { ...transaction, TimeStamp: new Date(), IsRealTime: true };
  const answer = await saveData<LoadTransactionResponse | null>('Load/Process', stamped, {
    givesUpEarly: true,
  });
  const eTransactionStatus = answer?.eTransactionStatus ?? e_TransactionStatus.ServerError;
  return { ...answer, eTransactionStatus, Barcode: null };
}

/** `Load/Process` refuses by its status. */
export function isRefusal({ eTransactionStatus }: LoadTransactionResponse): boolean {
  return (
    eTransactionStatus === e_TransactionStatus.Stop || eTransactionStatus === e_TransactionStatus.ServerError
  );
}
