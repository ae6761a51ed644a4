import type { OuterSnackbar } from '#chat/boundary.ts';
import { ToastContainer } from '#shared/ui.ts';
import { StyledChatSnackbarContainer } from '#ui-kit/components/Snackbar/SnackbarContainers.tsx';
import { createToast, dismissToastsIn } from '#ui-kit/toasts.tsx';

const inChat = { containerId: ToastContainer.Chat, closeButton: false, autoClose: 5000 } as const;

/** The client's toasts for what the chat has to say, and the place inside the chat where they appear. */
export const chatSnackbars: OuterSnackbar = {
  snackbarInfo: createToast('info', inChat),
  snackbarWarn: createToast('warning', inChat),
  snackbarError: createToast('error', inChat),
  snackbarSuccess: createToast('success', inChat),
  dismissSnackbar: () => dismissToastsIn(ToastContainer.Chat),
  chatSnackbarContainer: (
    <StyledChatSnackbarContainer containerId={ToastContainer.Chat} position="bottom-left" limit={1} />
  ),
};
