import type { MediaTrack } from '#modules/Peers/MediaTrack.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { createStrictContext } from '#shared/createStrictContext.ts';

/** The picture and the sound of the peer tile that a component stands in. */
export interface PeerSlotContext {
  videoTrack: MediaTrack | null;
  audioTrack: MediaTrack | null;
  peer: Peer;
}

export const [usePeerSlotContext, PeerSlotProvider] = createStrictContext<PeerSlotContext>();
