/*
 * Shows a participant as a user card whose control picks their breakout room. The present room is
 * looked up in the store at each render, and a choice goes back as a move, so the observer shows
 * the result without any state of its own.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { BreakoutParticipant } from '#modules/Breakout/BreakoutPeople.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { UserCard } from '#ui-kit/components/UserCard.tsx';
import { showWarningToast } from '#ui-kit/toasts.tsx';
import { describePeer } from '../../../../../UsersList/describePeer.ts';
import type { RoomOption } from '../RoomOption.ts';
import { RoomSelector } from './RoomSelector.tsx';

interface BreakoutRoomParticipantCardProps {
  participant: BreakoutParticipant;
  roomOptions: readonly RoomOption[];
}

/**
 * Set on the card as an inline height, so code that imports this number can count on it.
 */
export const CARD_HEIGHT = 56;

/** Somebody with the choice of their breakout room. */
export const BreakoutRoomParticipantCard = observer(
  ({ participant, roomOptions }: BreakoutRoomParticipantCardProps) => {
    const { t } = useTranslation();
    const store = breakoutRoomsStore.getInstance();
    const { id, image, name, peer } = participant;

    // An undefined roomId takes the default, so the store is handed a string even when there is no
    // room to return to. The callback warns of a move that failed.
    const moveTo = (roomId = '') =>
      store.moveParticipantToRoom(id, roomId, () => showWarningToast(t('moderator.notifications.moveFail')));

    // The choice by chance floors a random number below the number of options: with 4 rooms, 0.99
    // gives 3.96 and so index 3, the last one. Without rooms the result is undefined, which
    // RoomSelector takes as no choice.
    return (
      <UserCard
        data-testid="breakout-participant-card"
        style={{ height: CARD_HEIGHT }}
        name={name}
        avatarImage={image}
        description={peer && describePeer(peer)}
        shouldWrapDescription
        controls={
          <RoomSelector
            placeholder={t('breakoutRooms.undistributed')}
            selectedRoomId={store.findParticipantBreakoutRoom(id)?.roomId}
            roomOptions={roomOptions}
            onSelectRoom={moveTo}
            onAutoSelectRoom={() => roomOptions[Math.floor(Math.random() * roomOptions.length)]}
            onRemoveFromRoom={() => moveTo(store.moves.room?.roomId)}
          />
        }
      />
    );
  },
);
