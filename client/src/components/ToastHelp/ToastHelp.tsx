/*
 * Provides the container in which help toasts are shown, at the bottom centre and one at a time.
 * It is hidden while a desktop app shares the screen, and a context tells the toasts inside
 * whether help links may appear, which is not so in a white-label iframe.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { ToastContainer } from '#shared/ui.ts';
import { type SnackbarContainerProps, SnackbarContainerBase } from '#ui-kit/components/Snackbar/SnackbarContainers.tsx';
import { HelpLinksContext } from '#ui-kit/helpToasts.tsx';
import { isWhiteLabelIframe } from '../Common/Visibility/Visibility.tsx';
import styles from './ToastHelp.module.css';

/** Where help toasts appear. */
export const ToastHelp = observer((props: SnackbarContainerProps) => {
  const { uiStore } = useStores();
  // The given props are spread last and win. A class name passed in replaces the one built here,
  // including the mobile style.
  return (
    <HelpLinksContext value={!isWhiteLabelIframe()}>
      <SnackbarContainerBase
        containerId={ToastContainer.Help}
        position="bottom-center"
        limit={1}
        isHidden={uiStore.isDesktopAppSharingActive}
        className={`${styles.help} ${deviceDetector.isMobileDevice ? styles.mobile : ''}`}
        {...props}
      />
    </HelpLinksContext>
  );
});
