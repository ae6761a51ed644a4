/*
 * Draws a popup with two groups of checkable items, languages and themes. Neither choice is kept
 * here: the check marks come from userStore and uiStore, and a click changes the language or theme
 * there, after which the observer draws the marks anew.
 */
import { observer } from 'mobx-react-lite';
import { languages, switchLanguage } from '#locales/i18n.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Menu, MenuSection } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { ThemeId } from '#ui-kit/constants.ts';

/**
 * The literal types let one word serve as the key of ThemeId, the item's id and the text key:
 * "dark" gives ThemeId.dark, "theme-dark" and "theme.dark".
 */
const themes = ['light', 'dark', 'auto'] as const;

/** Where the person chooses the language of the texts and the colours. */
export const ThemeAndLanguageMenu = observer((props: NewPopupProps) => {
  const { t } = useTranslation();
  const { userStore, uiStore } = useStores();
  const { isCompact, theme } = uiStore;

  // The store is told of a language after the switch has resolved, since setCurrentLanguage gets
  // no argument and must find the new one already in force. A single language leaves nothing to
  // choose, so its section is dropped.
  return (
    <NewPopup alignment="bottom-right" isCompact={isCompact} title={t('common.settings')} {...props}>
      <Menu isCompact={isCompact} style={{ width: isCompact ? undefined : 290 }}>
        {languages.length > 1 && (
          <MenuSection title={t('common.language')}>
            {languages.map((language) => (
              <MenuItem
                key={language}
                id={`lang-${language}`}
                checkMark
                isSelected={userStore.currentLanguage === language}
                onClick={() => void switchLanguage(language).then(() => userStore.setCurrentLanguage())}
              >
                {t(`language.${language}`)}
              </MenuItem>
            ))}
          </MenuSection>
        )}
        <MenuSection title={t('theme.theme')}>
          {themes.map((key) => (
            <MenuItem
              key={key}
              id={`theme-${key}`}
              checkMark
              isSelected={theme.type === ThemeId[key]}
              onClick={() => theme.changeTheme(ThemeId[key])}
            >
              {t(`theme.${key}`)}
            </MenuItem>
          ))}
        </MenuSection>
      </Menu>
    </NewPopup>
  );
});
