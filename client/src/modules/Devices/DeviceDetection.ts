import { action, runInAction } from 'mobx';
import { listDevices } from '#media-client/devices.ts';
import type { DeviceLists } from '#media-client/types.ts';
import { getErrorText } from '../Api/apiErrors.ts';
import { logger } from '../Telemetry/logger.ts';
import { type Device, isSending, platformKinds, SYSTEM_DEVICE_ID, withSystemDeviceFirst } from './Device.ts';
import { rememberAnswer } from './deviceChoices.ts';
import type { DeviceStore } from './DeviceStore.ts';

export interface DetectionOptions {
  /** Detects again although the devices are known. Lists and choices stay visible meanwhile. */
  forceDetection?: boolean;
  autoSelectDevices?: boolean;
  /** Both when absent. */
  deviceKind?: 'camera' | 'microphone';
}

/** Whatever microphone the system uses at the moment. Windows has one more for calls, "Communications". */
const systemMicrophoneIds = [SYSTEM_DEVICE_ID, 'communications'];

/** Finds out which devices there are, and has others chosen where those in use are gone. */
export class DeviceDetection {
  constructor(private readonly devices: DeviceStore) {}

  /** Finds the devices and chooses among them. What fails is told by the error fields. False when there was no need to. */
  async detectDevices(options: DetectionOptions = {}): Promise<boolean> {
    const { devices } = this;
    const { forceDetection = false, autoSelectDevices = true, deviceKind } = options;
    const hasError = devices.hasDetectDevicesError || devices.hasDeviceError || devices.deviceIsBusy;
    if (devices.isDevicesLoaded && !hasError && !forceDetection) return false;

    runInAction(() => {
      this.resetErrorsOf(deviceKind);
      devices.resetDetectDevicesError();
      devices.deviceIsBusy = false;
      if (forceDetection) return;
      devices.isDevicesLoaded = false;
      // What is not chosen anew stays.
      if (deviceKind !== 'microphone') devices.currentVideoDeviceId = undefined;
      if (deviceKind !== 'camera') devices.currentAudioDeviceId = undefined;
    });

    const { client } = devices.participantStore;
    try {
      const { audio, video, availability } = await client.detectDevices(forceDetection);
      // Only now: before somebody allows the devices, speakers have no names.
      const speakers = await listSpeakers();
      runInAction(() => {
        devices.setAvailableVideoDevices(video);
        devices.setAvailableAudioDevices(audio);
        devices.setAvailableAudioOutputDevices(speakers);
      });
      rememberAnswer('camera', video, availability.video.openedId);
      rememberAnswer('microphone', audio, availability.audio.openedId);
      if (autoSelectDevices) await this.autoSelectCurrentDevices(deviceKind);
      const isRefused = [availability.audio, availability.video].some(
        ({ available, reason }) => !available && reason === 'not_allowed',
      );
      if (isRefused) devices.setDetectDevicesError('NotAllowedError');
    } catch (error) {
      const context = { error, peerId: client.id, case: 'detectDevices' };
      if (getErrorText(error) === 'NotAllowedError') {
        logger.warn('Devices: Access to camera or microphone was denied by browser permissions', context);
      } else logger.error('Devices: Failed to detect devices', context);
      this.handleError(error);
    } finally {
      runInAction(() => (devices.isDevicesLoaded = true));
    }
    return true;
  }

  /** For devices that the browser shows only after it has asked. Who has none of the kind is asked for nothing. */
  async detectHidden(deviceKind: 'camera' | 'microphone') {
    const present = await navigator.mediaDevices?.enumerateDevices();
    if (!present?.some(({ kind, label }) => kind === platformKinds[deviceKind] && !label)) return;
    runInAction(() => (this.devices.isDevicesLoaded = false));
    await this.detectDevices({ deviceKind });
  }

  /** Opens no device: that could end the capture of the call. Never fails. */
  async refreshLists() {
    try {
      this.devices.setAvailableAudioOutputDevices(await listSpeakers());
      this.chooseSpeakerIfNone();
      await this.handleDeviceListUpdated(await listDevices());
    } catch (error) {
      logger.debug('Devices: Failed to list devices', { error });
    }
  }

