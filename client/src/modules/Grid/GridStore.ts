/*
 * Builds the parts of the grid in the order in which they need each other and carries changes from
 * the tiles and the view settings into the layout. Two reactions pass on the tile counts and the
 * max mode, so gridComposer itself knows nothing of tiles. dispose stops them before it takes the
 * parts down.
 */
import { reaction } from 'mobx';
import type { UiStore } from '../Ui/UiStore.ts';
import type { UserStore } from '../User/UserStore.ts';
import { AutoSyncGridViewSettings } from './AutoSyncGridViewSettings.ts';
import { GridComposerStore } from './GridComposerStore.ts';
import type { GridParticipant, GridRoom } from './gridParams.ts';
import { GridSlots } from './GridSlots.ts';
import { GridViewSettings } from './GridViewSettings.ts';
import { PipController } from './PipController.ts';
import type { PipDevices } from './PipMediaSession.ts';

/** The grid of the room: its tiles, their pages and how they are laid out. */
export class GridStore {
  readonly viewSettings: GridViewSettings;
  readonly slots: GridSlots;
  readonly autoSyncGridViewSettings: AutoSyncGridViewSettings;
  readonly gridComposer: GridComposerStore;
  readonly pictureInPicture: PipController;
  private readonly reactionDisposers: readonly (() => void)[];

  constructor(readonly params: GridStoreParams) {
    const { room, participant } = params;
    // Comes before the tiles, whose constructor already reads viewSettings from this grid.
    this.viewSettings = new GridViewSettings(room, participant);
    this.slots = new GridSlots(room, participant, this);
    const { slots, viewSettings } = this;
    // The size is 0 until setBounds gets a real one, which means the smallest template. The counts
    // are handed over here because the reactions below answer only to later changes.
    this.gridComposer = new GridComposerStore({
      width: 0,
      height: 0,
      isMaxSmallSlotsModeOn: viewSettings.isMaxNumberOfParticipantsSlotsEnabled,
      bigSlotPeersNumber: slots.bigWithDynamic.length,
      smallSlotPeersNumber: slots.smallWithDynamic.length,
    });
    // Waits for gridComposer, so that the reactions started here find it on the grid.
    slots.init();
    this.autoSyncGridViewSettings = new AutoSyncGridViewSettings(room, slots, viewSettings);
    this.pictureInPicture = new PipController({ participant, slots });

    const { gridComposer } = this;
    // The array is new at each evaluation, so the reaction may fire with equal counts; the store
    // compares by structure and ignores those.
    this.reactionDisposers = [
      reaction(
        () => [slots.bigWithDynamic.length, slots.smallWithDynamic.length] as const,
        ([big, small]) => gridComposer.setSlotsNumber(big, small),
        { name: 'Grid slots number' },
      ),
      reaction(
        () => viewSettings.isMaxNumberOfParticipantsSlotsEnabled,
        (isEnabled) => gridComposer.setIsMaxModeToggledOn(isEnabled),
        { name: 'Grid max mode' },
      ),
    ];
  }

  dispose() {
    // First, or emptying the tiles would still send counts to the layout.
    for (const dispose of this.reactionDisposers) dispose();
    this.autoSyncGridViewSettings.dispose();
    this.viewSettings.dispose();
    this.gridComposer.dispose();
    this.slots.dispose();
  }
}

export interface GridStoreParams {
  room: GridRoom;
  participant: GridParticipant & PipDevices;
  user: Pick<UserStore, 'id'>;
  /** The store of the screen is made after the room's. */
  getUiStore: () => UiStore;
}
