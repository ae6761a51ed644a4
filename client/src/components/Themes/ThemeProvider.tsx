import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { CLIENT_BRAND_KEY } from '#shared/deployment.ts';
import { setSessionStorageItem } from '#shared/storage.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { AppliedTheme } from '#ui-kit/AppliedTheme.tsx';
import { ThemeId } from '#ui-kit/constants.ts';
import { darkTheme, lightTheme } from '#ui-kit/themes.ts';

interface ThemeProviderProps {
  /** `auto` shows what the theme store says. */
  current: ThemeId;
  /** Leaves the store as it is: the theme holds only while this provider is shown. */
  dontUpdate?: boolean;
  children: ReactNode;
}

export const ThemeProvider = observer(({ current, dontUpdate = false, children }: ThemeProviderProps) => {
  const { theme } = useStores().uiStore;

  // The brand of the link stays for the rest of the tab's life. It is taken before a page can lead to another address.
  useLayoutEffect(() => {
    const brand = getQueryParam('client');
    if (brand) setSessionStorageItem(CLIENT_BRAND_KEY, brand);
  }, []);

  useEffect(() => void theme.init(), [theme]);

  useEffect(() => {
    if (!dontUpdate && current !== ThemeId.auto) theme.setTheme(current);
  }, [theme, current, dontUpdate]);

  const wanted = current === ThemeId.auto ? theme.type : current;
  const shown = wanted === ThemeId.auto ? theme.getSystemTheme() : wanted;
  return <AppliedTheme theme={shown === ThemeId.dark ? darkTheme : lightTheme}>{children}</AppliedTheme>;
});
