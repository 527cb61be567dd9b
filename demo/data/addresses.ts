/*
 * Invents the address book: staff, customers with their contacts, and leads. Small builders draw a
 * town, a company, a street and phone numbers from fixed lists, and two makers put the parts
 * together into tables. The country of the town steers names, streets, company forms and dialling
 * codes, so it is drawn first and passed along. Mail and web addresses are derived from the
 * finished names and end in the reserved domain "example".
 */
import type { AddressDetails, ContactDetails, Country, LeadDetails } from '../../src/addresses/records';
import { found } from '../feature';
import { say } from '../texts';
import type { Random } from './random';
import { Table, type Stored } from './table';

/**
 * In the records made here, PrimaryContact is the first of Contacts, or null when there are none.
 */
export type Address = Stored<AddressDetails> & { Contacts: ContactDetails[] };
export type Lead = Stored<LeadDetails>;

/**
 * The check with satisfies keeps the exact keys, so countries.gb is known to exist. The towns use
 * the first three; the other two serve the customers abroad.
 */
export const countries = {
  de: { IdCountry: 1, Caption: say('Deutschland', 'Germany', 'Allemagne'), IdAddressFormat: 1 },
  fr: { IdCountry: 2, Caption: say('Frankreich', 'France', 'France'), IdAddressFormat: 1 },
  ch: { IdCountry: 3, Caption: say('Schweiz', 'Switzerland', 'Suisse'), IdAddressFormat: 1 },
  gb: {
    IdCountry: 4,
    Caption: say('Vereinigtes Königreich', 'United Kingdom', 'Royaume-Uni'),
    IdAddressFormat: 2,
  },
  us: { IdCountry: 5, Caption: say('Vereinigte Staaten', 'United States', 'États-Unis'), IdAddressFormat: 3 },
} satisfies Record<string, Country>;

/**
 * The order matters: the businesses below name an industry by its index, and its id is that index
 * plus 1.
 */
export const industries = [
  say('Theater und Konzerte', 'Theatre and concerts', 'Théâtre et concerts'),
  say('Messen', 'Trade fairs', 'Salons'),
  say('Hotels und Gaststätten', 'Hotels and restaurants', 'Hôtels et restaurants'),
  say('Industrie', 'Industry', 'Industrie'),
  say('Öffentliche Hand', 'Public sector', 'Secteur public'),
];
/**
 * Also used by index: 0 and 1 for customers, 2 and 3 for staff, 0 for leads.
 */
export const crmCategories = [
  say('Kunde', 'Customer', 'Client'),
  say('Lieferant', 'Supplier', 'Fournisseur'),
  say('Mitarbeiter', 'Staff', 'Personnel'),
  say('Freier Mitarbeiter', 'Freelancer', 'Indépendant'),
  say('Partner', 'Partner', 'Partenaire'),
];

/**
 * The country is limited to the three for which streets, businesses and dialling codes exist.
 */
interface Town {
  name: string;
  zip: string;
  country: 'de' | 'fr' | 'ch';
}

/** Places that no map shows, so that no customer here is somebody's real one. */
const towns: Town[] = [
  { name: 'Rebstetten', zip: '79411', country: 'de' },
  { name: 'Tannweiler', zip: '79872', country: 'de' },
  { name: 'Kaltenbrunn', zip: '77749', country: 'de' },
  { name: 'Mühlhofen', zip: '79365', country: 'de' },
  { name: 'Oberwiesen', zip: '79263', country: 'de' },
  { name: 'Schönau am Rain', zip: '77966', country: 'de' },
  { name: 'Breitenfeld', zip: '78126', country: 'de' },
  { name: 'Hochdorf', zip: '79108', country: 'de' },
  { name: 'Valbrune', zip: '68150', country: 'fr' },
  { name: 'Montrieux', zip: '68470', country: 'fr' },
  { name: 'Saint-Aubry', zip: '67140', country: 'fr' },
  { name: 'Bellerive-sur-Ill', zip: '67230', country: 'fr' },
  { name: 'Rheinwil', zip: '4133', country: 'ch' },
  { name: 'Aarstetten', zip: '4450', country: 'ch' },
  { name: 'Birsmatt', zip: '4153', country: 'ch' },
];

