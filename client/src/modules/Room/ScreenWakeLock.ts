import { reaction, when } from 'mobx';
import { logger } from '../Telemetry/logger.ts';

/**
 * Keeps the screen on during a call, and for whoever waits to be let in: they touch nothing, and the page of a phone that
 * locks itself stops. The browser takes the lock away when the page is hidden; it is asked for again when the page is back.
 * Safari gives a page its first one only right after a press. Meanwhile the tab stays awake too, also behind others.
 */
export class ScreenWakeLock {
  private wakeLock: WakeLockSentinel | null = null;
  private readonly stopFollowing: () => void;

  constructor(
    readonly room: { readonly isRoomJoined: boolean; readonly waitingRoom: { readonly isUndecided: boolean } },
  ) {
    if (this.isFeatureSupported) document.addEventListener('visibilitychange', this.handleVisibilityChange);
    this.stopFollowing = reaction(
      () => this.isNeeded,
      (isNeeded) => {
        void (isNeeded ? this.acquire() : this.release());
        if (isNeeded) void this.keepTabAwake();
      },
      { name: 'Screen lock on/off' },
    );
  }

  get isFeatureSupported() {
    return 'wakeLock' in (globalThis.navigator ?? {});
  }

  async acquire() {
    if (!this.isFeatureSupported || this.wakeLock || document.visibilityState !== 'visible') return;
    const isPressed = navigator.userActivation?.isActive ?? true;
    try {
      const wakeLock = await navigator.wakeLock.request('screen');
      // No longer needed, or asked twice.
      if (!this.isNeeded || this.wakeLock) {
        await wakeLock.release();
        return;
      }
      this.wakeLock = wakeLock;
      wakeLock.addEventListener('release', this.handleRelease);
    } catch (error) {
      logger.warn('ScreenWakeLock: failed to acquire lock', { case: 'acquire', error });
      if (!isPressed && this.isNeeded) this.waitForPress();
    }
  }

  async release() {
    this.stopWaiting();
    const { wakeLock } = this;
    if (!wakeLock) return;
    this.handleRelease();
    try {
      await wakeLock.release();
    } catch (error) {
      logger.warn('ScreenWakeLock: failed to release lock', { case: 'release', error });
    }
  }

  dispose() {
    this.stopFollowing();
    if (this.isFeatureSupported) document.removeEventListener('visibilitychange', this.handleVisibilityChange);
    void this.release();
  }

  private get isNeeded() {
    return this.room.isRoomJoined || this.room.waitingRoom.isUndecided;
  }

  /** Edge puts a silent tab to sleep, but none that holds a lock. A shared one keeps no other tab waiting. */
  private async keepTabAwake() {
    try {
      await navigator.locks?.request('call', { mode: 'shared' }, () => when(() => !this.isNeeded));
    } catch (error) {
      logger.warn('ScreenWakeLock: failed to keep the tab awake', { case: 'keepTabAwake', error });
    }
  }

  private waitForPress() {
    // Some parts of the page keep their presses to themselves.
    for (const press of PRESSES) document.addEventListener(press, this.handlePress, { capture: true });
  }

  private stopWaiting() {
    for (const press of PRESSES) document.removeEventListener(press, this.handlePress, { capture: true });
  }

  private readonly handlePress = () => {
    // A swipe ends with a touch too.
    if (!navigator.userActivation.isActive) return;
    this.stopWaiting();
    void this.acquire();
  };

  private readonly handleVisibilityChange = () => {
    if (document.visibilityState === 'visible' && this.isNeeded) void this.acquire();
  };

  private readonly handleRelease = () => {
    this.wakeLock?.removeEventListener('release', this.handleRelease);
    this.wakeLock = null;
  };
}

const PRESSES = ['touchend', 'click'] as const;
