import type { AddressDetails, CardParty, ContactDetails, LeadDetails, Party } from '../addresses';
import { isNullString } from '../common/values';
import type { LayoutContext } from '../views';

/** Whom the location names, with the record that the server has for it. */
export type Subject =
  { kind: 'address' | 'contact'; record: AddressDetails } | { kind: 'lead'; record: LeadDetails };

/**
 * The contact to show. If the location names one that the server doesn't have, the main contact is not shown instead.
 */
export function contactOf({ kind, record }: Subject): ContactDetails | null {
  if (kind === 'lead') return null;
  return (kind === 'contact' ? record.Contacts?.[0] : record.PrimaryContact) ?? null;
}

/** The first card shows the lead or the address; for a contact it shows the contact's address. */
export const companyCardOf = ({ kind, record }: Subject): CardParty =>
  kind === 'lead' ? { kind, record } : { kind: 'address', record };

export const contactCardOf = (subject: Subject): CardParty => ({
  kind: 'contact',
  record: contactOf(subject),
});

const joined = (...parts: unknown[]) => parts.filter((part) => !isNullString(part)).join(' ');

/** Number and company, or the person's name where there is no company. A lead has no number. */
export function captionOf(subject: Subject): string {
  const { kind, record } = subject;
  const person = kind === 'lead' ? record : contactOf(subject);
  const name = joined(record.Company) || joined(person?.FirstName, person?.Surname);
  return kind === 'lead' ? name : joined(record.Number, name);
}

/** Whom a new activity concerns: nobody for a contact that is missing. */
export function partyOf(subject: Subject): Party | undefined {
  const { kind, record } = subject;
  if (kind === 'lead') return { Address: null, Contact: null, Lead: record };
  if (kind === 'address') return { Address: record, Contact: null, Lead: null };
  const Contact = contactOf(subject);
  return Contact ? { Address: record, Contact, Lead: null } : undefined;
}

/** What the dashboard's views are narrowed to. */
export function layoutContextOf(subject: Subject): LayoutContext {
  const { kind, record } = subject;
  if (kind === 'lead') return { idl: record.IdLead };
  const contact = kind === 'contact' && contactOf(subject);
  return { ida: record.IdAddress, ...(contact && { idc: contact.IdContact }) };
}

/** A contact has no lists of its own, and shows those of its address. */
export function pathOf({ kind, record }: Subject, what: 'TimeLine' | 'ActivityList' | 'CRMDetails'): string {
  return kind === 'lead' ? `Leads/${what}/${record.IdLead}` : `Addresses/${what}/${record.IdAddress}`;
}
