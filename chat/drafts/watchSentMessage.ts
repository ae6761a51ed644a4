import { ChatEvent } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';

/** How long a sent message may take to come back, before it counts as lost. */
const messageWatchTimeout = 30_000;

/** Tells the client whether a sent message has come back into the list, and when it has not in time. */
export function watchSentMessage(id: string | number) {
  let isSettled = false;
  const settle = (emit: () => void) => () => {
    if (isSettled) return;
    isSettled = true;
    clearTimeout(timer);
    emit();
  };
  const timer = setTimeout(
    settle(() => emitChatEvent(ChatEvent.SendMessageError, { reason: 'message_watch_timeout', time: Date.now() })),
    messageWatchTimeout,
  );
  const callback = settle(() => emitChatEvent(ChatEvent.SendMessageEnd, { time: Date.now() }));
  emitChatEvent(ChatEvent.WatchMessage, { id, callback });
}
