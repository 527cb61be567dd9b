/*
 * Makes the fleet, four vehicles of each kind in the order of `kinds`. makeResources picks vans
 * and lorries by position, so that order must stay.
 */
import { Table } from './table';

export interface Vehicle {
  IdVehicle: number;
  Caption: string;
  LicensePlate: string;
  /** In kilograms. */
  Payload: number;
}

export function makeVehicles(): Table<Vehicle, 'IdVehicle'> {
  const vehicles = new Table<Vehicle, 'IdVehicle'>('IdVehicle');
  const kinds = {
    'Van 3.5 t': 1200,
    'Lorry 7.5 t with tail lift': 2800,
    'Lorry 18 t': 9000,
    'Trailer 2 t': 1500,
  };
  for (const [Caption, Payload] of Object.entries(kinds)) {
    for (let count = 0; count < 4; count++) {
      // The size is read before the vehicle is added, so plates run from 101 to 116.
      vehicles.add({ Caption, LicensePlate: `RB-DE ${101 + vehicles.size}`, Payload });
    }
  }
  return vehicles;
}
