/** Links to websites, mail addresses and telephone numbers. */
import { phone } from '../../platform/phone';

/** Makes a link of a web address that somebody has typed. Returns null if it is empty or has another scheme. */
export function toWebLink(address: string | null | undefined): string | null {
  const typed = address?.trim() ?? '';
  if (/^https?:\/\//i.test(typed)) return typed;
  // A colon before a port belongs to a host, any other one to a scheme.
  const isOther = /^[a-z][a-z\d+.-]*:(?!\d)/i.test(typed);
  return !typed || isOther ? null : `https://${typed.replace(/^\/+/, '')}`;
}

/** As `toWebLink`, but a mail address or telephone number may be meant too. */
export function toLink(address: string | null | undefined): string | null {
  const typed = address?.trim() ?? '';
  if (/^(mailto|tel):/i.test(typed)) return typed;
  return /^[^\s:/@]+@[^\s:/@]+$/.test(typed) ? `mailto:${typed}` : toWebLink(typed);
}

/** Opens an address outside the client: a phone's own browser, or a new window. */
export function downloadFile(address: string): void {
  const { protocol, href } = new URL(address, location.href);
  if (!['http:', 'https:'].includes(protocol))
    throw new Error(`Only web addresses can be opened, not ${protocol}`);
  if (phone) phone.openBrowser(href, { target: '_system' });
  else window.open(href, '_system', 'noopener,noreferrer');
}