/**
 * Each name is a single word, since the lists are split at spaces and addStaff splits a full name
 * the same way. The first names alternate between women and men, from which makeLeads derives the
 * salutation, so a new name has to keep the turns.
 */
const people = {
  german: {
    first:
      'Lena Paul Sophie Lukas Katrin Markus Julia Stefan Nina Florian Birgit Matthias Sabine Tobias Eva Dominik'.split(
        ' ',
      ),
    last: 'Vogt Maier Schneider Baumann Huber Ziegler Fischer Weber Schäfer Kern Bühler Metzger Hauser Winterhalter Göppert Rombach Disch Ganter Faller Zähringer'.split(
      ' ',
    ),
  },
  french: {
    first: 'Camille Luc Élodie Antoine Chloé Hugo Inès Mathieu Pauline Rémy Sylvie Thibault'.split(' '),
    last: 'Muller Schmitt Lambert Moreau Girard Fournier Klein Roussel Wagner Marchand Gauthier Perrin'.split(
      ' ',
    ),
  },
};

const streets = {
  de: [
    'Bahnhofstraße',
    'Hauptstraße',
    'Schwarzwaldstraße',
    'Am Mühlbach',
    'Rheinstraße',
    'Industriestraße',
    'Kirchgasse',
  ],
  ch: ['Rheingasse', 'Bahnhofstrasse', 'Industriestrasse', 'Kirchweg', 'Mühlenberg'],
  fr: ['rue de la Gare', 'rue des Vignes', 'avenue du Rhin', 'place du Marché', 'rue de l’Église'],
};

/**
 * Receives the name of a town and two surnames, and uses what it needs. The number is an index
 * into industries, counted from 0.
 */
type Business = (town: string, name: string, partner: string) => [company: string, industry: number];

/**
 * Forms that use the town alone give a single name for each town, so they are the likeliest to
 * repeat; company draws again when that happens.
 */
const businesses: Record<Town['country'], Business[]> = {
  de: [
    (town) => [`Stadttheater ${town}`, 0],
    (_, name) => [`${name} Konzerte GmbH`, 0],
    (town) => [`Messe ${town} GmbH`, 1],
    (_, name) => [`${name} Messebau GmbH`, 1],
    (town) => [`Kongresshaus ${town}`, 1],
    (town, name) => [`Hotel ${name}, ${town}`, 2],
    (_, name) => [`Weingut ${name}`, 2],
    (_, name) => [`${name} Maschinenbau AG`, 3],
    (_, name) => [`${name} & Söhne KG`, 3],
    (town) => [`Stadt ${town}, Kulturamt`, 4],
    (town) => [`Musikverein ${town} e. V.`, 4],
    (_, name) => [`${name}-Gymnasium`, 4],
    (_, name, partner) => [`${name} & ${partner} Eventagentur`, 1],
    (_, name, partner) => [`${name} ${partner} Architekten`, 3],
    (_, name, partner) => [`Kanzlei ${name} & ${partner}`, 3],
  ],
  ch: [
    (town) => [`Kulturhaus ${town}`, 0],
    (_, name) => [`${name} Events AG`, 1],
    (_, name) => [`Restaurant ${name}`, 2],
    (_, name) => [`${name} Pharma AG`, 3],
    (town) => [`Gemeinde ${town}`, 4],
    (_, name, partner) => [`${name} & ${partner} Treuhand`, 3],
  ],
  fr: [
    (town) => [`Théâtre municipal de ${town}`, 0],
    (_, name) => [`${name} Productions`, 0],
    (town) => [`Parc des expositions de ${town}`, 1],
    (_, name) => [`Domaine ${name}`, 2],
    (town, name) => [`Hôtel ${name}, ${town}`, 2],
    (_, name) => [`${name} Industrie SARL`, 3],
    (town) => [`Ville de ${town}`, 4],
    (_, name, partner) => [`${name} & ${partner} Traiteurs`, 2],
    (_, name, partner) => [`Cabinet ${name} ${partner}`, 3],
  ],
};

