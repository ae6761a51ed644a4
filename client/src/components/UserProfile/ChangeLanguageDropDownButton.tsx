/*
 * Offers the languages in a menu and shows the current one on its button. A click first switches
 * the translations and then has userStore take note, which redraws the button because this
 * component observes the store.
 */
import UnitedStates from 'country-flag-icons/react/3x2/US';
import Russia from 'country-flag-icons/react/3x2/RU';
import { observer } from 'mobx-react-lite';
import { languages, switchLanguage } from '#locales/i18n.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';

/**
 * Needs an entry for every item of "languages": without one, Flag below would be undefined and
 * React would fail to render it.
 */
const flags = { en: UnitedStates, ru: Russia };

export const ChangeLanguageDropDownButton = observer(() => {
  const { t } = useTranslation();
  const { userStore } = useStores();
  // Anything but "ru" shows as EN, including a value that isn't set.
  const shown = userStore.currentLanguage === 'ru' ? 'RU' : 'EN';
  // setCurrentLanguage is called without the language and waits for switchLanguage to finish. If
  // the switch fails, the store's value stays as it was.
  return (
    <DropDownButton
      id="language-menu"
      text={shown}
      aria-label={`${t('common.language')}: ${shown}`}
      menu={
        <NewPopup alignment="bottom-right" closeOnClick>
          <Menu>
            {languages.map((language) => {
              const Flag = flags[language];
              return (
                <MenuItem
                  key={language}
                  id="change-language"
                  icon={<Flag style={{ display: 'block', width: 24 }} />}
                  onClick={() => void switchLanguage(language).then(() => userStore.setCurrentLanguage())}
                  data-stats="ui_profile_change_language"
                  data-stats-value={language}
                >
                  {t(`language.${language}`)}
                </MenuItem>
              );
            })}
          </Menu>
        </NewPopup>
      }
    />
  );
});
