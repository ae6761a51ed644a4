import { get as readDatabase, update as updateDatabase } from 'idb-keyval';
import { action, computed, observable, runInAction, toJS } from 'mobx';
import { isAnyEffectSet } from '#media-client/effectsKit.ts';
import { RoomRole } from '#shared/roles.ts';
import {
  getLocalStorageItem,
  getSessionStorageItem,
  removeLocalStorageItem,
  setLocalStorageItem,
  setSessionStorageItem,
} from '#shared/storage.ts';
import { DEFAULT_GRID_VIEW_SETTINGS, type GridViewSetting } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import type { UserStore } from './UserStore.ts';

const STORAGE_KEY = 'zk-user-settings';

export type GridViewSyncableSettings = Partial<Record<GridViewSetting, boolean>>;

interface GridViewOfUser {
  syncableSettings?: GridViewSyncableSettings;
  videoFitOption?: string;
}

interface SettingsRecord {
  theme?: string;
  effects?: Record<string, unknown>;
  storedEffects?: Record<string, unknown>;
  /** Newest first. */
  backgroundBlurImages?: string[];
  backgroundBlurVideos?: string[];
  gridViewSettings?: Record<string, GridViewOfUser>;
  autoPiP?: boolean;
  isDenoiserEnabled?: boolean;
}

/** A change of the record, held as what it does, so that it can be done again to a record that arrives later. */
type Change = (record: SettingsRecord) => void;

/**
 * The participant's preferences in this browser. They live in the browser's database, where it has one, else in local
 * storage; the colours for backgrounds live as long as the tab.
 */
export class UserSettings {
  @observable accessor settings: SettingsRecord = readLocalCopy();
  @observable accessor sessionSettings = readSession();

  /** Changes made before the stored record was read: they are done to that record too, then it is saved. */
  private pendingChanges: Change[] = [];
  private isLoaded = false;
  private loading: Promise<void> | undefined;
  private readonly userStore: Pick<UserStore, 'id'>;

  constructor({ userStore }: { userStore: Pick<UserStore, 'id'> }) {
    this.userStore = userStore;
  }

  @computed get theme() {
    return this.settings.theme ?? null;
  }
  @computed get effects() {
    return this.settings.effects ?? null;
  }
  @computed get storedEffects() {
    return this.settings.storedEffects ?? null;
  }
  @computed get hasEffects() {
    return isAnyEffectSet(this.settings.effects);
  }
  @computed get backgroundBlurImages() {
    return this.settings.backgroundBlurImages;
  }
  @computed get backgroundBlurVideos() {
    return this.settings.backgroundBlurVideos;
  }
  @computed get backgroundBlurColors() {
    return this.sessionSettings.backgroundBlurColors;
  }
  @computed get gridViewSyncableSettings(): GridViewSyncableSettings {
    return this.settings.gridViewSettings?.[this.gridViewKey]?.syncableSettings ?? DEFAULT_GRID_VIEW_SETTINGS;
  }
  @computed get gridViewVideoFitOption() {
    return this.settings.gridViewSettings?.[this.gridViewKey]?.videoFitOption;
  }
  @computed get autoPiP() {
    return this.settings.autoPiP ?? true;
  }
  @computed get isDenoiserEnabled() {
    return this.settings.isDenoiserEnabled;
  }

  get canAccessIndexedDB() {
    try {
      return Boolean(globalThis.indexedDB);
    } catch {
      // Some browsers refuse even to name it where storage is off.
      return false;
    }
  }

  /** Reads the stored record again. Calls at the same time share one reading. */
  load(): Promise<void> {
    this.isLoaded = false;
    return (this.loading ??= this.read().finally(() => (this.loading = undefined)));
  }

  /** Reads the stored record unless somebody has done so. */
  async whenLoaded() {
    if (!this.isLoaded) await this.load();
  }

  private async read() {
    if (!this.canAccessIndexedDB) logger.debug('Cant access indexDB', { case: 'UserSettings::load' });

    try {
      runInAction(() => (this.sessionSettings = readSession()));
      const stored = this.canAccessIndexedDB ? asRecord<SettingsRecord>(await readDatabase(STORAGE_KEY)) : undefined;
      if (!stored) {
        logger.debug('indexedDbSettings not loaded from indexDB', { case: 'UserSettings::load::get' });
      }

      runInAction(() => {
        this.settings = withLocalCopy(stored);
        this.isLoaded = true;
        if (!this.pendingChanges.length) return;
        for (const change of this.pendingChanges) change(this.settings);
        void this.setLocalStorageValue(...this.pendingChanges);
        this.pendingChanges = [];
      });
    } catch (error) {
      logger.error('UserSettings: Failed to load user settings', { error, case: 'UserSettings::load' });
    }
  }

  setTheme(theme: string) {
    this.change((record) => (record.theme = theme));
  }

  setEffects(effects: Record<string, unknown>) {
    this.change((record) => (record.effects = effects));
  }

  setStoredEffects(effects: Record<string, unknown>) {
    this.change((record) => (record.storedEffects = effects));
  }