const positions = [
  'Managing director',
  'Event manager',
  'Technical director',
  'Purchasing',
  'Stage manager',
  'Secretary',
];

/** Numbers that belong to nobody. */
function phone({ country }: Town, random: Random, mobile = false): string {
  // Two draws of two digits each. With 42 and 17, a French mobile number reads "+33 6 555 42 17".
  const rest = `555 ${random.between(10, 99)} ${random.between(10, 99)}`;
  return (
    {
      de: mobile ? '+49 170 ' : '+49 761 ',
      fr: mobile ? '+33 6 ' : '+33 3 ',
      ch: mobile ? '+41 79 ' : '+41 61 ',
    }[country] + rest
  );
}

/** The part of a mail or web address that a name becomes; most names come again and again. */
function plain(name: string): string {
  let text = plainNames.get(name);
  if (text === undefined) {
    // NFD parts a letter from its accent, and the next step drops the accent with all other signs.
    // "Kern & Söhne KG" loses its "&", which leaves two spaces in a row; these become one hyphen,
    // giving "kern-sohne-kg". A letter that has no such parts, like "ß", vanishes.
    text = name
      .normalize('NFD')
      .replace(/[^\w -]/g, '')
      .toLowerCase()
      .replace(/ +/g, '-');
    plainNames.set(name, text);
  }
  return text;
}
/**
 * Stands below the function that uses it, which works because nothing calls plain while this
 * module is loading.
 */
const plainNames = new Map<string, string>();

/**
 * French addresses put the number first, as in "12 rue de la Gare", the others last, as in
 * "Kirchgasse 12".
 */
function place(town: Town, random: Random): Pick<Address, 'Street' | 'Zip' | 'City' | 'Country'> {
  const street = random.pick(streets[town.country]);
  const number = random.between(1, 120);
  return {
    Street: town.country === 'fr' ? `${number} ${street}` : `${street} ${number}`,
    Zip: town.zip,
    City: town.name,
    Country: countries[town.country],
  };
}

/**
 * Searches by id, since the keys of countries are letters and records carry the number.
 */
export const countryOf = (id: number): Country =>
  found(Object.values(countries).find(({ IdCountry }) => IdCountry === id));

/**
 * Turns an index from 0 into an id from 1, so index 2 has the ID 3.
 */
const captionOf = (captions: string[], index: number): { ID: number; Caption: string } => ({
  ID: index + 1,
  Caption: found(captions[index]),
});
/**
 * The same number appears as IdIndustry and as ID.
 */
export const industryOf = (index: number): NonNullable<Address['Industry']> => ({
  IdIndustry: index + 1,
  ...captionOf(industries, index),
});
export const crmCategoryOf = (index: number): NonNullable<Address['CRMCategory']> => ({
  IdCRMCategory: index + 1,
  ...captionOf(crmCategories, index),
});

const crew = ['Sound engineer', 'Light technician', 'Stagehand', 'Rigger', 'Driver', 'Video technician'];

/** The company's own people: first those who have a name for the demonstration. */
function addStaff(addresses: Table<Address, 'IdAddress'>, named: string[], random: Random): void {
  // Together 28 first names and 32 surnames. The second round starts at index 28 with the first
  // first name again and, being shifted by one, with the surname at 29 instead of 28.
  const first = [...people.german.first, ...people.french.first];
  const last = [...people.german.last, ...people.french.last];
  for (let index = 0; index < 120; index++) {
    // The first eight towns are the German ones, so all staff live there. A town of another
    // country put among them would change that.
    const town = towns[index % 8] as Town;
    // One list is shifted by one after each round, so that every pair of names comes up once.
    const name = `${first[index % first.length]} ${last[(index + Math.floor(index / first.length)) % last.length]}`;
    // A given name takes the place of the generated one. Only its first two words count, and a
    // single word leaves the surname empty.
    const [FirstName = '', Surname = ''] = (named[index] ?? name).split(' ');
    // The ids run from 1 to 120, below those of the customers' contacts, which begin at 1001.
    const contact: ContactDetails = {
      IdContact: index + 1,
      FirstName,
      Surname,
      Mobile: phone(town, random, true),
      Email: `${plain(FirstName)}.${plain(Surname)}@dreiland.example`,
    };
    // The first 60 become employees and the rest freelancers. PrimaryContact and the one entry of
    // Contacts are the same object, so a change to one shows in the other.
    addresses.add({
      Number: String(10001 + index),
      Company: '',
      ...place(town, random),
      Mobile: contact.Mobile,
      EMail: contact.Email,
      Department: index < named.length ? 'Office' : 'Crew',
      Position: index < named.length ? 'Project manager' : crew[index % crew.length],
      CRMCategory: crmCategoryOf(index < 60 ? 2 : 3),
      PrimaryContact: contact,
      Contacts: [contact],
    });
  }
}

