import type { Text } from '../../core/language/texts';
import { byVersion } from '../../core/versions';

export const rules = byVersion({
  '6.0': {
    /** One path sets any state, in place of one for each. */
    setsStateByNumber: false,
    /** The answer says what the user may do, and leads to the job. */
    hasRights: false,
    closesByCancel: true,
    /** Names the function in place of its type, and tells where to go. */
    showsDelivery: false,
    showsAppointment: false,
    object: ['Ressourcenobjekt', 'Resource object'] as Text,
    confirmQuestion: 'Should the resource assignment be confirmed?',
    cancelQuestion: 'Should the resource assignment be cancelled?',
  },
  '6.2': { setsStateByNumber: true },
  '6.3': { setsStateByNumber: false, hasRights: true, closesByCancel: false },
  '6.5': {
    showsDelivery: true,
    object: ['Vorgang', 'Process', 'Processus'],
    confirmQuestion: 'Should the Resource Assignment be confirmed?',
    cancelQuestion: 'Should the Resource Assignment be cancelled?',
  },
  '6.6': { showsAppointment: true },
});
