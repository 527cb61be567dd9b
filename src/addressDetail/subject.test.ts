/*
 * Checks how a subject turns into its caption, the contact to show, the party of a new activity
 * and the ids that narrow a dashboard. Both tables build their cases from the same three records
 * and vary them by spreading, so no case changes what another one sees.
 */
import { expect, test } from 'vitest';
import { captionOf, contactOf, layoutContextOf, partyOf, type Subject } from './subject';

const main = { IdContact: 7, FirstName: 'Eva', Surname: 'Kern' };
const named = { IdContact: 8, FirstName: null, Surname: 'Vogt' };
/**
 * The first of Contacts differs from PrimaryContact, so taking the wrong one shows: kind 'address'
 * has to give Eva Kern, kind 'contact' has to give Vogt.
 */
const address = {
  IdAddress: 5,
  Number: 20005,
  Company: 'Bühne & Co',
  PrimaryContact: main,
  Contacts: [named, main],
};
const lead = { IdLead: 3, FirstName: 'Luc', Surname: 'Klein' };

test.each<[Subject, string]>([
  [{ kind: 'address', record: address }, '20005 Bühne & Co'],
  [{ kind: 'address', record: { ...address, Company: 'null' } }, '20005 Eva Kern'],
  [{ kind: 'contact', record: { ...address, Company: '' } }, '20005 Vogt'],
  [{ kind: 'address', record: { IdAddress: 5, Company: 'Bühne & Co' } }, 'Bühne & Co'],
  [{ kind: 'address', record: { IdAddress: 5, Company: null } }, ''],
  [{ kind: 'lead', record: lead }, 'Luc Klein'],
  [{ kind: 'lead', record: { ...lead, Company: 'Domaine Klein' } }, 'Domaine Klein'],
])('the caption of case %# names what there is, and nothing that is missing', (subject, caption) => {
  expect(captionOf(subject)).toBe(caption);
});

test.each<[Subject, object | null, object | undefined, object]>([
  [{ kind: 'address', record: address }, main, { Address: address, Contact: null, Lead: null }, { ida: 5 }],
  [
    { kind: 'contact', record: address },
    named,
    { Address: address, Contact: named, Lead: null },
    { ida: 5, idc: 8 },
  ],
  [{ kind: 'contact', record: { ...address, Contacts: [] } }, null, undefined, { ida: 5 }],
  [{ kind: 'lead', record: lead }, null, { Address: null, Contact: null, Lead: lead }, { idl: 3 }],
])(
  'the main contact only shows, and only for the address itself (case %#)',
  (subject, contact, party, context) => {
    // The strict comparison also tells an absent key from an undefined one, so a contact that is
    // missing must leave idc out of the context altogether.
    expect([contactOf(subject), partyOf(subject), layoutContextOf(subject)]).toStrictEqual([
      contact,
      party,
      context,
    ]);
  },
);
