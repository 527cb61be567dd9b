/** Files belong to whoever has chosen them, also when the session ends by itself and that user signs in again. */
import { getAccessToken, userNow } from '../core/session/loginData';
import { onSettings } from '../core/settings';

const waiting: (() => void)[] = [];
onSettings(() => {
  for (const goOn of waiting.splice(0)) goOn();
});

/** Waits for the login of a user whose session has ended. False for one who has gone. */
export async function isAtWork(user: string): Promise<boolean> {
  await Promise.resolve(); // the end of a session is told right before its entries change
  if (userNow() === user && !getAccessToken()) await new Promise<void>((goOn) => waiting.push(goOn));
  return userNow() === user;
}
