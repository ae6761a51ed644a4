/*
 * Lays out a page as an optional background, a header and the content, and holds the content back
 * behind a loader until the needed space is in spaceStore. The header is drawn in both states.
 * When the path changes or the frame goes, dialogs left open by the page are closed.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { markFirstScreenDrawn } from '#modules/Chunks/firstScreen.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { hasQueryParam } from '#shared/urlQueryService.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { BasicHeader } from './Header/BasicHeader.tsx';
import { NotWhiteLabelIFrame } from '../Common/Visibility/Visibility.tsx';
import { Background } from './Background.tsx';
import styles from './PageLayout.module.css';

interface PageLayoutProps {
  children: ReactNode;
  /** The space that the page belongs to: it is loaded first. */
  spaceId?: string;
  /** Of the container around the children. */
  className?: string;
  /**
   * Also takes away the content's underHeader class. A customHeader is still drawn.
   */
  noHeader?: boolean;
  /** Takes the place of the usual header. */
  customHeader?: ReactNode;
  withBackground?: boolean;
  'data-testid'?: string;
}

/** The frame of every page outside a call. */
export const PageLayout = observer((props: PageLayoutProps) => {
  const { children, spaceId, className = '', customHeader, withBackground = false } = props;
  const { spaceStore, uiStore } = useStores();
  const { withdrawConfirmation } = useConfirmation();
  const { pathname } = useLocation();
  // Read once when the frame mounts, so the choice outlasts later navigation that drops the
  // parameter from the address, as long as the frame stays mounted.
  const [isHeaderUnwanted] = useState(() => hasQueryParam('noheader'));
  const noHeader = props.noHeader || isHeaderUnwanted;
  // A page without a spaceId is ready at once.
  const isReady = !spaceId || Boolean(spaceStore.space?.id);
  useEffect(() => {
    // Effects run after the commit, so the content and not the loader is on the page by now.
    if (isReady) markFirstScreenDrawn();
  }, [isReady]);

  // The effect does nothing but return its cleanup. Going from one path to another runs the
  // cleanup of the old path, so a dialog or confirmation opened there doesn't hang over the new
  // page.
  useEffect(
    () => () => {
      uiStore.closeDialogs();
      withdrawConfirmation();
    },
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- the frame may stay from one page to the next
    [pathname, uiStore, withdrawConfirmation],
  );

  return (
    <div className={styles.page} data-testid={props['data-testid']}>
      {withBackground && !deviceDetector.isMobileDevice && (
        <NotWhiteLabelIFrame>
          <Background />
        </NotWhiteLabelIFrame>
      )}
      {customHeader ?? <BasicHeader outerSpaceId={spaceId} noHeader={noHeader} />}
      {isReady ? (
        <main className={`${styles.content} ${noHeader ? '' : styles.underHeader} ${className}`}>{children}</main>
      ) : (
        <div className={styles.waiting}>
          <Loader size={60} />
        </div>
      )}
    </div>
  );
});
