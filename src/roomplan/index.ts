export type { MultiTimelineEntry } from './timeline/entry';
export { default as MultiTimeline } from './timeline/MultiTimeline.svelte';
