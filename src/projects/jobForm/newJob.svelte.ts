import {
  AddressPicker,
  findAddress,
  idOfAddress,
  idOfContact,
  type AddressDetails,
  type ContactDetails,
} from '../../addresses';
import { addDay } from '../../common/time/dates';
import type { Opening } from '../../common/opening.svelte';
import { App } from '../../core/app.svelte';
import { getDataWait, RequestFailure, saveData } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { getLngText, type Text } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import { json2date } from '../../core/server/wireDates';
import { FormState } from '../../ui';

import type { JobSaveRequest, NewAddress, NewJobFormData, ProjectDetails } from '../records';
import { periodOf, type Period } from './period';
import { jobRequestOf } from './request';

interface Rules {
  missingName: Text | undefined;
  countryIsRecord: boolean;
  /** Later an address shows its first contact by itself, whether or not the job names one. */
  namesFirstContact: boolean;
}

const rules = byVersion<Rules>({
  '6.0': {
    missingName: ['Bitte geben Sie eine Jobbezeichnung ein', 'Enter a Job Name'],
    countryIsRecord: false,
    namesFirstContact: true,
  },
  '6.3': { missingName: ['Bitte geben Sie eine Jobbezeichnung ein', 'Enter a Job name'] },
  // From here on the server decides whether a job needs a name.
  '6.5': { missingName: undefined, countryIsRecord: true, namesFirstContact: false },
});

interface NewJobOptions {
  /** The project that gets the job. Without one a new project is made for it, of the same name. */
  project?: ProjectDetails;
  /** Gets the new job's id. The form's buttons stay locked until it has finished. */
  onsaved: (idJob: number) => unknown;
  /** Loads again what shows the jobs or projects. */
  reload: () => unknown;
}

/**
 * Leads from a saved form to its job or project. The form stays until that shows: on a slow line the user would
 * otherwise look for it in the screen below, which does not know it yet.
 */
export async function leaveFor(path: string, form: Opening): Promise<void> {
  router.go(path);
  await form.closed;
}

/** A job being entered, from the opening of the form to its save. */
export class NewJob extends FormState {
  countries = $state.raw<readonly { IdCountry: number; Caption: string }[]>([]);
  picker = $state.raw<AddressPicker>();
  readonly input: Input;
  /** The delivery address while it is typed in instead of chosen. */
  newAddress = $state<ReturnType<typeof emptyAddress>>();

  static async load(opening: Opening, options: NewJobOptions): Promise<NewJob> {
    const formData = await getDataWait<NewJobFormData | null>(
      'jobs/getformdata/',
      { type: 'add' },
      opening.signal,
    );
    const job = new NewJob(opening, formData ?? {}, options);
    if (job.allowManualAddressInput) await job.#loadForCustomer();
    return job;
  }

  constructor(
    opening: Opening,
    readonly formData: NewJobFormData,
    readonly options: NewJobOptions,
  ) {
    super(opening);
    this.input = $state(inputOf(formData, options.project));
  }

  get addProject(): boolean {
    return this.options.project === undefined;
  }

  /** The hint for an empty name, in versions in which the client has to insist on one. */
  get missingName(): string | undefined {
    return rules.missingName && getLngText(...rules.missingName);
  }

  /** Customers enter projects of their own, and their addresses may be new. */
  get allowManualAddressInput(): boolean {
    return App.GlobalWebSettings?.IszvUser === false;
  }

  get allowShowStock(): boolean {
    const { MultisiteEnabled } = App.GlobalServerWebSettings ?? {};
    return MultisiteEnabled === true && (this.formData.StockSelection?.length ?? 0) > 1;
  }

