import { action, observable, observableRef } from 'mobx';
import type { LocalTrack, MediaClient } from '../../../../media-client/types.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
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
  videoTrack: LocalTrack | undefined;
  audioTrack: LocalTrack | undefined;
  @observable accessor isDisabled = true;
  /** Why the last start failed. */
  @observableRef accessor toggleError: unknown = null;
  // Nothing is shown yet that could fail.
  /** Why it could not be shown, in the person's language; empty when nothing went wrong. */
  readonly errorMessage: string = '';

  constructor(protected readonly params: TrackSharingParams) {}

  resetToggleError() {}

  @action setToggleError(error: unknown) {
    this.toggleError = error;
  }

  /** Forgets the tracks of a call that is over; nothing is unpublished. */
  @action reset() {
    this.videoTrack = undefined;
    this.audioTrack = undefined;
    this.isDisabled = true;
  }
}
