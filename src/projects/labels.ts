import { texts } from '../core/language/texts';

/** What the list, the form of a new job and the heads say alike. */
export const labels = texts({
  LabelCustomerAdress: ['Kundenadresse', 'Customer Address', 'Adresse du client'],
  LabelDeliveryAdress: ['Lieferadresse', 'Delivery Address', 'Adresse de livraison'],
});
