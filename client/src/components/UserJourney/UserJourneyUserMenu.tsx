/*
 * Fills the popup under the user button with the profile entry and, for signed-in users, the way
 * to log out. Opening the profile only changes uiStore; UserJourneyHeader renders the dialog in
 * answer.
 */
import LogOut from 'lucide-react/icons/log-out';
import User from 'lucide-react/icons/user';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { useLogOut } from '../PageLayout/Header/useLogOut.ts';

/**
 * UserJourneyHeader hands this component itself to UserButton, so visibility, anchor and closing
 * come from whoever renders it and go to Popup untouched.
 */
export const UserJourneyUserMenu = observer((props: Pick<PopupProps, 'isVisible' | 'anchor' | 'onClose'>) => {
  const { t } = useTranslation();
  const { authStore, uiStore } = useStores();
  const logOut = useLogOut();
  // The divider belongs to the logout entry and goes with it, so no line is left hanging below the
  // profile.
  return (
    <Popup {...props} alignment="bottom-right">
      <Menu style={{ minWidth: 200 }}>
        <MenuItem id="journey-profile" icon={<Icon of={User} />} onClick={() => uiStore.openUserProfile()}>
          {t('common.profile')}
        </MenuItem>
        {authStore.isUser && (
          <>
            <MenuDivider />
            <MenuItem id="journey-logout" variant="red" icon={<Icon of={LogOut} />} onClick={() => void logOut()}>
              {t('common.logout')}
            </MenuItem>
          </>
        )}
      </Menu>
    </Popup>
  );
});
