import type { ChatEvent } from './boundary.ts';
import type { MessageRecord, UserRecord } from './models/records.ts';
import type { PollResults } from './polls/PollsController.ts';
import type { PollDto } from './polls/pollRecords.ts';
import type { PollSyncReason } from './polls/syncPolls.ts';

/** What passes between the chat and the client on the application's event bus, by topic. */
export interface ChatBusPayloads {
  'chat.isReady': boolean;
  /** What a replay brings; the chat answers with the ids of what it has taken. */
  'chat.users': UserRecord[];
  'chat.users.response': (string | number)[];
  'chat.messages': MessageRecord[];
  'chat.messages.response': (string | number)[];
  /** Milliseconds since the epoch: later messages stay hidden. -1 shows all. */
  'chat.setTimeLine': number;
  'chat.poll.start': PollDto;
  'chat.poll.stop': PollDto;
  'chat.poll.votesUpdate': PollResults;
  'chat.poll.currentSynced': { reason: PollSyncReason };
  [ChatEvent.ChatClose]: undefined;
  [ChatEvent.OpenInPopup]: undefined;
  [ChatEvent.PopupChatClosed]: undefined;
}
