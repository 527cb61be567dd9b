/** Loaded apart from its pane: every start asks for messages, but few find one to show. */
export { WorkflowDialog } from '../../workflow';
