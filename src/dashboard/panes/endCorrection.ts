/** This is a file of its own, because the clock shows at every start but seldom needs this form. */
export { EndCorrectionPane } from '../../timecard';
