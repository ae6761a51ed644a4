/*
 * Supplies the call's microphone track, either by adopting a live one that the device store
 * already holds on iOS or by asking the media client for a new one. Adoption is tried first, and
 * only when it yields nothing does a capture begin. The noise suppression getters and the
 * constraints shape a new capture only; an adopted track gets just a new label.
 */
import type { EncoderConfig, LocalTrack } from '#media-client/types.ts';
import { isChromeUserAgent, isIOS, isMobileSafari, isSafari } from '#shared/clientInfo.ts';
import { AUDIO_CODEC } from '#shared/constants.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';
import type { ParticipantStore } from './ParticipantStore.ts';

/** How the microphone is opened: with which processing, and on an iPhone from what is open already. */
export class MicrophoneCapture {
  constructor(private readonly participant: ParticipantStore) {}

  get isNoiseSuppressionAvailable() {
    const hasFeature = this.participant.rootStore.paymentStore.currentPlan?.features.noiseSuppression;
    // Without a current plan the feature is undefined, which Boolean turns into false.
    return Boolean((isChromeUserAgent() || isSafari()) && hasFeature && this.participant.client.canUseNoiseSuppression);
  }
  get isNoiseSuppressionEnabled() {
    return this.isNoiseSuppressionAvailable && this.participant.rootStore.roomStore.effectsSDK.isDenosierEnabled;
  }

  async open(): Promise<LocalTrack> {
    return this.takeOver() ?? (await this.capture());
  }

  describe() {
    const { availableAudioDevicesLocal, currentAudioDeviceId: deviceId } = this.participant.deviceStore;
    const devices = availableAudioDevicesLocal.map(({ deviceId: id, label }) => ({ id, label }));
    return { devices, deviceId, peerId: this.participant.client.id };
  }

  private async capture(): Promise<LocalTrack> {
    // The exact id rules out a substitute microphone, whereas the processing constraints are only
    // ideal.
    const track = await this.participant.client.createMicrophoneAudioTrack({
      audio: { ...microphoneConstraints, deviceId: { exact: this.participant.deviceStore.currentAudioDeviceId } },
      encoderConfig: getAudioEncodings(),
      noiseSuppression: this.isNoiseSuppressionEnabled,
    });
    const { mediaStreamTrack } = track;
    logger.info('Microphone track settings', {
      settings: mediaStreamTrack.getSettings(),
      capabilities: mediaStreamTrack.getCapabilities?.(),
    });
    return track;
  }

  /** An iPhone ends a running capture when the page opens another, so the level meter's becomes the call's. */
  private takeOver(): LocalTrack | undefined {
    if (!isIOS) return undefined;
    const { deviceStore } = this.participant;
    const kept = [deviceStore.iosMicTrackForPromotion, deviceStore.micAudioTrack];
    // Order matters: the promotion track wins if both are live, and an ended one is passed over
    // for the meter's.
    const track = kept.find((candidate) => candidate?.mediaStreamTrack.readyState === 'live');
    if (!track) return undefined;

    // Cleared whichever track was chosen, so that a later open cannot adopt it again.
    deviceStore.iosMicTrackForPromotion = undefined;
    // The meter keeps what it opened for itself, and closes it.
    if (deviceStore.micAudioTrack === track) deviceStore.setMicAudioTrack(undefined);
    track.setLabel(TrackLabel.Microphone);
    logger.info('Microphone: iOS — promoted indicator track to main track, skipping getUserMedia');
    return track;
  }
}

export const microphoneConstraints: MediaTrackConstraints = {
  echoCancellation: { ideal: true },
  noiseSuppression: { ideal: true },
  autoGainControl: { ideal: true },
  channelCount: { ideal: 1 },
};

/**
 * Mobile Safari gets an empty encodings list, hence no 40 kbit/s cap; elsewhere there is one
 * encoding with that cap.
 */
function getAudioEncodings(): EncoderConfig {
  return {
    encodings: isMobileSafari() ? [] : [{ maxBitrate: 40_000, dtx: true }],
    preferredCodec: AUDIO_CODEC,
    enableFec: true,
    enableDtx: true,
  };
}
