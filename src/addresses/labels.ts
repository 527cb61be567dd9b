import { texts } from '../core/texts';

/** What several screens of addresses say. */
export const labels = texts({
  LabelCompany: ['Firma', 'Company', 'Société'],
  LabelCompanyName2: ['Firma Zusatz', 'Company 2', 'Entreprise Complémentaire'],
  LabelTelephone: ['Telefon', 'Phone', 'Téléphone'],
  LabelMobile: ['Mobil', 'Mobile Phone', 'Mobile'],
  LabelFax: ['Fax'],
  LabelEmail: ['E-Mail'],
  LabelWeb: ['Web'],
});
