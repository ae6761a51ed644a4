/*
 * Gives the join button its handler, its disabled state and its text. A press goes through the
 * handler to `joinRoom` of the join context; a ref stops repeated presses at once, while a state
 * of the same meaning redraws the button. The text also depends on the number of people in the
 * room, which is fetched on mount unless polling runs or the list is already loaded.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getPreJoinParticipantListStore } from '#modules/Room/PreJoinParticipantListStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackStateReason } from '#shared/media.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { useJoinContext } from './JoinContext.tsx';

/** What a press of the join button does, and whether it can be pressed. For components that observe. */
export function useJoinClick() {
  const { participantStore, roomStore } = useStores();
  const { joinRoom } = useJoinContext();
  const joinButtonText = useJoinButtonText();
  const { roomCall, waitingRoom, isWebinar } = roomStore;
  const {
    isDevicesLoaded: devicesLoaded,
    hasAvailableAudioDevice,
    hasAvailableVideoDevice,
  } = participantStore.deviceStore;
  const [isJoining, setJoining] = useState(false);
  // A ref changes at once, whereas `isJoining` is seen after the next render: two quick clicks
  // could both pass a check on the state.
  const isPressed = useRef(false);
  useFirstCount();

  const handleJoinClick = async () => {
    const hasDevices = hasAvailableAudioDevice || hasAvailableVideoDevice;
    const { isJoiningCall, isJoinedCall, isJoinCallInProgress, isReJoiningCall } = roomCall ?? {};
    logger.info('JoinButton handleJoinClick', {
      isJoining: isPressed.current,
      hasDevices,
      devicesLoaded,
      isJoiningCall,
      isJoinedCall,
      isJoinCallInProgress,
      isReJoiningCall,
      waitingRoomConnecting: waitingRoom.isConnecting,
    });
    if (isPressed.current) return;

    // Kept for the next visit, when there may be devices again.
    if (!hasDevices) {
      participantStore.setIsVideoDisabled(participantStore.isVideoDisabled);
      participantStore.setIsAudioDisabled(participantStore.isAudioDisabled, TrackStateReason.JoinFormPersist);
    }
    isPressed.current = true;
    setJoining(true);
    try {
      await joinRoom();
    } finally {
      // Once the room is joined the button stays locked. After a failure, or a return without
      // joining, both flags fall back to false and it can be pressed again. With no catch here, a
      // rejection of `joinRoom` still reaches the caller.
      isPressed.current = Boolean(roomStore.isRoomJoined);
      setJoining(isPressed.current);
    }
  };

  const isCallBusy = Boolean(roomCall?.isJoinCallInProgress || roomCall?.isJoinedCall);
  // A webinar does not wait for devices: while they load, a conference's button is disabled and a
  // webinar's is not, if nothing else is busy.
  const disabled = (!devicesLoaded && !isWebinar) || isJoining || isCallBusy || waitingRoom.isConnecting;
  return { handleJoinClick, disabled, joinButtonText };
}

/** What the join button says. For components that observe. */
export function useJoinButtonText(): string {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { deviceStore } = participantStore;
  const { isDevicesLoaded, hasAvailableAudioDevice, hasAvailableVideoDevice, cameraError, microphoneError } =
    deviceStore;

  // One broken device is tolerated: a camera error alone leaves this true if a device is
  // available, errors of both make it false.
  const areDevicesUsable = (hasAvailableAudioDevice || hasAvailableVideoDevice) && !(cameraError && microphoneError);
  if (isDevicesLoaded && !areDevicesUsable) return t('common.continueWithoutDevices');
  if (getPreJoinParticipantListStore().participantsCount > 0) return t('common.join');
  return t(roomStore.isWebinar ? 'common.startWebinar' : 'common.startConference');
}

/** The list of people may not be on the screen; the button's text needs their number all the same. */
function useFirstCount() {
  const list = getPreJoinParticipantListStore();
  useEffect(() => {
    if (!list.isPollingRunning && !list.isDataLoaded) void list.fetchData();
  }, [list]);
}
