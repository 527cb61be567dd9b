export { WorkflowDialog } from './dialog.svelte';
export { default as WorkflowDialogPane } from './WorkflowDialogPane.svelte';
export type * from './records';
