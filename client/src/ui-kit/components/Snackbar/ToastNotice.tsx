import { type SnackbarContainerProps, SnackbarContainerBase } from './SnackbarContainers.tsx';

/** Toasts without a container of their own, or those of the given one: at the top left on small screens, else at the bottom left. */
export const ToastNotice = ({ isCompact = false, ...props }: SnackbarContainerProps & { isCompact?: boolean }) => (
  <SnackbarContainerBase position={isCompact ? 'top-left' : 'bottom-left'} {...props} />
);
