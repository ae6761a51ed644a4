import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Suspense, useEffect, useEffectEvent, useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { usePageFullScreen } from '#hooks/usePageFullScreen.ts';
import { useVenue } from '#hooks/useVenue.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { firstScreen } from '#modules/Chunks/firstScreen.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { RoomLeavingState } from '#shared/rooms.ts';
import { hasQueryParam } from '#shared/urlQueryService.ts';
import { Logger } from '#modules/Telemetry/logger.ts';
import { roomVenue } from '#modules/Ui/venue.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { useDelayedLoader } from '#ui-kit/hooks/useDelayedLoader.ts';
import { RoomCompanions, preloadCall } from './callParts.ts';
import { ParticipantsAudio } from './ParticipantsAudio/ParticipantsAudio.tsx';
import { RoomDesktop } from './Desktop/RoomDesktop.tsx';
import { RoomMobile } from './Mobile/RoomMobile.tsx';
import { useDeviceError } from './notices/useDeviceError.tsx';
import { useRoomExitConfirmations } from './notices/useRoomExitConfirmations.ts';
import { useRoomNotices } from './notices/useRoomNotices.tsx';
import { useRoomPresenceTracking } from './notices/useRoomPresenceTracking.ts';
import styles from './Room.module.css';
import { replaceRoomAlias } from './replaceRoomAlias.ts';
import { SoundNotifications } from './SoundNotifications.ts';
import { useAccessLinkActivation } from './useAccessLinkActivation.ts';
import { useBreakoutRoomRedirect } from './useBreakoutRoomRedirect.ts';
import { useDemoBoardType } from './useDemoBoardType.ts';
import { usePipHotkey } from './usePipHotkey.ts';
import { useRoomJoin } from './useRoomJoin.ts';
import { RoomSettingsDialogProvider } from './useRoomSettingsDialog.tsx';

/** Owns the page for as long as the person stays at the room's address, in the call or not. */
export const Room = observer(() => {
  const { roomStore } = useStores();
  const { roomAlias = '' } = useParams();

  useVenue(roomVenue);
  useRoomPresenceTracking(roomAlias);
  usePipHotkey();
  useDemoBoardType();
  useRoomExitConfirmations();
  useRoomNotices();
  useDeviceError();
  const { shouldRedirectToBreakoutRoom } = useBreakoutRoomRedirect();
  const { isLoaderVisible } = useDelayedLoader();
  const { roomAccessLink } = useAccessLinkActivation();

  useJoinData(roomAlias);
  useDeviceFlags();
  usePageFullScreen();
  useRoomAddress();
  useArrival();
  useRoomNavigation();
  useEndWithScreen(roomAlias);
  useClientMeta();
  const isPrepared = usePreparations();

  // Its effects come after the ones above.
  const join = useRoomJoin({ isEntryDecided: roomAccessLink !== undefined && !shouldRedirectToBreakoutRoom });

  const { isRoomJoined, isRoomInfoLoaded, isMovingParticipant, isInitialRoomInfoFetched } = roomStore;
  const isEntryUnknown = !isRoomJoined && (!isRoomInfoLoaded || roomAccessLink === undefined);
  const isLoading = isEntryUnknown || isMovingParticipant || shouldRedirectToBreakoutRoom || !isInitialRoomInfoFetched;
  const { isMobileDevice } = deviceDetector;
  const RoomOfDevice = isMobileDevice ? RoomMobile : RoomDesktop;

  return (
    <RoomSettingsDialogProvider onRoomChange={() => void (roomStore.id && roomStore.reloadRoomInfo())}>
      <ParticipantsAudio isStartAwaited={join.isAutoJoin && join.isUserDataReady && !join.isStartButtonClicked} />
      <div className={styles.page}>
        <RoomOfDevice {...join} />
        <Suspense>
          {(isPrepared || join.isStartButtonReady) && <RoomCompanions wasJoined={join.isStartButtonReady} />}
        </Suspense>
      </div>
      <SoundNotifications />
      {isLoaderVisible && isLoading && <FullPageLoader size={isMobileDevice ? 48 : 80} />}
    </RoomSettingsDialogProvider>
  );
});

