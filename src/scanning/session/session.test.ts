/** The answers that the demonstration server never gives. */
import { expect, onTestFinished, test, vi } from 'vitest';
import { e_GuiMessageOptionAction as Action, e_TransactionStatus as Status } from '../../core/enumerations';
import { pageMessage } from '../../core/pageMessage.svelte';
import { getDataWait, RequestFailure, saveData } from '../../core/server/requests';
import { BusyDeviceDialog } from '../dialogs/busyDevice.svelte';
import { ContainerContentDialog } from '../dialogs/containerContent.svelte';
import { FinishDialog } from '../dialogs/finish.svelte';
import { LinkedScanDialog } from '../dialogs/linkedScan.svelte';
import { kinds, type Kind } from '../kinds';
import { Question } from '../question';
import type { LoadTransaction, LoadTransactionResponse } from '../records';
import { newSession } from './savedSession';
import { LoadSession } from './session.svelte';

// Only the two functions that reach the server are stubs. The rest of the module stays real, so
// that `RequestFailure` is the same class here and in the code under test.
vi.mock(import('../../core/server/requests'), async (original) => ({
  ...(await original()),
  getDataWait: vi.fn(),
  saveData: vi.fn(),
}));

const status = (eTransactionStatus: number, ...actions: number[]): LoadTransactionResponse => ({
  eTransactionStatus,
  Message: { Message: 'Well?', Options: actions.map((Action) => ({ Caption: '', Action })) },
});
const ok = { eTransactionStatus: Status.Ok };

/** A session whose server gives these answers, and then "Ok". Every dialog's request gets `form`. */
function open(kind: Kind, answers: (LoadTransactionResponse | Error)[], form: object = {}) {
  // Holds every body in the order of sending, including those whose answer is an error, because
  // the push comes before the answer is chosen.
  const sent: LoadTransaction[] = [];
  vi.mocked(saveData).mockImplementation((_path, body) => {
    sent.push(body as LoadTransaction);
    const answer = answers.shift() ?? ok;
    return answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer);
  });
  // One `form` serves every path but 'Load/List', so a test that opens a dialog must pass whatever
  // fields that dialog reads.
  vi.mocked(getDataWait).mockImplementation((path) => Promise.resolve(path === 'Load/List' ? [] : form));
  const session = new LoadSession(kind, newSession(kind, ['7']));
  // Registered here rather than at the end of each test, so that the session is closed even when
  // an expectation fails.
  onTestFinished(() => session.close());
  // Waits for the block to be of the given class and resolves to the block itself, since
  // `waitUntil` returns the truthy value. The `never[]` parameters let classes with any
  // constructor arguments be passed.
  const shown = <Block>(Kind: abstract new (...values: never[]) => Block) =>
    vi.waitUntil(() => session.block instanceof Kind && session.block, { interval: 1 }) as Promise<Block>;
  return {
    ...{ session, sent, shown },
    /** Presses the first option that leads anywhere. */
    async answer(): Promise<string | null> {
      const question = await shown(Question);
      // Without a suitable option the question ends with `NaN`, which equals no action. That is
      // how a conflict without options comes to be cancelled.
      question.end(question.options.find(({ leadsOn }) => leadsOn)?.Action ?? NaN);
      // Without this wait a second `answer()` could catch the question that has just been ended.
      await vi.waitUntil(() => session.block !== question, { interval: 1 });
      return question.message.Message;
    },
    isThrough: () => vi.waitUntil(() => session.queue.steps.length === 0, { interval: 1 }),
  };
}

// Each first answer must end the code without another request. `OperationHours` has a reaction for
// unloading only, so in this load it is treated as unexpected.
test.each([
  ['a status that a load does not know', status(Status.OperationHours), 'Well?'],
  [
    'an error without a message',
    { eTransactionStatus: Status.ServerError },
    'An error occurred. Error not defined.',
  ],
  ['a refusal without "Ok"', status(Status.Stop, Action.Retry), 'Well?'],
  ['a conflict without options', status(Status.StockItemStockConflict), 'Well?'],
])('%s is told, books nothing, and the next code follows', async (_name, first, text) => {
  const { session, sent, answer, isThrough } = open(kinds.loadJob, [first]);
  // Both codes are in before the first is answered, so B shows that a told failure does not hold
  // up the queue.
  session.scan('A');
  session.scan('B');
  expect(await answer()).toBe(text);
  await isThrough();
  expect(sent.map(({ Barcode }) => Barcode)).toEqual(['A', 'B']);
});

