import type { LocalTrack, LocalTrackEvents } from '#media-client/types.ts';
import { isIOS } from '#shared/clientInfo.ts';
import { logger } from '../Telemetry/logger.ts';
import { getCaptureErrorText } from './captureErrors.ts';
import type { DeviceStore } from './DeviceStore.ts';

/**
 * Shows how loud the chosen microphone is, before and during a call. It listens to a capture of its own; on iPhones,
 * where a second capture silences the first, to one that is there already.
 */
export class MicrophoneMeter {
  ownTrack: LocalTrack | undefined;
  private micAudioTrackForDeviceId: string | undefined;
  /** Somebody else's capture that is listened to. It stays open when the meter closes. */
  private borrowedMicMediaStreamTrack: MediaStreamTrack | undefined;
  private stopFollowingOwner = () => {};
  /** Grows with every start and stop, so that a capture that opens too late is closed at once. */
  private turn = 0;

  constructor(private readonly devices: DeviceStore) {}

  async watch() {
    this.turn += 1;
    const { turn } = this;
    const isSuperseded = () => turn !== this.turn;
    const { client } = this.devices.participantStore;
    let deviceId: string | undefined;
    try {
      if (isIOS && (await this.watchOpenCapture())) return;
      await this.stop();
      if (isSuperseded()) return;

      deviceId = this.devices.currentAudioDeviceId;
      const audio = { deviceId: { exact: deviceId! } };
      const track = await client.createMicrophoneAudioTrack({ audio, isPreview: true });
      if (isSuperseded()) {
        await client.deleteTrack(track);
        return;
      }
      this.ownTrack = track;
      this.micAudioTrackForDeviceId = deviceId;
      this.listenTo(track.mediaStreamTrack);
    } catch (error) {
      logger.error('Devices: Failed to watch mic sound level', { error });
      // Another one may be in use by now.
      const isInUse = !isSuperseded() && deviceId === this.devices.currentAudioDeviceId;
      if (isInUse) this.devices.setMicrophoneError(getCaptureErrorText(error));
    }
  }

  async unwatch() {
    this.turn += 1;
    await this.stop();
  }

  /** Closes the meter's own capture for the time of a change. It stays closed when the meter was stopped meanwhile. */
  async reopenAfter(change: () => Promise<unknown>) {
    if (!this.ownTrack) return void (await change());
    const { turn } = this;
    await this.stop();
    await change();
    if (turn === this.turn) await this.watch();
  }

  /** Without a track the present one belongs to whoever took it; until the meter closes it goes on listening. */
  setOwnTrack(track: LocalTrack | undefined) {
    if (!track && this.ownTrack) this.borrow(this.ownTrack);
    this.ownTrack = track;
  }

  private async stop() {
    const { ownTrack: track, borrowedMicMediaStreamTrack: borrowed } = this;
    this.ownTrack = undefined;
    this.micAudioTrackForDeviceId = undefined;
    this.borrowedMicMediaStreamTrack = undefined;
    this.stopFollowingOwner();
    const { client, rootStore } = this.devices.participantStore;
    try {
      for (const heard of [borrowed, track?.mediaStreamTrack]) {
        if (heard) rootStore.audioLevelWatcherStore.stopWatchAudioLevel(heard);
      }
      if (track) await client.deleteTrack(track);
    } catch (error) {
      logger.error('Devices: Failed to stop watching mic sound level', { error });
    }
  }

  private async watchOpenCapture(): Promise<boolean> {
    if (this.borrowedMicMediaStreamTrack?.readyState === 'live') return true;

    const { participantStore, iosMicTrackForPromotion, currentAudioDeviceId } = this.devices;
    for (const track of [participantStore.microphoneTrack, iosMicTrackForPromotion]) {
      if (track?.mediaStreamTrack.readyState !== 'live') continue;
      const stopped = this.stop();
      this.borrow(track);
      this.listenTo(track.mediaStreamTrack);
      await stopped;
      return true;
    }

    const own = this.ownTrack?.mediaStreamTrack;
    if (own?.readyState !== 'live' || this.micAudioTrackForDeviceId !== currentAudioDeviceId) return false;
    this.listenTo(own);
    return true;
  }

  /** Its sound comes another way when the device changes, or when its noise is taken out. */
  private borrow(owner: LocalTrack) {
    this.borrowedMicMediaStreamTrack = owner.mediaStreamTrack;
    const follow = ({ track: next }: LocalTrackEvents['track-changed']) => {
      const { audioLevelWatcherStore } = this.devices.participantStore.rootStore;
      audioLevelWatcherStore.stopWatchAudioLevel(this.borrowedMicMediaStreamTrack!);
      this.borrowedMicMediaStreamTrack = next;
      this.listenTo(next);
    };
    owner.observer.on('track-changed', follow);
    this.stopFollowingOwner = () => owner.observer.off('track-changed', follow);
  }

  private listenTo(capture: MediaStreamTrack) {
    const { audioLevelWatcherStore } = this.devices.participantStore.rootStore;
    audioLevelWatcherStore.watchAudioLevel(capture, (level) => this.devices.setMicrophoneAudioLevel(level));
  }
}