/** Fetches what the person will want next, once they see the way into the call. Whether it is there. */
function usePreparations(): boolean {
  const { roomStore } = useStores();
  const [isPrepared, setPrepared] = useState(false);
  useEffect(() => {
    void firstScreen.then(() => {
      void preloadCall().then(setPrepared);
      void roomStore.effectsSDK.init();
    });
  }, [roomStore]);
  return isPrepared;
}

/** Asks for the room as soon as the service knows who asks, and again when that changes. */
function useJoinData(roomAlias: string) {
  const { authStore, roomStore } = useStores();
  const { isAuthenticated } = authStore;

  const prepare = useEffectEvent(() => {
    if (roomAlias) void roomStore.prepareToJoinCall(roomAlias);
  });
  useEffect(() => {
    if (isAuthenticated) prepare();
  }, [isAuthenticated]);
}

/** Tells the others when a device of this participant comes or goes. What it is at the join, the join itself tells. */
function useDeviceFlags() {
  const { participantStore, roomStore } = useStores();
  useEffect(() => {
    const { deviceStore } = participantStore;
    const flags = () => ({
      isNoCam: !deviceStore.hasAvailableVideoDevice || deviceStore.hasVideoPermissionError,
      isNoMic: !deviceStore.hasAvailableAudioDevice || deviceStore.hasAudioPermissionError,
    });
    return reaction(
      () => [...Object.values(flags()), deviceStore.detectDevicesError].join(),
      () => {
        if (roomStore.roomCall?.isJoinedCall) void roomStore.myPeer?.setDevicesState(flags());
      },
      { name: 'Devices state' },
    );
  }, [participantStore, roomStore]);
}

/** After a move the address names the new room; the way back still leads to where the person was before the call. */
function useRoomAddress() {
  const { roomStore } = useStores();
  const navigate = useNavigate();
  const replace = useEffectEvent((alias: string) => {
    void navigate(`${replaceRoomAlias(location.pathname, alias)}${location.search}`, { replace: true });
  });
  useEffect(
    () =>
      reaction(
        () => roomStore.roomAlias,
        (alias, previous) => alias && previous && replace(alias),
        { name: 'Route update' },
      ),
    [roomStore],
  );
}

function useArrival() {
  const { paymentStore, roomStore, uiStore } = useStores();
  const { isRoomJoined } = roomStore;

  const arrive = useEffectEvent(() => {
    eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);
    const hasChat = roomStore.isChatAllowed && Boolean(paymentStore.currentPlan?.features.chat);
    // In a narrow window it would lie over the people.
    const hasPlace = !deviceDetector.isMobileDevice && !uiStore.isCompactWidth;
    if (hasChat && hasPlace && uiStore.isSidePanelHidden && !hasQueryParam('noChat')) uiStore.toggleChatPanel();
  });
  useEffect(() => {
    if (isRoomJoined) arrive();
  }, [isRoomJoined]);
}

function useRoomNavigation() {
  useEffect(() => eventBus.post(AppEvent.ChangeAppState, AppState.RoomNavigate), []);
}

/**
 * Nobody is heard and seen behind a page without a button for it. Whatever takes the room from the screen ends its call:
 * the browser's buttons, another page, an error, an update.
 */
function useEndWithScreen(aliasInAddress: string) {
  const { roomStore, uiStore } = useStores();
  useEffect(
    () => () => {
      const isInCall = roomStore.isInCall;
      roomStore.stopSync();
      if (isInCall) void uiStore.leaveRoom(RoomLeavingState.Left);
    },
    [roomStore, uiStore],
  );
  // The address names another room, without a move that brought the person there.
  useEffect(() => {
    if (roomStore.isInCall && roomStore.roomAlias && roomStore.roomAlias !== aliasInAddress) location.reload();
  }, [roomStore, aliasInAddress]);
}

/** What the media service writes into its own logs about this client. */
function useClientMeta() {
  const { participantStore, roomStore } = useStores();
  useEffect(() => {
    const { client } = participantStore;
    return reaction(
      () => roomStore.isRoomInfoLoaded,
      () => client.setMeta({ ...client.meta, ...Logger.getClientMeta() }),
      { fireImmediately: true },
    );
  }, [participantStore, roomStore]);
}
