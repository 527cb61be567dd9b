import { terms } from '../common/terms';
import { e_GuiMessageOptionAction as Action, e_GuiMessageType } from '../core/enumerations';
import { getAjaxErrorText } from '../core/server/failures';
import { labels } from './labels';
import { Prompt } from './prompt';
import QuestionPanel from './QuestionPanel.svelte';
import type { GuiMessage, GuiMessageOption } from './records';

export const okOption = (): GuiMessageOption => ({ Caption: labels.LabelOk, Action: Action.Ok });

export const yesOrNo = (): GuiMessageOption[] => [
  { Caption: terms.LabelYes, Action: Action.Yes },
  { Caption: terms.LabelNo, Action: Action.No },
];

export const errorNotice = (Message: string | null): GuiMessage => ({
  Message,
  eMessageType: e_GuiMessageType.Error,
  Options: [okOption()],
});

/** A message of the server, or one of our own; its result is the action of the pressed option. */
export class Question extends Prompt<number> {
  readonly view = QuestionPanel;
  readonly message: GuiMessage;
  readonly options: readonly (GuiMessageOption & { leadsOn: boolean })[];

  /** If `actions` is given, only the options with these actions can be pressed. */
  constructor(message: GuiMessage | null | undefined, actions?: readonly number[]) {
    super();
    this.message = message ?? { ...errorNotice(String(getAjaxErrorText(undefined))), Options: null };
    const options = (this.message.Options ?? []).map((option) => ({
      ...option,
      leadsOn: actions?.includes(option.Action) ?? true,
    }));
    // If no option can be pressed, "Ok" is added as a way out. It counts as Cancel, so it agrees to nothing.
    const wayOut = { Caption: labels.LabelOk, Action: Action.Cancel, leadsOn: true };
    this.options = options.some(({ leadsOn }) => leadsOn) ? options : [...options, wayOut];
  }

  get isRefusal(): boolean {
    const { eMessageType } = this.message;
    return eMessageType === e_GuiMessageType.Error || eMessageType === e_GuiMessageType.Stop;
  }
}
