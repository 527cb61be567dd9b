import { commonLabels } from '../common/labels';
import { terms } from '../common/terms';
import { isNullString } from '../common/values';
import { texts } from '../core/language/texts';
import { byVersion } from '../core/versions';
import type { IconName } from '../ui';
import { wayLink, type ActionButton } from './actionButtons';
import { streetLines } from './address';
import { labels as shared } from './labels';
import type { AddressDetails, ContactDetails, LeadDetails, OptionalText } from './records';

const rules = byVersion({
  '6.0': { showsName2: false, showsCountry: false, showsMoreNumbers: false, opensChatOutside: false },
  '6.3': { showsMoreNumbers: true },
  '6.5': { showsName2: true, showsCountry: true },
  '6.7': { opensChatOutside: true },
});

const labels = texts({
  LabelWhatsApp: ['WhatsApp'],
});

/** The chat service opens a chat with the number that stands behind its address. */
const chatAddress = 'https://wa.me';

/** The record alone does not tell its kind: a contact may carry the id of its address, an address that of a lead. */
export type CardParty =
  | { kind: 'address'; record: AddressDetails }
  | { kind: 'lead'; record: LeadDetails }
  /** Without a record the card stays empty: the address has no contact. */
  | { kind: 'contact'; record: Partial<ContactDetails> | null | undefined };

interface CardRow {
  label: string;
  /** Lines of plain text. */
  text: string;
  /** Only for what calls, writes to or visits the party. */
  way?: Way;
}

interface Way {
  /** Undefined if the web address is not valid. */
  href: string | undefined;
  icon: IconName;
  /** The small layout has buttons for the most used ways, and leaves out the others. */
  hasButton: boolean;
  opensOutside?: boolean;
}

function row(label: string, text: OptionalText, way?: Way): CardRow | undefined {
  return isNullString(text) ? undefined : { label, text: text ?? '', ...(way && { way }) };
}

const linked = (label: string, text: OptionalText, icon: ActionButton['icon'], hasButton = true) =>
  row(label, text, { href: wayLink(icon, text), icon, hasButton });

const chat = (number: OptionalText) =>
  row(labels.LabelWhatsApp, number, {
    href: `${chatAddress}/${number?.replace('+', '').replaceAll(' ', '')}`,
    icon: 'message',
    hasButton: true,
    opensOutside: rules.opensChatOutside,
  });

/** Always there, so that a card without a name does not look as if it were still loading. */
const name = ({ FirstName, Surname }: LeadDetails | Partial<ContactDetails>): CardRow => ({
  label: commonLabels.LabelName,
  text: `${FirstName ?? ''} ${Surname ?? ''}`,
});

function place(party: AddressDetails | LeadDetails): CardRow {
  const country = rules.showsCountry && party.Country ? [party.Country.Caption] : [];
  return { label: commonLabels.LabelAddress, text: [...streetLines(party), ...country].join('\n') };
}

function companyRows(record: AddressDetails | LeadDetails, person?: CardRow): (CardRow | undefined)[] {
  return [
    row(terms.LabelCompany, record.Company),
    rules.showsName2 ? row(shared.LabelCompanyName2, record.Name2) : undefined,
    person,
    place(record),
    linked(shared.Phone, record.Phone, 'phone'),
    rules.showsMoreNumbers ? linked(shared.PhoneCompany, record.PhoneCompany, 'phone') : undefined,
    linked(shared.Mobile, record.Mobile, 'phone', false),
    row(shared.Fax, record.Fax),
    linked(shared.EMail, record.EMail, 'mail'),
    linked(shared.LabelWeb, record.WWWAdress, 'link', false),
  ];
}

function contactRows(record: Partial<ContactDetails>): (CardRow | undefined)[] {
  return [
    name(record),
    linked(shared.Phone, record.Phone, 'phone'),
    linked(shared.Mobile, record.Mobile, 'phone'),
    rules.showsMoreNumbers ? chat(record.Mobile) : undefined,
    linked(shared.Email, record.Email, 'mail'),
  ];
}

/** What a card says of somebody, from top to bottom. */
export function cardRowsOf({ kind, record }: CardParty): CardRow[] {
  const rows =
    kind === 'contact'
      ? contactRows(record ?? {})
      : companyRows(record, kind === 'lead' ? name(record) : undefined);
  return rows.filter((entry) => entry !== undefined);
}
