export { findJob } from './job';
export type * from './records';
