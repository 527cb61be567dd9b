import { buildRedirectLinkByTableId } from '../common/links/links';
import { Opening } from '../common/opening.svelte';
import { App } from '../core/app.svelte';
import { e_Table } from '../core/enumerations';
import { showOnPage } from '../core/pageErrors';
import { getDataWait, RequestFailure, saveData } from '../core/server/requests';
import { sessionSignal } from '../core/session/loginData';
import { texts } from '../core/language/texts';
import { layout } from '../core/layout.svelte';
import type { Right } from '../core/records';
import { FormState, whenFree } from '../ui';
import { loadObjectDetails, type ObjectDetails } from './objectDetails';
import { answerOf, inputOf, type ParameterInput } from './parameters';
import type { WorkflowMessageAnswer, WorkflowMessageFormData, WorkflowProcessResponse } from './records';
import { rules } from './rules';

/** By table id: other objects have no screen of their own. */
const referenceLabels: Partial<Record<number, string>> = texts({
  [e_Table.TableAddress]: ['Adresse öffnen', 'Open address', "Ouvrir l'adresse"],
  [e_Table.TableItem]: ['Artikel öffnen', 'Open Item', "Ouvrir l'article"],
  [e_Table.TableProject]: ['Projekt öffnen', 'Open Project', 'Ouvrir Projet'],
});

/** A message may go to somebody who cannot see what it is about. */
const referenceRights: Partial<Record<number, Right>> = {
  [e_Table.TableAddress]: 'AllowMDAddressView',
  [e_Table.TableItem]: 'AllowMDItemView',
  [e_Table.TableProject]: 'AllowProjectView',
};

/** Long enough to see that a question has gone and another one comes. */
const pause = 700;

interface WorkflowDialogOptions {
  /** The message to open. Without it the server is asked for one that a save has raised. */
  id?: number;
  /** The user has answered, and no further message is open: load again what the answers may have changed. */
  onanswered?: () => unknown;
  /** The messages are the page itself: each stays until the next one comes, and what can't be loaded shows there. */
  inPage?: boolean;
}

/**
 * The messages that the server's workflows have for the user, one after the other. The screen makes a new one
 * each time, `this.workflow = new WorkflowDialog()` after a save, and shows `<WorkflowDialogPane dialog={workflow} />`.
 */
export class WorkflowDialog {
  /** The one that shows, or the last one that did. */
  message = $state.raw<WorkflowMessage>();
  isFinished = $state(false);
  /** Why the next message is missing from the page. */
  failure = $state.raw<RequestFailure>();
  #next: number | undefined;
  /** Of all the messages together. */
  readonly #opening = new Opening();

  constructor(readonly options: WorkflowDialogOptions = {}) {
    this.#next = options.id;
    void this.load();
  }

  get isOpen(): boolean {
    return this.message?.isOpen === true;
  }

