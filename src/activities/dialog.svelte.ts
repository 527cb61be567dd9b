import { AddressPicker, idOfAddress, idOfContact, type Party } from '../addresses';
import type { FoundObject } from '../common/answers/autoComplete';
import type { Key } from '../common/answers/newestAnswer.svelte';
import { existing } from '../common/answers/existing';
import { addHour, toMinute } from '../common/time/dates';
import { Dialog } from '../common/dialog.svelte';
import type { Opening } from '../common/opening.svelte';
import { App } from '../core/app.svelte';
import type { SaveResponse } from '../core/records';
import { showOnPage } from '../core/pageErrors';
import { getDataWait, saveData, type RequestFailure } from '../core/server/requests';
import { byVersion } from '../core/versions';
import { json2date } from '../core/server/wireDates';
import { FormState } from '../ui';
import type { ActivityDetails, ActivityFormData, ActivitySaveRequest } from './records';

const rules = byVersion({
  '6.0': { onlyNotesHaveBody: true, marksInputs: false, hasLeads: false, choosesReference: false },
  '6.4': { onlyNotesHaveBody: false },
  '6.5': { marksInputs: true, hasLeads: true },
  '6.6': { choosesReference: true },
});

const types = { note: 1, task: 4 };

interface ActivityDialogOptions {
  /** The activity to show. Without it the user enters a new one. */
  IdActivity?: number;
  /** What a new activity is about: table id, id and caption of the object. */
  reference?: Reference;
  /** Whom a new activity concerns. */
  party?: Party;
  /** What the party's row is called, where that is not "Address". */
  partyCaption?: string;
  /** Whether the picker offers leads. For an activity that already has a lead it always does. */
  showleads?: boolean;
  /** The picker's search asks for contacts. Without it the server decides. */
  showcontacts?: boolean;
  /** The activity is saved and the dialog closed: load again what shows activities. True if none of that shows it. */
  onsaved: (IdActivity: Key) => unknown;
  /** Called when the activity could not be loaded; the dialog stays closed. By default the page shows the failure. */
  onfail?: ((failure: RequestFailure) => unknown) | undefined;
}

type Reference = Required<Pick<ActivityDetails, 'IdRefType' | 'IdRefObject' | 'ActivityObject'>>;

/**
 * One opening of the activity dialog. The screen makes a new one each time,
 * `this.dialog = new ActivityDialog({ IdActivity, onsaved: () => this.reload() })`, and shows
 * `<ActivityDialogPane {dialog} />`.
 */
export class ActivityDialog extends Dialog<ActivityForm> {
  constructor(readonly options: ActivityDialogOptions) {
    super((opening) => loadForm(opening, options), { onfail: options.onfail ?? showOnPage });
  }
}

async function loadForm(opening: Opening, options: ActivityDialogOptions): Promise<ActivityForm> {
  const { IdActivity } = options;
  const { signal } = opening;
  const activity =
    IdActivity === undefined
      ? undefined
      : existing(await getDataWait<ActivityDetails | null>(`Activities/Details/${IdActivity}`, {}, signal));
  const isReadOnly = activity && !activity.AllowEdit;
  const formData = isReadOnly
    ? {}
    : await getDataWait<ActivityFormData>(`Activities/GetFormdata/${IdActivity ?? ''}`, {}, signal);
  return new ActivityForm(opening, options, formData, activity);
}

/** What the dialog shows and the user enters. */
export class ActivityForm extends FormState {
  picker = $state.raw<AddressPicker>();
  readonly input;

  readonly allowEdit: boolean;
  readonly hasBody: boolean;
  /** Whether the body is HTML. Otherwise it is plain text and can only be read. */
  readonly hasRichText: boolean;

  constructor(
    opening: Opening,
    readonly options: ActivityDialogOptions,
    readonly formData: ActivityFormData,
    /** As the server has it; missing for a new one. */
    readonly activity?: ActivityDetails,
  ) {
    super(opening);
    this.errors.marksInputs = rules.marksInputs;
    const isNote = activity?.IdActivityType === types.note;
    this.allowEdit = !activity || activity.AllowEdit === true;
    this.hasBody = isNote || !rules.onlyNotesHaveBody;
    this.hasRichText = !activity || (activity.AllowBodyEdit ?? isNote);
    this.input = $state(activity ? inputOf(activity) : newInput(formData, options));
    if (rules.choosesReference) {
      this.input.IdRefType ||= formData.Tables?.[0]?.Id ?? 0;
      this.input.IdRefObject ??= 0;
    }
  }

