/*
 * Loads a lead, lets the user edit it and saves it. `load` fetches the form's choices and, where
 * the route names an id, the lead itself, and wraps both in a form object that `enter` puts on the
 * screen. `inputOf` flattens the server's record into plain editable values. On saving,
 * `requestOf` builds the nested body from them again and takes the ids of existing records from
 * the lead as it was loaded.
 */
import { existing } from '../common/answers/existing';
import { pathSegment } from '../common/links/pathSegment';
import { keptOverLogin } from '../core/session/interruption.svelte';
import { getData, saveData } from '../core/server/requests';
import { router, type Screen, type Visit } from '../core/routing/router.svelte';
import { getLngText } from '../core/language/texts';
import { FormState } from '../ui';
import type { LeadDetails, LeadFormData, LeadSaveRequest } from './records';

export { default as view } from './LeadCreate.svelte';

/** One lead being entered or changed, from the opening of the form to its save. */
class LeadForm extends FormState {
  readonly input;

  constructor(
    readonly formData: LeadFormData,
    /** As the server has it; missing for a new one. */
    readonly lead?: LeadDetails,
  ) {
    super();
    // The input is a separate object of plain values, so typing leaves `lead` as it was loaded.
    // The title therefore keeps the saved name, and `requestOf` finds the original ids.
    this.input = $state(inputOf(lead));
  }

  async saveLead(): Promise<void> {
    await this.send(async () => {
      // A new lead has no id before this answer, so the way to its page comes from `ID`. `isOpen`
      // is read after the wait: a form that was closed in the meantime no longer moves the user to
      // another page.
      const { ID } = await saveData('Leads/Save/', requestOf(this.input, this.lead));
      // Replaces the form in the history, so that the back button doesn't lead to it again.
      if (this.isOpen) router.replace(`/lead/${ID}`);
    });
  }
}

/** What the form edits, by the names of its inputs. What is null on the server stays so until somebody changes it. */
function inputOf({
  Company = '',
  Name2 = '',
  Salutation,
  Surname = '',
  FirstName = '',
  Street = '',
  Zip = '',
  City = '',
  Country,
  Phone = '',
  Mobile = '',
  Fax = '',
  EMail = '',
  WWWAdress = '',
  Department = '',
  Position = '',
  Comment = '',
  Industry,
  CRMCategory,
  CRMExtension,
}: Partial<LeadDetails> = {}) {
  // Defaults replace undefined but not null: a missing `Income` becomes 0, one of null stays null.
  // `?? {}` is needed because a `CRMExtension` of null could not be destructured.
  const {
    NextBigThing = '',
    Source = '',
    Recommendation = '',
    ProjectsPerYear = 0,
    BudgetPerYear = 0,
    Income = 0,
    Employees = 0,
  } = CRMExtension ?? {};
  // The four choices shrink to their bare ids, with null for nothing chosen.
  return {
    ...{ Company, Name2, Surname, FirstName, Street, Zip, City, Phone, Mobile, Fax, EMail, WWWAdress },
    ...{ Department, Position, Comment },
    ...{ NextBigThing, Source, Recommendation, ProjectsPerYear, BudgetPerYear, Income, Employees },
    Salutation: Salutation?.IdSalutation ?? null,
    Country: Country?.IdCountry ?? null,
    Industry: Industry?.IdIndustry ?? null,
    CRMCategory: CRMCategory?.IdCRMCategory ?? null,
  };
}

/**
 * The way back from `inputOf`. A chosen id is wrapped under both names the server uses, so a
 * `Country` of 5 becomes `{ IdCountry: 5, ID: 5 }`, and null stays null.
 */
function requestOf(input: ReturnType<typeof inputOf>, lead: LeadDetails | undefined): LeadSaveRequest {
  const { Salutation, Country, Industry, CRMCategory, ...rest } = input;
  // Takes the members of the extension out, so that `head` keeps just the texts that belong to the
  // lead itself.
  const { NextBigThing, Source, Recommendation, ProjectsPerYear, BudgetPerYear, Income, Employees, ...head } =
    rest;
  // These ids are sent only if the loaded lead had an extension. Spreading undefined adds nothing,
  // so a new lead's body has neither them nor `IdLead`.
  const { IdCRMExtension, ID } = lead?.CRMExtension ?? {};
  return {
    ...head,
    ...(lead && { IdLead: lead.IdLead }),
    Salutation: Salutation === null ? null : { IdSalutation: Salutation, ID: Salutation },
    Country: Country === null ? null : { IdCountry: Country, ID: Country },
    Industry: Industry === null ? null : { IdIndustry: Industry, ID: Industry },
    CRMCategory: CRMCategory === null ? null : { IdCRMCategory: CRMCategory, ID: CRMCategory },
    CRMExtension: {
      ...(lead?.CRMExtension && { IdCRMExtension, ID }),
      NextBigThing,
      Source,
      Recommendation,
      BudgetPerYear,
      Income,
      ProjectsPerYear: ProjectsPerYear?.toString() ?? null,
      Employees: Employees?.toString() ?? null,
    },
  };
}

export class Controller implements Screen<LeadForm> {
  /**
   * Raw state notices when the form is replaced, not changes within it. The form's `input` is
   * reactive by itself.
   */
  form = $state.raw<LeadForm>();
  readonly drafts = keptOverLogin(this, 'form');

  get title(): string {
    const lead = this.form?.lead;
    if (!lead) return this.whenFailed.title;
    // `||` rather than `??`, so that an empty company also gives way to the person's name.
    return lead.Company || `${lead.FirstName ?? ''} ${lead.Surname ?? ''}`;
  }

  get whenFailed() {
    return { title: getLngText('Lead', 'Lead', 'Initiateur'), titleUrl: '#/addressbook' };
  }

  get titleUrl(): string {
    const lead = this.form?.lead;
    return lead ? `#/lead/${lead.IdLead}` : this.whenFailed.titleUrl;
  }

  async load({ params: { lead_id: id }, signal }: Visit): Promise<LeadForm> {
    const path = id && `Leads/details/${pathSegment(id)}`;
    // Both requests run side by side, and a failure of either one fails the load. Without an id in
    // the route the second is skipped and `lead` stays undefined, which makes it a new lead.
    const [formData, lead] = await Promise.all([
      getData<LeadFormData | null>('Leads/GetFormData/', undefined, signal),
      path ? getData<LeadDetails | null>(path, undefined, signal).then(existing) : undefined,
    ]);
    return new LeadForm(formData ?? {}, lead);
  }

  enter(_visit: Visit, form: LeadForm): void {
    // A form that is already there wins over the one just loaded, so what has been typed into it
    // is not replaced.
    this.form ??= form;
  }
}
