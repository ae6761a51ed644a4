/*
 * Joins a call by itself and shows its tiles between a plain header and footer. Authentication
 * starts the preparation of the room and the fetched room info starts the join, each in an effect
 * that watches a store flag. The footer's buttons act on the user's own peer and so appear only
 * once there is one.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { GridView } from '#components/Room/Grid/GridView.tsx';
import { ParticipantsAudio } from '#components/Room/ParticipantsAudio/ParticipantsAudio.tsx';
import { GridHolder } from '#components/Room/Layout/Frames/GridHolder.tsx';
import { RoomLayoutRoot } from '#components/Room/Layout/Frames/RoomLayoutRoot.tsx';
import { ParticipantCameraButton } from '#components/UsersList/ParticipantCard/CameraButton/CameraButton.tsx';
import { ParticipantMicrophoneButton } from '#components/UsersList/ParticipantCard/MicrophoneButton/MicrophoneButton.tsx';
import { useCameraButtonBag } from '#components/UsersList/ParticipantCard/useCameraButtonBag.ts';
import { useMicrophoneButtonBag } from '#components/UsersList/ParticipantCard/useMicrophoneButtonBag.ts';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import type { MyPeer } from '#modules/Peers/MyPeer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';

/**
 * The tiles of a call that is joined at once: `/bench/Grid?room=demo&participantName=Anna`. With `devices`, camera and
 * microphone are on from the start. The bars above and below stand where the room's own will.
 */
export default observer(function Grid() {
  const { authStore, roomStore, participantStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  const { isInitialRoomInfoFetched, myPeer, isSlotFullScreenOpened, isDemoBoardSlotFullScreen } = roomStore;
  // 639 pixels is the last width with the compact gap; from 640 on the query no longer matches.
  useMediaQuery('(max-width: 639px)', (matches) => uiStore.setIsCompactGridGap(matches));

  useEffect(() => {
    if (!isAuthenticated) return;
    // Compared with null and not tested for truth, since an empty string also means on.
    const areDevicesOn = getQueryParam('devices') !== null;
    // Set even when false, so that a wish left in the store from before does not survive.
    participantStore.deviceStore.setShouldEnableCameraAfterJoin(areDevicesOn);
    participantStore.deviceStore.setShouldEnableMicrophoneAfterJoin(areDevicesOn);
    void roomStore.prepareToJoinCall(getQueryParam('room') ?? 'demo');
  }, [isAuthenticated, roomStore, participantStore]);

  useEffect(() => {
    // `participantInfo` is read at the moment the flag rises. It is not among the dependencies, so
    // a later change of it does not join again.
    if (isInitialRoomInfoFetched) void roomStore.joinCall(participantStore.participantInfo);
  }, [isInitialRoomInfoFetched, roomStore, participantStore]);

  return (
    <div style={{ height: '100dvh' }}>
      <RoomLayoutRoot
        isSlotFullScreenOpened={isSlotFullScreenOpened}
        isDemoBoardSlotFullScreen={isDemoBoardSlotFullScreen}
        isSidePanelVisible={false}
        gap={uiStore.gap}
        currentSidePanelWidth={uiStore.currentSidePanelWidth}
      >
        <header style={{ ...bar, gridArea: 'header' }}>{roomStore.name}</header>
        <GridHolder
          isSlotFullScreenOpened={isSlotFullScreenOpened}
          isDemoBoardSlotFullScreen={isDemoBoardSlotFullScreen}
          isTopPanelDisplayed
        >
          <GridView id="grid-desktop" />
        </GridHolder>
        <footer style={{ ...bar, gridArea: 'controls', justifyContent: 'center' }}>
          {myPeer && <Controls peer={myPeer} />}
        </footer>
      </RoomLayoutRoot>
      <ParticipantsAudio />
      <CommonSnackbar />
    </div>
  );
});

/**
 * A component of its own because the two button bags are hooks and need a peer. Grid may not call
 * hooks under a condition, but it may mount this one only when `myPeer` is there. As an observer
 * it renders again when something it reads from the peer changes.
 */
const Controls = observer(({ peer }: { peer: MyPeer }) => {
  const { roomStore } = useStores();
  return (
    <>
      <ParticipantMicrophoneButton {...useMicrophoneButtonBag(peer)} />
      <ParticipantCameraButton {...useCameraButtonBag(peer)} />
      <IconButton size="small" text="Hand" onClick={() => peer.toggleRaiseHand()} />
      <IconButton size="small" text="Leave" variant="red" onClick={() => roomStore.leave()} />
    </>
  );
});

/**
 * Shared by header and footer, which each add their grid area. It may stand below Grid because it
 * is read only during a render, when the module has already run to its end.
 */
const bar = { display: 'flex', alignItems: 'center', gap: 8, height: 52, padding: '0 16px', fontWeight: 600 };
