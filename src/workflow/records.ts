/** One input of a message. */
export interface WorkflowMessageParameter {
  /** Labels the input, and names it in the answer. */
  Name: string;
  /** The kind of input. One that the client does not know takes text. */
  Type: string;
  /** What the input starts with; for choices and searches, what there is to choose from. */
  Value?: string | number | null;
}

/** The answer of `WorkflowMessages/GetNext/` and `WorkflowMessages/GetFormData/`. */
export interface WorkflowMessageFormData {
  IdWorkflowInstanceTrigger: number;
  /** 24 only informs, everything else asks. */
  IdWorkflowTriggerType: number;
  /** `yesno` or `okcancel`; everything else is confirmed with OK. */
  DialogType?: string | null;
  /** Raised by what the user has just done in this client. */
  IsClientSide?: boolean;
  Question: string;
  /** Some servers write the text "null" for none. */
  Parameters?: WorkflowMessageParameter[] | 'null' | null;
  /** The object that the message is about, from 6.6. */
  IdObjectReference?: number | null;
  IdTableReference?: number | null;
  /** Whether the message shows that object's summary, from 6.7. */
  AdvancedReferenceInfo?: boolean;
}

/** The body of `WorkflowMessages/Process`. */
export interface WorkflowMessageAnswer {
  IdWorkflowInstanceTrigger: number;
  /** True for Yes and OK. */
  Result: boolean;
  Parameters: { Name: string; Value: unknown }[];
}

export interface WorkflowProcessResponse {
  Success: boolean;
  Message?: string | null;
  /** The message that follows from this answer, 0 for none. From 6.7. */
  IdWorkflowInstanceTriggerNext?: number | null;
}

/**
 * The answer of `Common/Summary`. Every member but the caption is a section under its own name: a record of
 * labelled values, or a list whose first element names the columns and their alignment.
 */
export type ObjectSummary = Record<string, unknown> & { Caption?: string | null };
