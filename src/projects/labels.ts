import { texts } from '../core/texts';

/** What the list and the form for a new project both say. */
export const labels = texts({ LabelCreate: ['Projekt erstellen', 'Create Project', 'Créer Projet'] });
