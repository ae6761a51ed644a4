import { action, computed, observable, observableShallow, when } from 'mobx';
import { wasOpened } from '#media-client/devices.ts';
import type { DeviceLists, LocalTrack, MediaClient } from '#media-client/types.ts';
import { t } from '#locales/i18n.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { isAndroid, isIOS } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { logger } from '../Telemetry/logger.ts';
import type { AudioLevelWatcherStore } from './AudioLevelWatcherStore.ts';
import { type Device, isSending, SYSTEM_DEVICE_ID, withSystemDeviceFirst } from './Device.ts';
import { areChoicesThere, type DeviceKind, findChoice, getChoice, rememberChoice } from './deviceChoices.ts';
import { DeviceDetection, type DetectionOptions } from './DeviceDetection.ts';
import { findCameraFacing } from './facingCameras.ts';
import { followPermissions } from './followPermissions.ts';
import { findBluetoothMatchedInputDevice, followPlatformDevices } from './followPlatformDevices.ts';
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
  /** False when the camera before it goes on. */
  replaceCameraTrack(deviceId: string): Promise<boolean>;
  /** False when the microphone before it goes on. */
  replaceMicrophoneTrack(deviceId: string): Promise<boolean>;
  deleteMicrophoneTrack(): Promise<void>;
  tryToCreateMicrophoneAudioTrack(): Promise<unknown>;
}

/**
 * The cameras, microphones and speakers of this computer, and which of them the participant uses. Whatever is chosen or
 * plugged in, a camera or microphone that is off stays off.
 */
export class DeviceStore {
  @observableShallow accessor availableVideoDevicesLocal: readonly Device[] = [];
  /** The system's default comes first, here and among the speakers. */
  @observableShallow accessor availableAudioDevicesLocal: readonly Device[] = [];
  /** Never empty once it is known. */
  @observableShallow accessor availableAudioOutputDevicesLocal: readonly Device[] = [];
  @observable accessor currentVideoDeviceId: string | undefined;
  @observable accessor currentAudioDeviceId: string | undefined;
  /** None is the system's own speaker. Sounds play on `usedAudioOutputDeviceId`. */
  @observable accessor currentAudioOutputDeviceId: string | undefined;

  /** A detection has finished, well or badly. */
  @observable accessor isDevicesLoaded = false;
  /** Another application held the devices when they were detected. */
  @observable accessor deviceIsBusy = false;
  @observable accessor cameraError: string | null = null;
  @observable accessor microphoneError: string | null = null;
  /** "NotAllowedError", "NoDevices" or the failure's own text. */
  @observable accessor detectDevicesError: string | null = null;

  /** From 0 to 10, while the level meter runs. */
  @observable accessor microphoneAudioLevel = 0;
  /** Since the page was loaded the person has chosen something else than the time before. */
  @observable accessor newDevicesSelected = false;
  @observable accessor shouldEnableCameraAfterJoin = false;
  @observable accessor shouldEnableMicrophoneAfterJoin = false;
  /** Nobody has to be told of a microphone track that ends because of it. */
  @observable accessor isSwitchingAudioDevice = false;

  get availableVideoDevices() {
    return this.availableVideoDevicesLocal;
  }
  get availableAudioDevices() {
    return this.availableAudioDevicesLocal;
  }
  get availableAudioOutputDevices() {
    return this.availableAudioOutputDevicesLocal;
  }
  @computed get hasAvailableVideoDevice() {
    return this.availableVideoDevicesLocal.length > 0;
  }
  @computed get hasAvailableAudioDevice() {
    return this.availableAudioDevicesLocal.length > 0;
  }
  @computed get hasAvailableAudioOutputDevice() {
    return this.availableAudioOutputDevicesLocal.length > 0;
  }
  /** The system's own speaker stands in for the chosen one as long as that is unplugged. */
  @computed get usedAudioOutputDeviceId(): string | undefined {
    const { currentAudioOutputDeviceId: chosenId, availableAudioOutputDevicesLocal: speakers } = this;
    return chosenId === undefined || this.isListed('audiooutput') ? chosenId : speakers[0]?.deviceId;
  }
  @computed get canAccessVideoDevice() {
    return this.hasAvailableVideoDevice && !this.cameraError;
  }
  @computed get canAccessAudioDevice() {
    return this.hasAvailableAudioDevice && !this.microphoneError;
  }

