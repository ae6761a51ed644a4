import { action, observable, runInAction } from 'mobx';
import type { Encoding } from '#media-client/types.ts';
import { isSafari, isYandexBrowser } from '#shared/clientInfo.ts';
import { parseJsonObject } from '#shared/records.ts';
import { RoomType } from '#shared/rooms.ts';
import { getSessionStorage } from '#shared/storage.ts';
import {
  cameraEncodings,
  fullHDCameraEncodings,
  fullHDScreenEncodings,
  pdfEncodings,
  safariCameraEncodings,
  screenEncodings,
  type VideoCodec,
  yandexWebinarCameraEncodings,
} from './encodings.ts';

/** How one kind of the participant's own video is captured and encoded. */
export interface VideoSourceConfig {
  encoderConfig: { encodings: Encoding[]; preferredCodec: string };
  options: { width: number; height: number };
}

export interface VideoConfig {
  screenSharingConfig: VideoSourceConfig;
  cameraConfig: VideoSourceConfig;
  /** Absent in full HD, where the preview is captured as the camera is. */
  cameraPreviewConfig?: VideoSourceConfig;
  pdfSharingConfig: VideoSourceConfig;
}

interface Stores {
  readonly roomStore: { readonly type: RoomType | null };
  readonly participantStore: {
    readonly isVideoDisabled: boolean;
    readonly isEnableVideoLock: boolean;
    readonly cameraTrack: { readonly isPublished: boolean } | undefined;
    unPublishCameraTrack(): Promise<void>;
    republishCameraTrack(): Promise<void>;
  };
}

/** Decides how the participant's own video is captured and encoded. */
export class VideoConfigStore {
  /** Asked for on the screen. */
  @observable accessor isUiCameraFullHD = false;
  /** Asked for by the page's address, for as long as the page lives. */
  @observable accessor isUrlCameraFullHD = new URLSearchParams(globalThis.location?.search.toLowerCase()).has('fhd');
  @observable accessor preferredCodec: VideoCodec = 'vp8';
  private configInForce: VideoConfig | null = null;

  constructor(readonly rootStore: Stores) {}

  get isCameraFullHD() {
    return this.isUiCameraFullHD || this.isUrlCameraFullHD;
  }

  /** The one in force: made when it is first read, and kept until `setVideoConfig` or a switch to full HD. */
  get videoConfig(): VideoConfig {
    return (this.configInForce ??= this.getVideoConfig(this.requireRoomType('Video config: room type is unknown')));
  }
  get cameraEncoderConfig() {
    return this.videoConfig.cameraConfig.encoderConfig;
  }
  get screenSharingEncoderConfig() {
    return this.videoConfig.screenSharingConfig.encoderConfig;
  }
  get pdfEncoderConfig() {
    return this.videoConfig.pdfSharingConfig.encoderConfig;
  }

  /** A fresh one, with what the tab's session storage says of it. */
  getVideoConfig(roomType: RoomType = RoomType.Lesson): VideoConfig {
    const config = this.isCameraFullHD ? this.getFullHDVideoConfig() : this.getDefaultVideoConfig(roomType);
    return applyLocalConfig(config, tryToGetMediaConfigDataFromStorage());
  }

  setVideoConfig(config: VideoConfig) {
    this.configInForce = config;
  }

  /** For configurations that are made from now on. */
  @action setPreferredCodec(codec: VideoCodec) {
    this.preferredCodec = codec;
  }

  async toggleUiCameraFullHD() {
    if (!this.isUrlCameraFullHD) await this.setIsUiCameraFullHD(!this.isUiCameraFullHD);
  }

  async setIsUiCameraFullHD(value: boolean) {
    const roomType = this.requireRoomType('Room type is unknown');
    runInAction(() => (this.isUiCameraFullHD = value));
    this.setVideoConfig(this.getVideoConfig(roomType));

    const { participantStore: participant } = this.rootStore;
    // A camera that is just going on does so with the configuration before this one.
    if (!participant.isVideoDisabled || participant.isEnableVideoLock) await participant.republishCameraTrack();
    // The next time the camera goes on it is to be published anew.
    else if (participant.cameraTrack?.isPublished) await participant.unPublishCameraTrack();
  }

  private getDefaultVideoConfig(roomType: RoomType): VideoConfig {
    return {
      screenSharingConfig: this.source(screenEncodings, 1920, 1080),
      cameraConfig: this.source(getCameraEncodings(roomType), 960, 720),
      cameraPreviewConfig: this.source(fullHDCameraEncodings, 1920, 1080),
      pdfSharingConfig: this.source(pdfEncodings, 2560, 1440),
    };
  }

  private getFullHDVideoConfig(): VideoConfig {
    return {
      screenSharingConfig: this.source(fullHDScreenEncodings, 1920, 1080),
      cameraConfig: this.source(fullHDCameraEncodings, 1920, 1080),
      pdfSharingConfig: this.source(pdfEncodings, 2560, 1440),
    };
  }

  private source(table: Readonly<Record<VideoCodec, Encoding[]>>, width: number, height: number): VideoSourceConfig {
    const { preferredCodec } = this;
    return { encoderConfig: { encodings: table[preferredCodec], preferredCodec }, options: { width, height } };
  }

  private requireRoomType(complaint: string): RoomType {
    const { type } = this.rootStore.roomStore;
    if (!type) throw new Error(complaint);
    return type;
  }
}

function getCameraEncodings(roomType: RoomType) {
  // Its engine calls itself Safari on some systems, so it is asked for first.
  if (isYandexBrowser()) return roomType === RoomType.Webinar ? yandexWebinarCameraEncodings : cameraEncodings;
  return isSafari() ? safariCameraEncodings : cameraEncodings;
}

type LocalConfig = Partial<Record<'screenSharingConfig' | 'cameraConfig', Partial<VideoSourceConfig> | null>>;

/** Session storage: what a developer sets by hand, else what the service sets for everybody. */
function tryToGetMediaConfigDataFromStorage(): LocalConfig {
  const storage = getSessionStorage();
  const text = storage?.getItem('localMediaConfig') ?? storage?.getItem('mediaConfig');
  const config = text ? parseJsonObject<LocalConfig>(text) : null;
  return !config || Array.isArray(config) ? {} : config;
}

function applyLocalConfig(config: VideoConfig, local: LocalConfig): VideoConfig {
  const merge = (name: keyof LocalConfig): VideoSourceConfig => ({
    encoderConfig: local[name]?.encoderConfig ?? config[name].encoderConfig,
    options: local[name]?.options ?? config[name].options,
  });
  return { ...config, screenSharingConfig: merge('screenSharingConfig'), cameraConfig: merge('cameraConfig') };
}
