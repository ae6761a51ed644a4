import { logger } from '../Telemetry/logger.ts';

/**
 * Keeps the screen on during a call. The browser takes the lock away when the page is hidden; it is asked for again when
 * the page is back.
 */
export class ScreenWakeLock {
  private wakeLock: WakeLockSentinel | null = null;

  constructor(readonly room: { readonly isRoomJoined: boolean }) {
    if (this.isFeatureSupported) document.addEventListener('visibilitychange', this.handleVisibilityChange);
  }

  get isFeatureSupported() {
    return 'wakeLock' in (globalThis.navigator ?? {});
  }

  async acquire() {
    if (!this.isFeatureSupported || this.wakeLock || document.visibilityState !== 'visible') return;
    try {
      const wakeLock = await navigator.wakeLock.request('screen');
      // Left the call meanwhile, or asked twice.
      if (!this.room.isRoomJoined || this.wakeLock) {
        await wakeLock.release();
        return;
      }
      this.wakeLock = wakeLock;
      wakeLock.addEventListener('release', this.handleRelease);
    } catch (error) {
      logger.warn('ScreenWakeLock: failed to acquire lock', { case: 'acquire', error });
    }
  }

  async release() {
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
    if (this.isFeatureSupported) document.removeEventListener('visibilitychange', this.handleVisibilityChange);
    void this.release();
  }

  private readonly handleVisibilityChange = () => {
    if (document.visibilityState === 'visible' && this.room.isRoomJoined) void this.acquire();
  };

  private readonly handleRelease = () => {
    this.wakeLock?.removeEventListener('release', this.handleRelease);
    this.wakeLock = null;
  };
}
