import {
  balanceByCategory,
  notificationsOf,
  statusSettings,
  turnoverByCustomer,
  turnoverByMonth,
} from '../../data/views/views';
import type { Feature } from '../../feature';

/** No path of a real server: the gallery shows charts and status items without a layout around them. */
export const gallery: Feature = ({ get, data }) => {
  get(
    '/demo/views',
    () => {
      const projects = [...data.projects.values()];
      return {
        charts: [turnoverByCustomer(projects), turnoverByMonth(projects), balanceByCategory(projects)],
        settings: statusSettings,
        notifications: notificationsOf(projects.slice(0, 2)),
      };
    },
    'anybody',
  );
};
