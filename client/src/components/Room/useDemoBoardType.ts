/*
 * Compares the room's board with the one the feature flag asks for and, when they differ, stops,
 * disposes of and replaces it in that order. A second, independent watcher turns the current
 * board's error into a toast.
 */
import { useEffect, useEffectEvent } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { createDemoBoard, getBoardType } from '#modules/Demonstrations/createDemoBoard.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** Gives the room the kind of whiteboard that the service wants, and tells when a board fails. */
export function useDemoBoardType() {
  const { t } = useTranslation();
  const { authStore, roomStore } = useStores();
  const isFlagOn = useFeatureFlag('microboard');

  const replaceBoard = useEffectEvent(async (isBrandBoardOn: boolean, isWanted: () => boolean) => {
    const { demoBoard } = roomStore;
    if (demoBoard.boardType === getBoardType(isBrandBoardOn)) return;
    if (roomStore.id && demoBoard.canStopBoard) await demoBoard.stopBoard();
    // Stopping takes time. If the flag has flipped or the component has gone meanwhile, this run
    // must leave the board alone, as a newer one may already have acted.
    if (!isWanted()) return;
    demoBoard.dispose();
    roomStore.setDemoBoard(createDemoBoard({ room: roomStore, auth: authStore }, isBrandBoardOn));
  });
  useEffect(() => {
    let isWanted = true;
    void replaceBoard(isFlagOn, () => isWanted);
    return () => void (isWanted = false);
  }, [isFlagOn]);

  useObserved(
    () => roomStore.demoBoard.error,
    (error) => {
      // Held here so that closing the toast resets the board that failed, even if another has
      // replaced it by then.
      const { demoBoard } = roomStore;
      if (!error) return;
      const text = t(error, { boardName: demoBoard.boardName });
      showErrorToast(text, { toastId: 'board-error', onClose: () => demoBoard.resetError() });
    },
  );
}
