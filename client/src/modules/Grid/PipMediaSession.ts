import { isWebKit } from '#shared/clientInfo.ts';
import { TrackToggleSource } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';

/** The own microphone and camera, as the buttons of the small window switch them. */
export interface PipDevices {
  readonly isAudioDisabled: boolean;
  readonly isVideoDisabled: boolean;
  toggleMicrophone(source: TrackToggleSource): Promise<unknown>;
  toggleCamera(callback: () => void): void;
}

/** Ties the buttons that the browser puts on the small window to the call. */
export class PipMediaSession {
  constructor(private readonly devices: PipDevices) {}

  start() {
    if (!this.hasButtons) return;
    try {
      this.reportDevices();
      setButton('togglemicrophone', async () => {
        await this.devices.toggleMicrophone(TrackToggleSource.Pip);
        this.showDevices();
      });
      setButton('togglecamera', () => {
        this.devices.toggleCamera(() => this.showDevices());
      });
    } catch (error) {
      logger.error('PIP: Unable to set media session Error', { error, case: 'setMediaSessionHandlers' });
    }
  }

  stop() {
    if (!this.hasButtons) return;
    try {
      navigator.mediaSession.metadata = null;
      for (const name of ['togglemicrophone', 'togglecamera', 'hangup']) setButton(name, null);
    } catch (error) {
      const context = { error, case: 'resetMediaSessionHandlers' };
      logger.warn('PiP: Unable to reset media session handlers ', context);
    }
  }

  showDevices() {
    try {
      this.reportDevices();
    } catch (error) {
      logger.warn('PiP: Unable to set devices status', { error });
    }
  }

  private reportDevices() {
    if (!this.hasButtons) return;
    const session: DeviceSession = navigator.mediaSession;
    void session.setMicrophoneActive?.(!this.devices.isAudioDisabled);
    void session.setCameraActive?.(!this.devices.isVideoDisabled);
  }

  /** Apple's engine has none, and takes what it is told of the devices for an order: it silences them. */
  private get hasButtons() {
    return !isWebKit() && 'mediaSession' in navigator;
  }
}

/** A browser that doesn't know a button has none: no reason to complain. */
function setButton(name: string, press: (() => void) | null) {
  try {
    navigator.mediaSession.setActionHandler(name as MediaSessionAction, press);
  } catch (error) {
    if (!(error instanceof TypeError)) throw error;
  }
}

// Not every browser has these.
interface DeviceSession {
  setMicrophoneActive?(isActive: boolean): unknown;
  setCameraActive?(isActive: boolean): unknown;
}
