/*
 * Translates the items of the grid view menu into reads and writes of the call's settings, and
 * keeps no values of its own. Getters read a setting, toggles negate what the getter says and pass
 * it to a setter, and most setters end in `change`, which refuses during a sync and otherwise
 * writes and saves. Automatic sync, audiences and the video fit go to the settings directly.
 */
import { computed } from 'mobx';
import type { VideoFitOption } from '../Peers/videoLayerSelector.ts';
import { GridViewSetting, type GridViewSettingAudience } from '#shared/ui.ts';

/** What the menu needs of the call's grid view settings, which hold, share and save the values. */
export interface MenuSettings {
  /**
   * The computed getters below rely on this reading observable data; otherwise an observed menu
   * would keep showing old values.
   */
  isEnabled(setting: GridViewSetting): boolean;
  accessibleFor(setting: GridViewSetting): GridViewSettingAudience;
  setIsEnabled(setting: GridViewSetting, isEnabled: boolean, updatedByMe?: boolean): void;
  setAccessForState(setting: GridViewSetting, audience: GridViewSettingAudience): void;
  saveSettings(): void;
  /**
   * Read anew before a write through `change`, so the lock holds from the moment it turns true.
   */
  readonly isSyncInProgress: boolean;
  readonly videoFitOption: VideoFitOption;
  setVideoFitOption(option: VideoFitOption): void;
}

/** The grid view menu of a call: what its items show and do. */
export class UiGridViewMenu {
  readonly room: unknown;
  readonly gridViewSettings: MenuSettings;

  constructor({ room, settings }: { room: unknown; settings: MenuSettings }) {
    this.room = room;
    this.gridViewSettings = settings;
  }

  @computed get isShowPeerNamesByHover() {
    return this.gridViewSettings.isEnabled(GridViewSetting.ParticipantsNamesInSlots);
  }
  @computed get isHidePeersWithoutVideo() {
    return this.gridViewSettings.isEnabled(GridViewSetting.SlotsWithoutVideo);
  }
  @computed get isShowDynamicSlot() {
    return this.gridViewSettings.isEnabled(GridViewSetting.DynamicSlot);
  }
  @computed get isDynamicSlotShownOnlyWithPagination() {
    return this.gridViewSettings.isEnabled(GridViewSetting.DynamicSlotOnlyWithPaginatedSlots);
  }
  @computed get isShowRaisedHand() {
    return this.gridViewSettings.isEnabled(GridViewSetting.RaisedHands);
  }
  @computed get isShowSpeakers() {
    return this.gridViewSettings.isEnabled(GridViewSetting.SpeakingParticipants);
  }
  @computed get isShowMaxPeers() {
    return this.gridViewSettings.isEnabled(GridViewSetting.MaxNumberOfParticipantsSlots);
  }
  @computed get isAutoSyncGridView() {
    return this.gridViewSettings.isEnabled(GridViewSetting.AutoSyncGridView);
  }

  /**
   * The audience of a setting is separate from its value: switching an item on or off through this
   * class does not set who it is for.
   */
  @computed get peerNamesByHoverAccessibleFor() {
    return this.gridViewSettings.accessibleFor(GridViewSetting.ParticipantsNamesInSlots);
  }
  @computed get peersWithoutVideoAccessibleFor() {
    return this.gridViewSettings.accessibleFor(GridViewSetting.SlotsWithoutVideo);
  }
  @computed get dynamicSlotAccessibleFor() {
    return this.gridViewSettings.accessibleFor(GridViewSetting.DynamicSlot);
  }
  @computed get raisedHandsAccessibleFor() {
    return this.gridViewSettings.accessibleFor(GridViewSetting.RaisedHands);
  }
  @computed get speakingParticipantsAccessibleFor() {
    return this.gridViewSettings.accessibleFor(GridViewSetting.SpeakingParticipants);
  }
  @computed get maxPeersAccessibleFor() {
    return this.gridViewSettings.accessibleFor(GridViewSetting.MaxNumberOfParticipantsSlots);
  }

