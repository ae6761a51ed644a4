import { createContext, type ReactNode, useContext } from 'react';
import { getCurrentLanguage } from '#shared/language.ts';
import './fonts.css';
import './page.css';
import { FontFamily } from './constants.ts';
import { lightTheme, type Theme } from './themes.ts';

// Fetched ahead of their first use, so that no text changes its face before the reader's eyes.
const letters = getCurrentLanguage() === 'ru' ? 'Aя' : 'A';
for (const family of Object.values(FontFamily)) void document.fonts?.load(`16px ${family}`, letters);

const ThemeContext = createContext(lightTheme);

/** The theme on the screen: its pictures and real colours. Colours in styles need no hook, see `colors`. */
export const useTheme = () => useContext(ThemeContext);

/** Puts a theme on the page. One that lies within another wins, for the whole page, as long as it is shown. */
export const AppliedTheme = ({ theme, children }: { theme: Theme; children: ReactNode }) => (
  <ThemeContext value={theme}>
    <style>{theme.styles}</style>
    {children}
  </ThemeContext>
);
