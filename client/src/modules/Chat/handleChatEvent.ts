/*
 * Takes each event that the chat reports and runs its entry in a table, with the store as the
 * first argument. Events about joining go to the store's joinAttemptTracker, whose callbacks set
 * isReady and hasError; the entries don't touch those flags themselves. The others become
 * measurements, log lines, posts on the event bus or calls of store actions.
 */
import { ChatEvent, type ChatEventData, type ChatEventRecord } from '#chat/boundary.ts';
import { NoticeLevel } from '#shared/ui.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId, RumReason } from '../Telemetry/rum.ts';
import { isJoinLog, toErrorReason } from './ChatJoinAttemptTracker.ts';
import type { ChatStore } from './ChatStore.ts';
import { ChatPopupTopic, isRoomChatPopup, postToOpener } from './chatWindows.ts';

/**
 * Ties each handler's data to its event. Entries are optional, so a new event compiles without one
 * and ends in the warning below.
 */
type Handlers = { [Event in ChatEvent]?: (chat: ChatStore, data: ChatEventData[Event]) => void };

/** What the client does when the chat reports something. */
export function handleChatEvent(chat: ChatStore, { event, data }: ChatEventRecord) {
  // TypeScript can't match a handler picked by a union of events to its data, hence the cast;
  // ChatEventRecord is what pairs the two.
  const handle = handlers[event] as ((chat: ChatStore, data: unknown) => void) | undefined;
  if (handle) handle(chat, data);
  else logger.warn(`Chat: Event '${event}' is not handled`);
}

const handlers: Handlers = {
  // Metrics are null before init() and when the caller passed none; then nothing is counted.
  [ChatEvent.MessageSent]: ({ metrics, room }) => metrics?.trackSentChatMessage(room.roomAlias ?? ''),

  // Begin, error and end share one measurement id and pass on the time that the event carries, not
  // the time of handling.
  [ChatEvent.SendMessageBegin]: ({ participantStore: { clientUniqueId } }, { time }) =>
    rum.startMeasurement(RumMeasurementId.ChatMessageSend, { clientUniqueId }, time),
  [ChatEvent.SendMessageError]: (_, { time }) =>
    rum.cancelMeasurement(RumMeasurementId.ChatMessageSend, { reason: RumReason.Error }, time),
  [ChatEvent.SendMessageEnd]: (_, { time }) =>
    rum.stopMeasurement(RumMeasurementId.ChatMessageSend, { reason: RumReason.Success }, time),

  [ChatEvent.ChatIsReady]({ joinAttemptTracker }, scope) {
    if (joinAttemptTracker.handleStaleEvent(ChatEvent.ChatIsReady, scope, 'channel_ready')) return;
    joinAttemptTracker.handleReady(scope);
  },

  [ChatEvent.ChatJoinCompleted](chat, scope) {
    const { joinAttemptTracker } = chat;
    // Has to come first: a completion left over from an earlier join must neither end this attempt
    // nor tell the opener that the chat works.
    if (joinAttemptTracker.handleStaleEvent(ChatEvent.ChatJoinCompleted, scope, 'chat_ready')) return;
    joinAttemptTracker.completeSuccess(ChatEvent.ChatJoinCompleted);
    // Runs on repeated completions too. After a role change the new token has cleared the flag,
    // and this brings it back.
    chat.updateIsDirectMessageActivateInChat();
    if (!isRoomChatPopup()) return;
    postToOpener({ topic: ChatPopupTopic.chatPopupWindowIsReady, payload: true });
    // What was unread on the page is in view here.
    postToOpener({ topic: ChatPopupTopic.chatResetUnreadMsgCount });
  },

  [ChatEvent.ChatClose]: () => eventBus.post(ChatEvent.ChatClose),
  [ChatEvent.OpenInPopup]: () => eventBus.post(ChatEvent.OpenInPopup),
  [ChatEvent.ChatExpand]: (chat) => chat.handleChatExpandEvent(),
  [ChatEvent.OpenLink]: (chat, { url }) => url && chat.openChatOpenLinkDialog(url),
  [ChatEvent.ChatChannelSettingsUpdated]: (chat) => chat.updateIsDirectMessageActivateInChat(),
  // Empty on purpose: without an entry the event would be logged as not handled.
  [ChatEvent.ChatLoaded]() {},
  [ChatEvent.DirectChatFailed]: ({ room }) =>
    room.rootStore.uiStore.setCommonToast({ message: 'chat.displayChatFail', type: NoticeLevel.Error }),

  [ChatEvent.ChatLog]({ joinAttemptTracker }, record) {
    const { level, message, meta } = record;
    // An everyday failure goes to debug whatever level the chat gave it; other lines keep theirs.
    if (isJoinLog(meta)) joinAttemptTracker.handleSdkJoinLog(level, message, meta);
    else logger[isEverydayFailure(record) ? 'debug' : level](message, meta);
  },

  [ChatEvent.ChatError]({ joinAttemptTracker }, { message, severity, code }) {
    const context = { case: 'chat_join', step: 'chat_runtime', severity, code };
    // A failure would set hasError and so make isChatReady false for a chat that has already
    // joined.
    if (joinAttemptTracker.isTerminalSuccess()) {
      const ignored = joinAttemptTracker.getLogContext({ ...context, result: 'ignored' });
      logger.warn('Chat join: runtime error ignored after ready', ignored);
      return;
    }
    logger.error(`Chat: ${message}`, joinAttemptTracker.getLogContext({ ...context, result: 'failed' }));
    joinAttemptTracker.fail({ step: 'chat_runtime', reason: String(code || message || 'unknown') });
  },

  [ChatEvent.ChatInitError]({ joinAttemptTracker }, failure) {
    // Without an error of its own, the whole failure is logged as the error.
    const { step = 'chat_runtime', code, error = failure } = failure;
    if (joinAttemptTracker.handleStaleEvent(ChatEvent.ChatInitError, failure, step)) return;
    // An explicit reason wins. With only code 'x', toErrorReason yields 'x'; with nothing usable,
    // 'chat_init_failed'.
    const reason = failure.reason || toErrorReason(failure, 'chat_init_failed');
    const context = { case: 'chat_join', step, result: 'failed', reason, errorCode: code, failedStep: step, error };
    logger.error('Chat: initialization failed', joinAttemptTracker.getLogContext(context));
    joinAttemptTracker.fail({ step, reason, errorCode: code, error });
  },
};

/** The chat recovers from these by itself. */
function isEverydayFailure({ message, meta }: ChatEventData['ChatLog']): boolean {
  const { errorInfo, error } = meta as { errorInfo?: { severity?: string }; error?: { status?: number } };
  if (meta.case === 'chat centrifuge error handler') return true;
  // Missing errorInfo also counts as not critical.
  if (meta.case === 'handleInitError') return errorInfo?.severity !== 'critical';
  // Both must match: the same message with status 500 keeps its level.
  return message === 'Failed to fetch messages' && error?.status === 400;
}
