/*
 * Gives Holder a factory that reads the root store only when it runs, then builds
 * RoomRecordsStore.
 */
import { Holder } from '../Root/Holder.ts';
import { rootStore } from '../Root/RootStore.ts';
import { RoomRecordsStore } from './RoomRecordsStore.ts';

export const roomRecordsStoreHolder = new Holder(() => {
  const { pelQuintApiClient, metrics } = rootStore;
  return new RoomRecordsStore(pelQuintApiClient.room, pelQuintApiClient.record, metrics);
});
