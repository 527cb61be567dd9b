import { texts } from '../core/language/texts';
import { rules } from './rules';

/** The names of the screen and of its parts. */
export const labels = texts({
  LabelDashboard: ['Dashboard', 'Dashboard', 'Tableau de bord'],
  LabelTimeline: ['Chronik', 'Timeline', 'Chronique'],
  LabelActivities: rules.LabelActivities,
  LabelCRM: rules.LabelCRM,
  /** The label of the party in an activity's dialog. */
  LabelContact: ['Kontakt', 'Contact', 'Contact'],
});
