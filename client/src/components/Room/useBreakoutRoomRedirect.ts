import { reaction } from 'mobx';
import { useEffect, useEffectEvent, useState } from 'react';
import { t } from '#locales/i18n.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { BreakoutRoomsLocalStorage } from '#modules/Breakout/BreakoutRoomsLocalStorage.ts';
import type { BreakoutRoomsStore } from '#modules/Breakout/BreakoutRoomsStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { getRoomUrl } from '#shared/address.ts';
import { RejoinReason } from '#shared/rooms.ts';
import { SidePanelContent } from '#shared/ui.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { showErrorToast, showWarningToast } from '#ui-kit/toasts.tsx';

/** Sends whoever opens the main room during a breakout session back to their breakout room, and tells of moves. */
export function useBreakoutRoomRedirect() {
  useBreakoutRoomsStore();
  useMoveNotices();
  return { shouldRedirectToBreakoutRoom: useReturnToBreakoutRoom() !== null };
}

/** The alias of the room to go to; null when the person stays. */
function useReturnToBreakoutRoom(): string | null {
  const { roomStore } = useStores();
  const { id, isRoomInfoLoaded } = roomStore;
  const [target, setTarget] = useState<string | null>(null);

  useEffect(() => {
    if (!id) return;
    const storage = new BreakoutRoomsLocalStorage();
    const parentRoomId = storage.getParentRoomId();
    // Forgotten in any case: it counts for the first room that opens.
    const room = storage.getAndForget('breakoutRoom');
    // oxlint-disable-next-line react/set-state-in-effect -- reading the entry removes it
    setTarget(parentRoomId === id ? (room?.alias ?? null) : null);
  }, [id]);

  /** When the service does not tell, the person stays in the main room. */
  const isSessionStartedFor = async (alias: string) => {
    const { spaceId, accessLinks } = roomStore;
    if (!spaceId || !id || roomStore.roomAlias === alias) return false;
    try {
      const { room } = await pelQuintApiClient.room.getRoomById(
        spaceId,
        id,
        accessLinks.getAccessLinkId({ roomId: id }),
      );
      return room?.breakoutRooms.session?.status === 'started';
    } catch (error) {
      logger.warn('Breakout rooms: failed to look for a running session', { case: 'useBreakoutRoomRedirect', error });
      return false;
    }
  };

  const follow = useEffectEvent(async (alias: string) => {
    if (await isSessionStartedFor(alias)) redirectTo(getRoomUrl(alias));
    else setTarget(null);
  });
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- the service answers first
    if (isRoomInfoLoaded && target) void follow(target);
  }, [isRoomInfoLoaded, target]);

  return target;
}

/** Everybody follows the session as long as the page is open, and hears of failures also with the panel closed. */
function useBreakoutRoomsStore() {
  useEffect(() => {
    const store = breakoutRoomsStore.getInstance();
    const stopTelling = reaction(
      () => store.error,
      (error) => {
        if (!error) return;
        showErrorToast(t(error));
        store.resetError();
      },
      { name: 'BreakoutRooms error' },
    );
    return () => {
      stopTelling();
      breakoutRoomsStore.dispose();
    };
  }, []);
}

function useMoveNotices() {
  const { participantStore, paymentStore, roomStore, uiStore } = useStores();
  const openPanel = (moves: BreakoutRoomsStore) => {
    if (moves.shouldOpenBreakoutRoomsPanel()) {
      uiStore.setSidePanelContent(SidePanelContent.USERS);
      uiStore.setBreakoutRoomsOpen(true);
      return;
    }
    const hasChat = roomStore.isChatAllowed && Boolean(paymentStore.currentPlan?.features.chat);
    const isWanted = !participantStore.isMobile && !uiStore.isChatPanelVisible;
    if (hasChat && isWanted) uiStore.toggleChatPanel();
  };

  const tell = useEffectEvent(() => {
    const moves = breakoutRoomsStore.getInstance();
    moves.syncRoom();
    openPanel(moves);
    const notice = noticeOf(moves);
    if (notice) showWarningToast(t(notice, { roomName: roomStore.name }));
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

function noticeOf(moves: BreakoutRoomsStore) {
  if (moves.isMovedToBreakoutRoomBySessionStart()) return 'breakoutRooms.moved';
  if (moves.isReturnedToParentRoomBySessionEnd()) return 'breakoutRooms.returned';
  const isOwnDoing = moves.isReturnedByUser() || moves.isMovedAsModerator();
  return !isOwnDoing && moves.isInBreakoutRoom() ? 'breakoutRooms.moved' : null;
}
