import { isAxiosError } from 'axios';
import { withoutSecrets } from '#modules/Telemetry/withoutSecrets.ts';
import { ChatEvent, type ChatLogLevel } from './boundary.ts';
import { emitChatEvent } from './chatEvents.ts';

type Meta = Record<string, unknown>;

/** What the package has to log leaves it as an event; the client writes it. */
export class ChatLogger {
  debug = (message: string, meta?: Meta) => this.log('debug', message, meta);
  info = (message: string, meta?: Meta) => this.log('info', message, meta);
  warn = (message: string, meta?: Meta) => this.log('warn', message, meta);
  error = (message: string, meta?: Meta) => this.log('error', message, meta);

  private log(level: ChatLogLevel, message: string, meta: Meta = {}) {
    const error = 'error' in meta ? { error: serializeFailure(meta.error) } : {};
    emitChatEvent(ChatEvent.ChatLog, { level, message, meta: { ...meta, ...error, from_chat_sdk: true } });
  }
}

export const chatLogger = new ChatLogger();

/** A failure as a plain record. Of a failed request it keeps no headers and no body: they hold tokens and passwords. */
export function serializeFailure(failure: unknown): unknown {
  if (!isAxiosError(failure)) return withoutSecrets({ failure }).failure;
  const { name, message, code, status } = failure;
  return { name, message, code, status };
}

/** What a person is told of a failure. */
export function chatErrorMessage(failure: unknown): string {
  return failure instanceof Error ? failure.message : '';
}
