/*
 * Builds the props of the button that puts a webinar participant on screen or takes them off. Its
 * state comes from the peer's `isOutOfScreen` mark and the room's limit, and a press sends the
 * opposite of that mark to the moderation of the call. Beside this, an effect logs the visible
 * peers whenever the page of the grid changes during a webinar.
 */
import { reaction } from 'mobx';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Whether the viewers of a webinar see a participant, as a button. For components that observe. */
export function useScreenButtonBag(peer: Peer) {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const { isWebinar, usersPeerOnScreenInWebinarReachedLimit: isFull } = roomStore;
  const isModerator = roomStore.myPeer?.isModerator ?? false;
  const isOutOfScreen = Boolean(peer.appData.isOutOfScreen);
  // The limit blocks only those who would be added. With a full screen, a participant already on
  // it can still be taken off, which frees a place.
  const isReachedLimit = isOutOfScreen && isFull;

  // As an effect event it reads the latest values when it is called, so they need not be
  // dependencies that would set up the reaction again.
  const report = useEffectEvent((visiblePeers: (string | undefined)[]) =>
    logger.debug('webinar visible users peer names', {
      case: 'useScreenButtonBag',
      visiblePeers,
      peerId: peer.peerId,
      isReachedLimit,
      isOutOfScreen,
      isFull,
      hasCameraPermission: peer.hasCameraPermission,
      isModerator,
      isMe: peer.isMe,
    }),
  );
  useEffect(() => {
    if (!isWebinar) return;
    const { slots } = roomStore.grid;
    // The returned disposer is the cleanup of the effect. The reaction reports changes only, not
    // the page found at the start.
    return reaction(
      () => slots.pagination.page.allSlots,
      (visible) => report(visible.map((slot) => (slot.isPeerSlot() ? slot.peer.peerId : undefined))),
    );
  }, [roomStore, isWebinar]);

  return {
    tooltip: t(getScreenButtonTooltip({ isReachedLimit, isOutOfScreen })),
    isVisible: isWebinar && (isModerator || peer.isSpeaker),
    isDisabled: (!isModerator && !peer.isMe) || isReachedLimit,
    isOutOfScreen,
    onScreenShare: async () => {
      // The mark is read again at the press, not taken from the render. Without a call nothing is
      // sent.
      await roomStore.roomCall?.moderation.setIsPeerOutOfScreen(peer, !peer.appData.isOutOfScreen);
    },
  };
}

export function getScreenButtonTooltip(state: { isReachedLimit: boolean; isOutOfScreen: boolean }) {
  if (state.isReachedLimit) return 'moderator.peerOnScreenInWebinarReachedLimit';
  return state.isOutOfScreen ? 'moderator.setOnScreen' : 'moderator.setOutOfScreen';
}
