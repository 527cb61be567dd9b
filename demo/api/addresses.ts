/*
 * Keeps an address book of addresses, their contacts and leads, and answers lists, details and the
 * lead form from it. The first list request builds all rows in readBook; later ones filter the
 * same rows by version, query and user. Saving a lead drops the book, so the next list builds it
 * anew. The rights in tabsOf and mayView are shared with the module behind the detail tabs, which
 * keeps both in agreement.
 */
import type { AddressListEntry, LeadFormData, LeadSaveRequest } from '../../src/addresses/records';
import { e_Table } from '../../src/core/enumerations';
import type { Right } from '../../src/core/records';
import { found, saved, type Call, type Feature } from '../feature';
import {
  countries,
  countryOf,
  crmCategories,
  crmCategoryOf,
  industries,
  industryOf,
  type Address,
  type Lead,
} from '../data/addresses';
import { searchOf } from '../search';
import { say } from '../texts';
import { withUserFilter } from './userFilters';
import type { User } from '../users';

/** One row of the address book, in both styles at once. */
interface Row {
  owner: Address | Lead;
  entry: Pick<AddressListEntry, 'Id' | 'IdT' | 'IdAddress'>;
  columns: Pick<AddressListEntry, 'Number' | 'Company' | 'FirstName' | 'LastName' | 'City'>;
  captions: Pick<AddressListEntry, 'Caption' | 'PreCaption' | 'PostCaption'>;
  /** What a search looks at. */
  text: string;
}

type Names = { FirstName?: string | null | undefined; Surname?: string | null | undefined };

/**
 * Empty and missing parts are dropped before joining, so no stray separator appears: a comma with
 * 'Nord' and '' gives just 'Nord'.
 */
const join = (mark: string, ...parts: (string | null | undefined)[]): string =>
  parts.filter(Boolean).join(mark);

function rowOf(entry: Row['entry'], owner: Address | Lead, person: Names, isPerson: boolean): Row {
  // The number belongs to the address itself. Contacts are marked by isPerson and leads have no
  // IdAddress, so both get an empty text.
  const Number = 'IdAddress' in owner && !isPerson ? String(owner.Number) : '';
  const { Company = '', Zip, City = '' } = owner;
  const { FirstName = '', Surname: LastName = '' } = person;
  const name = join(' ', FirstName, LastName);
  const town = join(' ', Zip, City);
  // The caption is the company, or the name for a contact or an owner without a company. A contact
  // of Nord in 20095 Hamburg has its name as caption and 'Nord, 20095 Hamburg' after it. The
  // search text is in lower case and also covers the number and the town.
  return {
    owner,
    entry,
    columns: { Number, Company, FirstName, LastName, City },
    captions:
      isPerson || !Company
        ? { Caption: name, PreCaption: '', PostCaption: join(', ', Company, town) }
        : { Caption: Company, PreCaption: '', PostCaption: join(', ', name, town) },
    text: [Number, Company, name, town].join(' ').toLowerCase(),
  };
}

/** Staff have no company: there the address is the person. */
function addressRows(address: Address): Row[] {
  const { IdAddress, Company, PrimaryContact, Contacts } = address;
  if (!Company)
    return [rowOf({ IdT: e_Table.TableAddress, Id: IdAddress }, address, PrimaryContact ?? {}, false)];
  // The row of the company gets an empty person, so its caption is followed by the town alone. The
  // contacts carry IdAddress in addition to their own id, which ties them to the company.
  return [
    rowOf({ IdT: e_Table.TableAddress, Id: IdAddress }, address, {}, false),
    ...Contacts.map((contact) =>
      rowOf({ IdT: e_Table.TableContact, Id: contact.IdContact, IdAddress }, address, contact, true),
    ),
  ];
}

const { compare } = new Intl.Collator('de');

/**
 * The same object is spread into the details and consulted by ownerOf before a tab is served, so
 * what the client is told and what the server allows cannot drift apart.
 */
export const tabsOf = ({ user: { AllowActivityView = false, IszvUser = false }, since }: Call) => ({
  AllowActivitiesView: AllowActivityView,
  AllowTimelineView: IszvUser,
  AllowCRMView: IszvUser,
  AllowCRMDashboard: since('6.5') ? IszvUser : undefined,
});

/** Up to 6.4 the CRM data have a path of their own. */
const detailsOf = (owner: Address | Lead, call: Call) => ({
  ...owner,
  ...tabsOf(call),
  CRMExtension: call.since('6.5') ? owner.CRMExtension : undefined,
});

/** The address book has a right of its own; projects and activities need addresses too. */
export const readers: Right[] = ['AllowMDAddressView', 'AllowProjectView', 'AllowActivityEdit'];

/** People from outside see their own company only. */
export const mayView = (owner: Address | Lead, { IszvUser, IdAddress }: User): boolean =>
  IszvUser === true || ('IdAddress' in owner && owner.IdAddress === IdAddress);

