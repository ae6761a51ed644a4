import { reaction } from 'mobx';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { TrackSharing } from '#modules/Sharing/TrackSharing.ts';
import { dismissToast, showWarningToast } from '#ui-kit/toasts.tsx';

/** Says why a screen or a file could not be shared, one notice for each. */
export function useSharingErrorToasts() {
  const { screenTrackSharing, pdfTrackSharing } = useStores().participantStore;
  useEffect(() => {
    // A closed notice of the screen may come again with the same text.
    const stopScreen = followError(screenTrackSharing, 'screensharing-warn', () =>
      screenTrackSharing.resetToggleError(),
    );
    const stopPdf = followError(pdfTrackSharing, 'customtracksharing-warn');
    return () => {
      stopScreen();
      stopPdf();
    };
  }, [screenTrackSharing, pdfTrackSharing]);
}

function followError(sharing: TrackSharing, toastId: string, onClose?: () => void) {
  return reaction(
    () => sharing.errorMessage,
    (message) => {
      if (message) showWarningToast(message, { toastId, onClose });
      else dismissToast(toastId);
    },
  );
}
