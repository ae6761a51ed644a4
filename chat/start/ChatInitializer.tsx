/*
 * Mounting starts the connection, unmounting ends it, and the watch over polls begins only after
 * the first load. Readiness is never taken back: when the line drops, the loading status replaces
 * the chat, which returns as soon as the socket is up.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { ChatLoading } from './ChatLoading.tsx';
import { useChatRoot } from '../models/Root.ts';
import { connectChat, syncPollsOnSight } from './connectChat.ts';

/** Shows the chat once its realtime connection is up and its first channel is loaded. */
export const ChatInitializer = observer(({ children }: { children: ReactNode }) => {
  const root = useChatRoot();
  const [isReady, setIsReady] = useState(false);

  useEffect(() => connectChat(root, () => setIsReady(true)), [root]);
  useEffect(() => (isReady ? syncPollsOnSight(root) : undefined), [root, isReady]);

  const key = getLoadingStatusKey(root.socket.isSocketConnected, isReady);
  return key ? <ChatLoading textKey={key} /> : children;
});

function getLoadingStatusKey(isConnected: boolean, isReady: boolean) {
  // Comes first, so a lost connection shows even when the chat was ready before.
  if (!isConnected) return 'loadingSocket';
  return isReady ? undefined : 'loadingInitial';
}
