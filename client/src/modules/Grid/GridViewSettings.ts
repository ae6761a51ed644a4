import { action, computed, observable, observableRef, reaction, runInAction } from 'mobx';
import type { ApiErrorDetails } from '../Api/apiErrors.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { GridViewSettingItem, ViewSettingsMeta } from '../OutsideData/activeCall.ts';
import { VideoFitOption } from '../Peers/videoLayerSelector.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { CONFERENCE_ONLY_GRID_VIEW_SETTINGS, GridViewSetting, GridViewSettingAudience } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import type { MenuSettings } from '../Ui/UiGridViewMenu.ts';
import type { GridParticipant, GridRoom } from './gridParams.ts';

/**
 * How this person sees the grid. While moderators impose theirs on everybody ("auto sync") the settings come from the
 * call, otherwise from what the person saved in this browser. Until the call is known all of them are off.
 */
export class GridViewSettings implements MenuSettings {
  readonly settings = observable.map<GridViewSetting, GridViewSettingItem>(undefined, { deep: false });
  @observableRef accessor error: GridViewError | null = null;
  /** The settings are being sent. */
  @observable accessor isBusy = false;
  /** They were sent, and the service has not announced them yet. */
  @observable accessor isSyncInProgress = false;
  /** Who imposed their grid last, as a participant. */
  @observable accessor imposedBy: string | undefined;
  @observable private accessor chosenVideoFit: VideoFitOption | null = null;
  private echoTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly stopFollowingCall: () => void;

  constructor(
    private readonly room: GridRoom,
    private readonly participantStore: GridParticipant,
  ) {
    eventBus.register(this);
    this.stopFollowingCall = reaction(
      () => room.calls.callData?.viewSettings,
      (list) => {
        if (!list) return;
        // A call in which nobody has synced anything has an empty list.
        if (list.length === 0 || findAutoSync(list)?.enabled === false) this.returnToSavedSettings();
        else this.setSettings(list, room.calls.callData?.viewSettingsMeta, true);
      },
      { name: 'Set grid settings' },
    );
  }

  isEnabled(setting: GridViewSetting): boolean {
    return this.settings.get(setting)?.enabled ?? false;
  }
  @computed get isDynamicSlotEnabled() {
    return this.isEnabled(GridViewSetting.DynamicSlot);
  }
  @computed get isDynamicSlotShownOnlyWithPagination() {
    return this.isEnabled(GridViewSetting.DynamicSlotOnlyWithPaginatedSlots);
  }
  @computed get isMaxNumberOfParticipantsSlotsEnabled() {
    return this.isEnabled(GridViewSetting.MaxNumberOfParticipantsSlots);
  }
  @computed get isAutoSyncGridViewEnabled() {
    return this.isEnabled(GridViewSetting.AutoSyncGridView);
  }

  setIsEnabled(slug: GridViewSetting, enabled: boolean, updatedByMe = true) {
    if (this.isEnabled(slug) === enabled) return;
    const item = { slug, enabled, availableFor: this.accessibleFor(slug) };
    runInAction(() => this.settings.set(slug, item));
    eventBus.post(GridViewSettingsEvent.SettingUpdated, { item, updatedByMe });
  }

  accessibleFor(setting: GridViewSetting): GridViewSettingAudience {
    return this.settings.get(setting)?.availableFor ?? GridViewSettingAudience.All;
  }
  @action
  setAccessForState(slug: GridViewSetting, availableFor: GridViewSettingAudience) {
    this.settings.set(slug, { slug, enabled: this.isEnabled(slug), availableFor });
  }

  /** For this person's next calls. */
  saveSettings() {
    const saved = Object.values(GridViewSetting).filter((setting) => setting !== GridViewSetting.AutoSyncGridView);
    this.participantStore.userSettings.setGridViewSyncableSettings(
      Object.fromEntries(saved.map((setting) => [setting, this.isEnabled(setting)])),
    );
  }

  get videoFitOption(): VideoFitOption {
    const { gridViewVideoFitOption: saved } = this.participantStore.userSettings;
    return this.chosenVideoFit ?? Object.values(VideoFitOption).find((option) => option === saved) ?? 'auto';
  }
  @action
  setVideoFitOption(option: VideoFitOption) {
    this.participantStore.userSettings.setGridViewVideoFitOption(option);
    this.chosenVideoFit = option;
  }

