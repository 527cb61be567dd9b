import { toWebLink } from '../common/links';
import { isNullString } from '../common/values';
import { texts } from '../core/texts';
import { byVersion } from '../core/versions';
import type { IconName } from '../ui';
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
  LabelName: ['Name', 'Name', 'Nom'],
  LabelAdress: ['Adresse', 'Address', 'Adresse'],
  LabelWhatsApp: ['WhatsApp'],
});

/** The chat service opens a chat with the number that stands behind its address. */
const chatAddress = 'https://wa.me';

/** An empty record is the contact that an address does not have. */
export type CardParty = AddressDetails | LeadDetails | Partial<ContactDetails>;

interface CardRow {
  label: string;
  /** Lines of plain text. */
  text: string;
  /** Only for what calls, writes to or visits the party. */
  way?: Way;
}

interface Way {
  /** Missing for a web address that is none. */
  href: string | undefined;
  icon: IconName;
  /** The small layout has buttons for the most used ways, and leaves out the others. */
  hasButton: boolean;
  opensOutside?: boolean;
}

function row(label: string, text: OptionalText, way?: Way): CardRow | undefined {
  return isNullString(text) ? undefined : { label, text: text ?? '', ...(way && { way }) };
}

const call = (label: string, number: OptionalText, hasButton = true) =>
  row(label, number, { href: `tel: ${number}`, icon: 'phone', hasButton });

const write = (address: OptionalText) =>
  row(shared.EMail, address, { href: `mailto: ${address}`, icon: 'mail', hasButton: true });

const chat = (number: OptionalText) =>
  row(labels.LabelWhatsApp, number, {
    href: `${chatAddress}/${number?.replace('+', '').replaceAll(' ', '')}`,
    icon: 'message',
    hasButton: true,
    opensOutside: rules.opensChatOutside,
  });

/** Always there, so that a card without a name does not look as if it were still loading. */
const name = ({ FirstName, Surname }: LeadDetails | Partial<ContactDetails>): CardRow => ({
  label: labels.LabelName,
  text: `${FirstName ?? ''} ${Surname ?? ''}`,
});

function place(party: AddressDetails | LeadDetails): CardRow {
  const country = rules.showsCountry && party.Country ? [party.Country.Caption] : [];
  return { label: labels.LabelAdress, text: [...streetLines(party), ...country].join('\n') };
}

/** What a card says of somebody, from top to bottom. */
export function cardRowsOf(party: CardParty): CardRow[] {
  const rows =
    'IdAddress' in party || 'IdLead' in party
      ? [
          row(shared.LabelCompany, party.Company),
          rules.showsName2 ? row(shared.LabelCompanyName2, party.Name2) : undefined,
          'IdLead' in party ? name(party) : undefined,
          place(party),
          call(shared.Phone, party.Phone),
          rules.showsMoreNumbers ? call(shared.PhoneCompany, party.PhoneCompany) : undefined,
          call(shared.Mobile, party.Mobile, false),
          row(shared.Fax, party.Fax),
          write(party.EMail),
          row(shared.LabelWeb, party.WWWAdress, {
            href: toWebLink(party.WWWAdress) ?? undefined,
            icon: 'link',
            hasButton: false,
          }),
        ]
      : [
          name(party),
          call(shared.Phone, party.Phone),
          call(shared.Mobile, party.Mobile),
          rules.showsMoreNumbers ? chat(party.Mobile) : undefined,
          write(party.Email),
        ];
  return rows.filter((entry) => entry !== undefined);
}
