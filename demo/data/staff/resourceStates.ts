import { day } from '../../dates';
import { say } from '../../texts';
import type { User } from '../../users';
import { Table } from '../table';

export interface ResourceStateType {
  IdResourceStateType: number;
  Caption: string;
  Color: string;
}

/** A time in which somebody of the staff cannot be booked. */
export interface ResourceState {
  IdResourceState: number;
  IdAddress: number;
  Type: ResourceStateType;
  StartDate: string;
  EndDate: string;
  Description: string;
  /** The office has entered it: it can only be read, or also be withdrawn. */
  entered?: 'fixed' | 'offered';
}

const holiday = { IdResourceStateType: 1, Caption: say('Urlaub', 'Holiday', 'Congé'), Color: '#8fd3c8' };
const sick = { IdResourceStateType: 2, Caption: say('Krank', 'Sick', 'Maladie'), Color: '#e8a9a9' };
const training = {
  IdResourceStateType: 3,
  Caption: say('Schulung', 'Training', 'Formation'),
  Color: '#c7b8ea',
};
const retired = {
  IdResourceStateType: 9,
  Caption: say('Gleitzeit', 'Flexitime', 'Horaire libre'),
  Color: '#d3d8de',
};

/** Those that are offered. */
export const resourceStateTypes: ResourceStateType[] = [holiday, sick, training];

/** On days on which these people have no allocation. */
export function makeResourceStates(users: User[]): Table<ResourceState, 'IdResourceState'> {
  const states = new Table<ResourceState, 'IdResourceState'>('IdResourceState');
  for (const { IdAddress } of users) {
    const add = (Type: ResourceStateType, StartDate: string, EndDate: string, Description: string) =>
      states.add({ IdAddress, Type, StartDate, EndDate, Description });
    add(sick, day(-6), day(-4), 'The certificate has come.').entered = 'fixed';
    add(training, day(7, '9:00'), day(7, '16:00'), 'First aid, at the fire station').entered = 'offered';
    add(retired, day(4, '13:00'), day(4, '17:00'), '');
    add(holiday, day(11), day(14), 'In the mountains');
  }
  return states;
}
