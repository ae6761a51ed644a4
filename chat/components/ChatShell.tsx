/*
 * Nests the chat's layers: AuthGate holds ChatInitializer, which holds the routes, so the outer
 * ones decide when a screen may appear. The notices stand beside the gate and can show whatever it
 * renders. The poll's mount lies outside the chat's root element.
 */
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import '#ui-kit/fonts.css';
import '#ui-kit/page.css';
import type { ChatTheme } from '../boundary.ts';
import { chatSnackbars } from '../ChatSnackbars.ts';
import { PollPortalMount } from '../polls/portal/PollPortal.tsx';
import { AuthGate } from '../signIn/AuthGate.tsx';
import { ChatInitializer } from '../start/ChatInitializer.tsx';
import { chatPaletteStyles } from '../theme/palettes.ts';
import { chatRootId } from './chatRootId.ts';
import { ChatRoutes } from './ChatRoutes.tsx';
import styles from './ChatShell.module.css';
import { OuterSnackbarContext } from '../OuterSnackbarContext.ts';

/** The frame around all screens of the chat, and the poll over the page. */
export const ChatShell = ({ theme }: { theme?: ChatTheme }) => (
  <>
    <div id={chatRootId} data-version={import.meta.env.VERSION} className={styles.shell}>
      <style>{chatPaletteStyles(theme)}</style>
      <AuthGate>
        <ChatInitializer>
          <ChatRoutes />
        </ChatInitializer>
      </AuthGate>
      <Snackbars />
      {useContext(OuterSnackbarContext)?.chatSnackbarContainer}
    </div>
    <PollPortalMount />
  </>
);

/**
 * An observer of its own, since ChatShell is none and would not follow the visible notices. The
 * element stays in the page while empty, so that screen readers notice text added to it.
 */
const Snackbars = observer(() => (
  <output className={styles.snackbars}>
    {chatSnackbars.visible.map(({ id, text }) => (
      <div key={id} className={styles.snackbar}>
        {text}
      </div>
    ))}
  </output>
));
