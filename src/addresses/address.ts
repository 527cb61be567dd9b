import { isNullString } from '../common/values';
import { texts } from '../core/language/texts';
import { byVersion } from '../core/versions';
import { labels } from './labels';
import type { AddressDetails, ContactDetails, Country, LeadDetails, OptionalText } from './records';

/** A place as the records of addresses and leads have it. Only the format of its country matters here. */
type Place = Pick<AddressDetails, 'Street' | 'Street2' | 'Zip' | 'City' | 'County' | 'State'> & {
  Country?: Pick<Country, 'IdAddressFormat'> | null;
};
type Contact = Omit<ContactDetails, 'IdContact'>;
export type Address = Place &
  Omit<AddressDetails, 'IdAddress' | 'Country' | 'PrimaryContact'> & { PrimaryContact?: Contact | null };
type Lead = Place & Omit<LeadDetails, 'IdLead' | 'Country'>;

/** A line of an address block; one that tells how to reach somebody has its link. */
interface Line {
  text: string;
  href?: string;
}

const rules = byVersion({
  '6.0': { hasShortBlock: true, showsStreet2: false },
  '6.5': { hasShortBlock: false },
  '6.6': { showsStreet2: true },
});

/** These include their colons. Only the German ones have a blank behind it. */
const shortLabels = texts({
  Phone: ['Tel. Nr.: ', 'Phone:'],
  Fax: ['Fax: ', 'Fax:'],
  Email: ['E-Mail: ', 'E-Mail:'],
  EMail: ['E-Mail: ', 'E-Mail:'],
  Mobile: ['Mobile: ', 'Mobile:'],
  PhonePrivate: ['Tel. Privat: ', 'Phone Private:'],
});

type Way = keyof typeof shortLabels;

export const isThere = (text: OptionalText): text is string => !isNullString(text);
export const joinNames = (...names: OptionalText[]) => names.filter(isThere).join(' ');
const formatOf = (place: Place) => place.Country?.IdAddressFormat ?? 0;

/** Town and postcode in the order of the country. A missing part is left out together with its separator. */
export function getAddressFormatString(format: number | null | undefined, place: Place): string {
  const join = (mark: string, parts: OptionalText[], last: OptionalText) =>
    [...parts.filter(isThere).map((part) => part + mark), isThere(last) ? last : ''].join('');
  if (format === 2) return join(',', [place.City, place.County], place.Zip);
  if (format === 3) return join(' ', [place.City, place.State], place.Zip);
  return join(' ', [place.Zip], place.City);
}

export function streetLines(place: Place): string[] {
  const second = rules.showsStreet2 && isThere(place.Street2) ? [place.Street2] : [];
  return [place.Street ?? '', ...second, getAddressFormatString(formatOf(place), place)];
}

const schemes: Partial<Record<Way, string>> = {
  Phone: 'tel',
  Mobile: 'tel',
  PhonePrivate: 'tel',
  Email: 'mailto',
  EMail: 'mailto',
};

/** A number or a mail address within a link, to which it can add no further recipients. */
export const linkTarget = (way: string) => way.replace(/[%?&#]/g, encodeURIComponent);

/** One line for each way to reach somebody that the record knows. */
function wayLines<Known extends Way>(record: { [Field in Known]?: OptionalText }, ...ways: Known[]): Line[] {
  return ways.flatMap((way) => {
    const value: OptionalText = record[way];
    if (!isThere(value)) return [];
    const text = rules.hasShortBlock ? shortLabels[way] + value : `${labels[way]}: ${value}`;
    return schemes[way] ? { text, href: `${schemes[way]}:${linkTarget(value)}` } : { text };
  });
}

const plainLines = (...texts: OptionalText[]): Line[] => texts.map((text) => ({ text: text ?? '' }));

/**
 * The address block: company, person, street, town and how to reach them. The person is the given contact or else
 * the address's first one. Without an address it is the block of the lead.
 */
export function ConvertAdress(
  address: Address | null | undefined,
  contact?: Contact | null,
  lead?: Lead | null,
): Line[] {
  if (rules.hasShortBlock) return address ? shortBlock(address, contact) : [];
  if (!address) return lead ? block(lead, lead.Surname, wayLines(lead, 'Phone', 'Mobile', 'EMail')) : [];
  const person = contact ?? address.PrimaryContact;
  if (!person) return block(address, '', wayLines(address, 'Phone', 'Fax', 'EMail'));
  const name = joinNames(person.FirstName, person.MiddleName, person.Surname);
  return block(address, name, wayLines(person, 'Phone', 'Mobile', 'PhonePrivate', 'Fax', 'Email'));
}

function block(owner: Address | Lead, name: OptionalText, ways: Line[]): Line[] {
  const company = [owner.Company ?? '', ...(isThere(owner.Name2) ? [owner.Name2] : [])];
  // A missing name leaves its line empty.
  const head = formatOf(owner) === 2 ? [name, ...company] : [...company, name];
  return [...plainLines(...head, ...streetLines(owner)), ...ways];
}

function shortBlock(address: Address, contact: Contact | null | undefined): Line[] {
  const person = contact ? [joinNames(contact.FirstName, contact.MiddleName, contact.Surname)] : [];
  const ways = contact
    ? wayLines(contact, 'Phone', 'Fax', 'Email', 'Mobile', 'PhonePrivate')
    : wayLines(address, 'Phone', 'Fax', 'EMail');
  return [...plainLines(address.Company, ...person, '', ...streetLines(address)), ...ways];
}
