import { Holder } from '../Root/Holder.ts';
import { rootStore } from '../Root/RootStore.ts';
import { RoomsModule } from './RoomsModule.ts';

/** Belongs to the space that was open when somebody first asked for it. */
export const roomsModuleHolder = new Holder(() => {
  const { metrics, spaceStore, pelQuintApiClient } = rootStore;
  if (!spaceStore.space || !metrics) throw new Error('Rooms info is not available');
  return new RoomsModule({
    spaceId: spaceStore.space.id,
    metrics,
    spaceApi: pelQuintApiClient.space,
    roomApi: pelQuintApiClient.room,
  });
});
