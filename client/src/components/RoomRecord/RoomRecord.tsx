/*
 * Shows a call to a recorder: the participants' audio, the desktop grid and the on-air layer,
 * drawn only after the secret in the address was accepted. The hooks run from the first render
 * whether or not anything is drawn. Authentication lets the room be loaded by its alias, and once
 * its information is there, both the secret check and the join can go ahead; the join also waits
 * for two tokens. After the room is joined, the page watches for people, plan and pictures, and
 * then clears `aria-busy`.
 */
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useParams } from 'react-router';
import { useObserved } from '#hooks/useObserved.ts';
import { usePlanOfSpace } from '#hooks/usePlanOfSpace.ts';
import i18n from '#locales/i18n.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { markFirstScreenDrawn } from '#modules/Chunks/firstScreen.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { OnAir } from '../Room/OnAir/OnAir.tsx';
import { ParticipantsAudio } from '../Room/ParticipantsAudio/ParticipantsAudio.tsx';
import { GridDesktop } from '../Room/Desktop/GridDesktop.tsx';
import { useDemoBoardType } from '../Room/useDemoBoardType.ts';
import styles from './RoomRecord.module.css';

/** The page that the cloud recorder opens, films and listens to: the call and nothing else. */
const RoomRecord = observer(() => {
  useRoomStateTracking();
  useDemoBoardType();
  usePlanOfSpace();
  useEffect(() => void i18n.changeLanguage(getBrandConfig().language), []);
  useEffect(markFirstScreenDrawn, []);
  const isSecretAccepted = useSecretCheck();
  useRecorderJoin();
  const isCallSeen = useIsCallSeen();

  // This return has to stay below all the hooks, because React needs them called in the same order
  // on every render.
  if (!isSecretAccepted) return null;
  return (
    // The recorder begins its film when this is busy no more.
    <div id="recorded-call" aria-busy={!isCallSeen} className={styles.page}>
      <ParticipantsAudio isRecorder />
      <GridDesktop isRecorder />
      <OnAir targetId="grid-desktop" />
    </div>
  );
});
export default RoomRecord;

function useRoomStateTracking() {
  const { authStore, roomStore } = useStores();
  const { roomAlias } = useParams();
  const { isAuthenticated } = authStore;
  useEffect(() => {
    if (!isAuthenticated || !roomAlias) return;
    logger.info('Room state tracking: room alias received', { case: 'useRoomStateTracking', roomAlias });
    void roomStore.getRoomByAlias(roomAlias);
  }, [isAuthenticated, roomAlias, roomStore]);
}

/** The page must be that of the recorder which makes the room's current record. */
function useSecretCheck(): boolean {
  const { recordStore, roomStore } = useStores();
  const { cloudRoomRecorder } = recordStore;
  const [isAccepted, setAccepted] = useState(false);

  // The record is loaded first because the secret is checked against its id. With no record or no
  // secret in the address, the state stays false and the page stays empty.
  const check = async () => {
    const { id: roomId, spaceId } = roomStore;
    if (!roomId || !spaceId) return;
    const record = await cloudRoomRecorder.loadCurrentRecord({ roomId, spaceId });
    if (!record) {
      const context = { case: 'RoomRecord', roomId, spaceId };
      logger.error('Record: Recorder has no current record', context);
      return;
    }
    const secret = getQueryParam('secret');
    if (secret) setAccepted(await cloudRoomRecorder.checkSecret({ secret, recordId: record.id, roomId, spaceId }));
  };
  // `check` reads the room and space ids from the store when it runs, so it must not start before
  // the room's information is loaded.
  useObserved(
    () => roomStore.isRoomInfoLoaded,
    (isLoaded) => isLoaded && void check(),
    { atOnce: true },
  );
  return isAccepted;
}

function useRecorderJoin() {
  const { participantStore, recordStore, roomStore } = useStores();
  const { cloudRoomRecorder } = recordStore;

  // The recorder flag is set before the join begins. A failed join is logged here and goes no
  // further, since the caller doesn't wait for the promise.
  const join = useEffectEvent(async () => {
    participantStore.setIsRecorder(true);
    try {
      await roomStore.roomCall?.joinRecorder();
    } catch (error) {
      logger.error('Record: failed to join recorder', { case: 'RoomRecord', error });
    }
  });
  useObserved(
    () => {
      const { signalingToken, centrifugeToken } = cloudRoomRecorder;
      return [roomStore.isRoomInfoLoaded, signalingToken, centrifugeToken];
    },
    (parts) => {
      // One missing token is enough to hold the join back. A room that is rejoining, or has
      // rejoined, is left alone, so that a changed token doesn't start a second join.
      if (parts.every(Boolean) && !roomStore.isRoomReJoining && !roomStore.isRoomReJoined) void join();
    },
    { atOnce: true },
  );
}

/** Pictures that don't come must not keep the film away. */
const LONGEST_WAIT_FOR_PICTURES_MS = 10_000;

/** Whether the tiles show the people who were in the call when the recorder came. */
function useIsCallSeen(): boolean {
  const { paymentStore, roomStore } = useStores();
  const [isSeen, setSeen] = useState(false);
  const { isRoomJoined } = roomStore;

  // Two things race from the moment of joining, and the first one ends the wait. If the pictures
  // are there after 3 seconds, `when` finishes then, and the timer at 10 seconds merely sets true
  // again. If they never come, the timer finishes alone. The time before joining doesn't count
  // towards the 10 seconds.
  useEffect(() => {
    if (!isRoomJoined) return;
    const finish = () => setSeen(true);
    const timer = setTimeout(finish, LONGEST_WAIT_FOR_PICTURES_MS);
    const stopWaiting = when(() => {
      const { isPeersAndParticipantsLoaded, peersMedia } = roomStore;
      return (
        isPeersAndParticipantsLoaded && !paymentStore.isCurrentPlanComing && !peersMedia.videoPlayback.isPictureAwaited
      );
    }, finish);
    // Both have to be stopped, or a wait begun for an earlier join could still report the call as
    // seen.
    return () => {
      clearTimeout(timer);
      stopWaiting();
    };
  }, [isRoomJoined, paymentStore, roomStore]);
  return isSeen;
}
