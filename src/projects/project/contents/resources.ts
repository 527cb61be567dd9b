import { ResourceFunctions } from '../../resources/functions.svelte';
import type { OpenJob } from '../openJob';

export { default as panes } from '../../resources/ResourceFunctionPanes.svelte';
export { default as view } from './Resources.svelte';

/** The functions, and the open job for the buttons that lead on from them. */
export class ResourcesTab extends ResourceFunctions {
  constructor(readonly owner: OpenJob) {
    super(owner.record, owner.signal);
  }
}

export const create = (job: OpenJob) => new ResourcesTab(job);
