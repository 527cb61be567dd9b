/*
 * Manages the functions that a job needs, such as staff or vehicles, with their quantity, period,
 * rate and prices. Each planned function points to its job, and each allocation points to its
 * planned function, both by object identity, so a save changes the stored object and never
 * replaces it. Rights come from the job, while a lock on the planned function can forbid changes
 * on top. Prices are added to an answer when seesPrices allows it, and a save or delete is refused
 * before anything is written.
 */
import type {
  RateValues,
  ResourceAllocation,
  ResourceFormData,
  ResourceFunctionAllocation,
  ResourceFunctionListRow,
  ResourceSaveRequest,
} from '../../../src/projects/resources/records';
import type { Data } from '../../data';
import type { Job } from '../../data/projects';
import { resourceFunctions, resourceTypes, type ResourceType } from '../../data/staff/resourceFunctions';
import {
  allocationStates,
  isAgency,
  projectWithoutTimes,
  totalsOf,
  valuesOf,
  type Allocation,
  type PlannedFunction,
  type Resource,
} from '../../data/staff/resources';
import { chosen, found, saved, type Call, type Feature } from '../../feature';
import { endsTooEarly } from '../../refusals';
import { say } from '../../texts';
import type { User } from '../../users';
import { rightsOfJob, visibleJob } from './projectRights';
import { askUser } from '../workflow';

export const cannotChange = say(
  'Diese Ressource kann nicht mehr geändert werden.',
  'This resource can no longer be changed.',
  'Cette ressource ne peut plus être modifiée.',
);
export const needsQuantity = say(
  'Die Anzahl muss größer als 0 sein.',
  'The quantity must be above 0.',
  'Le nombre doit être supérieur à 0.',
);

/**
 * Both conditions are needed: the right covers the whole job, the lock this one function.
 */
export const mayChange = (data: Data, { Job, isLocked }: PlannedFunction, user: User): boolean =>
  rightsOfJob(data, Job, user).AllowResourceEdit && !isLocked;

const allocationsOf = (data: Data, planned: PlannedFunction): Allocation[] =>
  [...data.allocations.values()].filter(({ Planned }) => Planned === planned);

/**
 * The kind of resource is told by the id key it carries; what is neither vehicle nor generic is an
 * address. An address with an empty company goes by the name of its primary contact.
 */
export function nameOf(resource: Resource): string {
  if ('IdVehicle' in resource) return `${resource.Caption}, ${resource.LicensePlate}`;
  if ('IdGenericResource' in resource) return `${resource.Caption}, ${resource.Number}`;
  return resource.Company || `${resource.PrimaryContact?.FirstName} ${resource.PrimaryContact?.Surname}`;
}

/**
 * The address fields are null for vehicles and generic resources. Among addresses, agencies get
 * type 3 and the others type 1.
 */
function recordOf({ IdResourceAllocation, Resource, State, Qty }: Allocation): ResourceAllocation {
  const isAddress = 'IdAddress' in Resource;
  return {
    IdResourceAllocation,
    IdResourceAllocationState: State.IdResourceAllocationState,
    State: State.Caption,
    Color: State.Color,
    Caption: nameOf(Resource),
    Qty,
    IdAddress: isAddress ? Resource.IdAddress : null,
    IdAddressResourceType: isAddress ? (isAgency(Resource) ? 3 : 1) : null,
  };
}

/** By its number or its name, of which the generic one has changed its spelling. */
function typeOf({ query, since }: Call): ResourceType {
  const { staff, vehicle, generic } = resourceTypes;
  const named = { 1: staff, 2: vehicle, 3: generic, staff, vehicle };
  // Just one spelling is known per request, depending on the version, while the number 3 works for
  // both. The search ignores case, and a request that names no type means staff.
  const types: Record<string, ResourceType> = {
    ...named,
    [since('6.5') ? 'genericresource' : 'genericressource']: generic,
  };
  return found(types[query.get('resourcetype')?.toLowerCase() ?? 'staff']);
}

function sentValues(body: ResourceSaveRequest<string>, standard: RateValues): RateValues {
  // The names come from the standard values, so other fields of the body cannot slip in among the
  // rates.
  const names = Object.keys(standard) as (keyof RateValues)[];
  return Object.assign({}, ...names.map((name) => ({ [name]: Number(body[name]) })));
}

