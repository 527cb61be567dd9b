export { default as view } from './NotBuilt.svelte';
