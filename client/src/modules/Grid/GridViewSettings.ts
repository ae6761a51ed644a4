import { action, computed, observable } from 'mobx';
import { CONFERENCE_ONLY_GRID_VIEW_SETTINGS, GridViewSetting, GridViewSettingAudience } from '../Shared/ui.ts';
import type { MenuSettings } from '../Ui/UiGridViewMenu.ts';
import type { GridParticipant, GridRoom } from './gridParams.ts';

/** How this person sees the grid. Each person's own so far: what moderators set for everybody does not arrive yet. */
export class GridViewSettings implements MenuSettings {
  /** What was changed in this call; all else is as saved. */
  private readonly settings = observable.map<GridViewSetting, boolean>();

  constructor(
    private readonly room: GridRoom,
    private readonly participantStore: GridParticipant,
  ) {}

  isEnabled(setting: GridViewSetting): boolean {
    const changed = this.settings.get(setting);
    if (changed !== undefined) return changed;
    if (this.room.isWebinar && CONFERENCE_ONLY_GRID_VIEW_SETTINGS.has(setting)) return false;
    return this.participantStore.userSettings.gridViewSyncableSettings[setting] ?? false;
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

  @action
  setIsEnabled(setting: GridViewSetting, isEnabled: boolean) {
    this.settings.set(setting, isEnabled);
  }

  saveSettings() {
    const saved = Object.values(GridViewSetting).filter((setting) => setting !== GridViewSetting.AutoSyncGridView);
    this.participantStore.userSettings.setGridViewSyncableSettings(
      Object.fromEntries(saved.map((setting) => [setting, this.isEnabled(setting)])),
    );
  }

  accessibleFor(_setting: GridViewSetting): GridViewSettingAudience {
    return GridViewSettingAudience.All;
  }
  setAccessForState(_setting: GridViewSetting, _audience: GridViewSettingAudience) {}

  get videoFitOption(): MenuSettings['videoFitOption'] {
    const saved = this.participantStore.userSettings.gridViewVideoFitOption;
    return saved === 'contain' || saved === 'cover' ? saved : 'auto';
  }
  setVideoFitOption(option: MenuSettings['videoFitOption']) {
    this.participantStore.userSettings.setGridViewVideoFitOption(option);
  }
}
