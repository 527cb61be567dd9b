/** The demonstration data lie around today, so a test that might run into tomorrow waits for it. */
import { setTimeout } from 'node:timers/promises';
import { beforeEach } from 'vitest';

const margin = 60_000;

beforeEach(async () => {
  const left = new Date().setHours(24, 0, 0, 0) - Date.now();
  if (left < margin) await setTimeout(left + 100);
}, 2 * margin);