  setIsShowPeerNamesByHover(value: boolean) {
    this.change(GridViewSetting.ParticipantsNamesInSlots, value);
  }
  setIsHidePeersWithoutVideo(value: boolean) {
    this.change(GridViewSetting.SlotsWithoutVideo, value);
  }
  setIsShowDynamicSlot(value: boolean) {
    this.change(GridViewSetting.DynamicSlot, value);
  }
  setIsDynamicSlotShownOnlyWithPagination(value: boolean) {
    this.change(GridViewSetting.DynamicSlotOnlyWithPaginatedSlots, value);
  }
  setIsShowRaisedHand(value: boolean) {
    this.change(GridViewSetting.RaisedHands, value);
  }
  setIsShowSpeakers(value: boolean) {
    this.change(GridViewSetting.SpeakingParticipants, value);
  }
  setIsShowMaxPeers(value: boolean) {
    this.change(GridViewSetting.MaxNumberOfParticipantsSlots, value);
  }
  /** Belongs to the call and is not saved for the next one. */
  setIsAutoSyncGridView(value: boolean) {
    // Goes around `change` on purpose of the rule above: no save follows. The sync check is
    // skipped as well, so this switch also works while a change is on its way.
    this.gridViewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, value);
  }

  toggleShowPeerNamesByHover() {
    // Works from the current value, so if `change` refuses, the item stays as it was and the next
    // click tries the same switch again.
    this.setIsShowPeerNamesByHover(!this.isShowPeerNamesByHover);
  }
  toggleHidePeersWithoutVideo() {
    this.setIsHidePeersWithoutVideo(!this.isHidePeersWithoutVideo);
  }
  /** Who switches the dynamic tile on first sees it only where the tiles need several pages. */
  toggleToggleDynamicSlot() {
    // `change` would stop only the second write below. Without this check a click during a sync
    // would switch on the condition about pages but not the tile itself.
    if (this.gridViewSettings.isSyncInProgress) return;
    // With both off, a click turns on the condition and then the tile. With the tile on, or the
    // condition already on, only the tile's value changes.
    if (!this.isShowDynamicSlot && !this.isDynamicSlotShownOnlyWithPagination) {
      // Written directly, without a save of its own; the save in the next step comes after both
      // writes. This is the one place that passes `updatedByMe`, as false.
      this.gridViewSettings.setIsEnabled(GridViewSetting.DynamicSlotOnlyWithPaginatedSlots, true, false);
    }
    this.setIsShowDynamicSlot(!this.isShowDynamicSlot);
  }
  toggleToggleDynamicSlotOnlyWithPaginatedSlots() {
    this.setIsDynamicSlotShownOnlyWithPagination(!this.isDynamicSlotShownOnlyWithPagination);
  }
  toggleToggleRaisedHand() {
    this.setIsShowRaisedHand(!this.isShowRaisedHand);
  }
  toggleToggleSpeakers() {
    this.setIsShowSpeakers(!this.isShowSpeakers);
  }
  toggleMaxPeers() {
    this.setIsShowMaxPeers(!this.isShowMaxPeers);
  }
  toggleAutoSyncGridView() {
    this.setIsAutoSyncGridView(!this.isAutoSyncGridView);
  }

  setAccessForState(setting: GridViewSetting, audience: GridViewSettingAudience) {
    // Handed on as it is, without the sync check and the save that `change` adds.
    this.gridViewSettings.setAccessForState(setting, audience);
  }

  @computed get videoFitOption() {
    return this.gridViewSettings.videoFitOption;
  }

  setVideoFitOption(option: VideoFitOption) {
    this.gridViewSettings.setVideoFitOption(option);
  }

  /** While one change is on its way to the others, a second one would reach nobody. */
  private change(setting: GridViewSetting, value: boolean) {
    // The request is dropped, not queued: it has to be made again once the sync is over.
    if (this.gridViewSettings.isSyncInProgress) return;
    // Written before saving, so that the save finds the new value.
    this.gridViewSettings.setIsEnabled(setting, value);
    this.gridViewSettings.saveSettings();
  }
}