/** The address book, its records, and the form for leads. */
export const addresses: Feature = ({ get, post, data }) => {
  /** In the order of their names, contacts below their company. Sorted again once something has changed. */
  let book: Row[] | undefined;

  function readBook(): Row[] {
    // Each owner becomes a group of rows of its own. Sorting the groups by the caption of their
    // first row and flattening them afterwards keeps contacts directly below their company;
    // sorting single rows would scatter them.
    const owners = [...data.addresses.values(), ...data.leads.values()].map((owner) =>
      'IdLead' in owner
        ? [rowOf({ IdT: e_Table.TableLead, Id: owner.IdLead }, owner, owner, false)]
        : addressRows(owner),
    );
    const nameOf = ([row]: Row[]): string => row?.captions.Caption ?? '';
    return owners.sort((one, other) => compare(nameOf(one), nameOf(other))).flat();
  }

  get(
    'Addresses/List',
    ({ query, user, since }) => {
      const isFound = searchOf(query);
      // Leads have to be asked for, whereas contacts are shown unless the query says 0.
      const hasLeads = since('6.2') && query.get('showleads') === '1';
      const hasContacts = query.get('showcontacts') !== '0';
      // A missing or non-numeric id turns into 0 or NaN, and both mean no filter. The filter is
      // given addresses alone, so leads drop out once one is set. Contacts stay with their
      // address, because their rows hold the address as owner.
      const filtered = Number(query.get('iduserfilter'))
        ? new Set<unknown>(withUserFilter(e_Table.TableAddress, [...data.addresses.values()], query))
        : undefined;
      book ??= readBook();
      return book
        .filter(
          ({ entry: { IdT }, owner, text }) =>
            (hasLeads || IdT !== e_Table.TableLead) &&
            (hasContacts || IdT !== e_Table.TableContact) &&
            mayView(owner, user) &&
            (filtered?.has(owner) ?? true) &&
            isFound(text),
        )
        .map(({ entry, columns, captions }) => ({
          ...entry,
          ...(query.get('style') === '1' ? columns : captions),
        }));
    },
    readers,
  );

  get(
    'Addresses/Details/:id',
    (call) => {
      const { id, query, user } = call;
      const address = found(data.addresses.get(id), (owner) => mayView(owner, user));
      const asked = Number(query.get('idcontact'));
      // Yields 1 for the contact asked for and 0 for the others, so the difference moves that one
      // to the front. With contacts 7, 8, 9 and 8 asked for, the order is 8, 7, 9. The sort is
      // stable and toSorted returns a copy, so the stored contacts keep their order.
      const isAsked = ({ IdContact }: { IdContact: number }): number => Number(IdContact === asked);
      return {
        ...detailsOf(address, call),
        Contacts: address.Contacts.toSorted((one, other) => isAsked(other) - isAsked(one)),
      };
    },
    readers,
  );

  get(
    'Leads/Details/:id',
    (call) => {
      // For people from outside mayView fails on any lead, since it looks for an IdAddress, which
      // leads lack.
      const lead = found(data.leads.get(call.id), (owner) => mayView(owner, call.user));
      return detailsOf(lead, call);
    },
    readers,
    '6.2',
  );

  get(
    'Leads/GetFormData',
    (): LeadFormData => ({
      SalutationSelection: [
        { IdSalutation: 1, Caption: say('Frau', 'Ms', 'Madame') },
        { IdSalutation: 2, Caption: say('Herr', 'Mr', 'Monsieur') },
      ],
      CountrySelection: Object.values(countries),
      IndustrySelection: industries.map((_, index) => industryOf(index)),
      CRMCategorySelection: crmCategories.map((_, index) => crmCategoryOf(index)),
    }),
    'AllowLeadEdit',
    '6.5',
  );

  post<LeadSaveRequest>(
    'Leads/Save',
    ({ body, refuse }) => {
      // The selections and the extension are taken out because they are rebuilt below. What
      // remains in head goes into the lead as it came.
      const { IdLead, Country, Industry, CRMCategory, CRMExtension, ...head } = body;
      const errors: Record<string, string> = {};
      if (!head.Company && !head.Surname) {
        errors['Company'] = say(
          'Firma oder Name fehlt.',
          'Enter a company or a name.',
          'Société ou nom manquant.',
        );
      }
      if (head.EMail && !head.EMail.includes('@')) {
        errors['EMail'] = say(
          'Keine E-Mail-Adresse.',
          'This is not an e-mail address.',
          'Adresse e-mail non valide.',
        );
      }
      // Both checks run before this point, so the form can mark all faulty fields at once. Nothing
      // has been changed yet.
      if (Object.keys(errors).length > 0) return refuse(errors);

      const before = IdLead === undefined ? undefined : found(data.leads.get(IdLead));
      const { ProjectsPerYear, Employees, ...extension } = CRMExtension;
      // An existing extension keeps its id. A new one is numbered from the count of leads before
      // the addition: with 12 leads it gets 900012.
      const idExtension = before?.CRMExtension?.ID ?? 900_000 + data.leads.size;
      // The ids of industries and categories count from one, the lookups from zero, so id 3 reads
      // position 2. An empty selection passes through untouched. In the extension the stored
      // values come first, then the sent ones, then the ids, so the request cannot replace the
      // ids.
      const lead = {
        ...head,
        Country: Country && countryOf(Country.IdCountry),
        Industry: Industry && industryOf(Industry.IdIndustry - 1),
        CRMCategory: CRMCategory && crmCategoryOf(CRMCategory.IdCRMCategory - 1),
        CRMExtension: {
          ...before?.CRMExtension,
          ...extension,
          IdCRMExtension: idExtension,
          ID: idExtension,
          ProjectsPerYear: Number(ProjectsPerYear),
          Employees: Number(Employees),
        },
      };
      // The rows hold captions and search texts made from the old values, so the list would go on
      // showing the former name if the book were kept.
      book = undefined;
      // An existing lead is changed in place. Activities refer to the lead object itself and are
      // matched by identity, so a new object would lose them.
      return saved((before ? Object.assign(before, lead) : data.leads.add(lead)).IdLead);
    },
    'AllowLeadEdit',
    '6.5',
  );
};
