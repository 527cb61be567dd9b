import { phone } from '../../platform/phone';
import { isSameDate } from './dates';

// As the browser tells it of a page that it had frozen.
phone?.onResume(() => dispatchEvent(new Event('resume')));

/**
 * For a screen that shows today, since the phone app and desktop programs keep a page open over the night. Calls `refresh`
 * on a new day, and when the app is back in the foreground, with the day that was today until then.
 */
export function followToday(end: AbortSignal, refresh: (lastToday: Date) => unknown): void {
  let today = new Date();
  function look(event?: Event): void {
    const lastToday = today;
    today = new Date();
    if (event?.type === 'resume' || !isSameDate(today, lastToday)) refresh(lastToday);
  }
  // A timer until midnight would come late by as long as the device has slept, and so may this one: the first press
  // looks too, before it reaches a button.
  const timer = setInterval(look, 30_000);
  end.addEventListener('abort', () => clearInterval(timer));
  for (const event of ['resume', 'visibilitychange', 'pointerdown', 'keydown']) {
    addEventListener(event, look, { capture: true, signal: end });
  }
}