  setBackgroundBlurImages(images: string[]) {
    const editList = differenceOf(this.backgroundBlurImages, images);
    this.change((record) => (record.backgroundBlurImages = editList(record.backgroundBlurImages)));
  }

  setBackgroundBlurVideos(videos: string[]) {
    const editList = differenceOf(this.backgroundBlurVideos, videos);
    this.change((record) => (record.backgroundBlurVideos = editList(record.backgroundBlurVideos)));
  }

  setGridViewSyncableSettings(syncableSettings: GridViewSyncableSettings) {
    this.changeGridView({ syncableSettings });
  }

  setGridViewVideoFitOption(videoFitOption: string) {
    this.changeGridView({ videoFitOption });
  }

  setAutoPip(autoPiP: boolean) {
    this.change((record) => (record.autoPiP = autoPiP));
  }

  setDenoiserEnabled(isEnabled: boolean) {
    this.change((record) => (record.isDenoiserEnabled = isEnabled));
  }

  /** For the next person in this browser: the pictures and videos that this page knows of. Settles when it is stored. */
  async forgetOwnBackgrounds() {
    const own: unknown[] = [this.settings.backgroundBlurImages, this.settings.backgroundBlurVideos].flat();
    await this.setLocalStorageValue((record) => {
      for (const effects of [record.effects, record.storedEffects]) {
        if (own.includes(effects?.background)) delete effects?.background;
      }
      for (const list of ['backgroundBlurImages', 'backgroundBlurVideos'] as const) {
        record[list] = record[list]?.filter((file) => !own.includes(file));
      }
    });
    // The older copy holds some of them too, and nothing else that is not in the record by now.
    if (this.canAccessIndexedDB) removeLocalStorageItem(STORAGE_KEY);
    await this.load();
  }

  @action setBackgroundBlurColors(colors: string[]) {
    this.sessionSettings.backgroundBlurColors = colors;
    setSessionStorageItem(STORAGE_KEY, toJS(this.sessionSettings));
  }

  private get gridViewKey() {
    return this.userStore.id || RoomRole.Guest;
  }

  private changeGridView(fields: GridViewOfUser) {
    const key = this.gridViewKey;
    this.change((record) => {
      record.gridViewSettings = { ...record.gridViewSettings, [key]: { ...record.gridViewSettings?.[key], ...fields } };
    });
  }

  @action private change(change: Change) {
    change(this.settings);
    if (this.isLoaded || !this.canAccessIndexedDB) {
      void this.setLocalStorageValue(change);
      return;
    }
    this.pendingChanges.push(change);
    // Nothing may be written before the stored record is known.
    void this.load();
  }

  /** Changes what is stored by now: another tab may have changed it since this page read it. */
  private async setLocalStorageValue(...changes: Change[]) {
    const update = (stored?: unknown) => {
      // What a change brings may be observable, which the database can't keep.
      const record = observable(withLocalCopy(asRecord(stored)));
      runInAction(() => changes.forEach((change) => change(record)));
      return toJS(record);
    };
    if (!this.canAccessIndexedDB) {
      logger.debug('Cant access indexDB', { case: 'setLocalStorageValue' });
      setLocalStorageItem(STORAGE_KEY, update());
      return;
    }
    try {
      await updateDatabase(STORAGE_KEY, update);
    } catch (error) {
      logger.error('UserSettings: Failed to store user settings', { error, case: 'setLocalStorageValue' });
    }
  }
}

function readLocalCopy(): SettingsRecord {
  return asRecord<SettingsRecord>(getLocalStorageItem(STORAGE_KEY)) ?? {};
}

function readSession(): { backgroundBlurColors?: string[] } {
  return asRecord<{ backgroundBlurColors?: string[] }>(getSessionStorageItem(STORAGE_KEY)) ?? {};
}

/** Anything else in a storage is no settings of ours. */
function asRecord<Fields extends object>(value: unknown): Fields | undefined {
  return value && typeof value === 'object' && !Array.isArray(value) ? (value as Fields) : undefined;
}

/** Older versions kept the pictures in local storage; those not yet in the database go behind its own. */
function withLocalCopy(stored?: SettingsRecord): SettingsRecord {
  const localCopy = readLocalCopy();
  if (!stored) return localCopy;
  if (!localCopy.backgroundBlurImages) return stored;
  return {
    ...stored,
    backgroundBlurImages: [...new Set([...(stored.backgroundBlurImages ?? []), ...localCopy.backgroundBlurImages])],
  };
}

/** What was added to a list and taken from it, to be done to another version of the list. */
function differenceOf(before: readonly string[] = [], after: readonly string[]) {
  const added = after.filter((item) => !before.includes(item));
  const removed = before.filter((item) => !after.includes(item));
  return (list: readonly string[] = []) => {
    const isSameList = list.length === before.length && list.every((item, index) => item === before[index]);
    if (isSameList) return [...after];
    return [...added, ...list.filter((item) => !removed.includes(item) && !added.includes(item))];
  };
}