  async #loadForCustomer(): Promise<void> {
    /** A failure shows in the form, which opens all the same. */
    const orNothing = async <Answer>(answer: Promise<Answer>) => {
      try {
        return await answer;
      } catch (failure) {
        if (!(failure instanceof RequestFailure)) throw failure;
        this.errors.show(failure);
        return undefined;
      }
    };
    const { signal } = this.opening;
    const { IdAddress } = App.GlobalWebSettings ?? {};
    const [customer, countries] = await Promise.all([
      IdAddress && this.addProject ? orNothing(findAddress(IdAddress, signal)) : undefined,
      orNothing(getDataWait<typeof this.countries>('Common/GetCountryList', {}, signal)),
    ]);
    this.input.Address_Customer = customer ?? null;
    this.countries = countries ?? [];
  }

  chooseCustomer(): void {
    this.picker = new AddressPicker({
      onpick: ({ Address, Contact }) => {
        Object.assign(this.input, { Address_Customer: Address, Contact_Customer: Contact });
      },
      errors: this.errors,
    });
  }

  chooseDelivery(): void {
    this.picker = new AddressPicker({
      ...(!this.addProject && { showcontacts: true, showleads: false }),
      onpick: ({ Address, Contact }) => {
        const first = rules.namesFirstContact ? Address?.PrimaryContact : null;
        Object.assign(this.input, { Address_Delivery: Address, Contact_Delivery: Contact ?? first ?? null });
        this.newAddress = undefined;
      },
      errors: this.errors,
    });
  }

  /** The picked address is kept, and returns if the user closes the inputs again. */
  toggleManualAddressInput(): void {
    this.newAddress = this.newAddress ? undefined : emptyAddress(this.countries[0]?.IdCountry);
  }

  async saveNewJobProject(): Promise<void> {
    await this.send(async () => {
      const { ID } = await saveData('Jobs/Save/', this.#request());
      await this.options.onsaved(ID ?? 0);
    });
  }

  protected override reload(): unknown {
    return this.options.reload();
  }

  #request(): JobSaveRequest {
    const { input, newAddress } = this;
    const { project } = this.options;
    return {
      ...jobRequestOf(input),
      ...(input.Stock !== null && { Stock: { IdStock: input.Stock, ID: input.Stock } }),
      ...(newAddress && { Address_Delivery: requestOf(newAddress, this.addProject), Contact_Delivery: null }),
      Project: project
        ? { IdProject: project.IdProject }
        : {
            Caption: input.Caption,
            Address_Customer: idOfAddress(input.Address_Customer),
            Contact_Customer: idOfContact(input.Contact_Customer),
          },
    };
  }
}

/**
 * The period that the server proposes. Without one it is the project's days or, if the project has begun, one day from
 * now. Only the server's proposal comes with times.
 */
export function proposedPeriod(
  { DefaultStartDate, DefaultEndDate }: NewJobFormData,
  project?: Pick<ProjectDetails, 'StartDate' | 'EndDate'>,
): Period {
  const [start, end] = [json2date(DefaultStartDate), json2date(DefaultEndDate)];
  if (start && end) return periodOf(start, end);
  const now = new Date();
  const days = (first: Date, last: Date | null) => ({
    ...periodOf(null, null),
    DayTimeOut: first,
    DayTimeIn: last ?? addDay(first, 1),
  });
  // If the server proposes only a start or only an end, a new project uses that one.
  if (!project) return days(start ?? now, end);
  const projectStart = json2date(project.StartDate);
  return projectStart && projectStart >= now
    ? days(projectStart, json2date(project.EndDate))
    : days(now, null);
}

/** What the form edits, by the names of its inputs. */
function inputOf(formData: NewJobFormData, project: ProjectDetails | undefined) {
  return {
    Caption: '',
    JobState: formData.JobStateSelection?.[0]?.Id ?? null,
    Stock: formData.StockSelection?.[0]?.Id ?? null,
    ...proposedPeriod(formData, project),
    Address_Customer: null as AddressDetails | null,
    Contact_Customer: null as ContactDetails | null,
    Address_Delivery: null as AddressDetails | null,
    Contact_Delivery: null as ContactDetails | null,
  };
}

type Input = ReturnType<typeof inputOf>;

const emptyAddress = (Country: number | null = null) => ({
  Company: '',
  Surname: '',
  FirstName: '',
  Street: '',
  Zip: '',
  City: '',
  Country,
  Phone: '',
  Fax: '',
  EMail: '',
  WWWAdress: '',
});

function requestOf(
  { Surname, FirstName, Country, ...address }: ReturnType<typeof emptyAddress>,
  addProject: boolean,
): NewAddress {
  const request = { ...address, Country, PrimaryContact: { FirstName, Surname } };
  if (!addProject) return request;
  // With a new project the server takes the country's id as a text.
  const IdCountry = Country === null ? null : String(Country);
  return { ...request, Country: rules.countryIsRecord ? { IdCountry } : IdCountry };
}
