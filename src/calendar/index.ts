export { default as AllocationDialogPane } from './allocation/AllocationDialogPane.svelte';
export { AllocationDialog } from './allocation/dialog.svelte';
export type * from './records';
export { ResourceStateDialog } from './resourceState/dialog.svelte';
export { default as ResourceStateDialogPane } from './resourceState/ResourceStateDialogPane.svelte';
