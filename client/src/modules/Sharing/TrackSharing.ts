import { action, computed, observable, observableRef } from 'mobx';
import type { EncoderConfig, LocalTrack, MediaClient, MediaClientError, PublishOptions } from '#media-client/types.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { CallEvent } from '#shared/busEvents.ts';
import type { DemoType } from '#shared/media.ts';
import type { VideoConfigStore } from '../VideoConfig/VideoConfigStore.ts';

export interface TrackSharingParams {
  /** The participant id. */
  getId: () => string | undefined;
  client: MediaClient;
  getRoomStore: () => RoomStore;
  videoConfigStore: VideoConfigStore;
}

/** Something that the participant shows to the others beside the camera: a video track and perhaps its sound. */
export abstract class TrackSharing {
  readonly client: MediaClient;
  readonly videoConfigStore: VideoConfigStore;
  videoTrack: LocalTrack | undefined;
  audioTrack: LocalTrack | undefined;
  @observable accessor isDisabled = true;
  @observable accessor isOnInProgress = false;
  @observable accessor isOffInProgress = false;
  /** Why the last start failed. */
  @observableRef accessor toggleError: Error | undefined;

  protected abstract readonly demoType: DemoType;
  /** The same for people, in their language; empty when nothing went wrong. */
  abstract readonly errorMessage: string;

  constructor(private readonly params: TrackSharingParams) {
    this.client = params.client;
    this.videoConfigStore = params.videoConfigStore;
  }

  @computed get isBusy() {
    return this.isOnInProgress || this.isOffInProgress;
  }
  get id() {
    return this.params.getId();
  }

  getRoomStore() {
    return this.params.getRoomStore();
  }
  getPeer() {
    return this.getRoomStore().myPeer;
  }
  getIsWebinar() {
    return this.getRoomStore().isWebinar;
  }
  getIsDemoCountLimitExceed() {
    return this.getRoomStore().isDemoCountLimitExceed;
  }

  setScreenVideoTrack(track?: LocalTrack) {
    this.videoTrack = track;
  }
  setScreenAudioTrack(track?: LocalTrack) {
    this.audioTrack = track;
  }
  @action setIsDisabled(isDisabled: boolean) {
    this.isDisabled = isDisabled;
  }
  @action setToggleError(error: Error) {
    this.toggleError = error;
  }
  @action resetToggleError() {
    this.toggleError = undefined;
  }

  /** The call is over, and with it what was shown there. Nothing is unpublished. */
  reset() {
    for (const track of [this.videoTrack, this.audioTrack]) track?.mediaStreamTrack.stop();
    this.videoTrack = undefined;
    this.audioTrack = undefined;
    this.setIsDisabled(true);
  }

  async replaceVideoTrackByMediaStreamTrack(track: MediaStreamTrack) {
    if (isLive(this.videoTrack)) await this.videoTrack.replaceTrack(track);
  }

  /** Who has left it meanwhile, be it for another room, misses nothing that could not be shared there. */
  protected isStillIn(roomCall: RoomStore['roomCall']) {
    return this.getRoomStore().roomCall === roomCall && !roomCall?.hasLeft;
  }

  /** However late the service answers, or whatever: from here on nothing is captured, and nothing counts as shown. */
  protected async end() {
    const { videoTrack, audioTrack, demoType } = this;
    this.reset();
    try {
      await this.release(videoTrack, audioTrack);
    } finally {
      // Who hears of it counts the tiles that are left.
      eventBus.post(CallEvent.StopDemo, { isMyDemo: true, demoType });
    }
  }

  /** Ends publications and captures, of all tracks even when one of them fails. */
  protected async release(...tracks: (LocalTrack | undefined)[]) {
    const endings = tracks.filter(isTrack).map((track) => this.client.deleteTrack(track));
    const failed = (await Promise.allSettled(endings)).find(({ status }) => status === 'rejected');
    if (failed) throw (failed as PromiseRejectedResult).reason;
  }

  protected getAudioEncodings(): EncoderConfig {
    const encodings = [{ maxBitrate: 40_000, dtx: true }];
    return { encodings, preferredCodec: 'opus', enableFec: true, enableDtx: true };
  }

  /** In a webinar many people arrive at once, and each asks for a whole picture. */
  protected getVideoTrackPublishParams(): PublishOptions | undefined {
    return this.getIsWebinar() ? { keyFrameRequestDelay: 3000 } : undefined;
  }
}

const lostConnectionCodes: ReadonlySet<unknown> = new Set(['connection_lost', 'timeout']);

export function isConnectionLost(error: unknown): boolean {
  return lostConnectionCodes.has((error as MediaClientError).errorCode);
}

export function isLive(track: LocalTrack | undefined): track is LocalTrack {
  return track !== undefined && track.mediaStreamTrack.readyState !== 'ended';
}

export function isTrack(track: LocalTrack | undefined): track is LocalTrack {
  return track !== undefined;
}

export function toError(thrown: unknown): Error {
  return thrown instanceof Error ? thrown : new Error(String(thrown));
}