  @computed get hasDeviceError() {
    return Boolean(this.cameraError || this.microphoneError);
  }
  @computed get hasDetectDevicesError() {
    return Boolean(this.detectDevicesError);
  }
  @computed get hasVideoPermissionError() {
    return isPermissionError(this.cameraError);
  }
  @computed get hasAudioPermissionError() {
    return isPermissionError(this.microphoneError);
  }
  @computed get hasDevicePermissionError() {
    return this.errors.some(isPermissionError);
  }
  @computed get hasDeviceTrackError() {
    return this.errors.some((error) => error?.toLowerCase().includes('track'));
  }
  @computed get hasNoDevicesError() {
    return this.detectDevicesError === 'NoDevices';
  }
  private get errors() {
    return [this.cameraError, this.microphoneError, this.detectDevicesError];
  }

  readonly setAvailableVideoDevices = action((devices: readonly Device[]) => {
    this.availableVideoDevicesLocal = devices;
  });
  readonly setAvailableAudioDevices = action((devices: readonly Device[]) => {
    this.availableAudioDevicesLocal = withSystemDeviceFirst(devices);
  });
  /** While the browser hides them, which it may do again in a call, those that are known stay: voices go on there. */
  readonly setAvailableAudioOutputDevices = action((devices: readonly Device[]) => {
    const speakers = devices.filter(({ deviceId }) => deviceId);
    if (speakers.length < devices.length && this.hasAvailableAudioOutputDevice) return;
    const hasSystemSpeaker = speakers.some(({ deviceId }) => deviceId === SYSTEM_DEVICE_ID);
    this.availableAudioOutputDevicesLocal = hasSystemSpeaker
      ? withSystemDeviceFirst(speakers)
      : [describeSystemSpeaker(), ...speakers];
  });

  @action setCameraError(error: string) {
    this.cameraError = error;
    this.shouldEnableCameraAfterJoin = false;
  }
  @action resetCameraError() {
    this.cameraError = null;
  }
  @action setMicrophoneError(error: string) {
    this.microphoneError = error;
    this.microphoneAudioLevel = 0;
    this.shouldEnableMicrophoneAfterJoin = false;
  }
  @action resetMicrophoneError() {
    this.microphoneError = null;
  }
  @action setDetectDevicesError(error: string) {
    this.detectDevicesError = error;
  }
  @action resetDetectDevicesError() {
    this.detectDevicesError = null;
  }
  @action setShouldEnableCameraAfterJoin(shouldEnable: boolean) {
    this.shouldEnableCameraAfterJoin = shouldEnable;
  }
  @action setShouldEnableMicrophoneAfterJoin(shouldEnable: boolean) {
    this.shouldEnableMicrophoneAfterJoin = shouldEnable;
  }
  /** For a way into a call on which nobody sees what an earlier call left on. */
  @action joinWithDevicesOff() {
    this.shouldEnableCameraAfterJoin = false;
    this.shouldEnableMicrophoneAfterJoin = false;
  }

  readonly speechRecognize = new SpeechRecognize(this);
  readonly browserPermissions = new BrowserPermissions();
  /** By the ids of the cameras. */
  readonly cameraFacingModeCache = new Map<string, string>();
  private readonly detection = new DeviceDetection(this);
  private readonly microphoneMeter = new MicrophoneMeter(this);
  private runningMicrophoneSwitches = 0;

  constructor(readonly participantStore: DeviceUser) {
    // For the life of the page, as this store.
    followPlatformDevices(this);
    followPermissions(this);
  }

  // The choices of the person hold for the next time too.
  readonly setCurrentVideoDevice = (deviceId: string) =>
    this.choose('camera', deviceId, () => this.takeCamera(deviceId));
  readonly setCurrentAudioDevice = (deviceId: string) =>
    this.choose('microphone', deviceId, () => this.takeMicrophone(deviceId));
  /** The elements that play sounds follow the choice by themselves. */
  readonly setCurrentAudioOutputDevice = (deviceId: string) => {
    if (isMobileDevice) return;
    this.setCurrent('audiooutput', deviceId);
    // Until the devices are allowed there is nothing but the system's own: nobody chose it.
    if (this.availableAudioOutputDevicesLocal.length > 1) this.remember('audiooutput', deviceId);
  };

