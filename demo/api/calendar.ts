/*
 * Answers the signed-in user's calendar and lets them manage their absences and reply to
 * allocations. The calendar joins projects, allocations, activities, absences and notices, and
 * cuts them to the period from periodOf. Absences and allocations are linked through isAway: a
 * saved absence blocks confirming an allocation in the same period, and also a second absence.
 * Changes are written straight into the shared data, so the next request sees them.
 */
import type {
  DashboardCalendarEntry,
  ResourceAllocationDetails,
  ResourceState,
  ResourceStateFormData,
  ResourceStateSaveRequest,
} from '../../src/calendar/records';
import { e_Table } from '../../src/core/enumerations';
import {
  activitiesOf,
  activityEntry,
  allocationEntry,
  allocationsOf,
  between,
  isAllocated,
  noticesFor,
  projectEntry,
  projectsOf,
  stateEntry,
  statesOf,
} from '../data/agenda';
import type { Data } from '../data';
import { allocationStates, type Allocation, type AllocationState } from '../data/staff/resources';
import { resourceStateTypes } from '../data/staff/resourceStates';
import { dateTextOf, day, received } from '../dates';
import { found, saved, type Call, type Feature } from '../feature';
import { endsBeforeStart } from '../refusals';
import { numbered, say } from '../texts';
import type { User } from '../users';

/** The body as it arrives: its dates are texts like those in the data. */
type Received = Omit<ResourceStateSaveRequest, 'StartDate' | 'EndDate'> & {
  StartDate: string;
  EndDate: string;
};

/** Without a first day it is today, and from 6.4 the Monday of this week. */
function periodOf({ query, since }: Call): [from: string, before: string] {
  const asked = String(received(query.get('startdate') ?? ''));
  // Shifts the week to start on Monday: Sunday, 0 in JavaScript, becomes 6 and Wednesday becomes
  // 2. Going back that many days leads to Monday.
  const weekday = (new Date().getDay() + 6) % 7;
  const first = asked || day(since('6.4') ? -weekday : 0);
  // Splitting at anything that is not a digit gives year, month and day; a time behind them is
  // ignored.
  const [year = 0, month = 1, date = 1] = first.split(/\D/).map(Number);
  // Date carries days beyond the end of a month over, so 29 January plus 7 gives 5 February.
  // Months count from zero there, hence the subtraction.
  const after = (days: number) => dateTextOf(new Date(year, month - 1, date + days));
  // The second value is the first day after the period. Without a number of days the period is a
  // week.
  return [after(0), after(Number(query.get('days') ?? 7))];
}

/**
 * Two periods overlap when each starts before the other ends. The comparison is strict, so a
 * status ending at 12:00 does not collide with one starting at 12:00. The id in but leaves out the
 * status being edited, which would otherwise collide with itself.
 */
const isAway = (data: Data, user: User, from: string, before: string, but?: number): boolean =>
  statesOf(data, user).some(
    ({ IdResourceState, StartDate, EndDate }) =>
      IdResourceState !== but && StartDate < before && from < EndDate,
  );

/** What is over or invoiced stays as it is. */
const mayAnswer = ({ Planned }: Allocation): boolean => !Planned.isLocked && Planned.DateEnd >= day(0);

const resourceStates: Feature = ({ get, post, data }) => {
  const right = 'AllowEditOwnResourceStates';
  // The status has to belong to the user's own address; the id of somebody else's is treated like
  // an unknown one.
  const own = (id: number, user: User) =>
    found(data.resourceStates.get(id), ({ IdAddress }) => IdAddress === user.IdAddress);
  const enteredByOffice = say(
    'Diesen Status hat das Büro eingetragen.',
    'The office has entered this status.',
    'Ce statut a été saisi par le bureau.',
  );

  get(
    'ResourceStates/Details/:id',
    ({ id, user }): ResourceState => {
      // Any value in entered rules out editing, but only 'fixed' rules out deleting. Save and
      // Delete apply the same two tests, so the flags and the refusals have to change together.
      const { Type, entered, StartDate, EndDate, Description } = own(id, user);
      return {
        IdResourceState: id,
        StartDate,
        EndDate,
        Description,
        IdResourceStateType: Type.IdResourceStateType,
        ResourceStateType: Type.Caption,
        AllowEdit: user[right] === true && !entered,
        AllowDelete: user[right] === true && entered !== 'fixed',
      };
    },
    'user',
    '6.2',
  );

  get(
    'ResourceStates/GetFormData/:id?',
    (): ResourceStateFormData => ({
      ResourceStateTypeSelection: resourceStateTypes,
      // A working day, so that whoever moves the end to Friday has Friday off.
      DefaultStartDate: day(1, '8:00'),
      DefaultEndDate: day(1, '18:00'),
    }),
    right,
    '6.2',
  );

  post<Received>(
    'ResourceStates/Save',
    ({ body, user, refuse }) => {
      const { IdResourceState, IdResourceStateType, Address, StartDate, EndDate, Description } = body;
      const before = IdResourceState === undefined ? undefined : own(IdResourceState, user);
      if (before?.entered) return refuse(enteredByOffice);
      if (Address.IdAddress !== user.IdAddress) {
        return refuse(
          say('Das ist nicht Ihre Adresse.', 'This is not your address.', 'Ce n’est pas votre adresse.'),
        );
      }
      // The dates are compared as texts, so both have to arrive in the same format. Equal values
      // pass.
      if (EndDate < StartDate) {
        return refuse({
          EndDate: endsBeforeStart,
        });
      }
      if (isAway(data, user, StartDate, EndDate, IdResourceState)) {
        return refuse({
          StartDate: say(
            'In dieser Zeit haben Sie schon einen Status.',
            'You already have a status in this period.',
            'Vous avez déjà un statut sur cette période.',
          ),
        });
      }
      // The present type of a status is added to the selectable ones, so a status whose type is
      // not offered in the form can still be saved again.
      const types = [...resourceStateTypes, ...(before ? [before.Type] : [])];
      const Type = found(types.find((type) => type.IdResourceStateType === Number(IdResourceStateType)));
      const state = { IdAddress: user.IdAddress, Type, StartDate, EndDate, Description: Description ?? '' };
      // An existing status is changed in place and keeps its id and its other fields.
      return saved((before ? Object.assign(before, state) : data.resourceStates.add(state)).IdResourceState);
    },
    right,
    '6.2',
  );

  post(
    'ResourceStates/Delete/:id',
    ({ id, user, refuse }) => {
      if (own(id, user).entered === 'fixed') return refuse(enteredByOffice);
      data.resourceStates.delete(id);
      return saved();
    },
    right,
    '6.2',
  );
};

