import { observable, runInAction } from 'mobx';

/**
 * What is done with one device of the participant, one operation after another, so that "off" always comes after the
 * "on" that it ends. What was asked last is known before it is done: a second click means the opposite of the first,
 * however long the first takes.
 */
export class DeviceOperations {
  @observable accessor isBusy = false;
  private waiting = 0;
  private latest: Promise<unknown> = Promise.resolve();
  private asked: boolean | undefined;
  private callNumber = 0;

  /** Whether the device will be on once everything that was asked for is done. */
  willBeOn(isOnNow: boolean): boolean {
    return this.asked ?? isOnNow;
  }

  /** An operation that turns the device on or off. */
  switch(isOn: boolean, operation: (hasLeft: () => boolean) => Promise<boolean>): Promise<boolean> {
    this.asked = isOn;
    return this.run(operation);
  }

  /** The operation can ask whether the call for which it was wanted has been left meanwhile. */
  async run<Result>(operation: (hasLeft: () => boolean) => Promise<Result>): Promise<Result> {
    const { callNumber } = this;
    const result = this.latest.then(() => operation(() => callNumber !== this.callNumber));
    this.latest = result.catch(() => {});
    this.waiting += 1;
    runInAction(() => (this.isBusy = true));
    try {
      return await result;
    } finally {
      this.waiting -= 1;
      if (!this.waiting) {
        this.asked = undefined;
        runInAction(() => (this.isBusy = false));
      }
    }
  }

  leaveCall() {
    this.callNumber += 1;
    this.asked = undefined;
  }
}