  /** Sends all settings to the call. Answers what went wrong, if anything did. One sync waits for no other: it is left out. */
  async sync(): Promise<ApiErrorDetails | undefined> {
    if (this.isSyncInProgress) return undefined;
    const { spaceId, id: roomId, myPeer } = this.room;
    if (!spaceId || !roomId) {
      logger.error('GridViewSettings: syncGridViewSettings: spaceId and roomId are not defined', { case: 'sync' });
      return undefined;
    }
    this.resetError();
    this.setIsSyncInProgress(true);
    runInAction(() => (this.isBusy = true));
    const gridViewSettings = [...this.settings.values()];
    const participantId = myPeer?.peerId ?? '';
    const { errorDetails } = await pelQuintApiClient.calls.syncGridViewSettings({
      spaceId,
      roomId,
      participantId,
      gridViewSettings,
    });
    runInAction(() => (this.isBusy = false));
    if (!errorDetails) {
      logger.info('GridViewSettings: syncGridViewSettings: settings are synced');
      return undefined;
    }
    logger.error('GridViewSettings: failed to sync settings', { case: 'sync', error: errorDetails.originalError });
    this.setError(errorDetails);
    this.setIsSyncInProgress(false);
    return errorDetails;
  }

  /** Takes what a moderator set for everybody. */
  @action
  setSettings(list: readonly GridViewSettingItem[], meta: ViewSettingsMeta | null | undefined, initial = false) {
    const senderId = meta?.updatedBy?.participantId;
    this.imposedBy = senderId;
    const isImposedBefore = initial && Boolean(findAutoSync(list)?.enabled);
    const updatedByMe = senderId !== undefined && senderId === this.room.myPeer?.peerId && !isImposedBefore;
    // Whoever hears of the same event now still finds the old values.
    setTimeout(() => {
      for (const { slug, enabled } of list) this.setIsEnabled(slug, enabled, updatedByMe);
    });
  }

  applyLocallySavedSettings() {
    const saved = Object.entries(this.participantStore.userSettings.gridViewSyncableSettings);
    const { isWebinar } = this.room;
    setTimeout(() => {
      for (const [slug, enabled] of saved as [GridViewSetting, boolean][]) {
        if (!isWebinar || !CONFERENCE_ONLY_GRID_VIEW_SETTINGS.has(slug)) this.setIsEnabled(slug, enabled);
      }
    });
  }

  @subscribe(RoomEvent.ViewSettingsUpdatedInCall)
  handleViewSettingsUpdatedInCall({
    payload: { viewSettings, viewSettingsMeta },
  }: BusEvent<typeof RoomEvent.ViewSettingsUpdatedInCall>) {
    logger.info('GridViewSettings: handleViewSettingsUpdatedInCall: new settings are received');
    const autoSync = findAutoSync(viewSettings);
    if (autoSync?.enabled) this.setSettings(viewSettings, viewSettingsMeta);
    else if (autoSync) this.returnToSavedSettings();

    const senderId = viewSettingsMeta?.updatedBy?.participantId;
    const myId = this.room.myPeer?.peerId;
    if (!senderId || !myId || senderId === myId) this.setIsSyncInProgress(false);
  }

  @action setError(error: GridViewError | null) {
    this.error = error;
  }
  resetError() {
    this.setError(null);
  }

  dispose() {
    this.stopFollowingCall();
    clearTimeout(this.echoTimer);
    eventBus.unregister(this);
  }

  private returnToSavedSettings() {
    this.setIsEnabled(GridViewSetting.AutoSyncGridView, false, false);
    this.applyLocallySavedSettings();
  }

  /** An announcement that never comes must not lock the menu for the rest of the call. */
  @action
  private setIsSyncInProgress(isInProgress: boolean) {
    clearTimeout(this.echoTimer);
    this.isSyncInProgress = isInProgress;
    if (isInProgress) this.echoTimer = setTimeout(() => this.setIsSyncInProgress(false), LONGEST_SYNC_MS);
  }
}

const LONGEST_SYNC_MS = 30_000;

/** What went wrong. `errorMessage` is the key of a text, if there is one. */
export interface GridViewError {
  readonly originalError: unknown;
  readonly errorMessage?: string;
}

export const GridViewSettingsEvent = {
  /** `{ item, updatedByMe }`: one setting has another value now. */
  SettingUpdated: 'settingUpdated',
} as const;
export type GridViewSettingsEvent = (typeof GridViewSettingsEvent)[keyof typeof GridViewSettingsEvent];

const findAutoSync = (list: readonly GridViewSettingItem[]) =>
  list.find(({ slug }) => slug === GridViewSetting.AutoSyncGridView);
