import { ToastContainer } from '#shared/ui.ts';
import { type SnackbarContainerProps, StyledTopCenterSnackbarContainer } from './SnackbarContainers.tsx';

/** Warnings at the top of the window. To be hidden while the desktop application shares the screen. */
export const TopCenterSnackbar = (props: SnackbarContainerProps) => (
  <StyledTopCenterSnackbarContainer containerId={ToastContainer.TopCenter} position="top-center" limit={1} {...props} />
);
