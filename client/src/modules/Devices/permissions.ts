import { getLocalStorageItem } from '#shared/storage.ts';
import { logger } from '../Telemetry/logger.ts';

export type DevicePermission = 'camera' | 'microphone';

/** Local storage: makes the page believe that the browser answers no questions about permissions. */
const DISABLED_KEY = 'disablePermissionsAPI';

/** What the browser says about the use of camera and microphone, without asking the person. */
export class BrowserPermissions {
  get isAPISupported(): boolean {
    return !getLocalStorageItem(DISABLED_KEY) && Boolean(globalThis.navigator?.permissions?.query);
  }

  // These four reject where the browser answers no such questions.
  async isPermissionGranted(name: DevicePermission): Promise<boolean> {
    return (await this.query(name)).state === 'granted';
  }
  async isPermissionDenied(name: DevicePermission): Promise<boolean> {
    return (await this.query(name)).state === 'denied';
  }
  hasMicrophonePermission(): Promise<boolean> {
    return this.isPermissionGranted('microphone');
  }
  hasCameraPermission(): Promise<boolean> {
    return this.isPermissionGranted('camera');
  }

  /** Tells of every change until the answered function is called. Throws where the browser answers no questions. */
  notifyPermissionsChanged(
    names: readonly DevicePermission[],
    callback: (name: DevicePermission, state: PermissionState) => void,
  ): () => void {
    this.requireAPI();
    const end = new AbortController();
    for (const name of names) void this.watch(name, callback, end.signal);
    return () => end.abort();
  }

  private async watch(
    name: DevicePermission,
    callback: (name: DevicePermission, state: PermissionState) => void,
    signal: AbortSignal,
  ) {
    try {
      const status = await this.query(name);
      if (signal.aborted) return;
      status.addEventListener('change', () => callback(name, status.state), { signal });
      watched.add(status);
      signal.addEventListener('abort', () => watched.delete(status));
    } catch (error) {
      logger.warn('Failed to get permission state', { permission: name, error });
    }
  }

  private async query(name: DevicePermission): Promise<PermissionStatus> {
    this.requireAPI();
    return navigator.permissions.query({ name });
  }

  private requireAPI() {
    if (!this.isAPISupported) throw new Error('Browser permissions API is not supported');
  }
}

/** A status that nobody holds may be collected, and with it its handler. */
const watched = new Set<PermissionStatus>();
