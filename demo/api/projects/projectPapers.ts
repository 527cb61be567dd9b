/*
 * Answers what can be read about a job or project beside its head. Appointments are not stored but
 * worked out from the job's times on each request, and reports come from a fixed table that serves
 * both the list and the print page. Records are reached through the visibility checks, except on
 * the signing page, which goes by the job's state instead.
 */
import type { DMSDetails, JobAppointmentEntry, ReportListEntry } from '../../../src/projects/records';
import { found, type Feature } from '../../feature';
import { jobStates, type Job } from '../../data/projects';
import { later } from '../../dates';
import { htmlPage } from '../../pages';
import { library } from '../../standIn';
import { numbered, say, translate } from '../../texts';
import { visibleJob, visibleProject } from './projectRights';

/**
 * The table value filters the list and must also match the type in the print path, so report 3 can
 * be printed for a job but not for a project.
 */
const reports: (ReportListEntry & { table: string })[] = [
  { IdReport: 1, table: 'project', Caption: say('Angebot', 'Quotation', 'Devis') },
  {
    IdReport: 2,
    table: 'project',
    Caption: say('Auftragsbestätigung', 'Order confirmation', 'Confirmation de commande'),
  },
  { IdReport: 3, table: 'job', Caption: say('Lieferschein', 'Delivery note', 'Bon de livraison') },
  {
    IdReport: 4,
    table: 'job',
    Caption: say('Packliste', 'Packing list', 'Liste de colisage'),
    PostCaption: say('Nach Lagerplatz', 'By storage place', 'Par emplacement'),
  },
];

/** They follow the job's period. What is sold is only brought. */
function appointmentsOf({ DayTimeOut, DayTimeIn, JobState, Caption }: Job): JobAppointmentEntry[] {
  const appointment = (Type: string, StartDate: string, hours: number) => ({
    Type,
    Caption,
    StartDate,
    EndDate: later(StartDate, hours * 60),
  });
  const delivery = appointment(say('Anlieferung', 'Delivery', 'Livraison'), DayTimeOut, 1);
  if (JobState === jobStates.sale) return [delivery];
  // Set-up starts when the hour of delivery ends, and dismantling ends with the job. Out at 8:00
  // and back at 18:00 gives delivery from 8 to 9, set-up from 9 to 12 and dismantling from 16 to
  // 18.
  return [
    delivery,
    appointment(say('Aufbau', 'Set-up', 'Montage'), later(DayTimeOut, 60), 3),
    appointment(say('Abbau', 'Dismantling', 'Démontage'), later(DayTimeIn, -2 * 60), 2),
  ];
}

/** What there is to read about a project or job beside its head: appointments, reports, where its documents lie. */
export const projectPapers: Feature = ({ get, data }) => {
  get(
    'Appointments/List/:id',
    ({ id, query, user }) =>
      appointmentsOf(visibleJob(data, id, user)).map(({ Type, ...entry }): JobAppointmentEntry =>
        query.get('style') === 'compact' ? { ...entry, PreCaption: Type } : { ...entry, Type },
      ),
    'AllowProjectView',
  );

  get(
    'Reports/List',
    ({ query }) => reports.filter(({ table }) => table === query.get('table')),
    'AllowProjectView',
  );

  get(
    '/print/:report/:type/:id',
    ({ id, path: { report, type }, user }) => {
      const { Caption } = found(
        reports.find(({ IdReport, table }) => IdReport === Number(report) && table === type),
      );
      // The type has matched a report by now, so whatever is not a job is a project.
      const object = type === 'job' ? visibleJob(data, id, user) : visibleProject(data, id, user);
      return htmlPage(translate(Caption ?? '', user), [numbered(object)]);
    },
    'AllowProjectView',
  );

  // Whoever takes the delivery signs, and has no account.
  get(
    '/deliverynote/sign/:id',
    ({ id }) => {
      // The job has to be out, which is also the condition under which its details carry the link
      // to this page.
      const { Number } = found(data.jobs.get(id), ({ JobState }) => JobState === jobStates.out);
      return htmlPage(`Delivery note ${Number}`, [
        'Here the receipt would be signed. The back button leads to the job.',
      ]);
    },
    'anybody',
    '6.2',
  );

  get(
    'DMS/Details',
    ({ query, user }): DMSDetails =>
      visibleProject(data, Number(query.get('id')), user) === data.tour
        ? {
            ProviderType: 1,
            Parameter1: library.site,
            Parameter2: library.drive,
            Parameter3: library.folderOfTour,
          }
        : { ProviderType: 0 },
    'AllowProjectView',
    '6.7',
  );
};
