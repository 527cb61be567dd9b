import type { Text } from '../../core/language/texts';
import { byVersion } from '../../core/versions';

export const rules = byVersion({
  '6.0': {
    /** A job whose resources can't be changed still shows them, and the states are asked for only where they can. */
    knowsReadOnlyJobs: false,
    hasAddressCard: false,
    /** The small layout shows only the first three letters of a state. */
    shortensStates: false,
    assignsGeneric: false,
    /** What `Resources/GetFormData/` calls that kind. */
    genericKind: 'genericressource',
    genericCaption: ['Generische Ressource', 'Generic Resource'] as Text,
    heading: ['Kopfdaten', 'Main Data'] as Text,
    hasPrices: false,
  },
  '6.2': { knowsReadOnlyJobs: true },
  '6.3': { hasAddressCard: true, genericCaption: ['Arbeitsmittel', 'Generic Resource', 'Outils de travail'] },
  '6.5': { shortensStates: true, assignsGeneric: true, genericKind: 'genericresource' },
  '6.7': {
    heading: ['Ressourcenbuchung', 'Resource Booking', 'Réservation de ressources'],
    hasPrices: true,
  },
});
