import { Opening } from '../../common/opening.svelte';
import { pathSegment } from '../../common/links/pathSegment';
import { isStringEmpty } from '../../common/values';
import { textOrRethrow, type Reason } from '../../core/server/failures';
import { getData } from '../../core/server/requests';
import { MicrosoftFailure } from './config';
import { readGraphDate } from './graph';
import type { ChannelMessage } from './records';
import { PopupBlocked } from './signInWindow';
import { GetAzureGraphApi } from './userGraph';

interface MessageEntry {
  Id: string;
  Date: Date | null;
  From: string;
  IsReply: boolean;
  ContentType: string;
  Content: string;
}

/** Of a project's details. */
interface ChannelIds {
  TeamsTeamID?: string | null;
  TeamsChannelID?: string | null;
}

function toEntry({ id, createdDateTime, from, body }: ChannelMessage, IsReply: boolean): MessageEntry {
  return {
    Id: id,
    Date: readGraphDate(createdDateTime),
    From: from?.application?.displayName || from?.user?.displayName || '',
    IsReply,
    ContentType: body?.contentType ?? '',
    Content: body?.content ?? '',
  };
}

/** Each message with its replies behind it, in the order in which they were written. */
function prepareTeamsChannelMessageData(messages: ChannelMessage[]): MessageEntry[] {
  return messages.flatMap((message) => {
    const replies = (message.replies ?? []).map((reply) => toEntry(reply, true));
    replies.sort((one, other) => Number(one.Date) - Number(other.Date));
    return [toEntry(message, false), ...replies];
  });
}

/** The last messages of a project's channel. */
export class TeamsChannel extends Opening {
  /** Null where there is no channel to read; missing until that is known. */
  entries = $state.raw<MessageEntry[] | null>();
  errorHandling = $state.raw<Reason>('');
  /** Only the click is missing that opens the window to sign in. */
  isSignedOut = $state(false);
  /** Kept, so that "Try again" reaches the sign-in window while its click still counts. */
  #project: ChannelIds | null | undefined;

  constructor(readonly idProject: number | string | undefined) {
    super();
  }

  async load(): Promise<void> {
    try {
      this.entries = await this.#read();
      this.errorHandling = '';
    } catch (failure) {
      this.isSignedOut = failure instanceof PopupBlocked;
      this.errorHandling = failure instanceof MicrosoftFailure ? failure.message : textOrRethrow(failure);
    }
  }

  async #read(): Promise<MessageEntry[] | null> {
    const graph = GetAzureGraphApi();
    if (!graph || !this.idProject) return null;
    const path = `projects/details/${pathSegment(String(this.idProject))}`;
    this.#project ??= await getData<ChannelIds | null>(path, {}, this.signal);
    const { TeamsTeamID, TeamsChannelID } = this.#project ?? {};
    if (isStringEmpty(TeamsTeamID) || isStringEmpty(TeamsChannelID)) return null;
    const answer = await graph.GetLastChannelMessages(String(TeamsTeamID), String(TeamsChannelID), 10);
    return prepareTeamsChannelMessageData(answer?.value ?? []);
  }
}
