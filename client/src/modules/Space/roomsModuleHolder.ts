import { rootStore } from '../Root/RootStore.ts';
import { RoomsModule } from './RoomsModule.ts';

/** The one `RoomsModule` of the page. It belongs to the space that was open when somebody first asked for it. */
class RoomsModuleHolder {
  private instance: RoomsModule | null = null;

  getInstance(): RoomsModule {
    this.instance ??= createRoomsModule();
    return this.instance;
  }

  dispose() {
    this.instance?.dispose();
    this.instance = null;
  }
}

export const roomsModuleHolder = new RoomsModuleHolder();

function createRoomsModule(): RoomsModule {
  const { metrics, spaceStore, pelQuintApiClient } = rootStore;
  if (!spaceStore.space || !metrics) throw new Error('Rooms info is not available');
  return new RoomsModule({
    spaceId: spaceStore.space.id,
    metrics,
    spaceApi: pelQuintApiClient.space,
    roomApi: pelQuintApiClient.room,
  });
}
