export { default as EntryRows } from './agenda/EntryRows.svelte';
export { EntryList, listTypes, type ListType } from './agenda/list.svelte';
export { Week } from './agenda/week.svelte';
export { default as WeekCalendar } from './agenda/WeekCalendar.svelte';
export { forgetWeeks, keepWeeks } from './agenda/weekMemory';
export { openEntryDialog, type EntryDialog } from './entryDialog';
export { default as EntryDialogPane } from './EntryDialogPane.svelte';
export type * from './records';
