export { default as ClockBlock } from './clock/ClockBlock.svelte';
export { Clocking, type CorrectionDialog } from './clock/clocking.svelte';
export { default as EndCorrectionPane } from './clock/EndCorrectionPane.svelte';
export { ignoreCards } from './clock/ignoreCards';
export type { TimeCardDetails } from './records';
