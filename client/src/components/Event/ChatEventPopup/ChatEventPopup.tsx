import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useParams } from 'react-router';
import type { EventJoinResult } from '#modules/Api/families/PlaybackEventsApi.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import {
  ChatOpenerTopic,
  ChatPopupTopic,
  listenToWindow,
  postToOpener,
  type WindowMessage,
} from '#modules/Chat/chatWindows.ts';
import { AutowebinarChatEvent } from '#modules/Event/Autowebinar.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { isOpenedFromRoomWindow } from '#shared/address.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { ChatWithReload } from '../../Chat/ChatWithReload.tsx';
import styles from '../../Room/ChatPopup/ChatPopup.module.css';
import { useCloseWithOpener } from '../../Room/ChatPopup/useCloseWithOpener.ts';
import { useEventData } from '../useEventData.ts';

/** The chat of an event in a window of its own. The page of the event says how the viewer joined and where its player stands. */
export default observer(function ChatEventPopup() {
  const { eventId, eventAlias: alias, playbackId, spaceId } = useParams();
  const { eventStore, spaceStore } = useStores();
  useEventData({ isChatPopup: true, id: eventId ?? playbackId, alias, isPreview: Boolean(playbackId), spaceId });
  const { id, isEventInfoFetched, isTimelineFetched, joinResult } = eventStore;
  const isOpened = useOpenerCheck(id);
  useCloseWithOpener(isOpened ? id : '');
  useMessagesOfOpener(isOpened);

  useEffect(() => {
    if (!isOpened) return;
    const payload = isEventInfoFetched && isTimelineFetched;
    postToOpener({ topic: ChatPopupTopic.chatPopupWindowIsReady, payload });
  }, [isOpened, isEventInfoFetched, isTimelineFetched]);

  if (!joinResult) return null;
  return (
    <main className={`${styles.page} ${styles.square}`}>
      <ChatWithReload isVisible={Boolean(spaceStore.space)} />
    </main>
  );
});

/** Whether a page of this event opened the window. Anybody else is led away. */
function useOpenerCheck(id: string): boolean {
  const [openedFor, setOpenedFor] = useState('');
  useEffect(() => {
    if (!id) return;
    // oxlint-disable-next-line react/set-state-in-effect -- the opener is another window
    if (isOpenedFromRoomWindow(id)) setOpenedFor(id);
    else redirectTo(PRODUCT_SITE_ORIGIN);
  }, [id]);
  return Boolean(id) && openedFor === id;
}

function useMessagesOfOpener(isOpened: boolean) {
  const { eventStore, uiStore } = useStores();
  const handle = useEffectEvent(({ topic, payload }: WindowMessage) => {
    if (topic === ChatOpenerTopic.chatSetEventJoinInfo) {
      eventStore.setJoinResult(payload as EventJoinResult);
      eventStore.setIsEventJoining(false);
      eventStore.setIsEventJoined(true);
    }
    if (topic === ChatOpenerTopic.chatSetEventSetTime && uiStore.isAutowebinarChatReady) {
      eventStore.autowebinar.setIsChatTimeSetted(true);
      eventBus.post(AutowebinarChatEvent.chatSetTimeLine, payload as number);
    }
  });
  useEffect(() => {
    const opener = window.opener as Window | null;
    if (isOpened && opener) return listenToWindow(opener, (message) => handle(message));
  }, [isOpened]);
}
