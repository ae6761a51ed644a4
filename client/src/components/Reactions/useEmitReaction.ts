import { useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { RootStore } from '#modules/Root/RootStore.ts';
import { throttle } from '#shared/timing.ts';
import type { ReactionType } from '#shared/ui.ts';

/** The action that sends a reaction, and how many people have sent it. For components that observe. */
export function useEmitReaction(reactionType: ReactionType): [send: () => void, count: number] {
  const { rootStore, uiStore } = useStores();
  const [send] = useState(() => throttle(() => sendReaction(rootStore, reactionType), 300));
  return [send, uiStore.reactionsCounter[reactionType]];
}

/** Shown here at once; the others see it when the service has passed it on. Viewers of an event keep theirs to themselves. */
function sendReaction(
  { eventStore, metrics, participantStore, pelQuintApiClient, roomStore, uiStore }: RootStore,
  reactionType: ReactionType,
) {
  const { event, joinResult } = eventStore;
  const roomId = roomStore.id ?? event?.id;
  const spaceId = roomStore.spaceId ?? event?.spaceId;
  const roomAlias = roomStore.roomAlias ?? joinResult?.id;
  if (!roomId || !spaceId) return;
  if (roomAlias) metrics.trackReaction({ roomAlias, reactionType });
  const peerId = participantStore.client.id ?? '';
  uiStore.setLatestReaction({ reactionType, peerId });
  if (!event?.id) void pelQuintApiClient.room.emitReaction(spaceId, roomId, reactionType, peerId);
}
