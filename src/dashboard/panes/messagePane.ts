/** Loaded when there is a message: its parameters may need any kind of input. */
export { WorkflowDialogPane } from '../../workflow';
