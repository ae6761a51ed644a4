import { action, observable, runInAction, when } from 'mobx';
import type { MediaClientError } from '#media-client/types.ts';
import { isConnectionLost } from '../Sharing/TrackSharing.ts';

/** The device, as far as its operations look at it. */
export interface SwitchedDevice {
  isOn(): boolean;
  /** The next call begins so, and so does this one when it is joined again. */
  remember(isOn: boolean): void;
}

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
  @observable private accessor callOffs = 0;
  private timeoutsInARow = 0;

  constructor(private readonly device: SwitchedDevice) {}

  /** Whether the device will be on once everything that was asked for is done. */
  get willBeOn(): boolean {
    return this.asked ?? this.device.isOn();
  }

  /** An operation that turns the device on or off. A wish is remembered at once: the call may be lost in the middle. */
  async switch(isOn: boolean, isWish: boolean, operation: (isCalledOff: () => boolean) => Promise<boolean>) {
    if (isWish) this.device.remember(isOn);
    this.asked = isOn;
    let wasCalledOff = false;
    const isDone = await this.run(async (isCalledOff) => {
      const isSwitched = await operation(isCalledOff);
      wasCalledOff = isCalledOff();
      return isSwitched;
    });
    if (isOn && isDone) this.timeoutsInARow = 0;
    if (isWish && !wasCalledOff && !this.isBusy) this.device.remember(this.device.isOn());
    return isDone;
  }

  /** The operation can ask whether it has been called off meanwhile, or wait for that. */
  async run<Result>(operation: (isCalledOff: () => boolean) => Promise<Result>): Promise<Result> {
    const { callOffs } = this;
    const result = this.latest.then(() => operation(() => callOffs !== this.callOffs));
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

  /**
   * False when the device itself is why it did not go on. After a lost connection the page tries again on the next one. A
   * service that never answers would end that one too, and so on: the second time-out in a row is the device's fault.
   */
  blameLine(error: unknown): boolean {
    if ((error as MediaClientError).errorCode === 'timeout') this.timeoutsInARow += 1;
    if (this.timeoutsInARow < 2) return isConnectionLost(error);
    this.timeoutsInARow = 0;
    return false;
  }

  /** Another device takes several operations, with a moment between them. */
  async untilSettled() {
    do {
      await when(() => !this.isBusy);
      await new Promise((resolve) => setTimeout(resolve));
    } while (this.isBusy);
  }

  /** The call is left, or the person has to ask anew: nothing asked for so far turns the device on any more. */
  @action callOff() {
    this.callOffs += 1;
    this.asked = undefined;
  }
}
