import LogOut from 'lucide-react/icons/log-out';
import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { isByKey } from '#shared/isByKey.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { ReturnToParentRoomButton } from '../ReturnToParentRoomButton/ReturnToParentRoomButton.tsx';
import { LeaveButtonMenu } from './LeaveButtonMenu.tsx';

/**
 * The way out. Who may end the call for everybody chooses in a menu; the page asks again before anything happens. A site
 * that hides it hides the way out of the call, and not the one out of a breakout room.
 */
export const LeaveButton = observer(({ isHidden }: { isHidden: boolean }) => {
  const { t } = useTranslation();
  const { eventStore, participantStore, uiStore } = useStores();
  const isEventPage = Boolean(eventStore.event?.id);
  if (!isEventPage && breakoutRoomsStore.getInstance().moves.isMovedToBreakoutRoom())
    return <ReturnToParentRoomButton />;
  if (isHidden) return null;
  const hasMenu = !isEventPage && Boolean(participantStore.roomPermissions?.canFinishCallForAll);

  const leave = (event: MouseEvent) => {
    logger.info(`Leave ${isEventPage ? 'event' : 'room'} button clicked`);
    // During a call the keyboard is for talking: it must not throw anybody out.
    if (!hasMenu && !isByKey(event)) uiStore.setIntentToLeaveRoom(true);
  };

  return (
    <ToolbarDropDownButton
      id="leave-room"
      data-stats={hasMenu ? undefined : 'ui_room_exit'}
      variant="primary-red"
      icon={<Icon of={LogOut} />}
      tooltip={t('common.leaveRoom')}
      aria-label="leave"
      menu={hasMenu ? <LeaveButtonMenu alignment="top-right" /> : undefined}
      withBackdrop
      onClick={leave}
    />
  );
});
