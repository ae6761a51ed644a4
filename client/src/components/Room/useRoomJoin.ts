import { reaction } from 'mobx';
import { useEffect, useEffectEvent, useState } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { audioElementPool } from '#modules/MediaElements/AudioElementPool.ts';
import { videoElementPool } from '#modules/MediaElements/VideoElementPool.ts';
import type { ParticipantStore } from '#modules/Participant/ParticipantStore.ts';
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { hideJoinFailedToast } from '#modules/RoomCall/joinNotices.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

export interface RoomJoin {
  /** Devices are being detected for a join without the form. */
  isBusy: boolean;
  /** The page joins without the form. */
  isAutoJoin: boolean;
  /** The form has to be shown. */
  isNeededToJoin: boolean;
  /** The call was joined at least once since the page opened. */
  isStartButtonReady: boolean;
  isStartButtonClicked: boolean;
  /** Nothing that the room asks of this participant is missing. */
  isUserDataReady: boolean;
  startClick(): void;
  /** Somebody has begun with the form: from now on it gives way to no join without it. */
  keepForm(): void;
}

/**
 * Decides whether the person passes through the join form, and joins a conference when not: as soon as it is decided that
 * they enter this room, and in which role.
 */
export function useRoomJoin({ isEntryDecided }: { isEntryDecided: boolean }): RoomJoin {
  const { participantStore, rootStore, roomStore, uiStore } = useStores();
  const isFlagOn = useFeatureFlag('autoJoinWithoutJoinForm');
  const { isBusy, areUsualDevicesReady } = useAutoJoinDevices(isFlagOn);
  const isUserDataReady = useIsUserDataReady();
  const [isStartButtonClicked, setStartButtonClicked] = useState(false);

  const { isRoomJoined, isRoomInfoLoaded, isWebinar, roomCall, waitingRoom } = roomStore;
  const { isRoomLeft, isLeavingRoom } = uiStore;
  // Whoever has to wait for a moderator does so in the form: it tells them, and joins when they are let in.
  const mayEnter = !waitingRoom.isJoinApprovalNeeded;
  // Between two rooms, or two attempts to come back, the person has not left: the form would take over their devices.
  const isUnderWay = participantStore.isBetweenCalls || isLeavingRoom;
  // Whom the page could not bring in tries again by the form, and whoever has begun with it comes in by it.
  const [isByForm, setByForm] = useState(false);
  if (roomCall?.isJoinCallFailed && !isUnderWay && !isByForm) setByForm(true);
  const isAutoJoin = isFlagOn && !isWebinar && mayEnter && areUsualDevicesReady && isUserDataReady && !isByForm;
  const isNeededToJoin = !isAutoJoin && !isRoomJoined && !isUnderWay && !isRoomLeft;
  if (isNeededToJoin && roomStore.isInCall && !isByForm) setByForm(true);

  useEffect(() => {
    if (!isNeededToJoin) return;
    videoElementPool.dispose();
    audioElementPool.dispose();
    // Both count the minutes of a call that the person is no longer in.
    roomStore.calls.callLimit.stopTimer();
    rootStore.metrics.stop();
  }, [isNeededToJoin, rootStore, roomStore]);

  const mayJoinDirectly = !isNeededToJoin && isRoomInfoLoaded && !isRoomJoined && !isUnderWay && !isRoomLeft;
  const joinDirectly = useEffectEvent(() => {
    if (roomStore.isWebinar || isJoinSettled(roomStore)) return;
    participantStore.deviceStore.joinWithDevicesOff();
    void roomStore.joinCall(participantStore.participantInfo);
  });
  useEffect(() => {
    if (mayJoinDirectly && isEntryDecided) joinDirectly();
  }, [mayJoinDirectly, isEntryDecided]);

  useEffect(() => hideJoinFailedToast, []);

  const [isStartButtonReady, setStartButtonReady] = useState(isRoomJoined);
  if (isRoomJoined && !isStartButtonReady) setStartButtonReady(true);

  const startClick = () => {
    setStartButtonClicked(true);
    for (const { domElement } of audioElementPool.dump().elements) domElement?.play().catch(() => {});
    audioElementPool.startSpares();
  };

  return {
    isBusy,
    isAutoJoin,
    isNeededToJoin,
    isStartButtonReady,
    isStartButtonClicked,
    isUserDataReady,
    startClick,
    keepForm: () => setByForm(true),
  };
}

/** Done, under way, or failed: a failed join is not tried again by itself. */
function isJoinSettled({ roomCall }: RoomStore) {
  if (!roomCall) return true;
  const { isJoinedCall, isReJoiningCall, isJoiningCall, isJoinCallInProgress, isJoinCallFailed } = roomCall;
  return isJoinedCall || isReJoiningCall || isJoiningCall || isJoinCallInProgress || isJoinCallFailed;
}

/** Asks the browser for the devices at once, and whether the ones that the person used the last time are there. */
function useAutoJoinDevices(isFlagOn: boolean) {
  const { deviceStore } = useStores().participantStore;
  const { isDevicesLoaded, detectDevicesError } = deviceStore;
  const [isBusy, setBusy] = useState(isFlagOn);
  const [areUsualDevicesReady, setUsualDevicesReady] = useState(false);

  const detect = useEffectEvent(() => {
    if (isFlagOn) void deviceStore.detectDevices({ forceDetection: true });
  });
  useEffect(() => detect(), []);

  useEffect(() => {
    if (!isDevicesLoaded) return;
    let isStale = false;
    const check = async () => {
      setBusy(false);
      const areReady =
        !detectDevicesError &&
        (await deviceStore.hasDevicesAccess()) &&
        (await deviceStore.isPreviouslyUsedDevicesAvailable());
      if (!isStale) setUsualDevicesReady(areReady);
    };
    void check();
    return () => void (isStale = true);
  }, [deviceStore, isDevicesLoaded, detectDevicesError]);

  return { isBusy, areUsualDevicesReady };
}

/** Looked at when the room is loaded: what is typed into the form later must not close it. */
function useIsUserDataReady() {
  const { participantStore, roomStore } = useStores();
  const [isReady, setReady] = useState(false);
  useEffect(
    () =>
      reaction(
        () => roomStore.isRoomInfoLoaded,
        (isLoaded) => isLoaded && setReady(isUserDataComplete(roomStore, participantStore)),
        { fireImmediately: true },
      ),
    [participantStore, roomStore],
  );
  return isReady;
}

/** Moderators and speakers need only a name. */
function isUserDataComplete(
  { joinSettings }: Pick<RoomStore, 'joinSettings'>,
  participant: Pick<ParticipantStore, 'canModerateRoom' | 'isSpeaker'> & {
    participantInfo: { username: string; email: string; phone: string };
  },
): boolean {
  const { canModerateRoom, isSpeaker, participantInfo } = participant;
  if (!participantInfo.username) return false;
  if (canModerateRoom || isSpeaker) return true;

  const fields = joinSettings?.fields ?? [];
  const isRequired = (wanted: string) =>
    fields.some(({ slug, enabled, required = slug === 'email' }) => slug === wanted && enabled && required);
  return (['email', 'phone'] as const).every((slug) => participantInfo[slug] || !isRequired(slug));
}
