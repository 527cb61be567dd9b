import { phone } from '../platform/phone';

/** Has the phone read one code. A scan that the user cancels calls neither function. */
export async function startScan(
  onscan: (code: string) => unknown,
  onerror: (text: string) => unknown,
): Promise<void> {
  let code: string | null | undefined;
  try {
    code = await phone?.scanBarcode();
  } catch (error) {
    onerror(error instanceof Error ? error.message : String(error));
  }
  if (code) await onscan(code);
}