  get isTask(): boolean {
    return this.input.IdActivityType === types.task;
  }

  /** Where there is nothing to choose from, the object can only be read. */
  get allowReferenceEdit(): boolean {
    return rules.choosesReference && this.allowEdit && Boolean(this.formData.Tables?.length);
  }

  chooseReference(object: FoundObject | null): void {
    this.input.IdRefObject = object?.id ?? 0;
    this.input.ActivityObject = object?.caption ?? '';
  }

  chooseParty(): void {
    this.picker = new AddressPicker({
      showleads: Boolean(this.options.showleads || this.activity?.Lead),
      showcontacts: this.options.showcontacts,
      onpick: (party) => Object.assign(this.input, party),
      errors: this.errors,
    });
  }

  async saveActivity(): Promise<void> {
    let answer: SaveResponse | undefined;
    const isSaved = await this.send(
      async () => (answer = await saveData('Activities/Save', this.#request())),
    );
    const id = this.activity?.IdActivity ?? answer?.ID;
    if (isSaved) await this.handOn(id, this.options.onsaved, this.input.StartDate);
  }

  protected override reload(): unknown {
    return this.options.onsaved(this.activity?.IdActivity);
  }

  #request(): ActivitySaveRequest {
    const { input } = this;
    const sendsBody = rules.onlyNotesHaveBody || this.hasRichText;
    return {
      IdActivity: this.activity?.IdActivity,
      IdActivityType: input.IdActivityType,
      IdTaskType: this.isTask ? input.IdTaskType : undefined,
      Caption: input.Caption,
      StartDate: input.StartDate,
      EndDate: input.EndDate,
      IdUser: input.IdUser,
      IdRefType: input.IdRefType,
      IdRefObject: input.IdRefObject,
      AllowBodyEdit: rules.onlyNotesHaveBody ? undefined : this.hasRichText,
      Body: sendsBody ? (input.Body ?? undefined) : undefined,
      Address: idOfAddress(input.Address),
      Contact: idOfContact(input.Contact),
      Lead: rules.hasLeads ? input.Lead && { IdLead: input.Lead.IdLead } : undefined,
      Finalized: input.Finalized,
    };
  }
}

/** What the form edits, by the names that the values have in the request. */
function inputOf(activity: ActivityDetails) {
  return {
    IdActivityType: activity.IdActivityType as number | null,
    IdTaskType: activity.IdTaskType ?? null,
    Caption: activity.Caption,
    StartDate: json2date(activity.StartDate),
    EndDate: json2date(activity.EndDate),
    IdUser: activity.IdUser,
    IdRefType: activity.IdRefType,
    IdRefObject: activity.IdRefObject,
    ActivityObject: activity.ActivityObject,
    Address: activity.Address,
    Contact: activity.Contact,
    Lead: activity.Lead ?? null,
    Finalized: activity.Finalized,
    Body: activity.Body,
  };
}

function newInput(
  { ActivityTypes, TaskTypes, Users }: ActivityFormData,
  { reference, party }: ActivityDialogOptions,
): ReturnType<typeof inputOf> {
  const now = toMinute(new Date());
  const isOwn = ({ IdUser }: { IdUser: number }) => IdUser === App.GlobalWebSettings?.IdUser;
  return {
    IdActivityType: ActivityTypes?.[0]?.IdActivityType ?? null,
    IdTaskType: TaskTypes?.[0]?.IdTaskType ?? null,
    Caption: '',
    StartDate: now,
    EndDate: addHour(now, 1),
    IdUser: (Users?.find(isOwn) ?? Users?.[0])?.IdUser ?? null,
    IdRefType: reference?.IdRefType,
    IdRefObject: reference?.IdRefObject,
    ActivityObject: reference?.ActivityObject,
    ...(party ?? { Address: null, Contact: null, Lead: null }),
    Finalized: false,
    Body: '',
  };
}
