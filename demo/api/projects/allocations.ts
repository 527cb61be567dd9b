/*
 * Offers vehicles and generic resources for assignment, and creates, changes, answers and deletes
 * allocations. An allocation ties a resource, which is an address, a vehicle or a generic
 * resource, to a planned function of a job. Each change first asks `mayChange` about that
 * function; people who fail there can still answer for their own allocations. A new allocation
 * starts as requested, after a check that the resource is not taken.
 */
import type {
  ResourceAllocationSaveRequest,
  ResourceListEntry,
} from '../../../src/projects/resources/records';
import { isAllocated } from '../../data/agenda';
import { allocationStates, isAgency, overlap } from '../../data/staff/resources';
import { found, saved, type Call, type Feature } from '../../feature';
import { searchOf } from '../../search';
import { say } from '../../texts';
import { answerAllocation } from '../calendar';
import { cannotChange, mayChange, nameOf, needsQuantity } from './resources';

/**
 * The search covers caption and `PreCaption`, so a vehicle is found by its plate and a generic
 * resource by its number. The payload in `PostCaption` isn't searched.
 */
function matching(entries: ResourceListEntry[], { query }: Call): ResourceListEntry[] {
  const isFound = searchOf(query);
  return entries.filter(({ Caption, PreCaption }) => isFound(`${Caption} ${PreCaption}`));
}

/** Assigning people, vehicles and generic resources to the functions of jobs. */
export const allocations: Feature = ({ get, post, data }) => {
  get(
    'vehicle/list',
    (call) => {
      const entries = [...data.vehicles.values()].map(({ IdVehicle, Caption, LicensePlate, Payload }) => ({
        Id: IdVehicle,
        IdT: 11,
        Caption,
        PreCaption: LicensePlate,
        PostCaption: `${say('Nutzlast', 'Payload', 'Charge utile')} ${Payload} kg`,
      }));
      return matching(entries, call);
    },
    'AllowProjectView',
  );

  get(
    'genericresources/list',
    (call) => {
      const entries = [...data.genericResources.values()].map(({ IdGenericResource, Caption, Number }) => ({
        Id: IdGenericResource,
        IdT: 33,
        Caption,
        PreCaption: Number,
      }));
      return matching(entries, call);
    },
    'AllowProjectView',
    '6.5',
  );

  post<ResourceAllocationSaveRequest>(
    'Resources/SaveAllocation',
    ({ body, user, refuse }) => {
      // Written as a negation so that a missing factor or NaN is refused too; `Factor <= 0` would
      // let both through.
      if (!(body.Factor > 0)) return refuse(needsQuantity);
      // A body that names an allocation changes its quantity and leaves function, resource and
      // state as they are.
      if ('IdResourceAllocation' in body) {
        const allocation = found(data.allocations.get(body.IdResourceAllocation));
        if (!mayChange(data, allocation.Planned, user)) return refuse(cannotChange);
        allocation.Qty = body.Factor;
        return saved(allocation.IdResourceAllocation);
      }

      const Planned = found(
        data.plannedFunctions.get(body.ResourceFunctionAllocation.IdResourceFunctionAllocation),
      );
      if (!mayChange(data, Planned, user)) return refuse(cannotChange);
      // The id field present in the body decides where to look: addresses first, then vehicles,
      // and generic resources for the rest.
      const Resource = found(
        'IdAddress' in body
          ? data.addresses.get(body.IdAddress)
          : 'IdVehicle' in body
            ? data.vehicles.get(body.IdVehicle)
            : data.genericResources.get(body.IdGenericResource),
      );
      // An agency can serve several functions at the same time, but is entered once for each.
      // Anything else is blocked by an allocation in an overlapping period, even one that is
      // merely requested. Declined allocations block nothing. Resources are compared as objects,
      // so they must come from the same stores.
      const taken = [...data.allocations.values()].find(
        (other) =>
          other.Resource === Resource &&
          other.State !== allocationStates.declined &&
          (isAgency(Resource) ? other.Planned === Planned : overlap(other.Planned, Planned)),
      );
      if (taken) {
        const [name, job] = [nameOf(Resource), taken.Planned.Job.Number];
        return refuse(
          say(
            `${name} ist in dieser Zeit schon dem Job ${job} zugeordnet.`,
            `${name} is already assigned to job ${job} in this period.`,
            `${name} est déjà affecté au job ${job} pendant cette période.`,
          ),
        );
      }
      const State = allocationStates.requested;
      return saved(data.allocations.add({ Planned, Resource, State, Qty: body.Factor }).IdResourceAllocation);
    },
    'AllowProjectView',
  );

  post(
    'Resources/DeleteAllocation/:id',
    ({ id, user, refuse }) => {
      // The allocation has to be read before it is deleted, since its planned function decides who
      // may do it.
      if (!mayChange(data, found(data.allocations.get(id)).Planned, user)) return refuse(cannotChange);
      data.allocations.delete(id);
      return saved();
    },
    'AllowProjectView',
  );

  // Everybody may confirm and decline their own allocations.
  post('Resources/SetAllocationState/:id', (call) => {
    const { id, user, query, refuse } = call;
    const allocation = found(data.allocations.get(id));
    const asked = Number(query.get('newstate'));
    // The state is looked up before the rights are checked, so an unknown id ends here for
    // everybody.
    const State = found(
      Object.values(allocationStates).find((one) => one.IdResourceAllocationState === asked),
    );
    // Whoever may change the job sets the state directly, also on an allocation of their own.
    // Others reach `answerAllocation`, and just for allocations that are theirs.
    if (!mayChange(data, allocation.Planned, user)) {
      return isAllocated(allocation, user) ? answerAllocation(data, call, State) : refuse(cannotChange);
    }
    allocation.State = State;
    return saved(id);
  });
};
