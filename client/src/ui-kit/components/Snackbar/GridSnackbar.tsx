import { ToastContainer } from '#shared/ui.ts';
import styles from './GridSnackbar.module.css';
import { type SnackbarContainerProps, StyledGridSnackbarContainer } from './SnackbarContainers.tsx';

/** Toasts over the parent, such as the call's grid. Clicks beside them reach what lies below. */
export const GridSnackbar = (props: SnackbarContainerProps) => (
  <div className={styles.layer}>
    <StyledGridSnackbarContainer containerId={ToastContainer.Grid} position="bottom-left" limit={1} {...props} />
  </div>
);
