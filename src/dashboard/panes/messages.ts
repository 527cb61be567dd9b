/** Apart from its pane: every start asks for a message, and few find one. */
export { WorkflowDialog } from '../../workflow';
