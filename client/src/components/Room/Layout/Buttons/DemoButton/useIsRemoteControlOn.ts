import { useStores } from '../../../../../modules/Root/StoresContext.ts';

/** Whether somebody works on a shared screen of another one. For observing components. */
export function useIsRemoteControlOn(): boolean {
  const { slots } = useStores().roomStore.grid;
  return slots.demo.some((slot) => slot.isPeerSlot() && slot.peer.hasRemoteControlRole);
}
