/*
 * Gets what the chat needs to enter a room and then mounts it alone, over the full height of the
 * window. Once the session is authenticated, an effect asks for the room's join data and then for
 * a user's chat token, as the second request needs the room's id.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { ROZivuProps } from '#chat/boundary.ts';
import ROZivu from '#chat/ROZivu.tsx';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';

/**
 * Made once, outside the component, so that each render passes the same array.
 */
const insideLinks = ['^https://inside\\.example/'];

/** The chat of a room, with nothing around it: `/bench/Chat?room=demo&name=Anna&lang=ru`. */
export default observer(function Chat() {
  const { authStore, rootStore } = useStores();
  const { isAuthenticated } = authStore;
  // Empty until both requests are through; the chat is not mounted before that.
  const [place, setPlace] = useState<ROZivuProps>();

  useEffect(() => {
    if (!isAuthenticated) return;
    // An effect may return only a cleanup function, so the async work has a function of its own.
    const enter = async () => {
      const { data } = await rootStore.pelQuintApiClient.room.getRoomJoinData(getQueryParam('room') ?? 'demo');
      const { room, chatToken: appId } = data!;
      const displayName = getQueryParam('name') ?? 'Anna';
      const token = await rootStore.pelQuintApiClient.user.getOrCreateRoomChatToken({ roomId: room.id, displayName });
      // An answer without a `userToken` leaves the page empty.
      if ('userToken' in token) setPlace({ appId, channelId: room.id, userToken: token.userToken });
    };
    void enter();
  }, [isAuthenticated, rootStore]);

  return (
    <div style={{ height: '100dvh' }}>
      {place && (
        <ROZivu
          {...place}
          isVisible
          apiUrl={`${location.origin}/v1/chat`}
          lang={getQueryParam('lang') === 'ru' ? 'ru' : 'en'}
          showOpenInPopupButton
          excludedLinkPatterns={insideLinks}
          chatVisualState="expand"
          // For checks, which read here what the client would hear.
          onEvent={({ event, data }) => console.info(event, JSON.stringify(data))}
        />
      )}
    </div>
  );
});
