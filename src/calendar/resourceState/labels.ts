import { texts } from '../../core/texts';

export const labels = texts({
  LabelAddResourceState: [
    'Ressourcenstatus hinzufügen',
    'Add Resource Status',
    "Ajouter l'État des ressources",
  ],
  resourceState: ['Ressourcenstatus', 'Resource Status', 'État des ressources'],
});
