/*
 * Checks how address records become text and links under different server versions and languages.
 * Tests get their functions through addressesAt, which sets up version and language before the
 * modules load, and then compare plain lines, link targets or buttons. The large table covers
 * whole address blocks; the tests after it look at links, the postal line and the address card one
 * by one.
 */
import { expect, test } from 'vitest';
import { importAt } from '../testing/setup';

async function addressesAt(version: string, LNG: number) {
  return importAt(version, async () => {
    // The address module calls byVersion and texts while it is being evaluated, so the settings
    // are filled in before it is imported. The expected texts show 0 as German, 1 as English and 2
    // as French.
    const { App } = await import('../core/app.svelte');
    App.GlobalWebSettings = { LNG, GlobalizeCulture: null };
    return import('./address');
  });
}

const company = {
  Company: 'Muster GmbH',
  Street: 'Hauptstraße 1',
  Zip: '12345',
  City: 'Musterstadt',
  Phone: '0100 1234',
};
const anna = { FirstName: 'Anna', Surname: 'Berg', Mobile: '0100 4711' };
/**
 * Format 2 puts the person above the company and joins the town line with commas. Street2 shows at
 * 6.7 but not at 6.5, as that rule starts with 6.6.
 */
const stage = {
  Company: 'Stage Ltd',
  Name2: 'Events',
  Street: '1 High Street',
  Street2: 'Rear entrance',
  City: 'London',
  County: 'Greater London',
  Zip: 'SW1A 1AA',
  Country: { IdAddressFormat: 2 },
  Phone: '020 1234 5555',
};
const lead = {
  Company: 'Acme Inc',
  Surname: 'Miller',
  Street: '5 Main St',
  City: 'Springfield',
  State: 'IL',
  Zip: '12345',
  Country: { IdAddressFormat: 3 },
  Phone: '555 0100',
};

// Each case holds a title, the version, the language, the arguments for ConvertAdress in their
// order, and the expected lines. Where a contact is used, its numbers replace those of the
// address: with anna the company's Phone is gone and her Mobile shows.
test.each([
  [
    'the contact stands in for the address',
    '6.7',
    0,
    [company, anna],
    ['Muster GmbH', 'Anna Berg', 'Hauptstraße 1', '12345 Musterstadt', 'Mobil: 0100 4711'],
  ],
  [
    'a British address puts the person first, here nobody',
    '6.7',
    1,
    [stage],
    [
      '',
      'Stage Ltd',
      'Events',
      '1 High Street',
      'Rear entrance',
      'London,Greater London,SW1A 1AA',
      'Phone: 020 1234 5555',
    ],
  ],
  [
    'the first contact of the address',
    '6.5',
    1,
    [{ ...stage, PrimaryContact: anna }],
    [
      'Anna Berg',
      'Stage Ltd',
      'Events',
      '1 High Street',
      'London,Greater London,SW1A 1AA',
      'Mobile Phone: 0100 4711',
    ],
  ],
  [
    'a lead',
    '6.7',
    1,
    [null, null, lead],
    ['Acme Inc', 'Miller', '5 Main St', 'Springfield IL 12345', 'Phone: 555 0100'],
  ],
  [
    'an older server',
    '6.4',
    1,
    [company, anna],
    ['Muster GmbH', 'Anna Berg', '', 'Hauptstraße 1', '12345 Musterstadt', 'Mobile:0100 4711'],
  ],
  [
    'an older server, without a contact',
    '6.4',
    0,
    [company],
    ['Muster GmbH', '', 'Hauptstraße 1', '12345 Musterstadt', 'Tel. Nr.: 0100 1234'],
  ],
  ['nobody', '6.7', 0, [null, anna], []],
] as const)('address block: %s', async (_, version, language, records, lines) => {
  const { ConvertAdress } = await addressesAt(version, language);
  // Records that a case leaves out are undefined here. Without an address only a lead can fill the
  // block, so the last case stays empty although it passes a contact.
  const [address, contact, ofLead] = records;
  const block = ConvertAdress(address, contact, ofLead);
  expect(block.map(({ text }) => text)).toEqual(lines);
});

test('the lines with a number or a mail address call and write, but for the fax', async () => {
  const { ConvertAdress } = await addressesAt('6.7', 1);
  const ways = { Phone: '0100 1234', Fax: '0100 1235', EMail: 'info@muster.example' };
  // The ways to reach somebody come last in a block, in the order Phone, Fax, EMail. Fax has no
  // entry among the schemes, so its line carries a text alone.
  expect(ConvertAdress({ ...company, ...ways }).slice(-3)).toEqual([
    { text: 'Phone: 0100 1234', href: 'tel:0100 1234' },
    { text: 'Fax: 0100 1235' },
    { text: 'E-Mail: info@muster.example', href: 'mailto:info@muster.example' },
  ]);
});

test('a mail address writes to nobody else', async () => {
  const { ConvertAdress } = await addressesAt('6.7', 1);
  const { wayLink } = await import('./actionButtons');
  // The % of %40 is escaped as well and gives %2540, so decoding the link once restores the text
  // of the record. The = may stay, since without a bare ? or & it separates nothing.
  const EMail = 'info@muster.example?bcc=other%40example.com&body=Hello';
  const target = 'info@muster.example%3Fbcc=other%2540example.com%26body=Hello';
  expect(ConvertAdress({ ...company, EMail }).at(-1)?.href).toBe(`mailto:${target}`);
  expect(wayLink('mail', EMail)).toBe(`mailto: ${target}`);
});

test('a part of the postal line that is missing takes its mark along', async () => {
  const { getAddressFormatString } = await addressesAt('6.7', 0);
  // The text 'null' counts as missing, like null itself. The last comma remains because a mark
  // belongs to the part before it, here County, and not to the Zip that is left out.
  expect(getAddressFormatString(2, { City: 'London', County: 'Kent', Zip: 'null' })).toBe('London,Kent,');
  expect(getAddressFormatString(3, { City: 'Springfield', State: null, Zip: '12345' })).toBe(
    'Springfield 12345',
  );
  expect(getAddressFormatString(0, { City: 'Berlin' })).toBe('Berlin');
});

test('an address card calls, writes and visits', async () => {
  // The result is not needed. The call puts version and language in place for the import of
  // actionButtons that follows, hence the French captions.
  await addressesAt('6.7', 2);
  const { MergeAddressContact } = await import('./actionButtons');
  const card = MergeAddressContact({
    ...company,
    Mobile: '',
    EMail: 'info@muster.example',
    WWWAdress: 'www.muster.example',
    PrimaryContact: anna,
  });
  expect(card.MergedAdress).toBe('Hauptstraße 1\n12345 Musterstadt');
  // The lengths must match too, so the empty Mobile may not produce a fourth button. Fields that
  // are not listed, such as icon, are not compared.
  expect(card.actionButtonsAddress).toMatchObject([
    { Caption: 'Téléphone', PostCaption: '0100 1234', Href: 'tel: 0100 1234' },
    { Caption: 'E-Mail', Href: 'mailto: info@muster.example' },
    { Caption: 'Site web', PostCaption: 'www.muster.example', Href: 'https://www.muster.example' },
  ]);
  expect(card.MergedContactPerson).toBe('Anna Berg');
  expect(card.actionButtonsContact).toMatchObject([{ Caption: 'Mobile', Href: 'tel: 0100 4711' }]);
  // Without a PrimaryContact nothing is spread into the card, so the key itself is absent and not
  // just empty.
  expect(MergeAddressContact({ Company: 'Empty' })).not.toHaveProperty('actionButtonsContact');
});
