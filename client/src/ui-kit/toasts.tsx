import type { CSSProperties, ReactNode } from 'react';
import { toast, type ToastOptions, type TypeOptions } from 'react-toastify';
import { ToastContainer } from '#shared/ui.ts';
import { IconButton, type IconButtonProps } from './components/IconButton.tsx';
import styles from './components/Snackbar/SnackbarContainers.module.css';

export interface ShowToastOptions extends ToastOptions {
  /** A fixed width in pixels, or the container's whole width when compact. */
  withWidth?: { width?: number; isCompact?: boolean };
  /** Adds a button to the content. */
  buttonProps?: IconButtonProps;
}

const common: ToastOptions = { containerId: ToastContainer.Common, closeButton: false, autoClose: 5000 };

// Each shows a toast and returns its id. Options of the caller replace the defaults. While a toast with the same `toastId`
// is on the screen, nothing new is shown. `toast.dismiss` and `toast.isActive` of the package take the ids.

export const showInfoToast = createToast('info', common);
export const showWarningToast = createToast('warning', common);
export const showErrorToast = createToast('error', common);
export const showSuccessToast = createToast('success', common);

export const topCenterToastDefaults: ToastOptions = { ...common, containerId: ToastContainer.TopCenter };
export const showTopCenterWarning = createToast('warning', topCenterToastDefaults);
export const showTopCenterError = createToast('error', topCenterToastDefaults);

export const showGridToast = createToast('info', { ...common, containerId: ToastContainer.Grid });

const action: ToastOptions = {
  containerId: ToastContainer.Action,
  autoClose: false,
  closeOnClick: false,
  className: 'toast-info',
};

/** Asks for something: it stays until it is closed on purpose. */
export const showActionToast = createToast('info', action);
export const showActionErrorToast = createToast('error', action);

export function createToast(type: TypeOptions, defaults: ToastOptions) {
  return (content: ReactNode, { style, withWidth, buttonProps, ...options }: ShowToastOptions = {}) => {
    const width = withWidth?.isCompact ? '100%' : withWidth?.width;
    const shown = buttonProps ? (
      <div className={styles.content}>
        <div>{content}</div>
        <IconButton {...buttonProps} />
      </div>
    ) : (
      content
    );
    return toast(shown, {
      type,
      // Beside a text of several lines the picture stands at the first one.
      style: { ...(width !== undefined && { width, '--picture-top': '10px' }), ...style } as CSSProperties,
      ...defaults,
      ...options,
    });
  };
}
