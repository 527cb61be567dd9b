/** The ways to reach somebody, as links that call, write or visit. */

import { toWebLink } from '../common/links/webLinks';
import { texts } from '../core/language/texts';
import { isThere, joinNames, linkTarget, streetLines, type Address } from './address';
import { labels as shared } from './labels';
import type { OptionalText } from './records';

/** One way to reach somebody, as a row that opens its link. */
export interface ActionButton {
  Caption: string;
  PostCaption: string;
  icon: 'phone' | 'mail' | 'link';
  /** Undefined if the web address is not valid. */
  Href: string | undefined;
}

const labels = texts({
  CompanyMobile: ['Mobile'],
  WWWAdress: ['Webseite', 'Web page', 'Site web'],
});

/** What calls a number, writes to a mail address or visits a web address. Undefined if the web address is not valid. */
export function wayLink(icon: ActionButton['icon'], value: OptionalText): string | undefined {
  if (icon === 'link') return toWebLink(value) ?? undefined;
  return `${icon === 'phone' ? 'tel' : 'mailto'}: ${linkTarget(value ?? '')}`;
}

function actionButtons(
  ...entries: [caption: string, value: OptionalText, icon: ActionButton['icon']][]
): ActionButton[] {
  return entries.flatMap(([Caption, PostCaption, icon]) =>
    isThere(PostCaption) ? { Caption, PostCaption, icon, Href: wayLink(icon, PostCaption) } : [],
  );
}

/** What shows of somebody who is assigned to a job: the address, its first contact, and buttons to call, write or visit each. */
export function MergeAddressContact<Record extends Address>(address: Record) {
  const contact = address.PrimaryContact;
  return {
    ...address,
    /** Lines of plain text. */
    MergedAdress: streetLines(address).join('\n'),
    actionButtonsAddress: actionButtons(
      [shared.Phone, address.Phone, 'phone'],
      [labels.CompanyMobile, address.Mobile, 'phone'],
      [shared.PhoneCompany, address.PhoneCompany, 'phone'],
      [shared.EMail, address.EMail, 'mail'],
      [labels.WWWAdress, address.WWWAdress, 'link'],
    ),
    ...(contact && {
      MergedContactPerson: joinNames(contact.FirstName, contact.Surname),
      actionButtonsContact: actionButtons(
        [shared.Phone, contact.Phone, 'phone'],
        [shared.Mobile, contact.Mobile, 'phone'],
        [shared.Email, contact.Email, 'mail'],
      ),
    }),
  };
}
