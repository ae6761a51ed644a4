import { useEffect } from 'react';
import { videoElementPool } from '#modules/MediaElements/VideoElementPool.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { useGridSlot } from '../../../useGridSlot.ts';
import { usePeerSlotContext } from '../peerSlotContext.ts';

/** What the tile has to show. For components that observe. */
export function usePeerSlotVideo() {
  const { uiStore, participantStore, recordStore } = useStores();
  const { videoTrack: track, peer } = usePeerSlotContext();
  const { gridId } = useGridSlot();
  const isDisabled = !track || track.paused;
  const { isTabActive } = uiStore;
  const { isRecording } = recordStore;
  const elementKey = track && videoElementKey(gridId, track.track);

  useEffect(() => {
    // Browsers stop pictures that nobody sees. One of them needs help also while the cloud records.
    if (!elementKey || !(isTabActive || (isRecording && isSafari()))) return;
    const resume = () => {
      const element = videoElementPool.findElement(elementKey)?.domElement;
      if (element?.paused) void element.play().catch(() => undefined);
    };
    resume();
    // A phone that saves power starts no picture without a touch, and Safari on a Mac none that it has stopped.
    for (const press of presses) document.addEventListener(press, resume);
    return () => {
      for (const press of presses) document.removeEventListener(press, resume);
    };
  }, [elementKey, isTabActive, isRecording]);

  return {
    videoTrack: isDisabled ? null : track,
    isDisabled,
    isRecording,
    isDrone: participantStore.isDrone,
    userName: peer.name ?? '',
    avatar: peer.image,
  };
}

const presses = ['touchend', 'click'];

/** A video that is seen in two grids needs two elements. */
export const videoElementKey = (gridId: string, track: MediaStreamTrack) => `${gridId}-${track.id}`;
