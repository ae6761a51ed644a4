import { when } from 'mobx';
import { useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/** Pictures that don't come must not keep anything else away. */
const LONGEST_WAIT_MS = 2000;

/**
 * Whether somebody who joined a call sees the others in it. What they can do without until then waits for it, and leaves
 * line and thread to the picture. Outside of calls there is nothing to wait for.
 */
export function useIsAfterFirstPicture(): boolean {
  const { roomStore } = useStores();
  const [isAfter, setAfter] = useState(false);
  useEffect(() => {
    const finish = () => setAfter(true);
    const timer = setTimeout(finish, LONGEST_WAIT_MS);
    const stopWaiting = when(() => {
      const { isRoomJoined, isPeersAndParticipantsLoaded, peersMedia } = roomStore;
      return !isRoomJoined || (isPeersAndParticipantsLoaded && !peersMedia.videoPlayback.isFirstPictureAwaited);
    }, finish);
    return () => {
      clearTimeout(timer);
      stopWaiting();
    };
  }, [roomStore]);
  return isAfter;
}
