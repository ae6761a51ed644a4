import { useCallback, useSyncExternalStore } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/** The file that this participant shows to the others. */
export function useSharedPdfFile(): File | null {
  const { pdfTrackSharing } = useStores().participantStore;
  const subscribe = useCallback((onChange: () => void) => pdfTrackSharing.addListener(onChange), [pdfTrackSharing]);
  return useSyncExternalStore(subscribe, () => pdfTrackSharing.pdfFile);
}
