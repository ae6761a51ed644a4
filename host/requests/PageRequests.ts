import type { Check } from './checks.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { Runtime, Sender } from '../runtime/runtime.ts';

/** Answers the requests of one kind of page, and of no other. */
export class PageRequests {
  constructor(
    private readonly runtime: Pick<Runtime, 'handle'>,
    private readonly isExpected: (sender: Sender) => boolean,
    private readonly logger: LoggerComponent,
  ) {}

  /**
   * What the answer returns, or rejects with, is the page's reply. Each value that it takes needs its check. Returns a
   * function that ends the answering.
   */
  answer<Values extends unknown[] = []>(
    channel: string,
    answer: (...values: Values) => unknown,
    ...checks: { [Index in keyof Values]: Check<Values[Index]> }
  ) {
    return this.runtime.handle(channel, (sender, ...values) => {
      if (!this.isExpected(sender)) {
        this.logger.warn('Request of an unexpected page refused', { case: channel, origin: sender.origin });
        throw new Error('This page may not ask the application');
      }
      const checked = (checks as Check<unknown>[]).map((check, index) => check(values[index], 'the value'));
      return answer(...(checked as Values));
    });
  }
}
