/*
 * Checks which rows a card shows for an address, a lead and a contact at several versions. Each
 * row is flattened into one string, so a case reads like the card from top to bottom and a row
 * that is missing, added or moved fails the comparison.
 */
import { expect, test } from 'vitest';
import { importAt } from '../testing/setup';
import type { CardParty } from './card';

/**
 * The angle brackets have to come out unchanged, since the rows hold plain text and not markup.
 */
const place = {
  Street: 'Am <Hafen> 1',
  Street2: 'Tor 3',
  Zip: '20457',
  City: 'Hamburg',
  Country: { IdCountry: 1, Caption: 'Deutschland', IdAddressFormat: 1 },
};
const company = {
  IdAddress: 5,
  IdLead: null,
  Company: 'Bühne & Co',
  Name2: 'Technik',
  ...place,
  Phone: '040 1',
  PhoneCompany: '040 2',
  Mobile: '0170 3',
  Fax: '040 4',
  EMail: 'info@buehne.example',
  WWWAdress: 'buehne.example',
};
/**
 * Without a first name the blank between the names remains, which explains the two blanks in
 * 'Name:  Berg'. The address row stays even when empty, as two empty lines joined by a break.
 */
const lead = { IdLead: 7, Surname: 'Berg', Phone: null, WWWAdress: 'javascript:alert(1)' };
/**
 * The second plus shows that the chat link drops only the first one, while blanks all go: '+49 170
 * 3+4' becomes '491703+4'. The tel link keeps the number as written.
 */
const contact = {
  IdContact: 9,
  IdAddress: 5,
  FirstName: 'Ida',
  Surname: 'Berg',
  Mobile: '+49 170 3+4',
  Email: 'ida@b.example',
};

// The same company at 6.0 loses Name2, Street2, the country and PhoneCompany. At 6.3 the chat row
// is there, but it does not yet open outside.
test.each<[version: string, party: CardParty, rows: string[]]>([
  [
    '6.7',
    { kind: 'address', record: company },
    [
      'Firma: Bühne & Co',
      'Firma Zusatz: Technik',
      'Adresse: Am <Hafen> 1\nTor 3\n20457 Hamburg\nDeutschland',
      'Telefon: 040 1 → tel: 040 1, button',
      'Telefon Firma: 040 2 → tel: 040 2, button',
      'Mobil: 0170 3 → tel: 0170 3',
      'Fax: 040 4',
      'E-Mail: info@buehne.example → mailto: info@buehne.example, button',
      'Web: buehne.example → https://buehne.example',
    ],
  ],
  [
    '6.0',
    { kind: 'address', record: company },
    [
      'Firma: Bühne & Co',
      'Adresse: Am <Hafen> 1\n20457 Hamburg',
      'Telefon: 040 1 → tel: 040 1, button',
      'Mobil: 0170 3 → tel: 0170 3',
      'Fax: 040 4',
      'E-Mail: info@buehne.example → mailto: info@buehne.example, button',
      'Web: buehne.example → https://buehne.example',
    ],
  ],
  [
    '6.7',
    { kind: 'lead', record: lead },
    ['Name:  Berg', 'Adresse: \n', 'Web: javascript:alert(1) → nothing'],
  ],
  [
    '6.7',
    { kind: 'contact', record: contact },
    [
      'Name: Ida Berg',
      'Mobil: +49 170 3+4 → tel: +49 170 3+4, button',
      'WhatsApp: +49 170 3+4 → https://wa.me/491703+4, button, outside',
      'E-Mail: ida@b.example → mailto: ida@b.example, button',
    ],
  ],
  [
    '6.3',
    { kind: 'contact', record: { Mobile: '0170 3' } },
    ['Name:  ', 'Mobil: 0170 3 → tel: 0170 3, button', 'WhatsApp: 0170 3 → https://wa.me/01703, button'],
  ],
])('the card at %s, case %#', async (version, party, expected) => {
  const { cardRowsOf } = await importAt(version, async () => {
    const { App } = await import('../core/app.svelte');
    App.GlobalWebSettings = { LNG: 0, GlobalizeCulture: null };
    return import('./card');
  });
  const rows = cardRowsOf(party).map(({ label, text, way }) => {
    if (!way) return `${label}: ${text}`;
    // The default stands for a web address that was refused: its row keeps the text and has a way,
    // but no href.
    const { href = 'nothing', hasButton, opensOutside } = way;
    return `${label}: ${text} → ${href}${hasButton ? ', button' : ''}${opensOutside ? ', outside' : ''}`;
  });
  expect(rows).toEqual(expected);
});
