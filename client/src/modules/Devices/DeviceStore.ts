import { action, runInAction, when } from 'mobx';
import type { DeviceLists, LocalTrack, MediaClient } from '#media-client/types.ts';
import { getErrorText } from '../Api/apiErrors.ts';
import { isAndroid, isIOS } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { logger } from '../Telemetry/logger.ts';
import type { AudioLevelWatcherStore } from './AudioLevelWatcherStore.ts';
import { type Device, DeviceState, SYSTEM_DEVICE_ID, withSystemDeviceFirst } from './DeviceState.ts';
import { findCameraFacingOtherWay } from './facingCameras.ts';
import { followPermissions } from './followPermissions.ts';
import { findMicrophoneOfSpeaker, followPlatformDevices } from './followPlatformDevices.ts';
import { MicrophoneMeter } from './MicrophoneMeter.ts';
import { BrowserPermissions } from './permissions.ts';
import { SpeechRecognize } from './speechDetector.ts';

/** What the devices need of the participant who uses them. None of these operations rejects. */
export interface DeviceUser {
  readonly client: Pick<MediaClient, 'id' | 'detectDevices' | 'createMicrophoneAudioTrack' | 'deleteTrack'>;
  readonly rootStore: { readonly audioLevelWatcherStore: AudioLevelWatcherStore };
  /** The own peer, while in a call. */
  readonly peer: object | null | undefined;
  readonly cameraTrack: LocalTrack | undefined;
  readonly cameraPreviewTrack: LocalTrack | undefined;
  readonly microphoneTrack: LocalTrack | undefined;
  readonly isAudioDisabled: boolean;
  /** The microphone is being turned on or off. */
  readonly isEnableAudioLock: boolean;
  /** The camera or its preview is. */
  readonly isEnableVideoLock: boolean;
  createCameraPreviewTrack(): Promise<unknown>;
  deleteCameraPreviewTrack(): Promise<void>;
  unPublishCameraTrack(): Promise<void>;
  deleteCameraTrack(): Promise<void>;
  replaceCameraTrack(deviceId: string): Promise<void>;
  replaceMicrophoneTrack(deviceId: string): Promise<void>;
  deleteMicrophoneTrack(): Promise<void>;
  tryToCreateMicrophoneAudioTrack(): Promise<unknown>;
}

export interface DetectionOptions {
  /** Detects again although the devices are known. Lists and choices stay visible meanwhile. */
  forceDetection?: boolean;
  autoSelectDevices?: boolean;
  /** Both when absent. */
  deviceKind?: 'camera' | 'microphone';
}

/**
 * The cameras, microphones and speakers of this computer, and which of them the participant uses. Whatever is chosen or
 * plugged in, a camera or microphone that is off stays off.
 */
export class DeviceStore extends DeviceState {
  readonly speechRecognize = new SpeechRecognize(this);
  readonly browserPermissions = new BrowserPermissions();
  /** By the ids of the cameras. */
  readonly cameraFacingModeCache = new Map<string, string>();
  private readonly microphoneMeter = new MicrophoneMeter(this);
  private runningMicrophoneSwitches = 0;

  constructor(readonly participantStore: DeviceUser) {
    super();
    // For the life of the page, as this store.
    followPlatformDevices(this);
    followPermissions(this);
  }

  readonly setCurrentVideoDevice = async (deviceId: string) => {
    if (deviceId === this.currentVideoDeviceId && !this.cameraError) return;
    this.resetCameraError();
    const previousId = this.choose('camera', deviceId);

    const { participantStore: participant } = this;
    // A camera that is just opening does so on the device before this one.
    await when(() => !participant.isEnableVideoLock);
    if (this.currentVideoDeviceId !== deviceId) return;

    const isCameraOn = () => Boolean(participant.peer) && isSending(participant.cameraTrack);
    if (participant.cameraPreviewTrack) {
      await participant.deleteCameraPreviewTrack();
      // There a second capture ends the first.
      if (!(isIOS && isCameraOn())) await participant.createCameraPreviewTrack();
    }
    if (participant.cameraTrack?.isPaused && deviceId !== previousId) await participant.unPublishCameraTrack();
    if (isCameraOn()) await participant.replaceCameraTrack(deviceId);
  };