// The numbers are the transaction types in the order of sending. In the last row the scan (1)
// meets a busy device, its unload (2) meets a stock conflict, "Yes" sends the transfer (12), the
// unload is repeated (2), and only then is the scan booked again (1). In the first two rows the
// unload fails, so nothing follows it.
test.each([
  ['an error', status(Status.ServerError, Action.Ok), [1, 2]],
  ['linked items', status(Status.ChildsMustBeScanned), [1, 2]],
  ['a service that is declined', status(Status.NeedServiceUnload, Action.No), [1, 2, 1]],
  ['a transfer', status(Status.StockItemStockConflict, Action.Yes), [1, 2, 12, 2, 1]],
])(
  'a busy device whose unload meets %s is loaded only once it is unloaded',
  async (_name, unloaded, types) => {
    const { session, sent, shown, answer, isThrough } = open(kinds.loadJob, [
      status(Status.StockItemBusy),
      unloaded,
    ]);
    session.scan('A');
    const dialog = await shown(BusyDeviceDialog);
    dialog.way = 'unloadFromOtherJob';
    // Pressed twice at once, the dialog may send a single unload: the expected types have no
    // second 2 directly after the first.
    await Promise.all([dialog.complete(), dialog.complete()]);
    await answer();
    await isThrough();
    expect(sent.map(({ eTransactionType }) => eTransactionType)).toEqual(types);
  },
);

// The scan gets `parent` as its answer and the request after "finalize" gets the refusal. A third
// request would be the row of `List`, booked although its parent was not.
test('the rows of a parent that is refused are not booked', async () => {
  const parent = { ...status(Status.ChildsMustBeScanned), IdStockItem: 5 };
  const List = [{ IdStockType: 1, IdStockItem: 0, Quantity: 1, Processed: 1, CountItems: 0 }];
  const { session, sent, shown, answer, isThrough } = open(kinds.loadJob, [parent, status(Status.Stop)], {
    List,
  });
  session.scan('A');
  (await shown(LinkedScanDialog)).press('finalize');
  await answer();
  await isThrough();
  expect(sent).toHaveLength(2);
});

// The table must hold `ok` itself, because the test compares by identity to tell whether a
// question has to be answered.
test.each([
  [ok, 33],
  [status(Status.Stop), 0],
])('reassigning that is answered %o leaves the container %i open', async (reassigned, container) => {
  const filled = { ...status(Status.FlightcaseContent), IdStockItem: 5, IdStockItem2Job: 33 };
  const { session, sent, shown, answer, isThrough } = open(kinds.unloadJob, [filled, reassigned]);
  session.scan('A');
  await (await shown(ContainerContentDialog)).reassign();
  if (reassigned !== ok) await answer();
  await isThrough();
  // The first request is the scan, the second the reassigning. The container 33 comes from
  // `IdStockItem2Job` of the first answer.
  expect(sent[1]).toMatchObject({ eTransactionType: 15, IdStockItem2JobCase: 33, Additional: 'CLEAR' });
  expect(session.idStockItemFlighcase).toBe(container);
});

test('the finish dialog waits for the codes, opens once, and the page tells what the end has left undone', async () => {
  const finished = { eTransactionStatus: Status.Finished };
  // A, B and C each get "Finished". The failure is left for the fourth request, which the
  // completed dialog sends.
  const answers = [finished, finished, finished, new RequestFailure(500, 'Printer')];
  const { session, sent, shown, isThrough } = open(kinds.loadJob, answers);
  session.scan('A');
  session.scan('B');
  const offered = await shown(FinishDialog);
  // Both codes have been sent by the time the dialog shows, although the answer to A already
  // offered the end.
  expect(sent).toHaveLength(2);
  offered.cancel();
  session.scan('C');
  await isThrough();

  session.showFinishedDialog();
  const dialog = await shown(FinishDialog);
  // Leaving breaks the dialog's step off, which only the page's own handler may notice.
  vi.spyOn(session, 'leaveFor').mockImplementation(() => session.queue.close());
  // Scanned while the dialog is open, this code has to wait. It is never sent and turns up in the
  // page's message instead.
  session.scan('Late');
  dialog.input.prints = true;
  await dialog.completeFinishDialog();
  await expect.poll(() => pageMessage.text).toMatch(/Late Lieferschein drucken: .*Printer/);
  // The last request has no barcode, so its type is listed in place of one.
  expect(sent.map(({ Barcode, eTransactionType }) => Barcode ?? eTransactionType)).toEqual([
    'A',
    'B',
    'C',
    7,
  ]);
  dialog.end();
});
