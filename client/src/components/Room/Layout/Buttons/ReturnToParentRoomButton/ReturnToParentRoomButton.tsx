/*
 * Draws the button that takes a person from a breakout room to its parent room. It holds no state
 * and does not check where the person is: the click fetches the breakout store at that moment and
 * passes on the move, marked as the person's own action.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { BreakoutReturnReason } from '#shared/rooms.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';

/** Out of a breakout room, back to where everybody came from. */
export const ReturnToParentRoomButton = () => {
  const { t } = useTranslation();
  return (
    <ToolbarIconButton
      id="return-to-parent-room"
      variant="primary-red"
      icon={<Icon of={ArrowLeft} />}
      text={t('breakoutRooms.mainRoom')}
      hideTextBreakPoint={MediaQuery.COMMON_PANELS_VIEW_IN_ROOM_BP_MOBILE}
      onClick={() => breakoutRoomsStore.getInstance().moves.returnToParentRoom(BreakoutReturnReason.UserAction)}
    />
  );
};
