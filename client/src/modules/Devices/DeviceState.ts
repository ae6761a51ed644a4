import { action, computed, observable, observableShallow } from 'mobx';
import { t } from '#locales/i18n.ts';
import { isPermissionError } from '#shared/browserSupport.ts';

export type Device = Pick<MediaDeviceInfo, 'deviceId' | 'groupId' | 'kind' | 'label'>;

/** The id under which some browsers list whatever device the system uses at the moment. */
export const SYSTEM_DEVICE_ID = 'default';

/** What is known of the devices: which there are, which are chosen, and what went wrong with them. */
export class DeviceState {
  @observableShallow accessor availableVideoDevicesLocal: readonly Device[] = [];
  /** The system's default comes first, here and among the speakers. */
  @observableShallow accessor availableAudioDevicesLocal: readonly Device[] = [];
  /** Never empty once it is known. */
  @observableShallow accessor availableAudioOutputDevicesLocal: readonly Device[] = [];
  @observable accessor currentVideoDeviceId: string | undefined;
  @observable accessor currentAudioDeviceId: string | undefined;
  /** None is the system's own speaker. */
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
  readonly setAvailableAudioOutputDevices = action((devices: readonly Device[]) => {
    this.availableAudioOutputDevicesLocal = devices.length ? withSystemDeviceFirst(devices) : [describeSystemSpeaker()];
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
}

export function withSystemDeviceFirst(devices: readonly Device[]): readonly Device[] {
  const isSystemDevice = ({ deviceId }: Device) => deviceId === SYSTEM_DEVICE_ID;
  return [...devices.filter(isSystemDevice), ...devices.filter((device) => !isSystemDevice(device))];
}

/** For browsers that let nobody choose. */
function describeSystemSpeaker(): Device {
  return { deviceId: '', groupId: '', kind: 'audiooutput', label: t('common.audioOutputDefault') };
}
