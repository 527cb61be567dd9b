/*
 * Creates the fixed costs of an open job from its record and its signal.
 */
import { FixedCosts } from '../../costs/fixedCosts.svelte';
import type { OpenJob } from '../openJob';

export { default as panes } from '../../costs/FixedCostPane.svelte';
export { default as view } from '../../costs/FixedCosts.svelte';

export const create = ({ record, signal }: OpenJob) => new FixedCosts(record, signal);
