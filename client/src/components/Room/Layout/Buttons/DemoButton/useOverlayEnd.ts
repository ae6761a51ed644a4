import { reaction } from 'mobx';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/** Closes the desktop application's drawing overlay when there is no shared screen under it any more. */
export function useOverlayEnd() {
  const { participantStore, roomStore } = useStores();
  useEffect(
    () =>
      reaction(
        () => participantStore.screenTrackSharing.isDisabled || !roomStore.isRoomJoined,
        (isOver) => {
          if (isOver) void globalThis.sketchApi?.closeSketchLayout();
        },
        { fireImmediately: true },
      ),
    [participantStore, roomStore],
  );
}
