/*
 * Joins the participant's own tracks with those of the room, for the one media type given at
 * construction. `active` derives from `all`, and `all` from `onlyMine`, so a change in the room
 * passes through them in turn.
 */
import { compareShallow, computed } from 'mobx';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { PeersMediaRoom } from './PeersMedia.ts';

/** The tracks of one kind in the room, the own ones first. */
export class PeersMediaTracks {
  constructor(
    private readonly room: PeersMediaRoom,
    private readonly mediaType: PeersMediaType,
  ) {}

  @computed({ equals: compareShallow }) get onlyMine(): MediaTrack[] {
    const { myPeer } = this.room;
    return (this.mediaType === PeersMediaType.Video ? myPeer?.videoTracks : myPeer?.audioTracks) ?? [];
  }

  @computed({ equals: compareShallow }) get all(): MediaTrack[] {
    const { roomVideoTracks, roomAudioTracks } = this.room;
    return [...this.onlyMine, ...(this.mediaType === PeersMediaType.Video ? roomVideoTracks : roomAudioTracks)];
  }

  /**
   * Without a shallow comparison, every recomputation hands observers a new array.
   */
  @computed get active(): MediaTrack[] {
    return this.all.filter(({ paused }) => !paused);
  }
}

export const PeersMediaType = { Video: 'video', Audio: 'audio' } as const;
export type PeersMediaType = (typeof PeersMediaType)[keyof typeof PeersMediaType];
