/*
 * Keeps one store of each of three classes for the space that is open, built on first use with the
 * api families of the root store. The space id is compared at every getInstance call, so callers
 * should ask again rather than hold on to a store when the space may have changed.
 */
import type { AssetsApi } from '../Api/families/AssetsApi.ts';
import type { PlaybackEventsApi } from '../Api/families/PlaybackEventsApi.ts';
import type { PlaybacksApi } from '../Api/families/PlaybacksApi.ts';
import type { SpaceAnalyticsApi } from '../Api/families/SpaceAnalyticsApi.ts';
import { rootStore } from '../Root/RootStore.ts';
import { PlaybackEditorStore } from './PlaybackEditorStore.ts';
import { PlaybackSessionsStore } from './PlaybackSessionsStore.ts';
import { PlaybacksModule } from './PlaybacksModule.ts';

/**
 * A store has to expose the params it was built with, since their spaceId tells whether it still
 * fits.
 */
interface StoreOfSpace {
  readonly params: { readonly spaceId: string };
  dispose(): void;
}

interface SpaceParams {
  spaceId: string;
  playbacksApi: PlaybacksApi;
  playbackEventsApi: PlaybackEventsApi;
  assetsApi: AssetsApi;
  analyticsApi: SpaceAnalyticsApi;
}

/** The one store of its kind on the page. It belongs to the space that is open: another space gets another one. */
class PlaybacksHolder<Store extends StoreOfSpace> {
  private instance: Store | null = null;

  constructor(private readonly Store: new (params: SpaceParams) => Store) {}

  getInstance(): Store {
    const { spaceStore, pelQuintApiClient } = rootStore;
    if (!spaceStore.space) throw new Error('Playbacks info not available');
    const { id: spaceId } = spaceStore.space;
    // Also true when there is no store yet, as undefined differs from an id.
    if (this.instance?.params.spaceId !== spaceId) {
      this.instance = new this.Store({
        spaceId,
        playbacksApi: pelQuintApiClient.playbacks,
        playbackEventsApi: pelQuintApiClient.playbackEvents,
        assetsApi: pelQuintApiClient.assets,
        analyticsApi: pelQuintApiClient.analytics,
      });
    }
    return this.instance;
  }

  dispose() {
    this.instance?.dispose();
    this.instance = null;
  }
}

/**
 * Only the holders are made on import; a store needs an open space and waits for getInstance.
 */
export const playbacksHolder = new PlaybacksHolder(PlaybacksModule);
export const playbackEditorHolder = new PlaybacksHolder(PlaybackEditorStore);
export const playbackSessionsHolder = new PlaybacksHolder(PlaybackSessionsStore);
