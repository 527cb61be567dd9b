/** What the request of a view is about: its placement, the records of its screen, and what its filter leaves. */
import { e_Table } from '../../../src/core/enumerations';
import type { Data } from '../../data';
import type { Scope } from '../../data/views/grids';
import type { Placement } from '../../data/views/layouts';
import { day } from '../../dates';
import type { Call } from '../../feature';
import { translate } from '../../texts';
import { mayViewProject } from '../projects/projectRights';

/** None for the grids of the gallery, which stand in no layout. */
export function placementOf(data: Data, { query, user }: Call): Placement | undefined {
  const dashboard = data.layouts.of(user.IdUser, query.get('layout') ?? '').dashboard(query.get('subdash'));
  return dashboard?.placements.find(({ Name }) => Name === query.get('viewname'));
}

/** The records of the project, address, contact or lead that the request names; without one, all that the user may see. */
export function scopeOf(data: Data, call: Call): Scope {
  const { query, user } = call;
  const [idp, ida, idc, idl] = ['idp', 'ida', 'idc', 'idl'].map((name) => Number(query.get(name)));
  const { hidesPast = false, text = '' } = placementOf(data, call)?.filter ?? {};
  const fits = (caption: string, isPast: boolean) =>
    !(hidesPast && isPast) && translate(caption, user).toLowerCase().includes(text.toLowerCase());
  const today = day(0);
  const projects = [...data.projects.values()].filter(
    (project) =>
      user.AllowProjectView &&
      mayViewProject(project, user) &&
      !idl &&
      (!idp || project.IdProject === idp) &&
      (!ida || project.Address_Customer?.IdAddress === ida) &&
      (!idc || project.Contact_Customer?.IdContact === idc),
  );
  const ids = new Set(projects.map(({ IdProject }) => IdProject));
  return {
    projects: projects.filter(({ Caption, EndDate }) => fits(Caption, EndDate < today)),
    jobs: [...data.jobs.values()].filter(
      ({ Project, Caption, DayTimeIn }) => ids.has(Project.IdProject) && fits(Caption, DayTimeIn < today),
    ),
    activities: [...data.activities.values()].filter(
      ({ IdRefType, IdRefObject, Address, Contact, Lead, Caption, Finalized }) =>
        user.AllowActivityView &&
        (!idp || (IdRefType === e_Table.TableProject && IdRefObject === idp)) &&
        (!ida || Address?.IdAddress === ida) &&
        (!idc || Contact?.IdContact === idc) &&
        (!idl || Lead?.IdLead === idl) &&
        fits(Caption, Finalized),
    ),
    fits,
  };
}
