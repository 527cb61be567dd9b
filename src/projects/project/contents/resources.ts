import type { OpenJob } from '../openJob';

export { default as view } from './Resources.svelte';

export const create = (job: OpenJob) => ({ job });
