import { rootStore } from '../Root/RootStore.ts';
import { RoomRecordsStore } from './RoomRecordsStore.ts';

/** The one `RoomRecordsStore` of the page. */
class RoomRecordsStoreHolder {
  private instance: RoomRecordsStore | null = null;

  getInstance(): RoomRecordsStore {
    const { pelQuintApiClient, metrics } = rootStore;
    this.instance ??= new RoomRecordsStore(pelQuintApiClient.room, pelQuintApiClient.record, metrics);
    return this.instance;
  }

  /** The next who asks gets a fresh one. */
  dispose() {
    this.instance = null;
  }
}

export const roomRecordsStoreHolder = new RoomRecordsStoreHolder();
