import { reaction } from 'mobx';
import { t } from '#locales/i18n.ts';
import { compareByPeerId } from '#shared/names.ts';
import { dismissToast, showErrorToast, showSuccessToast, showWarningToast } from '#ui-kit/toasts.tsx';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { RecordEvent } from '#shared/busEvents.ts';
import { GridViewSetting } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import type { GridRoom } from './gridParams.ts';
import type { GridSlots } from './GridSlots.ts';
import { type GridViewSettings, GridViewSettingsEvent } from './GridViewSettings.ts';
import type { GridViewSettingItem } from '../OutsideData/activeCall.ts';
import type { Slot } from './Slot.ts';
import { SpecialSlotId } from './slotViews.ts';

/** Imposes a moderator's grid on everybody: the places of the tiles go out as pins, together with the settings. */
export class AutoSyncGridViewSettings {
  private readonly stopFollowingMainWindows: () => void;

  constructor(
    private readonly room: GridRoom,
    private readonly slots: GridSlots,
    private readonly viewSettings: GridViewSettings,
  ) {
    eventBus.register(this);
    this.stopFollowingMainWindows = reaction(
      // While one request is on its way, others may come and share: then it is a new one that is missing.
      () => this.isKeeper && !slots.pins.areMainWindowsPinned && slots.demo,
      (isMissing) => isMissing && void this.tryPinning(() => this.pinSlots()),
      { name: 'Pin main windows', delay: MAIN_WINDOWS_DELAY_MS },
    );
  }

  /** Of all who may impose their grid, one page pins what came without a move: that of who did it last, if still there. */
  private get isKeeper(): boolean {
    const { room, viewSettings } = this;
    if (!viewSettings.isAutoSyncGridViewEnabled || !this.slots.canSyncGridViewSettings) return false;
    const moderators = room.allPeers.filter(({ isModerator }) => isModerator).toSorted(compareByPeerId);
    const keeper = moderators.find(({ peerId }) => peerId === viewSettings.imposedBy) ?? moderators[0];
    return keeper !== undefined && keeper === room.myPeer;
  }

  pinSlots() {
    return this.slots.pins.pinAllPlaces();
  }
  unpinSlots() {
    return this.slots.pins.pinSlots([], true);
  }
  applyLayout(isOn: boolean) {
    return isOn ? this.pinSlots() : this.unpinSlots();
  }
  enableAutoSync() {
    if (this.slots.canSyncGridViewSettings) this.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true);
  }

  get pinnableSlots(): Slot[] {
    const { all, dynamicSlot } = this.slots;
    return dynamicSlot ? [...all, dynamicSlot] : all;
  }
  get currentlyPinnedSlotIds(): string[] {
    return this.pinnableSlots.filter((slot) => this.slots.isSlotPinned(slot)).map(({ slotId }) => slotId);
  }
  restorePinnedSlots(slotIds: readonly string[]) {
    const pinned = this.pinnableSlots.filter(({ slotId }) => slotIds.includes(slotId));
    return this.slots.pins.pinSlots(pinned, true);
  }

  @subscribe(GridViewSettingsEvent.SettingUpdated)
  async handleViewSettingsUpdatedInCall({
    payload: { item, updatedByMe },
  }: BusEvent<typeof GridViewSettingsEvent.SettingUpdated>) {
    const { viewSettings } = this;
    const isSwitch = item.slug === GridViewSetting.AutoSyncGridView;
    const isForAll = isSwitch || viewSettings.isAutoSyncGridViewEnabled;
    if (updatedByMe && isForAll && !(await this.share(item))) return;

    const isByOthers = isSwitch && !updatedByMe && !viewSettings.error;
    // Nothing has changed in the other room for whoever moves there, nor after a reload for who imposed the grid before.
    const isOwnFromBefore = item.enabled && viewSettings.imposedBy === this.slots.participantStore.id;
    if (isByOthers && !isOwnFromBefore && !this.room.isMovingParticipant) announce(item.enabled);
    viewSettings.resetError();
    if (isByOthers && !item.enabled) this.slots.pins.slotsToDefault();
  }

  @subscribe(RecordEvent.RecordStart)
  handleRecordStart() {
    this.enableAutoSync();
  }
  @subscribe(RecordEvent.RecordBroadcastStart)
  handleRecordStreamingStart() {
    this.enableAutoSync();
  }
  @subscribe(RoomEvent.RecordState)
  handleRoomRecord({ payload }: BusEvent<typeof RoomEvent.RecordState>) {
    if (payload.recordState === 'recording' && this.room.isAutoRecordingAllowed) this.enableAutoSync();
  }

  dispose() {
    this.stopFollowingMainWindows();
    eventBus.unregister(this);
  }

  /** Answers whether the call has the own change now. One that it refuses is set back, and no other setting with it. */
  private async share({ slug, enabled }: GridViewSettingItem): Promise<boolean> {
    const { viewSettings, slots } = this;
    const isSwitch = slug === GridViewSetting.AutoSyncGridView;
    const isOwnSwitch = isSwitch && slots.canSyncGridViewSettings;
    const pinnedBefore = isOwnSwitch ? this.currentlyPinnedSlotIds : [];
    if (isOwnSwitch && !(await this.tryPinning(() => this.applyLayout(enabled)))) {
      const originalError = 'AutoSyncGridViewSettings: failed to apply grid view settings';
      viewSettings.setError({ originalError, errorMessage: SWITCH_FAILED });
      viewSettings.setIsEnabled(slug, !enabled, false);
      return false;
    }

    const failure = await viewSettings.sync();
    if (!failure) {
      // The tile is gone, and must not come back with its pin for whoever joins later.
      const isDynamicGone = slug === GridViewSetting.DynamicSlot && !enabled && slots.pins.has(SpecialSlotId.Dynamic);
      if (isDynamicGone) await this.tryPinning(() => this.pinSlots());
      return true;
    }
    if (isOwnSwitch && !(await this.tryPinning(() => this.restorePinnedSlots(pinnedBefore)))) {
      const message = 'GridViewSettings: AutoSyncGridViewSettings failed to restore pins after sync error';
      logger.error(message, { case: 'restorePinnedSlots' });
    }
    viewSettings.setError({ originalError: failure.originalError, errorMessage: SWITCH_FAILED });
    viewSettings.setIsEnabled(slug, !enabled, false);
    if (!isSwitch) {
      viewSettings.saveSettings();
      slots.pins.applyAgain();
    }
    showErrorToast(t(SWITCH_FAILED));
    return false;
  }

  /** A request that can't even be made is as much of a failure as a refusal. */
  private async tryPinning(pin: () => Promise<boolean>): Promise<boolean> {
    try {
      return await pin();
    } catch (error) {
      logger.error('GridViewSettings: failed to pin slots', { case: 'tryPinning', error });
      return false;
    }
  }
}

const SWITCH_FAILED = 'slotsView.failedToChangeViewSettings';
const NOTICE = 'grid-control';
/** Longer than pins take to find their tiles. */
const MAIN_WINDOWS_DELAY_MS = 500;

function announce(isImposed: boolean) {
  dismissToast(NOTICE);
  const options = {
    toastId: NOTICE,
    withWidth: { width: 280 },
    style: { whiteSpace: 'pre-line' },
    closeButton: false,
  } as const;
  if (isImposed) showWarningToast(t('slotsView.autoSyncEnabled'), options);
  else showSuccessToast(t('slotsView.autoSyncDisabled'), options);
}