  // The device of the last time, or the first of the list as long as that one is gone.
  readonly useLastUsedVideoDevice = async () => {
    const device = this.findLastUsed('camera');
    if (device) await this.takeCamera(device.deviceId);
  };
  readonly useLastUsedAudioDevice = async () => {
    const { availableAudioDevicesLocal: microphones, availableAudioOutputDevicesLocal: speakers } = this;
    const device = (isIOS && findBluetoothMatchedInputDevice(microphones, speakers)) || this.findLastUsed('microphone');
    if (device) await this.takeMicrophone(device.deviceId);
  };
  /** A speaker that is gone stays the chosen one: the system's own stands in for it. */
  readonly useLastUsedAudioOutputDevice = () => {
    const deviceId = getChoice('audiooutput') ?? this.availableAudioOutputDevicesLocal[0]?.deviceId;
    if (deviceId !== undefined && !isMobileDevice) this.setCurrent('audiooutput', deviceId);
  };
  /**
   * At a press: the devices may have been allowed or plugged in a moment ago, or detected for the other kind alone. Where an
   * earlier detection failed, `mustDetect` has them detected anew. One press asks the person once.
   */
  async chooseIfNone(kind: 'camera' | 'microphone', mustDetect = true) {
    const isAnswered = mustDetect && (await this.detectDevices({ deviceKind: kind }));
    const isNoneKnown = () => this[kinds[kind].list].length === 0;
    if (isNoneKnown()) await this.refreshLists();
    if (isNoneKnown() && !isAnswered) await this.detection.detectHidden(kind);
    if (this[kinds[kind].current] && !this.isChoiceBack(kind)) return;
    await (kind === 'camera' ? this.useLastUsedVideoDevice() : this.useLastUsedAudioDevice());
  }

