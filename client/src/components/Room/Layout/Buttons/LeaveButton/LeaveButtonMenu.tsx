/*
 * Offers two ways out: ending the call for everybody or leaving alone. Neither row ends anything
 * itself. They set an intent in the UI store, and what follows is up to the code that watches it.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { NotWhiteLabelIFrame } from '../../../../Common/Visibility/Visibility.tsx';

export const LeaveButtonMenu = observer((props: PopupProps) => {
  const { t } = useTranslation();
  const { participantStore, roomStore, uiStore } = useStores();
  const permission = participantStore.roomPermissions?.canFinishCallForAll;
  // False as well when there is no call data, because the optional chain then gives undefined.
  const hasAdministrator = Boolean(roomStore.roomCall?.peers.administrators.length);
  // The string must be compared first, as it would count as true by itself. With 'when-no-admins'
  // and one administrator in the call the result is false; with none it is true.
  const canFinish = permission === 'when-no-admins' ? !hasAdministrator : Boolean(permission);

  return (
    <Popup {...props}>
      <Menu>
        <MenuItem
          id="end-call"
          data-stats="ui_room_end_call"
          color={canFinish ? colors.errorBase : colors.secondary02}
          disabled={!canFinish}
          onClick={() => canFinish && uiStore.setIntentToKickAllAndLeaveRoom(true)}
        >
          {t('common.leaveAndFinishForAll')}
        </MenuItem>
        <NotWhiteLabelIFrame>
          <MenuItem id="leave-call" data-stats="ui_room_exit" onClick={() => uiStore.setIntentToLeaveRoom(true)}>
            {t('common.leaveIntoRoomsList')}
          </MenuItem>
        </NotWhiteLabelIFrame>
      </Menu>
    </Popup>
  );
});