  readonly setCurrentAudioDevice = async (deviceId: string) => {
    this.countMicrophoneSwitches(+1);
    try {
      const previousId = this.choose('microphone', deviceId);
      await this.moveMicrophone(deviceId, previousId);
    } finally {
      this.countMicrophoneSwitches(-1);
    }
  };

  /** The elements that play sounds follow the choice by themselves. */
  readonly setCurrentAudioOutputDevice = (deviceId: string) => {
    if (deviceId !== this.currentAudioOutputDeviceId && !isMobileDevice) this.choose('audiooutput', deviceId);
  };

  // The device of the last time, or the first of the list when that one is gone.
  readonly useLastUsedVideoDevice = async () => {
    const device = this.findLastUsed('camera');
    if (device) await this.setCurrentVideoDevice(device.deviceId);
  };
  readonly useLastUsedAudioDevice = async () => {
    const { availableAudioDevicesLocal: microphones, availableAudioOutputDevicesLocal: speakers } = this;
    const device = (isIOS && findMicrophoneOfSpeaker(microphones, speakers)) || this.findLastUsed('microphone');
    if (device) await this.setCurrentAudioDevice(device.deviceId);
  };
  readonly useLastUsedAudioOutputDevice = () => {
    const device = this.findLastUsed('audiooutput');
    if (device) this.setCurrentAudioOutputDevice(device.deviceId);
  };

  /** Finds the devices and chooses among them. What fails is told by the error fields. */
  readonly detectDevices = async (options: DetectionOptions = {}) => {
    const { forceDetection = false, autoSelectDevices = true, deviceKind } = options;
    const hasError = this.hasDetectDevicesError || this.hasDeviceError;
    if (this.isDevicesLoaded && !hasError && !forceDetection) return;

    runInAction(() => {
      this.resetErrorsOf(deviceKind);
      this.resetDetectDevicesError();
      if (forceDetection) return;
      this.isDevicesLoaded = false;
      // What is not chosen anew stays.
      if (deviceKind !== 'microphone') this.currentVideoDeviceId = undefined;
      if (deviceKind !== 'camera') this.currentAudioDeviceId = undefined;
    });

    const { client } = this.participantStore;
    try {
      const { audio, video, availability } = await client.detectDevices(forceDetection);
      // Only now: before somebody allows the devices, speakers have no names.
      const speakers = await listSpeakers();
      runInAction(() => {
        this.setAvailableVideoDevices(video);
        this.setAvailableAudioDevices(audio);
        this.setAvailableAudioOutputDevices(speakers);
      });
      if (autoSelectDevices) await this.autoSelectCurrentDevices(deviceKind);
      const isRefused = [availability.audio, availability.video].some(
        ({ available, reason }) => !available && reason === 'not_allowed',
      );
      if (isRefused) this.setDetectDevicesError('NotAllowedError');
    } catch (error) {
      const context = { error, peerId: client.id, case: 'detectDevices' };
      if (getErrorText(error) === 'NotAllowedError') {
        logger.warn('Devices: Access to camera or microphone was denied by browser permissions', context);
      } else logger.error('Devices: Failed to detect devices', context);
      this.handleError(error);
    } finally {
      runInAction(() => (this.isDevicesLoaded = true));
    }
  };

  /** Takes the lists that the media client reports after something was plugged in or out. */
  async handleDeviceListUpdated({ audio, video }: DeviceLists) {
    if (this.currentAudioDeviceId === SYSTEM_DEVICE_ID) await this.followSystemMicrophone(audio);

    // The desktop application may know that the system gives it nothing from the devices that are listed.
    const host = globalThis.desktopApi;
    if (!isSameList(video, this.availableVideoDevicesLocal)) {
      this.setAvailableVideoDevices(!host || (await host.hasCameraAccess()) ? video : []);
      if (!this.isListed('camera')) await this.replaceMissingCamera();
    }
    if (!isSameList(withSystemDeviceFirst(audio), this.availableAudioDevicesLocal)) {
      this.setAvailableAudioDevices(!host || (await host.hasMicrophoneAccess()) ? audio : []);
      if (!this.isListed('microphone')) this.autoSelectAudioDevice();
    }
  }

  async switchToNextVideoDevice() {
    const { availableVideoDevicesLocal: cameras, currentVideoDeviceId } = this;
    if (cameras.length < 2) return;
    if (isMobileDevice && (await this.switchToOppositeFacingCamera())) return;
    const place = cameras.findIndex(({ deviceId }) => deviceId === currentVideoDeviceId);
    await this.setCurrentVideoDevice(cameras[(place + 1) % cameras.length]!.deviceId);
  }