/** Whoever plans fewer than are assigned is asked whether the others are to be told. */
function askAboutSurplus(data: Data, planned: PlannedFunction, user: User): void {
  // Whoever has declined does not fill a place and need not be told.
  const active = allocationsOf(data, planned).filter(({ State }) => State !== allocationStates.declined);
  let needed = planned.Factor;
  // The filter counts down as it goes, so the order of the allocations decides who is surplus.
  // With a factor of 3 and quantities 1, 1, 2 and 1, the count runs 2, 1, -1, -2, and the last two
  // are named, even though one of the third's two would still fit.
  const surplus = active.filter(({ Qty }) => (needed -= Qty) < 0);
  if (surplus.length === 0) return;
  const names = surplus.map(({ Resource }) => nameOf(Resource)).join('; ');
  askUser(data, user, {
    Question: say(
      `Es ist mehr zugeordnet als gebraucht wird.\nBenachrichtigen: ${names}?`,
      `More is assigned than is needed.\nNotify: ${names}?`,
      `Il y a plus d’affectations que nécessaire.\nPrévenir : ${names} ?`,
    ),
  });
}

/** The functions that jobs need. Who fills them is in `allocations.ts`. */
export const resources: Feature = ({ get, post, data }) => {
  // Older clients get no prices, whatever the user's rights are.
  const seesPrices = (job: Job, { user, since }: Call): boolean =>
    since('6.7') && rightsOfJob(data, job, user).AllowPriceView;

  get(
    'Resources/List2Object/:id',
    (call) => {
      // The visibility check comes first, and the same job object then picks out its functions by
      // identity.
      const job = visibleJob(data, call.id, call.user);
      return [...data.plannedFunctions.values()]
        .filter(({ Job }) => Job === job)
        .map((planned): ResourceFunctionListRow => ({
          IdResourceFunctionAllocation: planned.IdResourceFunctionAllocation,
          Type: planned.Function.Type.Caption,
          Caption: planned.Function.Caption,
          Qty: planned.Factor,
          StartDate: planned.DateStart,
          EndDate: planned.DateEnd,
          Rate: planned.Rate.Caption,
          ...(seesPrices(job, call) && totalsOf(planned)),
        }));
    },
    'AllowProjectView',
  );

  get(
    'Resources/Details/:id',
    (call): ResourceFunctionAllocation => {
      const planned = found(data.plannedFunctions.get(call.id));
      const { Function, Rate, Factor, DateStart, DateEnd } = planned;
      // The request names the function, not the job, so visibility is checked through the job that
      // the function belongs to.
      const job = visibleJob(data, planned.Job.IdJob, call.user);
      const rights = rightsOfJob(data, job, call.user);
      const AllowEdit = mayChange(data, planned, call.user);
      // A null AllocationList means that the user may not see the allocations; an empty one means
      // that there are none.
      return {
        IdResourceFunctionAllocation: call.id,
        Factor,
        DateStart,
        DateEnd,
        IdResourceType: Function.Type.IdResourceType,
        ResourceType: Function.Type.Caption,
        IdResourceFunction: Function.IdResourceFunction,
        ResourceFunction: Function.Caption,
        IdResourceRate: Rate.IdResourceRate,
        ResourceRate: Rate.Caption,
        AllocationList: rights.AllowResourceAllocationView
          ? allocationsOf(data, planned).map(recordOf)
          : null,
        AllowEdit,
        AllowAllocationEdit: AllowEdit,
        ...(seesPrices(job, call) && {
          ...planned.values,
          ...totalsOf(planned),
          AllowPriceView: true,
          AllowPriceEdit: rights.AllowResourceEdit && !planned.hasFixedPrices,
        }),
      };
    },
    'AllowProjectView',
  );

  get(
    'Resources/GetFormData/:id?',
    (call): ResourceFormData => {
      // The job comes from the query, as a function that is still being planned has no record to
      // lead to it.
      const job = visibleJob(data, Number(call.query.get('idjob')), call.user);
      const type = typeOf(call);
      const offered = Object.values(resourceFunctions).filter(({ Type }) => Type === type);
      const id = Number(call.query.get('idresourcefunction'));
      // Rates depend on the function, so one has to be picked: the one asked for if it is of this
      // type, otherwise the first on offer. A missing parameter becomes 0.
      const asked = offered.find(({ IdResourceFunction }) => IdResourceFunction === id) ?? found(offered[0]);
      const hasPrices = seesPrices(job, call);
      // Prices are split off from each rate and put back just for those who may see them. Default
      // dates are left out for the project without times.
      return {
        ResourceFunctionSelection: offered.map(({ IdResourceFunction, Caption }) => ({
          IdResourceFunction,
          Caption,
        })),
        ResourceRateSelection: asked.Rates.map(({ prices, ...rate }) => ({
          ...rate,
          ...(hasPrices && prices),
        })),
        ResourceAllocationStateSelection: Object.values(allocationStates),
        AllowGenericResource: true,
        ...(hasPrices && { AllowPriceEdit: true }),
        ...(job.Project.IdProject !== projectWithoutTimes && {
          DefaultStartDate: job.DayTimeOut,
          DefaultEndDate: job.DayTimeIn,
        }),
      };
    },
    'AllowProjectView',
  );

  post<ResourceSaveRequest<string>>(
    'Resources/Save',
    ({ body, user, since, refuse }) => {
      const before = chosen(data.plannedFunctions, body.IdResourceFunctionAllocation);
      // For a stored function its own job wins over the one in the body, so a save cannot move it
      // to another job.
      const Job = visibleJob(data, before?.Job.IdJob ?? body.IdObject, user);
      // Spelled out instead of calling mayChange, because a new function has no record yet that
      // could be passed.
      if (!rightsOfJob(data, Job, user).AllowResourceEdit || before?.isLocked) return refuse(cannotChange);

      const { DateStart, DateEnd } = body;
      const Factor = Number(body.Factor);
      const errors: Record<string, string> = {};
      // Written as a negation so that NaN is caught too: text that is no number fails every
      // comparison, and an empty field becomes 0.
      if (!(Factor > 0)) errors['Factor'] = needsQuantity;
      if (DateEnd <= DateStart) {
        errors['DateEnd'] = endsTooEarly;
      }
      // Errors are gathered first, so a wrong quantity and a wrong period are reported together.
      if (Object.keys(errors).length > 0) return refuse(errors);

      const Function = found(
        Object.values(resourceFunctions).find(
          (one) => one.IdResourceFunction === Number(body.IdResourceFunction),
        ),
      );
      // The rate used so far stays valid even if the function no longer offers it.
      const Rate = found(
        [...Function.Rates, before?.Rate].find(
          (rate) => rate?.IdResourceRate === Number(body.IdResourceRate),
        ),
      );
      // Keeping the rate keeps the stored values, including prices once set by hand; another rate
      // starts from its own values. Saving just a new quantity therefore leaves special prices
      // alone.
      const standard = before?.Rate === Rate ? before.values : valuesOf(Rate);
      const values = since('6.7') && body.SetPrices ? sentValues(body, standard) : standard;
      const changed = { Job, Function, Factor, DateStart, DateEnd, Rate, values };
      // Allocations find their function by identity, so a replaced object would lose them.
      const planned = before ? Object.assign(before, changed) : data.plannedFunctions.add(changed);
      // Needs the new factor, so it runs after the assignment. A function just added has no
      // allocations and raises no question.
      if (since('6.7')) askAboutSurplus(data, planned, user);
      return saved(planned.IdResourceFunctionAllocation);
    },
    'AllowProjectView',
  );

  post(
    'Resources/Delete/:id',
    ({ id, user, refuse }) => {
      const planned = found(data.plannedFunctions.get(id));
      // This also covers visibility, since the edit right requires an office user, who may view
      // all projects.
      if (!mayChange(data, planned, user)) return refuse(cannotChange);
      const allocations = allocationsOf(data, planned);
      // One confirmed allocation keeps the whole function from being deleted.
      if (allocations.some(({ State }) => State === allocationStates.confirmed)) {
        return refuse(
          say(
            'Eine Zuordnung ist schon bestätigt.',
            'An assignment has already been confirmed.',
            'Une affectation est déjà confirmée.',
          ),
        );
      }
      // The allocations go along with the function, as they would otherwise point to one that is
      // gone. The loop runs over a separate array, so deleting does not disturb it.
      for (const { IdResourceAllocation } of allocations) data.allocations.delete(IdResourceAllocation);
      data.plannedFunctions.delete(id);
      return saved();
    },
    'AllowProjectView',
  );
};
