import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useParams } from 'react-router';
import type { PlaybackJoinResult } from '#modules/Api/families/PlaybackEventsApi.ts';
import {
  ChatOpenerTopic,
  ChatPopupTopic,
  listenToWindow,
  postToOpener,
  type WindowMessage,
} from '#modules/Chat/chatWindows.ts';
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
  const openerName = useOpenerCheck(id, eventStore.alias);
  const isOpened = Boolean(openerName);
  useCloseWithOpener(openerName);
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

/**
 * The id or alias of the event, whichever stands in the address of the page that opened the window; empty until that is
 * known. Who comes from elsewhere is led away.
 */
function useOpenerCheck(id: string, alias: string): string {
  const [opener, setOpener] = useState({ id: '', name: '' });
  useEffect(() => {
    if (!id) return;
    const name = [id, alias].find((one) => one && isOpenedFromRoomWindow(one));
    // oxlint-disable-next-line react/set-state-in-effect -- the opener is another window
    if (name) setOpener({ id, name });
    else redirectTo(PRODUCT_SITE_ORIGIN);
  }, [id, alias]);
  return opener.id === id ? opener.name : '';
}

function useMessagesOfOpener(isOpened: boolean) {
  const { eventStore } = useStores();
  const handle = useEffectEvent(({ topic, payload }: WindowMessage) => {
    if (topic === ChatOpenerTopic.chatSetEventJoinInfo) {
      eventStore.setJoinResult(payload as PlaybackJoinResult);
      eventStore.setIsEventJoining(false);
      eventStore.setIsEventJoined(true);
    }
    if (topic === ChatOpenerTopic.chatSetEventSetTime) {
      const { autowebinar } = eventStore;
      autowebinar.setPlayerTime(autowebinar.getOffset(payload as number));
    }
  });
  useEffect(() => {
    const opener = window.opener as Window | null;
    if (isOpened && opener) return listenToWindow(opener, (message) => handle(message));
  }, [isOpened]);
}