/** A user confirms or declines an allocation of their own. */
export function answerAllocation(data: Data, { id, user, refuse }: Call, State: AllocationState): unknown {
  const allocation = found(data.allocations.get(id), (allocation) => isAllocated(allocation, user));
  const { DateStart, DateEnd } = allocation.Planned;
  // Closed means locked, or over before today. An allocation that ends today can still be
  // answered.
  if (!mayAnswer(allocation)) {
    return refuse(
      say('Der Einsatz ist abgeschlossen.', 'The assignment is closed.', 'La mission est clôturée.'),
    );
  }
  // Only a confirmation is checked against absences; somebody who is away must still be able to
  // decline.
  if (State === allocationStates.confirmed && isAway(data, user, DateStart, DateEnd)) {
    return refuse(
      say(
        'In dieser Zeit sind Sie abwesend.',
        'You are away in this period.',
        'Vous êtes absent sur cette période.',
      ),
    );
  }
  allocation.State = State;
  return saved(id);
}

const ownAllocations: Feature = ({ get, post, data }) => {
  get('Resources/AllocationDetails/:id', ({ id, user, since }): ResourceAllocationDetails => {
    const allocation = found(data.allocations.get(id), (allocation) => isAllocated(allocation, user));
    const { Job, Function, DateStart, DateEnd } = allocation.Planned;
    // Compares the first ten characters, the date without the time. A start at 7:00 on the day the
    // job goes out at 14:00 counts as the first day, as does an earlier day; a later day gets an
    // empty appointment.
    const isFirstDay = DateStart.slice(0, 10) <= Job.DayTimeOut.slice(0, 10);
    return {
      IdResourceAllocation: id,
      ResourceAllocationState: allocation.State,
      ResourceFunctionAllocation: {
        IdTable: e_Table.TableJob,
        IdObject: Job.IdJob,
        ResourceObject: numbered(Job),
        ResourceType: Function.Type.Caption,
        DateStart,
        DateEnd,
        ...(since('6.5') && {
          ResourceFunction: Function.Caption,
          Address_Delivery: Job.Address_Delivery,
          DeliveryAddressNote: Job.DeliveryAddressNote,
        }),
        ...(since('6.6') && { Appointment: isFirstDay ? say('Aufbau', 'Set-up', 'Montage') : '' }),
      },
      ...(since('6.3') && {
        AllowStateChange: mayAnswer(allocation),
        AllowJobView: user.AllowProjectView === true,
      }),
    };
  });

  post('Resources/ConfirmAllocation/:id', (call) => answerAllocation(data, call, allocationStates.confirmed));
  post('Resources/CancelAllocation/:id', (call) => answerAllocation(data, call, allocationStates.declined));
};

/** The signed-in user's calendar, absences and allocations. */
export const calendar: Feature = (server) => {
  const { get, data } = server;
  get('dashboard/calendar', (call): DashboardCalendarEntry[] => {
    const { user } = call;
    const entries = [
      ...projectsOf(data, user).map(projectEntry),
      ...allocationsOf(data, user).map(allocationEntry),
      ...activitiesOf(data, user).map(activityEntry),
      ...statesOf(data, user).map(stateEntry),
      ...noticesFor(user),
    ];
    // periodOf returns a pair, spread here into the two limits that between expects.
    return between(entries, ...periodOf(call));
  });
  resourceStates(server);
  ownAllocations(server);
};
