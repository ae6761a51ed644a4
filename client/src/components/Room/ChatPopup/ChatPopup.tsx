/*
 * Opens the chat of a room in a separate window that depends on the page that opened it. An effect
 * checks the opener, waits for the sign-in, prepares the room and loads its active call, and a
 * loader shows until that is done. Meanwhile one hook closes the window when the opener leaves the
 * room, and another passes on the direct talks that begin there.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { ChatEvent, type DirectChatNews, HostBusEvent } from '#chat/boundary.ts';
import { useVenue } from '#hooks/useVenue.ts';
import { ChatOpenerTopic, listenToWindow } from '#modules/Chat/chatWindows.ts';
import { hostEventBus } from '#modules/Chat/hostEventBus.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { roomVenue } from '#modules/Ui/venue.ts';
import { isOpenedFromRoomWindow } from '#shared/address.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { ChatWithReload } from '../../Chat/ChatWithReload.tsx';
import styles from './ChatPopup.module.css';
import { useCloseWithOpener } from './useCloseWithOpener.ts';

/** The chat of a room in a window of its own, beside the page of the room. */
export default observer(function ChatPopup() {
  const { roomAlias = '', username } = useParams();
  const { authStore, roomStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  const [isReady, setReady] = useState(false);
  useVenue(roomVenue);
  useCloseWithOpener(roomAlias);
  useTalksOfOpener();

  useEffect(() => {
    // Comes before the check of the sign-in, so a window opened in another way is led off whether
    // or not the person is signed in.
    if (!isOpenedFromRoomWindow(roomAlias)) {
      redirectTo(PRODUCT_SITE_ORIGIN);
      return;
    }
    // No dead end: the effect runs again when isAuthenticated changes.
    if (!isAuthenticated) return;
    const enter = async () => {
      await roomStore.prepareToJoinCall(roomAlias);
      // The chat lists the direct conversations since the call began.
      await roomStore.calls.fetchActiveCallData();
      uiStore.setIsChatPopupView();
      // Set last, so that the chat does not mount before the room and its call are loaded.
      setReady(true);
    };
    void enter();
  }, [isAuthenticated, roomAlias, roomStore, uiStore]);

  // Being ready is not enough: if the preparation left the store without a space, the loader
  // stays.
  const isOpen = isReady && Boolean(roomStore.spaceId);
  return (
    <main className={`${styles.page} ${isOpen ? '' : styles.loading}`}>
      {isOpen ? <ChatWithReload isVisible username={username} /> : <Loader centered size={48} />}
    </main>
  );
});

/** A talk of two that somebody begins on the page opens here. */
function useTalksOfOpener() {
  const { chat } = useStores().roomStore;
  useEffect(() => {
    // Null when no other window opened this one; then there is nobody to listen to.
    const opener = window.opener as Window | null;
    if (!opener) return;
    return listenToWindow(opener, ({ topic, payload }) => {
      // The payload is read as news of a direct chat only after the topic has been compared, since
      // the cast below checks nothing.
      if (topic !== ChatOpenerTopic.chatDirectChat) return;
      const news = payload as DirectChatNews;
      hostEventBus.emit(HostBusEvent.DirectChat, news);
      // A refusal goes two ways: on the bus like the other news, and to the chat store as a failed
      // direct chat.
      if (news.state === 'refused') chat.handleChatEvent({ event: ChatEvent.DirectChatFailed });
    });
  }, [chat]);
}
