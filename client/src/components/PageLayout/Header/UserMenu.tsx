/*
 * Lists what a person can do from the header: edit the profile, write to support, sign out. Stores
 * decide which items appear: support needs the right to moderate the space, and signing out needs
 * authStore.isUser. The opener controls the popup through props, while the clicks go to the stores
 * or to the function from useLogOut.
 */
import LogOut from 'lucide-react/icons/log-out';
import MessagesSquare from 'lucide-react/icons/messages-square';
import User from 'lucide-react/icons/user';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { useLogOut } from './useLogOut.ts';
import { useStatsPlace } from './useStatsPlace.ts';

export const UserMenu = observer((props: NewPopupProps) => {
  const { t } = useTranslation();
  const { rootStore, authStore, participantStore, spaceStore, uiStore } = useStores();
  // Goes in front of the click names: with a space loaded the profile item counts as
  // "ui_rooms_profile_edit", otherwise as "ui_spaces_profile_edit".
  const { place } = useStatsPlace();
  // The function catches its own failures and shows a toast, so the click handler may drop the
  // promise.
  const logOut = useLogOut();
  const { isCompact } = uiStore;

  // The opener's props come last, so its visibility, anchor and onClose reach the popup and may
  // replace the defaults set here.
  return (
    <NewPopup alignment="bottom-right" isCompact={isCompact} title={t('common.settings')} closeOnClick {...props}>
      <Menu isCompact={isCompact} style={{ minWidth: isCompact ? undefined : 200 }}>
        {isCompact && <MenuDivider />}
        <MenuItem
          id="profile-edit"
          icon={<Icon of={User} />}
          onClick={() => uiStore.openUserProfile()}
          data-stats={`${place}_profile_edit`}
          data-goal="enter_profile"
        >
          {t('common.profile')}
        </MenuItem>
        {participantStore.canModerateSpace && (
          <MenuItem
            id="support"
            icon={<Icon of={MessagesSquare} />}
            onClick={() => void rootStore.carrotQuest.openChat(spaceStore.space?.id)}
            data-stats="ui_rooms_support"
          >
            {t('common.support')}
          </MenuItem>
        )}
        {authStore.isUser && (
          <>
            <MenuDivider />
            <MenuItem
              id="profile-logout"
              variant="red"
              icon={<Icon of={LogOut} />}
              onClick={() => void logOut()}
              data-stats={`${place}_profile_logout`}
            >
              {t('common.logout')}
            </MenuItem>
          </>
        )}
      </Menu>
    </NewPopup>
  );
});
