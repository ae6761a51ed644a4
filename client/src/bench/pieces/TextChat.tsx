/*
 * Shows the chat in a fixed column and prints the names of its events beside it. Once there is a
 * session, the page asks the service for a chat token for the room, and it draws nothing until one
 * arrives. From then on the chat reports through `handleEvent`.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { ChatEventRecord } from '#chat/boundary.ts';
import { chatRoot } from '#chat/models/Root.ts';
import ROZivu from '#chat/ROZivu.tsx';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';

/**
 * Computed once at import, so every render passes the same value.
 */
const hourAgo = new Date(Date.now() - 60 * 60 * 1000).toISOString();

/**
 * The text chat as wide as a side panel, without the client's side of it:
 * `/bench/TextChat?room=<id>&app=<id>&participantName=Anna`. `route` opens another screen than the room's channel.
 */
export default observer(function TextChat() {
  const { isAuthenticated } = useStores().authStore;
  const [userToken, setUserToken] = useState<string>();
  const [events, setEvents] = useState<string[]>([]);
  const roomId = getQueryParam('room') ?? '';
  const appId = getQueryParam('app') ?? '';

  useEffect(() => {
    if (!isAuthenticated) return;
    const displayName = getQueryParam('participantName') ?? 'Anna';
    void pelQuintApiClient.user.getOrCreateRoomChatToken({ roomId, displayName }).then((answer) => {
      // An answer may come without a token; the page then stays empty.
      if ('userToken' in answer) setUserToken(answer.userToken);
    });
  }, [isAuthenticated, roomId]);

  const handleEvent = ({ event, data }: ChatEventRecord) => {
    // Log records end here: those of level `error` go to the console, and none joins the list of
    // events.
    if (event === 'ChatLog') return void (data?.level === 'error' && console.error(data.message, data.meta));
    // Built from the previous list, because several events may arrive before the next render.
    setEvents((heard) => [...heard, event]);
    const route = getQueryParam('route');
    // The route is set only after the chat has reported that it is ready.
    if (event === 'ChatIsReady' && route) chatRoot.ui.setRoute(route);
  };
  if (!userToken) return null;
  return (
    <>
      <div style={{ position: 'fixed', inset: '0 auto 0 0', width: 'min(365px, 100%)' }}>
        <ROZivu
          isVisible
          appId={appId}
          channelId={roomId}
          userToken={userToken}
          onEvent={handleEvent}
          showOpenInPopupButton
          directChatStartDateISOString={hourAgo}
          lang={getQueryParam('lang') === 'ru' ? 'ru' : 'en'}
        />
      </div>
      <output style={{ position: 'fixed', top: 0, left: 400 }}>{events.join(' ')}</output>
    </>
  );
});
