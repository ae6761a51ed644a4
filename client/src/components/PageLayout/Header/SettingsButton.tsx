/*
 * Puts a gear button in the header that drops down the menu for theme and language. It holds no
 * open state of its own and leaves that to DropDownButton.
 */
import Settings from 'lucide-react/icons/settings';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ThemeAndLanguageMenu } from './ThemeAndLanguageMenu.tsx';

export const SettingsButton = observer(() => {
  const { t } = useTranslation();
  // The size is read from the store during render, so the observer follows a change of layout.
  const { uiStore } = useStores();
  return (
    <DropDownButton
      id="header-settings"
      subVariant="clear"
      size={uiStore.isCompact ? 'small' : 'large'}
      icon={<Icon of={Settings} />}
      tooltip={t('common.themeAndLanguage')}
      menu={<ThemeAndLanguageMenu />}
    />
  );
});
