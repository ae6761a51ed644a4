import type { ReactNode } from 'react';
import { useLocation } from 'react-router';
import { ThemeId } from '#ui-kit/constants.ts';
import { ThemeProvider } from '../Themes/ThemeProvider.tsx';

/** Shows a page in the theme that the address names. The person's own choice stays as it is. */
export const MobileAppPageWrapper = ({ children }: { children: ReactNode }) => {
  const wanted = new URLSearchParams(useLocation().search).get('theme');
  const theme = wanted === ThemeId.light || wanted === ThemeId.dark ? wanted : ThemeId.auto;
  return (
    <ThemeProvider current={theme} dontUpdate>
      {children}
    </ThemeProvider>
  );
};
