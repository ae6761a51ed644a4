import { ToastContainer } from '#shared/ui.ts';
import { type SnackbarContainerProps, StyledCommonSnackbarContainer } from './SnackbarContainers.tsx';

/** The general toasts, at the bottom left. */
export const CommonSnackbar = (props: SnackbarContainerProps) => (
  <StyledCommonSnackbarContainer containerId={ToastContainer.Common} position="bottom-left" limit={1} {...props} />
);
