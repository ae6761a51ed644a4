import type { ChatEvent, ChatEventData, ChatEventRecord } from './boundary.ts';
import { PlainEmitter } from './PlainEmitter.ts';

/** Carries every event of the package, on the channel "app". `ROZivu` hands them on to the client. */
export const chatEventEmitter = new PlainEmitter<{ app: ChatEventRecord }>();

export function emitChatEvent<Event extends ChatEvent>(
  event: Event,
  ...[data]: undefined extends ChatEventData[Event] ? [] : [data: ChatEventData[Event]]
) {
  chatEventEmitter.emit('app', { event, data } as ChatEventRecord);
}
