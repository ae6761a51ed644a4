/*
 * Draws the toolbar button that has SettingsMenu as its drop-down. Nothing is decided here: the
 * menu itself works out which entries a person gets, and opening it is left to
 * ToolbarDropDownButton.
 */
import Settings from 'lucide-react/icons/settings';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { SettingsMenu } from './SettingsMenu.tsx';

/** The way to everything that one sets up rarely. */
export const RoomToolbarSettingsButton = observer(() => {
  const { t } = useTranslation();
  return (
    <ToolbarDropDownButton
      id="user-drop-down"
      icon={<Icon of={Settings} />}
      tooltip={t('common.settings')}
      tooltipProps={{ id: 'settings-button-tooltip' }}
      menu={<SettingsMenu />}
    />
  );
});
