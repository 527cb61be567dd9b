import { NewestAnswer, type Key } from '../../common/answers/newestAnswer.svelte';
import { entryKey, keysOf } from '../../common/entryKey';
import { e_Table } from '../../core/enumerations';
import { getDataWait } from '../../core/server/requests';
import { AllocationDialog } from '../allocation/dialog.svelte';
import type { DashboardListEntry } from '../records';
import { rules } from './rules';

const { TableActivity, TableProject, TableResourceAllocation, TableWorkflowTrigger } = e_Table;

export const listTypes = { important: 1, today: 2, fromToday: 3 } as const;
export type ListType = (typeof listTypes)[keyof typeof listTypes];

/** Whether a row of this kind is a button. That of a project is a link. */
export function opensIn(type: ListType, kind: number): boolean {
  if (kind !== TableWorkflowTrigger) return kind === TableResourceAllocation || kind === TableActivity;
  if (rules.workflowMessagesOpen === 'inImportant') return type === listTypes.important;
  return rules.workflowMessagesOpen === 'everywhere';
}

export function hasColorIn(type: ListType, kind: number, isSmall: boolean): boolean {
  const isBooking = kind === TableProject || kind === TableResourceAllocation;
  if (!rules.colorsByList) return isBooking;
  if (type === listTypes.important || kind === TableActivity) return false;
  if (isSmall) return true;
  return type === listTypes.today ? kind !== TableResourceAllocation : isBooking;
}

/** One of the server's three lists for the user, for `EntryRows`. */
export class EntryList {
  readonly entries: NewestAnswer<DashboardListEntry[] | null>;
  /** By the allocation's id. Kept here, since a row is drawn anew with the layout, and when it scrolls back in. */
  expanded = $state.raw<Partial<Record<number, AllocationDialog>>>({});

  /**
   * Starts loading at once; `end` gives up its requests. `onchanged` is called when the user has confirmed or declined
   * an allocation in a row.
   */
  constructor(
    readonly type: ListType,
    end: AbortSignal,
    readonly onchanged: (changed: Key) => unknown,
  ) {
    this.entries = new NewestAnswer((signal) => getDataWait(`dashboard/list/?type=${type}`, {}, signal), end);
    end.addEventListener('abort', () => this.#collapse());
    void this.entries.load();
  }

  /** An allocation's details are asked for only now: a list may have hundreds. */
  toggleCollapse(IdResourceAllocation: number): void {
    const open = this.expanded[IdResourceAllocation];
    if (open?.isOpen) return open.close();
    const dialog = new AllocationDialog({
      IdResourceAllocation,
      onchanged: () => this.onchanged(entryKey({ IdT: TableResourceAllocation, Id: IdResourceAllocation })),
    });
    this.expanded = { ...this.expanded, [IdResourceAllocation]: dialog };
  }

  /** Also closes the expanded rows, since their buttons may be out of date too. */
  reload(changed?: Key): Promise<boolean> {
    this.#collapse();
    return this.entries.loadAfterSave(changed, keysOf);
  }

  #collapse(): void {
    for (const dialog of Object.values(this.expanded)) dialog?.close();
  }
}
