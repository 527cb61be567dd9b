/*
 * Defines the messages of workflows and makes the two that exist at the start: a question about
 * project 1 with nine inputs, and a notice about address 1001 that has only to be acknowledged.
 * Both are for everybody and begin unanswered. Neither has a take, so no follow-up is defined for
 * their answers. The project and address tables must be filled before makeMessages runs, because
 * it puts their names into the texts.
 */
import { e_Table } from '../../src/core/enumerations';
import type { WorkflowMessageFormData, WorkflowMessageParameter } from '../../src/workflow/records';
import { day } from '../dates';
import { say } from '../texts';
import type { Address } from './addresses';
import type { Project } from './projects';
import { Table } from './table';

/** A question or a piece of information that a workflow has for somebody. */
export interface Message {
  /**
   * Key of the table. The content leaves this field out, so the id is held in one place only.
   */
  IdWorkflowInstanceTrigger: number;
  /** Whom it is for, 0 for everybody. */
  IdUser: number;
  isAnswered: boolean;
  /**
   * Parameters is optional here, unlike in the record it comes from, so that a message without
   * inputs can simply omit it.
   */
  content: Omit<WorkflowMessageFormData, 'IdWorkflowInstanceTrigger' | 'Parameters'> & {
    Parameters?: WorkflowMessageParameter[];
  };
  /**
   * Acts on the answer, with the values by the names of their parameters: gives the message that follows from it,
   * or the text that refuses it.
   */
  take?(isYes: boolean, values: Partial<Record<string, unknown>>): Message | string | undefined;
}

/** One with every kind of input and one that only informs. The others are raised by what people save. */
export function makeMessages(
  projects: Table<Project, 'IdProject'>,
  addresses: Table<Address, 'IdAddress'>,
): Table<Message, 'IdWorkflowInstanceTrigger'> {
  const messages = new Table<Message, 'IdWorkflowInstanceTrigger'>('IdWorkflowInstanceTrigger');
  // The ids 1 and 1001 appear again below as IdObjectReference and have to change together with
  // these. If a row is missing, nothing throws, but the text then reads "undefined".
  const project = projects.get(1);
  const address = addresses.get(1001);
  // Values are given as text whatever the input is, as with 'True' and '1250.5'. The choices of
  // the radio buttons and the combo box are one string of numbers and captions in turn, joined by
  // bars. For the combo box the whole string is translated, so the numbers must agree in all three
  // languages.
  messages.add({
    IdUser: 0,
    isAnswered: false,
    content: {
      IdWorkflowTriggerType: 1,
      DialogType: 'okcancel',
      IsClientSide: false,
      Question: say(
        `Übergabe der Halle: ${project?.Caption}\nWas wurde mit dem Hausmeister vereinbart?`,
        `Handover of the hall: ${project?.Caption}\nWhat has been agreed with the caretaker?`,
        `Remise de la salle : ${project?.Caption}\nQu’est-ce qui a été convenu avec le concierge ?`,
      ),
      IdTableReference: e_Table.TableProject,
      IdObjectReference: 1,
      AdvancedReferenceInfo: true,
      Parameters: [
        { Name: say('Hausmeister', 'Caretaker', 'Concierge'), Type: 'textbox', Value: 'Otto Lindner' },
        { Name: say('Schlüssel erhalten', 'Keys received', 'Clés reçues'), Type: 'checkbox', Value: 'True' },
        {
          Name: say('Stromanschluss', 'Power supply', 'Alimentation'),
          Type: 'radiobutton',
          Value: `1|32 A|2|63 A|3|${say('Aggregat', 'Generator', 'Groupe électrogène')}`,
        },
        {
          Name: say('Zufahrt', 'Access', 'Accès'),
          Type: 'combobox',
          Value: say(
            '0|Noch offen|1|Vordereingang|2|Hof',
            '0|Not known yet|1|Front door|2|Yard',
            '0|Pas encore connu|1|Entrée principale|2|Cour',
          ),
        },
        {
          Name: say('Ersatzartikel', 'Spare item', 'Article de rechange'),
          Type: 'objectselection',
          Value: '2',
        },
        { Name: say('Kaution', 'Deposit', 'Caution'), Type: 'numbertextbox', Value: '1250.5' },
        { Name: say('Übergabe am', 'Handover on', 'Remise le'), Type: 'datepicker', Value: day(2) },
        { Name: say('Einlass', 'Doors open', 'Ouverture'), Type: 'timepicker', Value: day(2, '18:30') },
        { Name: say('Rückgabe', 'Return', 'Restitution'), Type: 'datetimepicker', Value: day(4, '9:15') },
      ],
    },
  });
  // DialogType 'ok' and the absence of Parameters make this the one that only informs.
  messages.add({
    IdUser: 0,
    isAnswered: false,
    content: {
      IdWorkflowTriggerType: 24,
      DialogType: 'ok',
      IsClientSide: false,
      Question: say(
        `${address?.Company} hat eine neue Rechnungsanschrift.`,
        `${address?.Company} has a new billing address.`,
        `${address?.Company} a une nouvelle adresse de facturation.`,
      ),
      IdTableReference: e_Table.TableAddress,
      IdObjectReference: 1001,
      AdvancedReferenceInfo: false,
    },
  });
  return messages;
}