  /** False when there is none, or none that could be opened. */
  async switchToOppositeFacingCamera(): Promise<boolean> {
    const { cameraTrack, cameraPreviewTrack } = this.participantStore;
    const shown = (cameraTrack ?? cameraPreviewTrack)?.mediaStreamTrack;
    const deviceId = await findCameraFacingOtherWay(this, shown);
    if (!deviceId) return false;
    await this.setCurrentVideoDevice(deviceId);
    return true;
  }

  async createCameraPreview() {
    const { participantStore: participant } = this;
    const wasInCall = Boolean(participant.peer);
    await participant.deleteCameraPreviewTrack();
    await participant.createCameraPreviewTrack();
    if (!wasInCall && participant.peer) await participant.deleteCameraPreviewTrack();
  }

  /** Whether camera and microphone can be used without asking the person. */
  readonly hasDevicesAccess = async (): Promise<boolean> => {
    const host = globalThis.desktopApi;
    if (host) return (await host.hasCameraAccess()) && (await host.hasMicrophoneAccess());
    const { browserPermissions: permissions } = this;
    if (!permissions.isAPISupported) return false;
    try {
      return (await permissions.hasCameraPermission()) && (await permissions.hasMicrophonePermission());
    } catch {
      // Some browsers answer, but not about devices.
      return false;
    }
  };

  async isPreviouslyUsedDevicesAvailable(): Promise<boolean> {
    const storedIds = [getLocalStorageItem<string>('camera'), getLocalStorageItem<string>('microphone')];
    if (!storedIds.every(Boolean)) return false;
    const devices = await navigator.mediaDevices.enumerateDevices();
    return storedIds.every((storedId) => devices.some(({ deviceId }) => deviceId === storedId));
  }

  /** Starts the level meter, or moves it to the microphone that is chosen now. */
  watchMicAudioLevel(noiseSuppression = false): Promise<void> {
    return this.microphoneMeter.watch(noiseSuppression);
  }
  unWatchMicAudioLevel(): Promise<void> {
    return this.microphoneMeter.unwatch();
  }
  @action setMicrophoneAudioLevel(level: number) {
    // Compares the level with the one before it.
    this.speechRecognize.processAudioLevelScores(level);
    this.microphoneAudioLevel = level;
  }

  // iPhones give a page one good capture of the microphone: what the level meter has opened, the call takes over.
  get micAudioTrack(): LocalTrack | undefined {
    return this.microphoneMeter.ownTrack;
  }
  setMicAudioTrack(track?: LocalTrack) {
    this.microphoneMeter.setOwnTrack(track);
  }
  /** Kept alive for the call that has just been joined; whoever takes it clears this. */
  iosMicTrackForPromotion: LocalTrack | undefined;
  preserveMicAudioTrackForPromotion() {
    const { micAudioTrack } = this;
    if (!isIOS || micAudioTrack?.mediaStreamTrack.readyState !== 'live') return;
    this.iosMicTrackForPromotion = micAudioTrack;
    this.setMicAudioTrack(undefined);
    logger.info('Microphone: iOS — stashed mic audio track before join-form cleanup');
  }

  /** Answers the id that was stored before. */
  @action private choose(kind: DeviceKind, deviceId: string): string | null {
    const { list, current, message } = kinds[kind];
    const previousId = getLocalStorageItem<string>(kind);
    if (previousId && previousId !== deviceId) this.newDevicesSelected = true;
    this[current] = deviceId;
    setLocalStorageItem(kind, deviceId);
    logger.info(message, { deviceId, deviceName: this[list].find((device) => device.deviceId === deviceId)?.label });
    return previousId;
  }

  private findLastUsed(kind: DeviceKind): Device | undefined {
    const devices = this[kinds[kind].list];
    const storedId = getLocalStorageItem(kind);
    return devices.find(({ deviceId }) => deviceId === storedId) ?? devices[0];
  }

  private isListed(kind: DeviceKind): boolean {
    const { list, current } = kinds[kind];
    return this[list].some(({ deviceId }) => deviceId === this[current]);
  }

