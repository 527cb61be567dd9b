import { AddressPicker, type AddressDetails, type ContactDetails } from '../../../addresses';
import type { ServerColor } from '../../../common/colors';
import { commonLabels } from '../../../common/labels';
import type { Opening } from '../../../common/opening.svelte';
import { App } from '../../../core/app.svelte';
import { saveData, toJson } from '../../../core/server/requests';
import { texts } from '../../../core/language/texts';
import { FormState, type Message } from '../../../ui';
import type {
  HeadFormData,
  HeadSaveRequest,
  JobDetails,
  ProjectDetails,
  SelectionEntry,
} from '../../records';
import { rules } from '../rules';
import { PrintDialog } from './print';

const labels = texts({ saved: ['Gespeichert.', 'Saved.', 'Enregistré.'] });

/** What a project and a job call differently. */
interface Stored {
  /** The name of the status in the request. */
  stateName: 'ProjectState' | 'JobState';
  states: SelectionEntry[] | null | undefined;
  stateCaption: string | undefined;
  stateId: number | undefined;
  Address: AddressDetails | null | undefined;
  Contact: ContactDetails | null | undefined;
}

/**
 * Not every server sends the id of the stored status. Without one it is looked up by its caption among the offered
 * ones.
 */
function stateOf({ states, stateCaption, stateId }: Stored): number | null {
  return stateId ?? states?.filter(({ Caption }) => Caption === stateCaption).at(-1)?.Id ?? null;
}

/** What the heads of a project and a job share. The input stays after a save, and the record as it was loaded. */
export abstract class Head<
  Details extends ProjectDetails | JobDetails = ProjectDetails | JobDetails,
> extends FormState {
  readonly input;
  picker = $state.raw<AddressPicker>();
  print = $state.raw<PrintDialog>();
  #saved = $state.raw<{ message: Message; isUnchanged: () => boolean }>();

  constructor(
    opening: Opening,
    readonly record: Details,
    /** Only for a user who may change something. */
    readonly formData: HeadFormData | undefined,
    readonly stored: Stored,
  ) {
    super(opening);
    const IdCategory = record.Category?.IdCategory ?? -1;
    this.input = $state({
      Caption: record.Caption ?? '',
      State: stateOf(stored),
      Stock: (record.Stock?.IdStock ?? null) as number | null,
      Category: IdCategory >= 0 ? IdCategory : null,
      Address: stored.Address ?? null,
      Contact: stored.Contact ?? null,
    });
  }

  abstract get addressCaption(): string;
  abstract save(): Promise<void>;
  protected abstract get printed(): ConstructorParameters<typeof PrintDialog>;

  /** Stands below the address. */
  get addressNote(): string | null | undefined {
    return undefined;
  }

  /** What the last save has said. It holds for what was saved, and goes with the first change. */
  get savedMessage(): Message | undefined {
    return this.#saved?.isUnchanged() ? this.#saved.message : undefined;
  }

  get editAddressCaption(): string {
    return `${commonLabels.LabelEdit}: ${this.addressCaption}`;
  }

  /** Whether all required values are there. Even the stored record may lack one. */
  get isComplete(): boolean {
    return this.input.State !== null;
  }

  get allowEdit(): boolean {
    return this.record.AllowHeadEdit === true;
  }

  get allowPrint(): boolean {
    return this.allowEdit || rules.printsReadOnlyHead;
  }

  get showsSite(): boolean {
    return this.formData !== undefined && App.GlobalServerWebSettings?.MultisiteEnabled === true;
  }

  get showsCategory(): boolean {
    const offersSome = this.allowEdit && Boolean(this.formData?.CategorySelection?.length);
    return rules.hasCategories && (this.input.Category !== null || offersSome);
  }

  /** Category 0 has none. */
  get categoryColor(): ServerColor {
    const { Category } = this.record;
    if (this.input.Category !== Category?.IdCategory) return this.#categoryEntry?.Color;
    return Category.IdCategory > 0 ? Category.Color : undefined;
  }

  get #categoryEntry() {
    return this.formData?.CategorySelection?.find(({ IdCategory }) => IdCategory === this.input.Category);
  }

  chooseAddress(): void {
    // The address stands beside the form, which locks only what is inside.
    if (this.sending) return;
    this.picker = new AddressPicker({
      showcontacts: true,
      showleads: false,
      onpick: ({ Address, Contact }) => {
        Object.assign(this.input, { Address, Contact });
        // The last failure no longer applies to the new address.
        this.errors.message = null;
      },
      errors: this.errors,
    });
  }

  showPrintDialog(): Promise<void> {
    this.print = new PrintDialog(...this.printed);
    return this.print.loaded;
  }

  protected get sharedRequest(): HeadSaveRequest {
    const { Caption, Stock, Category } = this.input;
    return {
      Caption,
      Stock: Stock === null ? {} : { IdStock: Stock, ID: Stock },
      ...(rules.hasCategories &&
        Category !== null && { Category: { IdCategory: this.#categoryEntry?.Id ?? Category } }),
    };
  }

  /**
   * Saves the head, and returns the request if it was accepted. `request` is called after the fields have been checked.
   */
  protected async post<Request>(path: string, request: () => Request): Promise<Request | undefined> {
    let saved: Request | undefined;
    const steps = async () => {
      this.#saved = undefined;
      const sent = request();
      const json = toJson(sent);
      const { Message, ErrorMessages } = (await saveData(path, sent)) ?? {};
      saved = sent;
      // An accepted save may come with warnings.
      const said = rules.showsWholeAnswer
        ? [Message || labels.saved, ...Object.values(ErrorMessages ?? {})]
        : [Message];
      const lines = said.flatMap((line) => line || []);
      if (lines.length === 0) return;
      this.#saved = { message: { kind: 'success', lines }, isUnchanged: () => toJson(request()) === json };
    };
    if (this.allowEdit) await this.send(steps, { staysOpen: true });
    return saved;
  }
}
