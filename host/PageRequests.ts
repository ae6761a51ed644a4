import type { LoggerComponent } from './LoggerComponent.ts';
import type { Runtime, Sender } from './runtime/runtime.ts';

/** Answers the requests of one kind of page, and of no other. */
export class PageRequests {
  constructor(
    private readonly runtime: Pick<Runtime, 'handle'>,
    private readonly isExpected: (sender: Sender) => boolean,
    private readonly logger: LoggerComponent,
  ) {}

  /** What the answer returns, or rejects with, is the page's reply. Returns a function that ends the answering. */
  answer<Values extends unknown[]>(channel: string, answer: (...values: Values) => unknown) {
    return this.runtime.handle(channel, (sender, ...values) => {
      if (!this.isExpected(sender)) {
        this.logger.warn('Request of an unexpected page refused', { case: channel, origin: sender.origin });
        throw new Error('This page may not ask the application');
      }
      return answer(...(values as Values));
    });
  }
}
