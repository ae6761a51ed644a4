import type { ComponentType } from 'react';
import { createRoot } from 'react-dom/client';
import { BrowserRouter } from 'react-router';
import { ThemeProvider } from '#components/Themes/ThemeProvider.tsx';
import '#locales/i18n.ts';
import { rootStore } from '#modules/Root/RootStore.ts';
import { ThemeId } from '#ui-kit/constants.ts';

/**
 * `/bench/<name>` shows the piece that `pieces/<name>.tsx` exports as its default: one part of a screen with the real
 * stores and a session around it. `/bench` lists them.
 */
const pieces = import.meta.glob<{ default: ComponentType }>('./pieces/*.tsx');
const nameOf = (file: string) => file.slice('./pieces/'.length, -'.tsx'.length);

const wanted = decodeURIComponent(location.pathname.replace(/^\/bench\/?/, ''));
const Piece = (await pieces[`./pieces/${wanted}.tsx`]?.())?.default ?? ListOfPieces;

createRoot(document.getElementById('root')!).render(
  <BrowserRouter>
    <ThemeProvider current={ThemeId.auto}>
      <Piece />
    </ThemeProvider>
  </BrowserRouter>,
);
void rootStore.authStore.init();

function ListOfPieces() {
  return (
    <ul>
      {Object.keys(pieces).map((file) => (
        <li key={file}>
          <a href={`/bench/${nameOf(file)}`}>{nameOf(file)}</a>
        </li>
      ))}
    </ul>
  );
}
