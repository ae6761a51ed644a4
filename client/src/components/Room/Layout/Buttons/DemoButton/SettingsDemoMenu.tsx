/*
 * Wraps the settings rows in a popup of their own; the caller's props can replace its alignment.
 */
import { Menu } from '#ui-kit/components/Menu.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { SettingsMenuItems } from './SettingsMenuItems.tsx';

export const SettingsDemoMenu = (props: PopupProps) => (
  <Popup alignment="top-right" {...props}>
    <Menu style={{ width: 280 }}>
      <SettingsMenuItems />
    </Menu>
  </Popup>
);
