import { action, compareShallow, observable, observableRef, reaction, runInAction } from 'mobx';
import type { ApiErrorDetails } from '../Api/apiErrors.ts';
import type { PinRecord } from '../Api/families/CallsApi.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { SlotPin } from '../OutsideData/activeCall.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { logger } from '../Telemetry/logger.ts';
import type { GridRoom } from './gridParams.ts';
import type { GridSlots } from './GridSlots.ts';
import type { Slot } from './Slot.ts';
import { compareSharedSlots } from './slotOrder.ts';
import { isBigViewType, isMiniViewType, SlotsPerPageLimit, SlotViewType, SpecialSlotId } from './slotViews.ts';

/** The views that moderators fixed for everybody. */
export class SlotPins {
  /** By tile, in the order in which they were applied. */
  readonly pins = observable.map<string, SlotPin>(undefined, { deep: false });
  /** Pinned tiles that can't take their places yet. */
  readonly pinsWithoutSlot = new Set<string>();
  /** What went wrong last; its message is the key of a text. */
  @observableRef accessor lastError: PinError | null = null;
  @observable accessor isBusy = false;
  private readonly reactionDisposers: readonly (() => void)[];

  constructor(
    private readonly room: GridRoom,
    private readonly slots: GridSlots,
    private readonly user: { readonly id?: string | null },
  ) {
    eventBus.register(this);
    this.reactionDisposers = [
      reaction(
        // The record is also replaced when something else in it changes, and then these are as old as they were.
        () => room.calls.callData?.pins,
        (pins) => {
          if (!pins) this.reset();
          // With nothing pinned, before and now, everybody's tiles stay as they put them.
          else if (pins.length > 0 || this.pins.size > 0) this.setPins(pins);
        },
        { name: 'Set pins' },
      ),
      reaction(
        () => slots.all,
        (all, before) => this.awaitGoneSlots(all, before!),
        { name: 'Pins of gone slots' },
      ),
      reaction(
        () => slots.all,
        () => this.applyWaitingPins(),
        { name: 'Missing pins', delay: MISSING_PINS_DELAY_MS },
      ),
    ];
  }

  has(slotId: string): boolean {
    return this.pins.has(slotId);
  }
  hasPinWithoutSlot(slotId: string): boolean {
    return this.pinsWithoutSlot.has(slotId);
  }
  get pinnedSlotsIds(): string[] {
    return [...this.pins.keys()];
  }

  /** The tiles that must be pinned for all to see what this page shows: another one would take the place of a big one. */
  private get placedSlots(): Slot[] {
    return [...new Set([...this.slots.bigWithDynamic, ...this.slots.withChangedView])];
  }

  /** Whether who comes sees the main windows as they are here, also when one of them becomes free. */
  get areMainWindowsPinned(): boolean {
    const { bigWithDynamic, small } = this.slots;
    const pins = [...this.pins.values()];
    const isWaiting = (slot: Slot) => slot.hasCustomViewType && canBePinned(slot) && !this.has(slot.slotId);
    const holdsMiniOfOther = (slot: Slot) => {
      const pin = slot.miniSlot && this.pins.get(slot.miniSlot.slotId);
      return pin && this.findHolder(pin, pins) !== slot;
    };
    if (small.some(isWaiting) || bigWithDynamic.some(holdsMiniOfOther)) return false;
    return compareShallow(bigWithDynamic, this.findMainWindows(pins));
  }

  /** Gives everybody the places that the tiles have here. */
  pinAllPlaces(): Promise<boolean> {
    return this.pinSlots(this.placedSlots, true);
  }

