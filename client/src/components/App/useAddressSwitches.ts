import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { getLocalStorageItem } from '#shared/storage.ts';

/** What pages that embed this one switch by its address, in any letter case. Nothing switches back. */
export function useAddressSwitches() {
  const { participantStore, roomStore } = useStores();
  useEffect(() => {
    const query = new URLSearchParams(location.search.toLowerCase());
    if (query.get('drone')) participantStore.setIsDrone(true);
    if (query.get('nochat')) participantStore.setIsNoChat(true);
    if (query.has('noclose')) participantStore.setIsNoClose(true);
    if (query.has('noapp') || getLocalStorageItem('noapp')) participantStore.setIsNoApp(true);
    roomStore.setIsIframe(isIframe());
  }, [participantStore, roomStore]);
}
