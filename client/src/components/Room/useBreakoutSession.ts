import { reaction } from 'mobx';
import { useEffect, useEffectEvent } from 'react';
import { t } from '#locales/i18n.ts';
import type { BreakoutMoves } from '#modules/Breakout/BreakoutMoves.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RejoinReason } from '#shared/rooms.ts';
import { SidePanelContent } from '#shared/ui.ts';
import { dismissToast, showWarningToast } from '#ui-kit/toasts.tsx';

/** Takes the person along with a breakout session, and tells of moves. */
export function useBreakoutSession() {
  useBreakoutRoomsStore();
  useMoveNotices();
}

/** Everybody follows the session as long as the page is open, also with the panel closed. */
function useBreakoutRoomsStore() {
  useEffect(() => {
    breakoutRoomsStore.getInstance();
    return () => breakoutRoomsStore.dispose();
  }, []);
}

const MOVE_NOTICE = 'breakout-move';

function useMoveNotices() {
  const { participantStore, paymentStore, roomStore, uiStore } = useStores();
  const openPanel = (moves: BreakoutMoves) => {
    // There it would lie over the call, and has no groups to show.
    if (participantStore.isMobile) return;
    if (moves.shouldOpenBreakoutRoomsPanel()) {
      uiStore.setSidePanelContent(SidePanelContent.USERS);
      uiStore.setBreakoutRoomsOpen(true);
      return;
    }
    const hasChat = roomStore.isChatAllowed && Boolean(paymentStore.currentPlan?.features.chat);
    if (hasChat && !uiStore.isCompactWidth && !uiStore.isChatPanelVisible) uiStore.toggleChatPanel();
  };

  const tell = useEffectEvent(() => {
    const { moves } = breakoutRoomsStore.getInstance();
    moves.syncRoom();
    openPanel(moves);
    const notice = noticeOf(moves);
    // Behind another tab no notice fades away: who comes back would read of all moves, one after the other.
    dismissToast(MOVE_NOTICE);
    if (notice) showWarningToast(t(notice, { roomName: uiStore.htmlTitle }), { toastId: MOVE_NOTICE });
    roomStore.roomCall?.resetReJoinReason();
    moves.resetMoveReason();
  });

  useEffect(
    () =>
      reaction(
        () => roomStore.isRoomReJoined && roomStore.roomCall?.reJoinReason === RejoinReason.Move,
        (isMoved) => isMoved && tell(),
        { name: 'BreakoutRoom move' },
      ),
    [roomStore],
  );
}

function noticeOf(moves: BreakoutMoves) {
  if (moves.isMovedToBreakoutRoomBySessionStart()) return 'breakoutRooms.moved';
  if (moves.isReturnedToParentRoomBySessionEnd()) return 'breakoutRooms.returned';
  const isOwnDoing = moves.isReturnedByUser() || moves.isMovedAsModerator();
  return !isOwnDoing && moves.isInBreakoutRoom() ? 'breakoutRooms.moved' : null;
}
