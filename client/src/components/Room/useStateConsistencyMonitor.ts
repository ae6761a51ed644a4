import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { StateConsistencyMonitor } from '#modules/RoomCall/StateConsistencyMonitor.ts';

/** Sees to it that everybody in the call is seen and heard. */
export function useStateConsistencyMonitor() {
  const { participantStore, roomStore, uiStore } = useStores();
  useEffect(() => {
    const { client } = participantStore;
    const monitor = new StateConsistencyMonitor({ roomStore, grid: roomStore.grid, client, uiStore });
    monitor.startMonitoring();
    return () => monitor.stopMonitoring();
  }, [participantStore, roomStore, uiStore]);
}
