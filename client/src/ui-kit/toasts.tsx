import type { CSSProperties, ReactNode } from 'react';
import { type Id, toast, type ToastOptions, type TypeOptions } from 'react-toastify';
import { ToastContainer } from '#shared/ui.ts';
import { IconButton, type IconButtonProps } from './components/IconButton.tsx';
import { LoaderIcon } from './components/Loader.tsx';
import styles from './components/Snackbar/SnackbarContainers.module.css';

export interface ShowToastOptions extends Omit<ToastOptions, 'toastId'> {
  /** While a toast with this id is on the screen or waits for its turn, nothing new is shown. */
  toastId?: string;
  /** A width in pixels where the screen has it, or the container's whole width when compact. */
  withWidth?: { width?: number; isCompact?: boolean };
  /** Adds a button to the content. */
  buttonProps?: IconButtonProps;
}

// Each shows a toast and returns its id. Options of the caller replace the defaults. Unless told otherwise, a toast closes
// on a click. Where a container shows one at a time, the others wait.

const common: ToastOptions = { containerId: ToastContainer.Common, closeButton: false, autoClose: 5000 };
export const showInfoToast = createToast('info', common);
export const showWarningToast = createToast('warning', common);
export const showErrorToast = createToast('error', common);
export const showSuccessToast = createToast('success', common);

/** Notices stand above each other and have a close button. */
export const showNotice = createToast('default', {});
export const showInfoNotice = createToast('info', {});
export const showWarningNotice = createToast('warning', {});
export const showErrorNotice = createToast('error', {});
export const showSuccessNotice = createToast('success', {});
/** It turns until it is dismissed. */
export const showLoadingNotice = createToast('default', {
  isLoading: true,
  icon: <LoaderIcon size={20} />,
  autoClose: false,
  closeOnClick: false,
  draggable: false,
});

export const topCenterToastDefaults: ToastOptions = { ...common, containerId: ToastContainer.TopCenter };
export const showTopCenterWarning = createToast('warning', topCenterToastDefaults);
export const showTopCenterError = createToast('error', topCenterToastDefaults);

export const showGridToast = createToast('info', { ...common, containerId: ToastContainer.Grid });

const action: ToastOptions = {
  containerId: ToastContainer.Action,
  closeButton: false,
  autoClose: false,
  closeOnClick: false,
  className: 'toast-info',
};

/** Asks for something: it stays until it is closed on purpose. */
export const showActionToast = createToast('info', action);
/** @public */
export const showActionErrorToast = createToast('error', action);

export function createToast(type: TypeOptions, defaults: ToastOptions) {
  return (content: ReactNode, { toastId, style, withWidth, buttonProps, ...options }: ShowToastOptions = {}) => {
    const width = withWidth?.isCompact ? '100%' : withWidth?.width;
    const shown = buttonProps ? (
      <div className={styles.content}>
        <div>{content}</div>
        <IconButton {...buttonProps} />
      </div>
    ) : (
      content
    );
    return show(toastId, shown, {
      type,
      // Beside a text of several lines the picture stands at the first one.
      style: {
        ...(width !== undefined && { width, '--picture-top': '10px' }),
        // A phone may be narrower than a fixed width; its container keeps 32 pixels free on both sides.
        ...(typeof width === 'number' && { maxWidth: 'calc(100vw - 64px)' }),
        ...style,
      } as CSSProperties,
      ...defaults,
      ...options,
    });
  };
}

/** Takes toasts from the screen, and those that still wait for their turn out of the queue. */
export function dismissToast(...toastIds: string[]) {
  for (const toastId of toastIds) {
    const found = toasts.get(toastId);
    if (!found) continue;
    if (toast.isActive(found.packageId)) toast.dismiss(found.packageId);
    else withdraw(found);
  }
}

export function dismissToastsIn(containerId: ToastContainer) {
  const found = [...toasts].filter(([, { options }]) => options.containerId === containerId);
  dismissToast(...found.map(([toastId]) => toastId));
}

/** Whether a toast is on the screen or waits for its turn. */
export const hasToast = (toastId: string) => toasts.has(toastId);

interface Toast {
  content: ReactNode;
  options: ToastOptions;
  /** New with every showing: the package refuses an id as long as its last toast is fading away. */
  packageId: Id;
}

/** Those on the screen and those that wait, in their order. The package can't take back a single toast that waits. */
const toasts = new Map<string, Toast>();
const containers = new Set<Id | undefined>();
let unnamedToasts = 0;

function show(toastId = `toast-${++unnamedToasts}`, content: ReactNode, options: ToastOptions): string {
  if (toasts.has(toastId)) return toastId;
  const onClose: ToastOptions['onClose'] = (reason) => {
    toasts.delete(toastId);
    options.onClose?.(reason);
  };
  const packageOptions = { ...options, onClose };
  const packageId = toast(content, packageOptions);
  // The package drops what no container takes.
  if (containers.has(options.containerId)) toasts.set(toastId, { content, options: packageOptions, packageId });
  return toastId;
}

function withdraw({ options }: Toast) {
  const { containerId } = options;
  options.onClose?.();
  toast.clearWaitingQueue({ containerId: containerId ?? DEFAULT_CONTAINER });
  for (const other of toasts.values()) {
    if (other.options.containerId !== containerId || toast.isActive(other.packageId)) continue;
    other.packageId = toast(other.content, other.options);
  }
}

/** The package's name for the container without an id. */
const DEFAULT_CONTAINER = 1;

/** For the containers: toasts are gone with the container that held them. Answers how to say that it has gone. */
export function addToastContainer(containerId?: Id) {
  containers.add(containerId);
  document.addEventListener('keydown', closeByKey);
  return () => {
    containers.delete(containerId);
    if (!containers.size) document.removeEventListener('keydown', closeByKey);
    for (const [toastId, { options }] of toasts) if (options.containerId === containerId) toasts.delete(toastId);
  };
}

/** A toast that closes on a click can have the focus too. */
function closeByKey({ key, target }: KeyboardEvent) {
  const isToast = target instanceof HTMLElement && target.matches('.Toastify__toast--close-on-click');
  if (isToast && (key === 'Enter' || key === 'Escape')) target.click();
}
