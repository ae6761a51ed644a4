/*
 * Joins the people list, the rooms list, a dialog laid over them and the session footer, with
 * state read from one shared breakout store. The store's room groups become numbered options,
 * which both lists receive. A flag on the distribution manager brings up the dialog's question,
 * and the answer comes back through `distribute`, which lowers the flag again. Two hooks tie the
 * watching of rooms to the panel's life and hand the plan's limit to the draft.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { BreakoutSessionState } from '#shared/rooms.ts';
import styles from './BreakoutRooms.module.css';
import { DistributionDialog } from './DistributionDialog.tsx';
import type { RoomOption } from './RoomOption.ts';
import { RoomsList } from './RoomsList/RoomsList.tsx';
import { SessionControl } from './SessionControl.tsx';
import { BreakoutRoomsUsersList } from './UsersList.tsx';

/** Where a moderator spreads the people of the call over breakout rooms, and starts and stops their session. */
export const BreakoutRooms = observer(() => {
  const { t } = useTranslation();
  const store = breakoutRoomsStore.getInstance();
  const { distributionManager } = store.store;
  const { participantGroups, sessionState } = store;
  useLoadedRooms();
  useRoomsLimit();

  // The number is the place in the list and not part of the room: if the first of three rooms
  // goes, the former second one is labelled 1. Code that must find a room again goes by `value`.
  const roomOptions = participantGroups.map(({ room, participants }, index): RoomOption => ({
    value: room.roomId,
    label: `${index + 1} ${t('breakoutRooms.postfixRoom')}`,
    participantCount: participants.length,
  }));
  // Non-null just during the two passing states. Both lists are then taken off the screen, so
  // their local state, such as a search, starts anew afterwards.
  const togglingSession =
    sessionState === BreakoutSessionState.Starting || sessionState === BreakoutSessionState.Stopping
      ? sessionState
      : null;

  const forgetShortage = () => distributionManager.setInsufficientRooms(false);
  const distribute = async (isEven: boolean) => {
    // A count of 0 means an even spread, as in the distribution form.
    if (isEven) store.distribute(0, false, true);
    else await store.createRoomsAndDistribute();
    // Comes after the await, so the flag is still up while rooms are created and the dialog can
    // name both steps in its progress text.
    forgetShortage();
  };

  return (
    <div className={styles.panel}>
      <div className={styles.body}>
        {!togglingSession && (
          <>
            <BreakoutRoomsUsersList users={store.sortedParticipants} roomOptions={roomOptions} />
            <RoomsList rooms={participantGroups} roomOptions={roomOptions} />
          </>
        )}
        <DistributionDialog
          isInsufficientRooms={distributionManager.isInsufficientRooms}
          isLoading={store.isBusy}
          togglingSession={togglingSession}
          countPerRoom={distributionManager.distributionCountPerRoom}
          onClose={forgetShortage}
          onDistribute={(isEven) => void distribute(isEven)}
        />
      </div>
      <SessionControl />
    </div>
  );
});

/** The rooms are looked at while a moderator of the parent room has the panel open. */
function useLoadedRooms() {
  const { myPeer, isBreakoutRoom } = useStores().roomStore;
  const store = breakoutRoomsStore.getInstance();
  // Part of the effect's dependencies: a moderator who loses the role, or moves into a breakout
  // room, triggers the cleanup and the watching stops.
  const mayLoad = Boolean(myPeer?.isModerator) && !isBreakoutRoom;

  useEffect(() => {
    if (!mayLoad) return;
    void store.init();
    return () => store.stopWatching();
  }, [mayLoad, store]);
}

function useRoomsLimit() {
  const { currentPlan } = useStores().paymentStore;
  const limit = currentPlan?.restrictions.breakoutRoomsMaxLimit;
  // Null means that no limit is known or that it is switched off; the draft then keeps the limit
  // it has. An enabled limit of 10 is passed on as 10, and one of 0 is passed on too, because the
  // test is against null.
  const maxRooms = limit?.enabled ? limit.value : null;
  const draft = breakoutRoomsStore.getInstance().store;
  useEffect(() => {
    if (maxRooms !== null) draft.setMaxRoomsLimit(maxRooms);
  }, [draft, maxRooms]);
}