  /** Another one is chosen, but shows nobody until the person turns it on. */
  private async replaceMissingCamera() {
    const { participantStore: participant } = this;
    if (this.currentVideoDeviceId) {
      if (!isSending(participant.cameraTrack)) this.setShouldEnableCameraAfterJoin(false);
      await participant.deleteCameraPreviewTrack();
    }
    await this.useLastUsedVideoDevice();
  }

  private async moveMicrophone(deviceId: string, previousId: string | null) {
    const { participantStore: participant } = this;
    // Only what comes out of a click on the microphone tells whether it is on.
    await when(() => !participant.isEnableAudioLock);
    if (this.currentAudioDeviceId !== deviceId) return;

    const { microphoneTrack: track, isAudioDisabled } = participant;
    if (isSending(track) && !isAudioDisabled) {
      await participant.replaceMicrophoneTrack(deviceId);
      return;
    }
    const wasPaused = track?.isPaused;
    if (track) await participant.deleteMicrophoneTrack();
    const isChange = Boolean(previousId) && deviceId !== previousId;
    if (isAndroid && isChange && !wasPaused) await participant.tryToCreateMicrophoneAudioTrack();
  }

  /** Several can overlap. */
  @action private countMicrophoneSwitches(step: number) {
    this.runningMicrophoneSwitches += step;
    this.isSwitchingAudioDevice = this.runningMicrophoneSwitches > 0;
  }

  @action private resetErrorsOf(deviceKind: DetectionOptions['deviceKind']) {
    if (deviceKind !== 'microphone') this.resetCameraError();
    if (deviceKind !== 'camera') this.resetMicrophoneError();
  }

  private async autoSelectCurrentDevices(deviceKind: DetectionOptions['deviceKind']) {
    this.resetErrorsOf(deviceKind);
    this.useLastUsedAudioOutputDevice();
    await Promise.all([
      deviceKind !== 'microphone' && this.useLastUsedVideoDevice(),
      deviceKind !== 'camera' && this.useLastUsedAudioDevice(),
    ]);
  }

  /** The system's default, where the browser lists it, else the first. */
  private autoSelectAudioDevice() {
    this.resetMicrophoneError();
    const device = this.availableAudioDevicesLocal[0];
    if (device) void this.setCurrentAudioDevice(device.deviceId);
    else runInAction(() => (this.currentAudioDeviceId = undefined));
  }

  /** The name of the system's default says which microphone it is: a capture does not move to another by itself. */
  private async followSystemMicrophone(reported: readonly Device[]) {
    const next = findSystemDevice(reported);
    if (!next || next.label === findSystemDevice(this.availableAudioDevicesLocal)?.label) return;
    await this.microphoneMeter.reopenAfter(() => this.setCurrentAudioDevice(SYSTEM_DEVICE_ID));
  }

  @action private handleError(error: unknown) {
    const text = getErrorText(error);
    if (text === 'DeviceIsBusy') this.deviceIsBusy = true;
    else this.setDetectDevicesError(text === 'NotFoundError' ? 'NoDevices' : text);
  }
}

/** The kinds of devices, named as the keys of local storage that hold the last choice. */
const kinds = {
  camera: {
    list: 'availableVideoDevicesLocal',
    current: 'currentVideoDeviceId',
    message: 'Video device selected',
  },
  microphone: {
    list: 'availableAudioDevicesLocal',
    current: 'currentAudioDeviceId',
    message: 'Audio device selected',
  },
  audiooutput: {
    list: 'availableAudioOutputDevicesLocal',
    current: 'currentAudioOutputDeviceId',
    message: 'Audio output device selected',
  },
} as const;
type DeviceKind = keyof typeof kinds;

function isSending(track: LocalTrack | undefined): boolean {
  return Boolean(track?.isPublished && !track.isPaused);
}

/** Without the nameless one that stands for them all until the devices are allowed. */
async function listSpeakers(): Promise<Device[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(({ kind, deviceId }) => kind === 'audiooutput' && deviceId);
}

function findSystemDevice(devices: readonly Device[]): Device | undefined {
  return devices.find(({ deviceId }) => deviceId === SYSTEM_DEVICE_ID);
}

function isSameList(one: readonly Device[], other: readonly Device[]): boolean {
  return describeList(one) === describeList(other);
}

function describeList(devices: readonly Device[]): string {
  return JSON.stringify(devices.map(({ deviceId, groupId, label }) => [deviceId, groupId, label]));
}