/** Another one than those taken, as long as a few tries find one. */
function company({ name, country }: Town, taken: Set<string>, random: Random): ReturnType<Business> {
  const { last } = people[country === 'fr' ? 'french' : 'german'];
  // The loop ends at the fifth try at the latest, and then accepts even a name that is taken.
  // Without that limit it could run forever once the names of a town are used up.
  for (let tries = 1; ; tries++) {
    // This local found hides the imported function of the same name. The two surnames are drawn
    // apart and may be equal.
    const found = random.pick(businesses[country])(name, random.pick(last), random.pick(last));
    if (taken.has(found[0]) && tries < 5) continue;
    taken.add(found[0]);
    return found;
  }
}

/** Two customers whose countries write a place in an order of their own, by their ids. */
const abroad: Record<number, Partial<Address>> = {
  1999: {
    Company: 'Thornwick Touring Ltd',
    Street: '14 Mill Lane',
    Street2: 'Unit 3',
    City: 'Thornwick',
    County: 'Kent',
    Zip: 'TN99 4ZZ',
    Country: countries.gb,
    Phone: '+44 1632 960 214',
    EMail: 'info@thornwick.example',
    WWWAdress: 'www.thornwick.example',
  },
  2000: {
    Company: 'Pine Hollow Productions Inc.',
    Street: '820 Harbor Road',
    City: 'Pine Hollow',
    State: 'OR',
    Zip: '97999',
    Country: countries.us,
    Phone: '+1 503 555 0142',
    EMail: 'info@pine-hollow.example',
    WWWAdress: 'www.pine-hollow.example',
  },
};

/**
 * The staff go in first, then 1000 customers for each unit of scale.
 */
