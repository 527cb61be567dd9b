/*
 * Turns the jobs around today into rows for deliveries and pick-ups. The position of a job among
 * those found decides on its kind, its dates and how far it has come.
 */
import type { QDRDetails } from '../../../src/dashboard/records';
import { day } from '../../dates';
import type { Data } from '..';

type TrackedJob = QDRDetails & { Id: number };

/** A delivery or pick-up for some of the jobs around today, each at another stage, and one that has no job. */
export function trackedJobsOf({ jobs, addresses }: Data): TrackedJob[] {
  // Keeps jobs that come back today or later and leave before the third day from now.
  const current = [...jobs.values()].filter((job) => job.DayTimeIn >= day(0) && job.DayTimeOut < day(3));
  const tracked = current.slice(0, 5).map((job, index): TrackedJob => {
    const isDelivery = index % 2 === 0;
    // A step has a time once the position reaches its number: position 1 has `ShareTime` and
    // `ReleaseTime`, position 4 all four.
    const stage = (number: number, time: string) => (index >= number ? day(-1, time) : null);
    return {
      Id: index + 1,
      Number: 4101 + index,
      Caption: job.Caption,
      Type: isDelivery ? 1 : 2,
      IdJob: job.IdJob,
      DateTime: day(index === 4 ? -1 : 1, '14:00'),
      DateTimeLatest: isDelivery ? day(index === 4 ? -1 : 1, '16:00') : null,
      Comment: 'Two pallets and a dolly.\nPlease ring half an hour before.',
      [isDelivery ? 'DeliveryAddress' : 'PickupAddress']: job.Address_Delivery,
      Contact: addresses.get(2),
      ShareTime: stage(0, '8:10'),
      ReleaseTime: stage(1, '9:30'),
      RequestTime: stage(2, '11:05'),
      SendBackTime: stage(4, '15:40'),
      Url: `https://quindara.example/jobs/${4101 + index}`,
    };
  });
  // Id and number follow the five above, and stay the same if fewer jobs were found.
  const loose = { Id: 6, Number: 4106, Caption: 'Repaired amplifier', Type: 2, IdJob: 0, Url: null };
  return [...tracked, { ...loose, DateTime: day(2, '9:00'), PickupAddress: addresses.get(1003) }];
}
