/** A file of its own: the clock shows at every start, and seldom needs this form's inputs. */
export { EndCorrectionPane } from '../../timecard';
