/*
 * Loads the details of one resource allocation and lets the user confirm or decline it. The answer
 * and the version's rules decide which buttons are allowed; until it has come, none is. A change
 * needs the user's consent, is posted through the form's sending methods, and only when that
 * succeeds is the owner told to load its lists again.
 */
import { openObjectByTableId } from '../../common/links/links';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { e_Table } from '../../core/enumerations';
import { getDataWait, saveData } from '../../core/server/requests';
import { FormState } from '../../ui';
import type { ResourceAllocationDetails } from '../records';
import { labels } from './labels';
import { rules } from './rules';

/**
 * The server's numbers: compared with the state in the answer, and sent as newstate where one path
 * sets any state.
 */
const states = { confirmed: 1, requested: 2, declined: 3 };

interface AllocationDialogOptions {
  IdResourceAllocation: number;
  /** The allocation is confirmed or declined and the dialog closed: load again what shows it. */
  onchanged: () => unknown;
}

/**
 * One opening of an allocation, which the user can confirm or decline. It shows at once and loads afterwards: in
 * `<AllocationDialogPane {dialog} />`, or with its buttons alone below the row of a list.
 */
export class AllocationDialog extends FormState {
  /** It shows at once. */
  readonly loaded = Promise.resolve();
  readonly details: NewestAnswer<ResourceAllocationDetails | null>;

  constructor(readonly options: AllocationDialogOptions) {
    super();
    const path = `Resources/AllocationDetails/${options.IdResourceAllocation}`;
    this.details = new NewestAnswer((signal) => getDataWait(path, {}, signal), this.opening.signal);
    void this.details.load();
  }

  get allowResourceConfirm(): boolean {
    return this.#changeableState === states.requested;
  }

  get allowResourceCancel(): boolean {
    return this.allowResourceConfirm || this.#changeableState === states.confirmed;
  }

  get allowResourceJobView(): boolean {
    return rules.hasRights && this.details.answer?.AllowJobView === true;
  }

  /**
   * The state, or undefined where the user may not change it. Requested (2) allows both buttons,
   * confirmed (1) only declining, and declined (3) or undefined neither. Without rights in the
   * answer, the state alone decides.
   */
  get #changeableState(): number | undefined {
    const { ResourceAllocationState, AllowStateChange } = this.details.answer ?? {};
    return rules.hasRights && !AllowStateChange
      ? undefined
      : ResourceAllocationState?.IdResourceAllocationState;
  }

  async confirmAllocation(): Promise<void> {
    if (!confirm(labels.confirmQuestion)) return;
    if (await this.send(() => this.#post('Resources/ConfirmAllocation/', states.confirmed))) {
      await this.options.onchanged();
    }
  }

  async cancelAllocation(): Promise<void> {
    if (!confirm(labels.cancelQuestion)) return;
    if (await this.sendDelete(() => this.#post('Resources/CancelAllocation/', states.declined))) {
      await this.options.onchanged();
    }
  }

  protected override reload(): unknown {
    return this.options.onchanged();
  }

  async openJobView(): Promise<void> {
    const { IdTable, IdObject } = this.details.answer?.ResourceFunctionAllocation ?? {};
    this.close();
    // An allocation that belongs to anything but a job just closes the dialog.
    if (IdTable === e_Table.TableJob) await openObjectByTableId(IdTable, IdObject);
  }

  /**
   * Confirming allocation 12 posts to Resources/SetAllocationState/12/?newstate=1 in 6.2, and to
   * Resources/ConfirmAllocation/12 in the other versions. The id is appended as it is, so the path
   * must end with a slash.
   */
  #post(path: string, state: number): Promise<unknown> {
    const id = this.options.IdResourceAllocation;
    return saveData(
      rules.setsStateByNumber ? `Resources/SetAllocationState/${id}/?newstate=${state}` : path + id,
      {},
    );
  }
}
