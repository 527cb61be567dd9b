import { downloadFile } from '../../../common/links/webLinks';
import { App } from '../../../core/app.svelte';
import type { JobDetails } from '../../records';
import { rules } from '../rules';

/** The page on which a job's delivery note is signed. Undefined unless the job names a web address or a path. */
export function signatureAddressOf({
  DeliveryNoteSignUrl,
}: Pick<JobDetails, 'DeliveryNoteSignUrl'>): string | undefined {
  const address = DeliveryNoteSignUrl?.trim() ?? '';
  if (!(App.isMobileApp ? rules.phoneAppHasSignature : rules.hasSignature)) return undefined;
  // The phone app's page is not loaded from the server, so there a path needs the server's address in front.
  if (address.startsWith('/')) return App.isMobileApp ? `${App.AccessServer}${address}` : address;
  return /^https?:\/\//i.test(address) ? address : undefined;
}

export function openDeliveryNoteSignature(address: string): void {
  if (App.isMobileApp) downloadFile(address);
  else location.assign(address);
}
