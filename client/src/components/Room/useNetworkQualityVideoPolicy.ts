import { useEffect } from 'react';
import { ReceivedVideoRestrictions } from '#modules/NetworkQuality/ReceivedVideoRestrictions.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** On a weak network the call goes on with smaller pictures of the others, or without. */
export function useNetworkQualityVideoPolicy() {
  const { networkQualityStore, roomStore, uiStore } = useStores();
  useEffect(() => {
    const restrictions = new ReceivedVideoRestrictions({ networkQualityStore, roomStore, uiStore });
    return () => restrictions.dispose();
  }, [networkQualityStore, roomStore, uiStore]);
}
