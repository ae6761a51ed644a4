import { observableRef, reaction, runInAction, when } from 'mobx';
import { getBrandConfig } from '../Branding/getBrandConfig.ts';
import { openPlansWindow } from '../Payment/openPlansWindow.ts';
import type { CallRestrictions } from '../OutsideData/activeCall.ts';
import type { CallsStore } from './CallsStore.ts';
import type { RoomStore } from './RoomStore.ts';

/** What the people in a call are told before its time is over. */
export interface CallEndWarning {
  callEndTime: Date;
  kickOutTimeSec: number;
}

const REPEAT_MS = 60_000;
/** A timer that is to wait longer, some 25 days, rings at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1;

/** Warns before a call reaches its time limit. The service ends the call. */
export class CallLimit {
  /** Shown in the room from now on; null while there is nothing to warn of. */
  @observableRef accessor warning: CallEndWarning | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private stopWatching = () => {};
  private stopWaitingForPage = () => {};

  constructor(
    readonly calls: CallsStore,
    readonly room: RoomStore,
  ) {
    this.initReactions();
  }

  initReactions() {
    this.stopWatching = reaction(
      () => this.calls.callData?.restrictions,
      (restrictions) => (this.isEmptyRestrictions(restrictions) ? this.stopTimer() : this.startTimer()),
      { name: 'Call time limit' },
    );
  }

  isEmptyRestrictions(restrictions: CallRestrictions | null | undefined): boolean {
    return !restrictions?.kickOutTimeSec || !restrictions.timeToRoomKickOutNotificationSec;
  }

  getRemainingTimeFromNowInSec(startedAt: Date | string, seconds: number): number {
    return Math.max(0, Math.floor((new Date(startedAt).getTime() - Date.now()) / 1000 + seconds));
  }

  startTimer() {
    const { callStartedAt, restrictions } = this.calls.callData ?? {};
    const { kickOutTimeSec = 0, timeToRoomKickOutNotificationSec = 0 } = restrictions ?? {};
    if (!callStartedAt || !this.room.spaceId) return;

    const callEndTime = new Date(new Date(callStartedAt).getTime() + kickOutTimeSec * 1000);
    // A limit that was moved leaves no old countdown on the screen.
    if (this.warning?.callEndTime.getTime() === callEndTime.getTime()) return;
    this.stopTimer();

    const warning = { callEndTime, kickOutTimeSec };
    const remaining = this.getRemainingTimeFromNowInSec(callStartedAt, kickOutTimeSec);
    const warn = () => {
      this.warn(warning);
      this.timer = setTimeout(warn, REPEAT_MS);
    };
    this.wait(Math.max(0, remaining - timeToRoomKickOutNotificationSec) * 1000, warn);
  }

  stopTimer() {
    clearTimeout(this.timer);
    this.stopWaitingForPage();
    runInAction(() => (this.warning = null));
  }

  dispose() {
    this.stopTimer();
    this.stopWatching();
  }

  private wait(delayMs: number, warn: () => void) {
    const step = Math.min(delayMs, LONGEST_TIMER_MS);
    this.timer = setTimeout(() => (step < delayMs ? this.wait(delayMs - step, warn) : warn()), step);
  }

  /** While the desktop application shows only its sharing panel, a window of its own warns in place of the page. */
  private warn(warning: CallEndWarning) {
    const { uiStore } = this.room.rootStore;
    if (uiStore.isDesktopAppSharingActive) this.warnOnDesktop(warning);
    this.stopWaitingForPage();
    this.stopWaitingForPage = when(
      () => !uiStore.isDesktopAppSharingActive,
      () => (this.warning ??= warning),
    );
  }

  private warnOnDesktop(warning: CallEndWarning) {
    const { desktopApi } = globalThis;
    const { spaceId } = this.room;
    if (!desktopApi || !spaceId) return;
    // The host keeps every listener for the life of the page.
    if (!isHostHeard) desktopApi.timeLimitWarningPaymentRequest(() => openPlansWindow());
    isHostHeard = true;

    const { isSpaceOwner: isModerator } = this.room.rootStore.spaceStore;
    const { planDescriptions, freePlanAlias } = getBrandConfig();
    const freePlanName = planDescriptions[freePlanAlias]?.name ?? '';
    void desktopApi.timeLimitWarning({ ...warning, spaceId, isModerator, freePlanName });
  }
}

let isHostHeard = false;
