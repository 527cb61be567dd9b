import { AddressPicker, type AddressDetails, type ContactDetails } from '../addresses';
import { addDay, correctDateTimepicker } from '../common/dates';
import type { Opening } from '../common/opening.svelte';
import { App } from '../core/app.svelte';
import { getDataWait, RequestFailure, saveData } from '../core/requests';
import { getLngText, type Text } from '../core/texts';
import { byVersion } from '../core/versions';
import { json2date } from '../core/wireDates';
import { FormState } from '../ui';
import type { JobSaveRequest, NewAddress, NewJobFormData } from './records';

const rules = byVersion<{ missingName: Text | undefined; countryIsRecord: boolean }>({
  '6.0': {
    missingName: ['Bitte geben Sie eine Jobbezeichnung ein', 'Enter a Job Name'],
    countryIsRecord: false,
  },
  '6.3': { missingName: ['Bitte geben Sie eine Jobbezeichnung ein', 'Enter a Job name'] },
  // From here on the server decides whether a project needs a name.
  '6.5': { missingName: undefined, countryIsRecord: true },
});

/** Gets the id of the project's first job, while the form is still held. */
type OnSaved = (idJob: number) => Promise<void>;

/** A project and its first job being entered, from the opening of the form to its save. */
export class NewProject extends FormState {
  countries = $state.raw<readonly { IdCountry: number; Caption: string }[]>([]);
  picker = $state.raw<AddressPicker>();
  readonly input: Input;
  /** The delivery address while it is typed in instead of chosen. */
  newAddress = $state<ReturnType<typeof emptyAddress>>();

  readonly #onsaved: OnSaved;

  static async load(opening: Opening, onsaved: OnSaved): Promise<NewProject> {
    const formData = await getDataWait<NewJobFormData>('jobs/getformdata/', { type: 'add' }, opening.signal);
    const project = new NewProject(opening, formData, onsaved);
    if (project.allowManualAddressInput) await project.#loadForCustomer();
    return project;
  }

  constructor(
    opening: Opening,
    readonly formData: NewJobFormData,
    onsaved: OnSaved,
  ) {
    super(opening);
    this.input = $state(inputOf(formData));
    this.#onsaved = onsaved;
  }

  /** What is said of an empty name, where the client has to ask for one. */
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
    /** One failure does not keep the user from the rest. */
    const get = async <Answer>(path: string) => {
      try {
        return await getDataWait<Answer>(path, {}, this.opening.signal);
      } catch (failure) {
        if (!(failure instanceof RequestFailure)) throw failure;
        this.errors.show(failure);
        return undefined;
      }
    };
    const { IdAddress } = App.GlobalWebSettings ?? {};
    const [customer, countries] = await Promise.all([
      IdAddress ? get<AddressDetails>(`Addresses/Details/${IdAddress}`) : undefined,
      get<typeof this.countries>('Common/GetCountryList'),
    ]);
    this.input.Address_Customer = customer ?? null;
    this.countries = countries ?? [];
  }

  /** Keeps the end behind the start, after each change of one of them. */
  correctPeriod(triggeredByStartDatepicker = false): void {
    const { input } = this;
    const [start, end] = correctDateTimepicker(startOf(input), endOf(input), { triggeredByStartDatepicker });
    [input.DayTimeOut, input.DayTimeIn] = [start, end];
    // A time that is left open stays so.
    input.DayTimeOutTime &&= start;
    input.DayTimeInTime &&= end;
  }

  chooseCustomer(): void {
    this.picker = new AddressPicker({
      onpick: ({ Address, Contact }) => {
        Object.assign(this.input, { Address_Customer: Address, Contact_Customer: Contact });
      },
      onfail: (failure) => this.errors.show(failure),
    });
  }

  chooseDelivery(): void {
    this.picker = new AddressPicker({
      onpick: ({ Address, Contact }) => {
        Object.assign(this.input, { Address_Delivery: Address, Contact_Delivery: Contact });
        this.newAddress = undefined;
      },
      onfail: (failure) => this.errors.show(failure),
    });
  }

  /** The chosen address stays for when the typed one is given up. */
  toggleManualAddressInput(): void {
    this.newAddress = this.newAddress ? undefined : emptyAddress(this.countries[0]?.IdCountry);
  }

  async saveNewJobProject(): Promise<void> {
    await this.send(async () => {
      const { ID } = await saveData('Jobs/Save/', this.#request());
      await this.#onsaved(ID ?? 0);
    });
  }

  #request(): JobSaveRequest {
    const { input, newAddress } = this;
    return {
      Caption: input.Caption,
      JobState: { IdJobState: input.JobState, ID: input.JobState },
      ...(input.Stock !== null && { Stock: { IdStock: input.Stock, ID: input.Stock } }),
      DayTimeOut: startOf(input),
      DayTimeIn: endOf(input),
      Address_Delivery: newAddress ? requestOf(newAddress) : idOfAddress(input.Address_Delivery),
      Contact_Delivery: newAddress ? null : idOfContact(input.Contact_Delivery),
      Project: {
        Caption: input.Caption,
        Address_Customer: idOfAddress(input.Address_Customer),
        Contact_Customer: idOfContact(input.Contact_Customer),
      },
    };
  }
}

/** What the form edits, by the names of its inputs. */
function inputOf({ JobStateSelection, StockSelection, ...proposed }: NewJobFormData) {
  const [start, end] = [json2date(proposed.DefaultStartDate), json2date(proposed.DefaultEndDate)];
  const day = start ?? new Date();
  return {
    Caption: '',
    JobState: JobStateSelection?.[0]?.Id ?? null,
    Stock: StockSelection?.[0]?.Id ?? null,
    DayTimeOut: day,
    DayTimeIn: end ?? addDay(day, 1),
    // A time that is left open is midnight.
    DayTimeOutTime: start && end && start,
    DayTimeInTime: start && end,
    Address_Customer: null as AddressDetails | null,
    Contact_Customer: null as ContactDetails | null,
    Address_Delivery: null as AddressDetails | null,
    Contact_Delivery: null as ContactDetails | null,
  };
}

type Input = ReturnType<typeof inputOf>;

function join(day: Date, time: Date | null): Date {
  const [hours, minutes] = [time?.getHours() ?? 0, time?.getMinutes() ?? 0];
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes);
}

const startOf = ({ DayTimeOut, DayTimeOutTime }: Input) => join(DayTimeOut, DayTimeOutTime);
const endOf = ({ DayTimeIn, DayTimeInTime }: Input) => join(DayTimeIn, DayTimeInTime);

const idOfAddress = (address: AddressDetails | null) => address && { IdAddress: address.IdAddress };
const idOfContact = (contact: ContactDetails | null) => contact && { IdContact: contact.IdContact };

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

function requestOf({ Surname, FirstName, Country, ...address }: ReturnType<typeof emptyAddress>): NewAddress {
  const IdCountry = Country === null ? null : String(Country);
  return {
    ...address,
    Country: rules.countryIsRecord ? { IdCountry } : IdCountry,
    PrimaryContact: { FirstName, Surname },
  };
}
