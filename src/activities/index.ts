export { ActivityDialog } from './dialog.svelte';
export { default as ActivityDialogPane } from './ActivityDialogPane.svelte';
export { toEntries } from './entries';
export type * from './records';
