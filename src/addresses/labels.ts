import { texts } from '../core/language/texts';

/** What several screens of addresses say. The ways to reach somebody are named as in the records. */
export const labels = texts({
  LabelCompanyName2: ['Firma Zusatz', 'Company 2', 'Entreprise Complémentaire'],
  LabelWeb: ['Web'],
  Phone: ['Telefon', 'Phone', 'Téléphone'],
  PhoneCompany: ['Telefon Firma', 'Company Phone', "Téléphone de l'entreprise"],
  PhonePrivate: ['Privat', 'Home', 'Privé'],
  Mobile: ['Mobil', 'Mobile Phone', 'Mobile'],
  Fax: ['Fax'],
  /** Of an address or a lead. */
  EMail: ['E-Mail'],
  /** Of a contact. */
  Email: ['E-Mail'],
});
