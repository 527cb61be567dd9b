/** This is a file of its own, so that only users with the advanced dashboard load the code of layouts. */
export { ViewsLayout, ViewsLayoutView } from '../views';