  /** Loads the next message, and after a failure the same one again. */
  async load(): Promise<void> {
    const session = sessionSignal();
    this.failure = undefined;
    try {
      const formData = await loadMessage(this.#next, this.#opening.signal);
      if (formData) {
        await whenFree();
        if (!this.#opening.isOpen || session.aborted) return;
        this.message = new WorkflowMessage(this, formData);
        return;
      }
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.options.inPage) this.failure = failure;
      // Of a mere look for messages the user knows nothing.
      else if (this.#next !== undefined || this.message) showOnPage(failure);
      return;
    }
    this.isFinished = true;
    if (this.message) await this.options.onanswered?.();
  }

  /** Goes on after an answer. */
  async follow({ IdWorkflowInstanceTriggerNext: next }: WorkflowProcessResponse): Promise<void> {
    const session = sessionSignal();
    this.message?.close();
    if (rules.hasChain) await new Promise((resolve) => setTimeout(resolve, pause));
    if (!this.#opening.isOpen || session.aborted) return;
    this.#next = next && next > 0 ? next : undefined;
    await this.load();
  }

  /** The user turns away from the message, which stays open on the server. */
  close(): void {
    if (!this.options.inPage) this.message?.close();
  }

  /** The screen is left: no further message follows. */
  end(): void {
    this.#opening.close();
    this.message?.close();
  }
}

/** Nothing when no message is open, or this one has been answered already: status 205, without a record. */
async function loadMessage(
  id: number | undefined,
  signal: AbortSignal,
): Promise<WorkflowMessageFormData | null | ''> {
  if (id !== undefined) return getDataWait(`WorkflowMessages/GetFormData/${id}`, {}, signal);
  const { IszvUser, WorkflowEnabled } = App.GlobalWebSettings ?? {};
  if (!rules.hasChain || !IszvUser || !WorkflowEnabled) return null;
  return getDataWait('WorkflowMessages/GetNext/', { clientsideonly: 1 }, signal);
}

type AnswerType = 'yes' | 'no' | 'ok' | 'cancel';

/** One message, with what the user enters for its parameters. */
export class WorkflowMessage extends FormState {
  #given = $state<AnswerType>();
  readonly parameters: { readonly Name: string; readonly input: ParameterInput }[];
  /** The object that the message is about. */
  readonly details: ObjectDetails | undefined;

  constructor(
    readonly dialog: WorkflowDialog,
    readonly formData: WorkflowMessageFormData,
  ) {
    super();
    const { Parameters, AdvancedReferenceInfo, IdTableReference, IdObjectReference } = formData;
    const parameters = Array.isArray(Parameters) ? Parameters : [];
    this.parameters = $state(
      parameters.map((parameter) => ({ Name: parameter.Name, input: inputOf(parameter) })),
    );
    if (rules.showsReference && AdvancedReferenceInfo && IdTableReference && IdObjectReference) {
      this.details = loadObjectDetails(IdTableReference, IdObjectReference, this.opening.signal);
    }
  }

  /** The answer under way. After a success it stays, since a message is answered once. */
  get sent(): AnswerType | undefined {
    return this.sending && this.#given;
  }

  get isQuestion(): boolean {
    return this.formData.IdWorkflowTriggerType !== 24;
  }

  get answers(): AnswerType[] {
    const { DialogType, IsClientSide } = this.formData;
    // Where it only closes the message, a phone has the title bar's back button for that.
    const hasCancel = rules.cancelAnswers ? !IsClientSide || DialogType === 'okcancel' : !layout.isSmall;
    const answers: AnswerType[] = DialogType === 'yesno' ? ['yes', 'no'] : ['ok'];
    return hasCancel ? [...answers, 'cancel'] : answers;
  }

  /** The way to the object that the message is about. */
  get reference(): { caption: string; link: string } | undefined {
    const { IdTableReference: table, IdObjectReference: id } = this.formData;
    const right = referenceRights[table ?? 0];
    if (!rules.opensReference || !right || !App.GlobalWebSettings?.[right]) return undefined;
    const caption = referenceLabels[table ?? 0];
    const link = buildRedirectLinkByTableId(table, id || null);
    return caption && link ? { caption, link } : undefined;
  }

  async answer(type: AnswerType): Promise<void> {
    if (type === 'cancel' && !(rules.cancelAnswers && this.formData.IsClientSide)) return this.dialog.close();
    await this.send(async () => {
      this.#given = type;
      await this.dialog.follow(await saveData('WorkflowMessages/Process', this.#request(type)));
    });
  }

  #request(type: AnswerType): WorkflowMessageAnswer {
    return {
      IdWorkflowInstanceTrigger: this.formData.IdWorkflowInstanceTrigger,
      Result: type === 'yes' || type === 'ok',
      Parameters: this.parameters
        .map(({ Name, input }) => ({ Name, Value: answerOf(input) }))
        .filter(({ Value }) => Value !== undefined),
    };
  }
}
