export { ActivityDialog } from './dialog.svelte';
export { default as ActivityDialogPane } from './ActivityDialogPane.svelte';
export type * from './records';
