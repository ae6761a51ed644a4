import { observable } from 'mobx';
import { getErrorText } from '../Api/apiErrors.ts';
import { lock } from '../Api/lock.ts';

/** Hears the text of a failure. */
export type OnFailure = (error: string) => void;

/** What outside systems need to work with a space. It is known only while its section of the dialog is open. */
export abstract class SpaceCredentials {
  /** Something is asked of the service: a second press would make or replace them twice. */
  @observable accessor isBusy = false;
  private timesReset = 0;

  /** Forgets everything, also what is still on its way: a secret must not turn up in another space. */
  reset() {
    this.timesReset += 1;
    this.clear();
  }

  protected abstract clear(): void;

  @lock()
  protected async request<Answer>(ask: () => Promise<Answer>, take: (answer: Answer) => void, onFailure: OnFailure) {
    const { timesReset } = this;
    try {
      const answer = await ask();
      if (timesReset === this.timesReset) take(answer);
    } catch (error) {
      onFailure(getErrorText(error));
    }
  }

  /** Most spaces have no credentials: that is no failure. */
  protected withoutMissing(onFailure: OnFailure): OnFailure {
    return (error) => {
      if (error !== 'not_found') onFailure(error);
    };
  }
}
