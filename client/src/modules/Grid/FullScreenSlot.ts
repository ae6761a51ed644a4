/*
 * Keeps the id of the open tile and looks the tile up by it, so a slot that can't be found reads
 * as closed. A reaction on the video track closes it when that track pauses, or when the track
 * changes and the tile is gone. Opening, the intent to close and the closing are posted on the
 * event bus.
 */
import { action, compareShallow, computed, observable, reaction, runInAction } from 'mobx';
import { eventBus } from '../Bus/eventBus.ts';
import { UiEvent } from '#shared/busEvents.ts';
import type { Slot } from './Slot.ts';

/** The one tile that fills the screen. It keeps its place in the grid. */
export class FullScreenSlot {
  @observable private accessor slotId: string | null = null;
  private readonly stopWatching: () => void;

  constructor(private readonly slots: { getSlot(slotId: string): Slot | null }) {
    this.stopWatching = reaction(
      () => ({ track: this.track, isPaused: this.track?.isPaused }),
      ({ track, isPaused }, before) => {
        // The track must be the same one: switching to another that is already paused keeps the
        // screen open.
        const hasJustPaused = isPaused && track === before?.track;
        if (this.slotId && (!this.slot || hasJustPaused)) this.close();
      },
      { name: 'Full screen close', equals: compareShallow },
    );
  }

  @computed get slot(): Slot | null {
    return this.slotId ? this.slots.getSlot(this.slotId) : null;
  }
  @computed get track() {
    return this.slot?.isPeerSlot() ? this.slot.videoTrack : null;
  }
  get isOpen() {
    return this.slot !== null;
  }

  @action
  open(slotId: string) {
    this.slotId = slotId;
    eventBus.post(UiEvent.FullScreenOpen, { slotId });
  }

  /** No action as a whole: who hears of the intent still finds the tile. */
  close() {
    // Read before it is cleared, since the last event still names the tile.
    const { slotId } = this;
    eventBus.post(UiEvent.FullScreenCloseIntent, { slotId });
    runInAction(() => (this.slotId = null));
    eventBus.post(UiEvent.FullScreenClose, { slotId });
  }

  reset() {
    this.close();
  }

  dispose() {
    this.stopWatching();
  }
}
