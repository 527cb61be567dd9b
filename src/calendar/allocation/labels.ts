/*
 * Texts of the allocation dialog in German, English and French, in that order. The name of the
 * resource object and the English wording of both questions come from the rules, since they differ
 * by version.
 */
import { texts } from '../../core/language/texts';
import { rules } from './rules';

/**
 * Before 6.5 the resource object has no French text, only the first two.
 */
export const labels = texts({
  allocation: ['Ressourcenzuordnung', 'Resource Assignment', 'Assignation des ressources'],
  LabelResourceObject: rules.object,
  LabelResourceAppoinment: ['Termin', 'Appointment', 'Rendez-vous'],
  LabelDeliveryAddressNote: ['Zusatzinformation', 'Additional Information', 'Informations complémentaires'],
  LabelConfirm: ['Bestätigen', 'Confirm', 'Confirmer'],
  LabelCancel: ['Absagen', 'Decline', 'Annulations'],
  confirmQuestion: [
    'Soll die Ressourcenzuordnung bestätigt werden?',
    rules.confirmQuestion,
    "L'assignation des ressources doit-elle être confirmée?",
  ],
  cancelQuestion: [
    'Soll die Ressourcenzuordnung abgesagt werden?',
    rules.cancelQuestion,
    "L'assignation des ressources doit-elle être annulée?",
  ],
});