export function makeAddresses(named: string[], scale: number, random: Random): Table<Address, 'IdAddress'> {
  const addresses = new Table<Address, 'IdAddress'>('IdAddress');
  addStaff(addresses, named, random);
  const taken = new Set<string>();
  // Raised before each use, so the first contact of a customer gets 1001, well above the staff's.
  let idContact = 1000;
  for (let index = 0; index < 1000 * scale; index++) {
    const town = random.pick(towns);
    const { first, last } = people[town.country === 'fr' ? 'french' : 'german'];
    // Not constant, because the first customer is renamed below.
    let [Company, industry] = company(town, taken, random);
    // A draw of 0 leaves the company without contacts, and its PrimaryContact is then null.
    const names = Array.from({ length: random.pick([0, 1, 1, 2, 3]) }, () => [
      random.pick(first),
      random.pick(last),
    ]);
    // The user from outside works for the first customer.
    if (index === 0) {
      // Has to happen before the domain is derived, so that web and mail addresses follow the new
      // name: "sommer-events-gmbh.example".
      [Company, industry] = ['Sommer Events GmbH', 0];
      // Put in front, so that she becomes the primary contact and gets the contact id 1001.
      names.unshift(['Olivia', 'Sommer']);
    }
    const domain = `${plain(Company)}.example`;
    const Contacts = names.map(([FirstName = '', Surname = '']): ContactDetails => ({
      IdContact: ++idContact,
      FirstName,
      Surname,
      Phone: phone(town, random),
      Mobile: random.next() < 0.7 ? phone(town, random, true) : null,
      Email: `${plain(FirstName)}.${plain(Surname)}@${domain}`,
    }));
    // Drawn ahead of the record because two fields need it: 30 employees mean an income of 30 *
    // 110,000 = 3,300,000.
    const employees = random.pick([4, 12, 30, 85, 240, 1200]);
    // The first customer is given the id 1001 outright, which leaves room below for the staff. For
    // the others the second argument is undefined and the table sets the id.
    addresses.add(
      {
        Number: String(20001 + index),
        Company,
        Name2: random.next() < 0.1 ? 'Accounting' : null,
        ...place(town, random),
        Phone: phone(town, random),
        EMail: `info@${domain}`,
        WWWAdress: `https://www.${domain}`,
        Comment:
          random.next() < 0.2
            ? 'Deliveries through the yard, before nine.\nAsk for the key at the gate.'
            : null,
        Industry: industryOf(industry),
        CRMCategory: crmCategoryOf(random.next() < 0.9 ? 0 : 1),
        CRMExtension: {
          IdCRMExtension: index + 1,
          ID: index + 1,
          CRMState: random.pick(['Active', 'Active', 'New', 'Dormant']),
          ContactMethod: random.pick(['Phone', 'E-mail']),
          ProjectsPerYear: random.between(1, 12),
          BudgetPerYear: random.between(2, 90) * 1000,
          Employees: employees,
          Income: employees * 110_000,
        },
        PrimaryContact: Contacts[0] ?? null,
        Contacts,
      },
      index === 0 ? 1001 : undefined,
    );
  }
  for (const [id, address] of Object.entries(abroad)) {
    // Overwrites a generated customer in place; fields not listed, such as the industry, stay. The
    // contacts are cleared because their names and mail addresses belonged to the replaced
    // company. If the table is too small to have the id, the values land in an object that is
    // thrown away.
    Object.assign(addresses.get(Number(id)) ?? {}, address, { PrimaryContact: null, Contacts: [] });
  }
  return addresses;
}

export function makeLeads(scale: number, random: Random): Table<Lead, 'IdLead'> {
  const leads = new Table<Lead, 'IdLead'>('IdLead');
  // A set of its own, so a lead may bear the name of a customer.
  const taken = new Set<string>();
  for (let index = 0; index < 30 * scale; index++) {
    const town = random.pick(towns);
    const { first, last } = people[town.country === 'fr' ? 'french' : 'german'];
    const [Company, industry] = company(town, taken, random);
    // Drawn from the lists of the town's country, which the salutation relies on: it looks up the
    // position in the same list. "Lena" at index 0 gets 1, "Paul" at index 1 gets 2.
    const [FirstName, Surname] = [random.pick(first), random.pick(last)];
    // The first names are those of women and men in turns.
    const IdSalutation = 1 + (first.indexOf(FirstName) % 2);
    // Every fourth lead, at index 3, 7, 11 and so on, has no extension. The ids of the others
    // start at 900,000, apart from those of the customers, which count from 1.
    leads.add({
      Company,
      Salutation: { IdSalutation, ID: IdSalutation },
      FirstName,
      Surname,
      ...place(town, random),
      Phone: phone(town, random),
      Mobile: phone(town, random, true),
      EMail: `${plain(FirstName)}.${plain(Surname)}@${plain(Company)}.example`,
      Position: random.pick(positions),
      Comment: 'Met at the spring trade fair.',
      Industry: industryOf(industry),
      CRMCategory: crmCategoryOf(0),
      // Leads that were typed in a hurry have none.
      CRMExtension:
        index % 4 === 3
          ? null
          : {
              IdCRMExtension: 900_000 + index,
              ID: 900_000 + index,
              CRMState: 'New',
              ContactMethod: 'Phone',
              NextBigThing: random.pick([
                'Anniversary of the company',
                'New concert hall',
                'Open-air season',
              ]),
              Source: random.pick(['Trade fair', 'Website', 'Recommendation']),
              ProjectsPerYear: random.between(1, 6),
              BudgetPerYear: random.between(5, 60) * 1000,
              Employees: random.between(3, 200),
              Income: random.between(1, 40) * 250_000,
            },
    });
  }
  return leads;
}
