/** A file of its own: only those who have the advanced dashboard load the layouts. */
export { ViewsLayout, ViewsLayoutView } from '../views';
