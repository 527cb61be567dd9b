/*
 * Answers two requests about workshop activities: one hands out the choices for the form, the
 * other checks a filled-in form and replies with a number. The choices come from two fixed tables,
 * in which the activity types point at damage causes by id. Saving looks up the item, and the
 * device if one is named, in the shared data, gathers the errors and, once there are none, may put
 * a question to the user.
 */
import { e_Table } from '../../src/core/enumerations';
import type { ServiceData, ServiceFormData } from '../../src/items/records';
import { found, saved, type Feature } from '../feature';
import { missingName } from '../refusals';
import { say } from '../texts';
import { askUser } from './workflow';

/**
 * Ids follow the position, so Sturz is 1 and Verschmutzt is 5. Inserting or reordering entries
 * shifts the ids that the types below refer to.
 */
const causes = [
  say('Sturz', 'Dropped', 'Chute'),
  say('Wasser', 'Water', 'Eau'),
  say('Verschleiß', 'Wear', 'Usure'),
  say('Prüfung fällig', 'Test due', 'Contrôle à faire'),
  say('Verschmutzt', 'Soiled', 'Sali'),
].map((Caption, index) => ({ IdStockTypeDamagedCause: index + 1, Caption }));
// The load session presets it by this id.
causes.push({ IdStockTypeDamagedCause: 11, Caption: say('Transport', 'Transport', 'Transport') });

const types = [
  { IdStockTypeServiceType: 1, Caption: say('Reparatur', 'Repair', 'Réparation'), causes: [1, 2, 3, 11] },
  { IdStockTypeServiceType: 2, Caption: say('Wartung', 'Maintenance', 'Entretien'), causes: [4, 5] },
  { IdStockTypeServiceType: 3, Caption: say('Aussondern', 'Write-off', 'Réforme'), causes: [2, 3] },
];
const writeOff = 3;

/** Workshop activities: what is to be done to an item or a device. */
export const services: Feature = ({ get, post, data }) => {
  let lastId = 0;

  get(
    'Services/GetFormData',
    ({ query, since }): ServiceFormData => {
      const id = Number(query.get('idstocktypeservicetype') ?? 1);
      const type = found(types.find(({ IdStockTypeServiceType }) => IdStockTypeServiceType === id));
      // Clients from 6.2 on see just the causes of the chosen type, such as 4 and 5 for type 2;
      // older ones get all six.
      return {
        StockTypeServiceTypeSelection: types.map(({ IdStockTypeServiceType, Caption }) => ({
          IdStockTypeServiceType,
          Caption,
        })),
        StockTypeDamagedCauseSelection: causes.filter(
          ({ IdStockTypeDamagedCause }) => !since('6.2') || type.causes.includes(IdStockTypeDamagedCause),
        ),
      };
    },
    ['AllowServiceAdd', 'AllowLoadUnload'],
  );

  post<ServiceData>(
    'Services/Save',
    ({ body, user, refuse }) => {
      const { Caption, RentalInventory, IdStockType } = found(data.items.get(body.IdStockType));
      if (body.IdStockItem) found(data.devices.get(body.IdStockItem));
      // A device counts as one piece, whatever Quantity says. Without a device, a missing quantity
      // becomes 0 and fails the range check.
      const quantity = body.IdStockItem ? 1 : (body.Quantity ?? 0);
      const errors: Record<string, string> = {};
      if (!body.Caption) errors['Caption'] = missingName;
      if (quantity < 1 || quantity > RentalInventory) {
        errors['Quantity'] = say(
          `Möglich sind 1 bis ${RentalInventory}.`,
          `Enter 1 to ${RentalInventory}.`,
          `Saisissez de 1 à ${RentalInventory}.`,
        );
      }
      if (Object.keys(errors).length > 0) return refuse(errors);

      // Asked after the checks, so that a refused form raises no question.
      if (body.IdStockTypeServiceType === writeOff) {
        askUser(data, user, {
          Question: say(
            `Soll für „${Caption}“ Ersatz bestellt werden?`,
            `Shall a replacement for “${Caption}” be ordered?`,
            `Faut-il commander un remplacement pour « ${Caption} » ?`,
          ),
          IdTableReference: e_Table.TableItem,
          IdObjectReference: IdStockType,
        });
      }
      return saved(++lastId);
    },
    // The right is about the items screen: whoever scans may report damage without it.
    ['AllowServiceAdd', 'AllowLoadUnload'],
  );
};