  readonly detectDevices = (options?: DetectionOptions) => this.detection.detectDevices(options);
  refreshLists() {
    return this.detection.refreshLists();
  }
  handleDeviceListUpdated(lists: DeviceLists) {
    return this.detection.handleDeviceListUpdated(lists);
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
    const facingMode = (cameraTrack ?? cameraPreviewTrack)?.mediaStreamTrack.getSettings().facingMode;
    if (!facingMode) return false;
    if (this.currentVideoDeviceId) this.cameraFacingModeCache.set(this.currentVideoDeviceId, facingMode);
    const otherMode = facingMode === 'user' ? 'environment' : 'user';
    const deviceId = await findCameraFacing(this, otherMode).catch(() => undefined);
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

  isPreviouslyUsedDevicesAvailable(): Promise<boolean> {
    return areChoicesThere();
  }

  /** Starts the level meter, or moves it to the microphone that is chosen now. */
  watchMicAudioLevel(): Promise<void> {
    return this.microphoneMeter.watch();
  }
  unWatchMicAudioLevel(): Promise<void> {
    return this.microphoneMeter.unwatch();
  }
  /** The meter's own capture is closed for the time of a change. */
  reopenMeterAfter(change: () => Promise<unknown>): Promise<void> {
    return this.microphoneMeter.reopenAfter(change);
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

  private async choose(kind: DeviceKind, deviceId: string, take: () => Promise<boolean>) {
    const previousId = this.remember(kind, deviceId);
    const isTaken = await take();
    // One that can't be had is no choice.
    if (!isTaken && getChoice(kind) === deviceId) rememberChoice(kind, previousId);
  }

  /** Answers the choice before it. */
  @action private remember(kind: DeviceKind, deviceId: string): string | null {
    const previousId = getChoice(kind);
    if (previousId && previousId !== deviceId) this.newDevicesSelected = true;
    rememberChoice(kind, deviceId);
    return previousId;
  }

  /** False when the camera before it goes on. */
  private async takeCamera(deviceId: string): Promise<boolean> {
    if (deviceId === this.currentVideoDeviceId && !this.cameraError) return true;
    this.resetCameraError();
    const { currentVideoDeviceId: usedId } = this;
    const previousId = this.setCurrent('camera', deviceId);

    const { participantStore: participant } = this;
    // A camera that is just opening does so on the device before this one.
    await when(() => !participant.isEnableVideoLock);
    if (this.currentVideoDeviceId !== deviceId) return true;

    const isCameraOn = () => Boolean(participant.peer) && isSending(participant.cameraTrack);
    if (participant.cameraPreviewTrack) {
      await participant.deleteCameraPreviewTrack();
      // There a second capture ends the first.
      if (!(isIOS && isCameraOn())) await participant.createCameraPreviewTrack();
    }
    if (participant.cameraTrack?.isPaused && deviceId !== previousId) await participant.unPublishCameraTrack();
    if (!isCameraOn() || (await participant.replaceCameraTrack(deviceId))) return true;
    if (!usedId || this.currentVideoDeviceId !== deviceId) return true;
    this.setCurrent('camera', usedId);
    return false;
  }

  /** False when the microphone before it goes on. */
  async takeMicrophone(deviceId: string): Promise<boolean> {
    this.countMicrophoneSwitches(+1);
    try {
      const { currentAudioDeviceId: usedId } = this;
      const previousId = this.setCurrent('microphone', deviceId);
      const isMoved = await this.moveMicrophone(deviceId, previousId);
      if (isMoved || !usedId || this.currentAudioDeviceId !== deviceId) return true;
      this.setCurrent('microphone', usedId);
      // The level meter may have tried the other one too.
      this.resetMicrophoneError();
      return false;
    } finally {
      this.countMicrophoneSwitches(-1);
    }
  }

  /** Answers the id before it, also that of the last visit. */
  @action private setCurrent(kind: DeviceKind, deviceId: string): string | null {
    const { list, current, message } = kinds[kind];
    const previousId = this[current] ?? getChoice(kind);
    this[current] = deviceId;
    // Phones open the microphone for whatever differs from the time before.
    if (isMobileDevice) rememberChoice(kind, deviceId);
    logger.info(message, { deviceId, deviceName: this[list].find((device) => device.deviceId === deviceId)?.label });
    return previousId;
  }

  private findLastUsed(kind: DeviceKind): Device | undefined {
    const devices = this[kinds[kind].list];
    return findChoice(kind, devices) ?? devices[0];
  }

  /** The person's choice has been plugged in again while another one stands in for it. */
  isChoiceBack(kind: DeviceKind): boolean {
    const { list, current } = kinds[kind];
    const choice = findChoice(kind, this[list]);
    if (!choice || choice.deviceId === this[current]) return false;
    // Firefox, which lists no default, would ask for it in the middle of a call. What was open here is still allowed.
    return wasOpened(choice.deviceId) || this.availableAudioDevicesLocal[0]?.deviceId === SYSTEM_DEVICE_ID;
  }

  /** By default the device in use. */
  isListed(kind: DeviceKind, wantedId: string | null | undefined = this[kinds[kind].current]): boolean {
    return this[kinds[kind].list].some(({ deviceId }) => deviceId === wantedId);
  }

  /** False when the microphone before it goes on. */
  private async moveMicrophone(deviceId: string, previousId: string | null): Promise<boolean> {
    const { participantStore: participant } = this;
    // Only what comes out of a click on the microphone tells whether it is on.
    await when(() => !participant.isEnableAudioLock);
    if (this.currentAudioDeviceId !== deviceId) return true;

    const { microphoneTrack: track, isAudioDisabled } = participant;
    if (isSending(track) && !isAudioDisabled) return participant.replaceMicrophoneTrack(deviceId);
    const wasPaused = track?.isPaused;
    if (track) await participant.deleteMicrophoneTrack();
    const isChange = Boolean(previousId) && deviceId !== previousId;
    if (isAndroid && isChange && !wasPaused) await participant.tryToCreateMicrophoneAudioTrack();
    return true;
  }

  /** Several can overlap. */
  @action private countMicrophoneSwitches(step: number) {
    this.runningMicrophoneSwitches += step;
    this.isSwitchingAudioDevice = this.runningMicrophoneSwitches > 0;
  }
}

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
} as const satisfies Record<DeviceKind, object>;

/** For browsers that list no such speaker, or none at all. */
function describeSystemSpeaker(): Device {
  return { deviceId: '', groupId: '', kind: 'audiooutput', label: t('common.audioOutputDefault') };
}
