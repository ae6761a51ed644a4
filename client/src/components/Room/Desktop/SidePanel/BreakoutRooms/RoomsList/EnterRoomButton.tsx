/*
 * Shows the number of people in a breakout room on a button that moves the moderator there. The
 * session state decides whether the button works, and together with the number it decides the hint
 * and the colours. The move itself is left to the store's `moves`.
 */
import DoorOpen from 'lucide-react/icons/door-open';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { BreakoutMoveReason, BreakoutSessionState } from '#shared/rooms.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import styles from './EnterRoomButton.module.css';

interface EnterRoomButtonProps {
  roomId: string;
  /**
   * Not shown here, just passed on with the id to the move.
   */
  roomAlias: string;
  participantsNumber: number;
}

/** Takes the moderator into a breakout room while the session runs. */
export const EnterRoomButton = observer(({ roomId, roomAlias, participantsNumber }: EnterRoomButtonProps) => {
  const { t } = useTranslation();
  const store = breakoutRoomsStore.getInstance();
  // Anything but Started disables the button, the passing states included. The number of people
  // does not matter for this: an empty room can be entered once the session runs.
  const isStarted = store.sessionState === BreakoutSessionState.Started;

  // Used twice, for the tooltip and for the button's aria-label, so that both say the same. Before
  // the start, 4 people give the hint that the session has not started, and 0 the hint that nobody
  // is in the room.
  const hint = () => {
    if (isStarted) return t('breakoutRooms.enterRoomTooltip');
    return t(
      participantsNumber ? 'breakoutRooms.sessionNotStartedTooltip' : 'breakoutRooms.noParticipantsInRoomTooltip',
    );
  };
  // Badge colour before the start: green tells rooms with people from empty ones.
  const idleVariant = participantsNumber ? 'secondaryGreen' : 'secondary';
  return (
    // Around the button: a disabled one tells nobody that the pointer is over it.
    <Tooltip
      placement="top-start"
      title={
        <span className={styles.tooltip}>
          {hint()}
          {participantsNumber > 0 && <Badge>{`${t('breakoutRooms.participantsCount')} ${participantsNumber}`}</Badge>}
        </span>
      }
    >
      <IconButton
        id="breakout-rooms-enter-in-room"
        size="small"
        variant={isStarted ? 'primary' : 'secondary'}
        aria-label={`${hint()}: ${participantsNumber}`}
        disabled={!isStarted}
        onClick={() => store.moves.moveToBreakoutRoom(roomId, roomAlias, BreakoutMoveReason.ModeratorAction)}
      >
        <Icon of={DoorOpen} />
        <Badge variant={isStarted ? 'primary' : idleVariant}>{participantsNumber}</Badge>
      </IconButton>
    </Tooltip>
  );
});
