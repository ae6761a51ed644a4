import { when } from 'mobx';
import { useEffect, useEffectEvent, useState } from 'react';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import type { SpaceRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import {
  type CallLimitStamp,
  getCallLimitStamp,
  isCallLimitStampActive,
  RE_ENTRY_WAIT_MS,
  removeCallLimitStamp,
} from '../Room/leaving/callLimitStamp.ts';

export interface ReEntryRestriction {
  /** 0 when the person may enter. */
  timeToWaitMs: number;
  spaceId?: string;
  isOwner: boolean;
  spaceRole?: SpaceRole;
}

/**
 * How long the person must still wait before entering a room whose free call ended by the time limit; null while that is
 * being found out. The page decides once: what the room leaves behind later is for the next visit.
 */
export function useReEntryRestriction(roomAlias: string): ReEntryRestriction | null {
  const { spaceStore } = useStores();
  const [{ alias, stamp }] = useState(() => ({ alias: roomAlias, stamp: getCallLimitStamp(roomAlias) }));
  const [timeToWaitMs, setTimeToWait] = useState(() => (isCallLimitStampActive(stamp, roomAlias) ? null : 0));
  const findWait = useEffectEvent(useWaitSearch());
  useEffect(() => {
    if (!stamp) return;
    void findWait(stamp, alias).then((milliseconds) => {
      if (!milliseconds) removeCallLimitStamp(alias);
      setTimeToWait(milliseconds);
    });
  }, [alias, stamp]);

  if (timeToWaitMs === null) return null;
  const { isSpaceOwner: isOwner, space } = spaceStore;
  return { timeToWaitMs, spaceId: stamp?.spaceId, isOwner, spaceRole: space?.roleInSpace as SpaceRole | undefined };
}

/** The limit holds while the room's space is on the free plan. Those with a better plan of their own need not wait. */
function useWaitSearch() {
  const { authStore, paymentStore, spaceStore, userStore } = useStores();
  return async (stamp: CallLimitStamp, roomAlias: string): Promise<number> => {
    const { spaceId, endedAt } = stamp;
    const { freePlanAlias } = getBrandConfig();
    if (!spaceId || !isCallLimitStampActive(stamp, roomAlias)) return 0;
    await featureFlags.waitForInit();
    if (!featureFlags.isOn('vq45MinutesLimitReEntryRestriction')) return 0;
    // A plan of their own comes with the profile. Guests have none.
    await when(() => authStore.isTokenFetched && (!authStore.isUser || userStore.isUserInfoFetched));
    if (userStore.planAlias && userStore.planAlias !== freePlanAlias) return 0;

    void paymentStore.setCurrentPlanBySpace(spaceId);
    await spaceStore.loadSpaceInfo(spaceId);
    const { space } = spaceStore;
    const mustWait = space?.id === spaceId && space.planAlias === freePlanAlias;
    return mustWait ? Math.max(0, endedAt + RE_ENTRY_WAIT_MS - Date.now()) : 0;
  };
}
