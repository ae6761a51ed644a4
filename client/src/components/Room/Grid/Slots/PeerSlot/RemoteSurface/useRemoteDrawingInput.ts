import { useMemo } from 'react';
import { RemoteDrawingInput } from '#modules/RemoteDrawing/RemoteDrawingInput.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { usePeerSlotContext } from '../peerSlotContext.ts';

/** Sends what is drawn on the tile to the one whose demonstration it shows. */
export function useRemoteDrawingInput(root: HTMLElement | null) {
  const { roomStore } = useStores();
  const { peer, videoTrack } = usePeerSlotContext();
  const hostId = peer.peerId;
  const demoId = videoTrack?.peerTrack.consumer.producerId;
  return useMemo(
    () => new RemoteDrawingInput(roomStore, { hostId, demoId }, () => root?.querySelector('video')),
    [roomStore, hostId, demoId, root],
  );
}
