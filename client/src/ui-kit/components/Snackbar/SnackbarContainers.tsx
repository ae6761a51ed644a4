import { type CSSProperties, useEffect } from 'react';
import { cssTransition, ToastContainer, type ToastContainerProps } from 'react-toastify';
import { useTranslation } from '#locales/useTranslation.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { useTheme } from '../../AppliedTheme.tsx';
import { LayoutSize, ThemeId } from '../../constants.ts';
import { addToastContainer } from '../../toasts.tsx';
import styles from './SnackbarContainers.module.css';
import { ToastCloseButton } from './ToastCloseButton.tsx';

export interface SnackbarContainerProps extends Omit<ToastContainerProps, 'className' | 'theme'> {
  /** The room's top bar and control panel are on the screen: toasts keep clear of them. */
  isPanelsShown?: boolean;
  /** Pixels around the toasts. */
  gap?: number;
  isSidePanelVisible?: boolean;
  currentSidePanelWidth?: number;
  /** Toasts go on living, unseen. */
  isHidden?: boolean;
  className?: string;
}

// The places where toasts appear. Each takes the toasts that name its `containerId`; one without an id takes the others.

export const SnackbarContainerBase = containerWith('');
export const StyledCommonSnackbarContainer = containerWith('');
export const StyledTopCenterSnackbarContainer = containerWith(styles.topCenter);
export const StyledWaitingRoomSnackbarContainer = containerWith(styles.waitingRoom);
/** At the bottom of its parent, over its whole width. */
export const StyledChatSnackbarContainer = containerWith(styles.chat);
/** Fills its parent. */
export const StyledGridSnackbarContainer = containerWith(styles.grid);

function containerWith(look: string | undefined) {
  return ({
    isPanelsShown = false,
    gap = LayoutSize.GRID_MOBILE_GAP,
    isSidePanelVisible = false,
    currentSidePanelWidth = 0,
    isHidden = false,
    className,
    style,
    containerId,
    ...settings
  }: SnackbarContainerProps) => {
    const { t } = useTranslation();
    useEffect(() => addToastContainer(containerId), [containerId]);
    useEffect(silenceLists, []);
    const isDark = useTheme().name === ThemeId.dark;
    const classes = [
      styles.container,
      look,
      isPanelsShown && styles.withPanels,
      isSidePanelVisible && !deviceDetector.isMobileDevice && styles.besidePanel,
      isHidden && styles.hidden,
      className,
    ];
    return (
      <ToastContainer
        aria-label={`${t('common.notifications')} Alt+T`}
        containerId={containerId}
        closeOnClick
        closeButton={<ToastCloseButton />}
        icon={false}
        hideProgressBar
        transition={calmly}
        theme={isDark ? 'dark' : 'light'}
        // A toast may ask for another place than its container's: each place is an element of its own.
        className={(place) =>
          [place?.defaultClassName, ...classes, ...(place?.position ?? '').split('-').map((side) => styles[side])]
            .filter(Boolean)
            .join(' ')
        }
        style={{ '--gap': `${gap}px`, '--side-panel': `${currentSidePanelWidth}px`, ...style } as CSSProperties}
        {...settings}
      />
    );
  };
}

/** Each toast is an alert. The package's lists are live too, which has it read out once more for each. */
function silenceLists() {
  for (const list of document.querySelectorAll('.Toastify')) list.removeAttribute('aria-live');
}

const calmly = cssTransition({ enter: styles.enter ?? '', exit: styles.exit ?? '', collapseDuration: 150 });
