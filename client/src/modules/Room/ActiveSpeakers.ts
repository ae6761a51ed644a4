import { observableRef } from 'mobx';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { Peer } from '../Peers/Peer.ts';
import type { RoomStore } from './RoomStore.ts';

/** Who speaks now and who spoke before. */
export class ActiveSpeakers {
  @observableRef accessor lastActiveSpeaker: Peer | null = null;
  /** Who speaks now. */
  readonly peerIds: readonly string[] = [];

  constructor(readonly room: RoomStore) {}

  // Not built yet: the room already tells it what it must know.
  setAudioTracks(_tracks: readonly MediaTrack[]) {}
  reset() {}
}
