/** The password with which the phone app signs in again by itself. */
import { phone, type PhoneStorage } from '../../platform/phone';
import { App } from '../app.svelte';

/** A phone whose safe place for passwords is out of order still lets its user in and out. */
export async function atSafePlace<Result>(work: (place: PhoneStorage) => Promise<Result>) {
  try {
    return phone && (await work(phone.credentials));
  } catch (error) {
    reportError(error);
    return undefined;
  }
}

export async function rememberPassword(password: string): Promise<void> {
  await atSafePlace((place) => place.set('lastUserPassword', cryptPassword(password)));
}

export async function forgetPassword(): Promise<void> {
  App.GeneratedLocalStorage.removeItem('lastUserPassword');
  await atSafePlace((place) => place.remove('lastUserPassword'));
}

/** Nothing when none was ever stored. Older installations kept it in the app's own storage. */
export async function getRememberedPassword(): Promise<string | undefined> {
  const kept = await atSafePlace((place) => place.get('lastUserPassword'));
  const text = kept ?? App.readLocal('lastUserPassword');
  return text ? decryptPassword(text) : undefined;
}

const passwordOffset = 23;

/** Keeps a password from being read in passing; what protects it is the store that holds it. */
function cryptPassword(password: string): string {
  return Array.from({ length: password.length }, (_, index) =>
    (password.charCodeAt(index) + passwordOffset).toString(16),
  ).join('-');
}

function decryptPassword(text: string): string {
  if (!text) return '';
  return String.fromCharCode(...text.split('-').map((code) => parseInt(code, 16) - passwordOffset));
}