  /** Takes the lists that the media client reports after something was plugged in or out. */
  async handleDeviceListUpdated({ audio, video }: DeviceLists) {
    const { devices } = this;
    const { currentAudioDeviceId: usedId } = devices;
    if (usedId && systemMicrophoneIds.includes(usedId)) await this.followSystemMicrophone(usedId, audio);

    // The desktop application may know that the system gives it nothing from the devices that are listed.
    const host = globalThis.desktopApi;
    if (!isSameList(video, devices.availableVideoDevicesLocal)) {
      devices.setAvailableVideoDevices(!host || (await host.hasCameraAccess()) ? video : []);
      if (!devices.isListed('camera')) await this.replaceMissingCamera();
      else if (devices.isChoiceBack('camera')) await devices.useLastUsedVideoDevice();
    }
    if (!isSameList(withSystemDeviceFirst(audio), devices.availableAudioDevicesLocal)) {
      devices.setAvailableAudioDevices(!host || (await host.hasMicrophoneAccess()) ? audio : []);
      if (!devices.isListed('microphone') || devices.isChoiceBack('microphone')) this.autoSelectAudioDevice();
    }
  }

  /** Another one is chosen, but shows nobody until the person turns it on. */
  private async replaceMissingCamera() {
    const { devices } = this;
    const { participantStore: participant } = devices;
    if (devices.currentVideoDeviceId) {
      if (!isSending(participant.cameraTrack)) devices.setShouldEnableCameraAfterJoin(false);
      await participant.deleteCameraPreviewTrack();
    }
    await devices.useLastUsedVideoDevice();
  }

  @action private resetErrorsOf(deviceKind: DetectionOptions['deviceKind']) {
    if (deviceKind !== 'microphone') this.devices.resetCameraError();
    if (deviceKind !== 'camera') this.devices.resetMicrophoneError();
  }

  private async autoSelectCurrentDevices(deviceKind: DetectionOptions['deviceKind']) {
    const { devices } = this;
    this.resetErrorsOf(deviceKind);
    this.chooseSpeakerIfNone();
    await Promise.all([
      deviceKind !== 'microphone' && devices.useLastUsedVideoDevice(),
      deviceKind !== 'camera' && devices.useLastUsedAudioDevice(),
    ]);
  }

  /** One that was chosen stays it while it is unplugged. */
  private chooseSpeakerIfNone() {
    if (!this.devices.currentAudioOutputDeviceId) this.devices.useLastUsedAudioOutputDevice();
  }

  private autoSelectAudioDevice() {
    const { devices } = this;
    devices.resetMicrophoneError();
    if (devices.hasAvailableAudioDevice) void devices.useLastUsedAudioDevice();
    else runInAction(() => (devices.currentAudioDeviceId = undefined));
  }

  /** Its name says which microphone the system uses: a capture does not move to another by itself. */
  private async followSystemMicrophone(deviceId: string, reported: readonly Device[]) {
    const { devices } = this;
    const findIn = (list: readonly Device[]) => list.find((device) => device.deviceId === deviceId);
    const next = findIn(reported);
    if (!next || next.label === findIn(devices.availableAudioDevicesLocal)?.label) return;
    await devices.reopenMeterAfter(() => devices.takeMicrophone(deviceId));
  }

  @action private handleError(error: unknown) {
    const text = getErrorText(error);
    if (text === 'DeviceIsBusy') this.devices.deviceIsBusy = true;
    else this.devices.setDetectDevicesError(text === 'NotFoundError' ? 'NoDevices' : text);
  }
}

/** With the nameless one that stands for them all until the devices are allowed. */
async function listSpeakers(): Promise<Device[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(({ kind }) => kind === 'audiooutput');
}

function isSameList(one: readonly Device[], other: readonly Device[]): boolean {
  return describeList(one) === describeList(other);
}

function describeList(devices: readonly Device[]): string {
  return JSON.stringify(devices.map(({ deviceId, groupId, label }) => [deviceId, groupId, label]));
}