  /**
   * Fixes the present views of the tiles for everybody; with `shouldReplace` they are the only fixed ones from then on.
   * Tiles that can't be pinned are left out.
   * The pins here change when the service announces the new list.
   */
  async pinSlots(slots: readonly Slot[], shouldReplace = false): Promise<boolean> {
    if (!this.slots.canSyncGridViewSettings) {
      logger.error('GridSlots: no permission to pin slot', { case: 'pinSlots' });
      return false;
    }
    const pinnable = slots.filter((slot) => getSlotPinType(slot));
    if (pinnable.length === 0 && !shouldReplace) return true;

    runInAction(() => (this.isBusy = true));
    try {
      this.resetError();
      const { spaceId, id: roomId } = this.room;
      if (!spaceId || !roomId) throw new Error('Room info is not available');
      const pins = pinnable.map((slot) => this.makePin(slot)).filter(({ targetId }) => targetId);
      logger.info('SlotPins: pin slots', { case: 'pinSlots', pins: JSON.stringify(pins) });
      const { errorDetails } = await pelQuintApiClient.calls.pinSlots({ spaceId, roomId, pins, shouldReplace });
      if (errorDetails) this.handleError(errorDetails, 'slotsPin.pinError');
      return !errorDetails;
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }

  /** Takes the whole list of pins that are in force from now on. */
  @action
  setPins(pins: readonly SlotPin[], userId?: string) {
    // Who lets go of all tiles keeps the own view of them, unless it still is everybody's.
    const isOwn = Boolean(userId) && userId === this.user.id;
    if (pins.length === 0 && isOwn && !this.slots.grid.viewSettings.isAutoSyncGridViewEnabled) return;

    const ordered = pins.toSorted((a, b) => Number(isBig(b)) - Number(isBig(a)));
    const currentPins = JSON.stringify([...this.pins.values()]);
    logger.info('SlotPins: set pins', { pinsToSet: JSON.stringify(ordered), currentPins });
    const applied = new Map<string, SlotPin>();
    try {
      this.returnUnpinned(ordered);
      this.placeAll(ordered, (pin) => applied.set(pin.meta.slotId, pin));

      const isDynamicUnpinned = this.has(SpecialSlotId.Dynamic) && !applied.has(SpecialSlotId.Dynamic);
      if (isDynamicUnpinned && !this.slots.grid.viewSettings.isDynamicSlotEnabled) this.slots.removeDynamicSlot();
    } catch (error) {
      logger.error('GridSlots: failed to update pins', { error, case: 'setPins' });
    }
    const updatedPins = JSON.stringify([...applied.values()]);
    logger.info('SlotPins: updated pins', { updatedPins, case: 'setPins' });
    this.pins.replace(applied);
  }

  /** All take their places anew, as for somebody who comes now: a tile that was away left its own to others. */
  @action
  applyAgain() {
    this.placeAll([...this.pins.values()]);
  }

  @subscribe(RoomEvent.PinsUpdatedInCall)
  handlePinsUpdatedInCall({ payload }: BusEvent<typeof RoomEvent.PinsUpdatedInCall>) {
    this.setPins(payload.pins, payload.userId);
  }

  /** The pins stay. */
  @action
  slotsToDefault() {
    for (const slot of this.slots.all) if (this.has(slot.slotId)) slot.resetSlotView();
  }

  @action
  reset() {
    this.pins.clear();
    this.pinsWithoutSlot.clear();
    this.isBusy = false;
    this.lastError = null;
  }

  handleError(details: ApiErrorDetails, errorMessage: string) {
    this.setLastError({ ...details, errorMessage });
  }
  @action setLastError(error: PinError | null) {
    this.lastError = error;
  }
  resetError() {
    this.setLastError(null);
  }

  dispose() {
    for (const dispose of this.reactionDisposers) dispose();
    eventBus.unregister(this);
  }

  /** The mini tiles come last: they need the others. Whoever can't take the place yet waits. */
  private placeAll(pins: readonly SlotPin[], onApplied?: (pin: SlotPin) => void) {
    const apply = (pin: SlotPin) => {
      if (!this.place(pin, pins)) this.pinsWithoutSlot.add(pin.meta.slotId);
      onApplied?.(pin);
    };
    this.pinsWithoutSlot.clear();
    for (const pin of pins) if (!isMini(pin)) apply(pin);
    this.settleMainWindows(pins);
    for (const pin of pins) if (isMini(pin)) apply(pin);
  }

  /** Whether it could be done: the tile is here, and for a mini one also the big one that is to hold it. */
  private place(pin: SlotPin, pins: readonly SlotPin[]): boolean {
    const { slots } = this;
    const { slotId, slotViewType } = pin.meta;
    if (slotId === SpecialSlotId.Dynamic) slots.addDynamicSlot();
    const slot = slots.getSlot(slotId);
    const holder = isMini(pin) && this.findHolder(pin, pins);
    if (!slot || holder === null) return false;
    const miniView = holder === slots.bigWithDynamic[0] ? SlotViewType.Mini : SlotViewType.MiniSecondary;
    slots.setSlotView(slot, holder ? miniView : slotViewType);
    return true;
  }

  /** The big tile that was pinned with a mini one, wherever it stands now, or else what has taken its place. */
  private findHolder({ meta }: SlotPin, pins: readonly SlotPin[]): Slot | null {
    const place = meta.slotViewType === SlotViewType.Mini ? SlotViewType.Big : SlotViewType.BigSecondary;
    const pinned = pins.find((pin) => pin.meta.slotViewType === place);
    return (pinned && this.slots.getSlot(pinned.meta.slotId)) ?? this.slots.getSlotByViewType(place);
  }

  /**
   * Whoever comes back, for example after a reload, finds the place again, and what was mini in them waits for the next big
   * tile. Pins that were let go hold for nobody.
   */
  private awaitGoneSlots(all: readonly Slot[], before: readonly Slot[]) {
    if (!this.slots.grid.viewSettings.isAutoSyncGridViewEnabled) return;
    const gone = before.filter((slot) => !all.includes(slot));
    for (const slot of gone.flatMap((big) => [big, big.miniSlot])) {
      if (slot && this.has(slot.slotId)) this.pinsWithoutSlot.add(slot.slotId);
    }
  }

  private applyWaitingPins() {
    if ([...this.pinsWithoutSlot].some((slotId) => this.slots.getSlot(slotId))) this.applyAgain();
  }

  private returnUnpinned(pins: readonly SlotPin[]) {
    const { slots } = this;
    const pinned = new Set(pins.map(({ meta }) => meta.slotId));
    for (const slot of slots.withChangedView) {
      // Who put a tile into another one finds it there, as long as that one stays.
      const isOwnMini = slot.isMiniSlot && !this.has(slot.slotId);
      if (!isOwnMini && !pinned.has(slot.slotId)) slots.setSlotView(slot, slot.originalViewType);
    }
  }

  private settleMainWindows(pins: readonly SlotPin[]) {
    const [first, second] = this.findMainWindows(pins);
    for (const slot of this.slots.bigWithDynamic) {
      if (slot !== first && slot !== second) this.slots.setSlotView(slot, SlotViewType.Small);
    }
    first?.setSlotViewType(SlotViewType.Big);
    second?.setSlotViewType(SlotViewType.BigSecondary);
  }

  /** Who has the main windows by these pins, on every page. What they leave goes to the tiles that came big. */
  private findMainWindows(pins: readonly SlotPin[]): Slot[] {
    const { slots } = this;
    const [first, second] = [SlotViewType.Big, SlotViewType.BigSecondary].map((view) =>
      pins.find(({ meta }) => meta.slotViewType === view),
    );
    const pinned = [first, second].flatMap((pin) => (pin && slots.getSlot(pin.meta.slotId)) ?? []);
    const others = slots.all
      .filter((slot) => isBigViewType(slot.originalViewType) && !pins.some(({ meta }) => meta.slotId === slot.slotId))
      // What can't be pinned comes first: nobody could give it the place back.
      .toSorted((a, b) => Number(canBePinned(a)) - Number(canBePinned(b)) || compareSharedSlots(a, b))
      .slice(0, SlotsPerPageLimit.Demo - pinned.length)
      .toSorted(compareSharedSlots);
    // The first place was left to what can't be pinned. Anything else has come since then.
    return first || others.some(canBePinned) ? [...pinned, ...others] : [...others, ...pinned];
  }

  private makePin(slot: Slot): SlotPin {
    const type = getSlotPinType(slot)!;
    const meta = { slotViewType: slot.slotViewType, slotId: slot.slotId };
    return { targetId: this.targetIdOf(slot), type, meta };
  }

  private targetIdOf({ isDynamicSlot, slotData, slotId }: Slot): string {
    if (isDynamicSlot) return this.room.myPeer?.peerId ?? '';
    if (slotData && 'demonstrationId' in slotData) return slotData.demonstrationId;
    return slotData && 'id' in slotData ? slotData.id : slotId;
  }
}

interface PinError extends Partial<ApiErrorDetails> {
  readonly errorMessage: string;
}

export const SlotPinType = {
  Participant: 'participant',
  Screensharing: 'screensharing',
  Board: 'board',
  Broadcast: 'broadcast',
} as const satisfies Record<string, PinRecord['type']>;
export type SlotPinType = (typeof SlotPinType)[keyof typeof SlotPinType];

/** Undefined for tiles that can't be pinned. */
export function getSlotPinType(slot: Slot): SlotPinType | undefined {
  if (slot.isPeerSlot()) return slot.isScreenSharingSlot ? SlotPinType.Screensharing : SlotPinType.Participant;
  if (slot.isDemoBoardSlot) return SlotPinType.Board;
  return slot.isBroadcastSlot ? SlotPinType.Broadcast : undefined;
}

const canBePinned = (slot: Slot) => getSlotPinType(slot) !== undefined;
const isBig = ({ meta }: SlotPin) => isBigViewType(meta.slotViewType);
const isMini = ({ meta }: SlotPin) => isMiniViewType(meta.slotViewType);

const MISSING_PINS_DELAY_MS = 100;
