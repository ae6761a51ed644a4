import { action, compareShallow, observable, observableRef, reaction, when } from 'mobx';
import { getClientUniqueId } from '#shared/identifiers.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { type CustomSlotData, Slot } from '../Grid/Slot.ts';
import { SlotViewType, type SpecialSlotId } from '../Grid/slotViews.ts';
import type { Demonstration } from '../OutsideData/activeCall.ts';
import type { RoomEventPayloads } from '../OutsideData/roomEventPayloads.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { CallEvent } from '#shared/busEvents.ts';
import type { DemoType } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';
import type { DemonstrationType } from './DemonstrationType.ts';

interface DemonstrationKind<ErrorKey> {
  type: DemonstrationType;
  slotId: SpecialSlotId;
  demoType: DemoType;
  /** The text for whoever began one while another came first. */
  inUse: ErrorKey;
  /** What the log and errors call it. */
  log: {
    store: string;
    subject: string;
    updated: string;
    missing: string;
    cases: Record<'start' | 'stop' | 'updated', string>;
  };
}

/**
 * A kind of demonstration that the service keeps for the room, one at a time, in a big tile that everybody sees. The tile
 * comes and goes with what the service reports, never with the answer to a request.
 */
export abstract class RoomDemonstration<ErrorKey extends string> {
  @observable accessor isStarting = false;
  @observable accessor isStopping = false;
  /** The key of the text that tells what went wrong. */
  @observable accessor error: ErrorKey | null = null;
  @observableRef accessor currentDemo: Demonstration | null = null;

  /** The last report, and the list of the call data that it outdated: the call data is not loaded anew for it. */
  private report: { outdated: unknown; all: readonly Demonstration[] } | null = null;
  /** What this participant ended: nobody else did then, whatever comes first, the answer or the event. */
  private endedByMe: string | null = null;
  private isDisposed = false;
  protected readonly reactionDisposers: (() => void)[];

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
    private readonly kind: DemonstrationKind<ErrorKey>,
  ) {
    this.reactionDisposers = [
      reaction(
        () => {
          const { isRoomJoined, isRoomReJoined, isPeersAndParticipantsLoaded, calls, myPeer } = room;
          return [(isRoomJoined || isRoomReJoined) && isPeersAndParticipantsLoaded, calls.callData, myPeer] as const;
        },
        ([isInCall, callData]) => isInCall && callData && this.syncFromCallData(this.listRunning()),
        { equals: compareShallow, name: `${kind.log.store} sync` },
      ),
    ];
    eventBus.register(this);
  }

  /** The tile, in a room that has one. */
  get slot(): Slot | null {
    // The room gets its tiles after its demonstrations.
    return (this.room.grid as typeof this.room.grid | undefined)?.slots.getSlot(this.kind.slotId) ?? null;
  }
  get demonstrationId() {
    return this.currentDemo?.id;
  }
  get isStartedByMe(): boolean {
    const data = this.slot?.slotData;
    return Boolean(data && 'startedUserId' in data && data.startedUserId && data.startedUserId === this.myId);
  }
  protected get myId() {
    return this.room.myPeer?.userId || this.authStore.tokenGroupId;
  }

  protected get canStart(): boolean {
    return !this.slot && !this.room.isDemoCountLimitExceed;
  }
  /** What stands against a start when it is sent: others may have begun since this participant was offered it. */
  protected get obstacle(): 'running' | 'limit' | null {
    // The own one that was ended for this goes with the service's event.
    if (this.slot) return this.demonstrationId === this.endedByMe ? null : 'running';
    return this.room.isDemoCountLimitExceed ? 'limit' : null;
  }
  protected get canStop(): boolean {
    const { spaceId, id, myPeer } = this.room;
    return Boolean(spaceId && id && this.demonstrationId && (myPeer?.isModerator || this.isStartedByMe));
  }

  @subscribe(RoomEvent.DemonstrationsUpdated)
  handleDemonstrationsUpdate({ payload }: BusEvent<typeof RoomEvent.DemonstrationsUpdated>) {
    this.report = { outdated: this.room.calls.callData?.demonstrations, all: payload.allDemonstrations };
    // The answer to the own start comes first. Events that wait for it keep their order.
    when(
      () => !this.isStarting,
      () => this.isDisposed || this.take(payload),
    );
  }

  @action
  reset(_reason?: string) {
    this.error = null;
    // oxlint-disable-next-line typescript/no-unnecessary-condition -- as in `slot`
    this.room.grid?.slots.removeCustomSlot(this.kind.slotId);
    this.currentDemo = null;
    this.endedByMe = null;
  }

  @action resetError() {
    this.error = null;
  }
  @action handleError(key: ErrorKey) {
    this.error = key;
  }

  dispose() {
    this.isDisposed = true;
    for (const dispose of this.reactionDisposers) dispose();
    eventBus.unregister(this);
    this.reset('dispose');
  }

  protected abstract makeSlotData(demonstration: Demonstration): CustomSlotData;

  /** Somebody else ended what this participant showed. */
  protected onEndedByOthers() {}

  /** Shows what runs in a call that was just joined, or loaded again. A tile that is right stays as it is. */
  protected syncFromCallData(running: Demonstration | undefined) {
    if (this.isShown(running)) return;
    if (this.currentDemo) this.reset();
    if (running) this.addSlot(running);
  }

  @action
  protected addSlot(demonstration: Demonstration) {
    const { slotId, demoType } = this.kind;
    this.currentDemo = demonstration;
    const slotData = this.makeSlotData(demonstration);
    const slot = new Slot({ slotId, slotViewType: SlotViewType.Big, slotData });
    if (!this.room.grid.slots.addCustomSlot(slot)) return;
    eventBus.post(CallEvent.StartDemo, { isMyDemo: this.isStartedByMe, demoType });
  }

  @action
  protected removeSlot(demonstrationId: string) {
    if (demonstrationId !== this.demonstrationId) return;
    const { isStartedByMe: isMyDemo } = this;
    if (isMyDemo && this.endedByMe !== demonstrationId) this.onEndedByOthers();
    if (this.slot) eventBus.post(CallEvent.StopDemo, { isMyDemo, demoType: this.kind.demoType });
    this.reset('demonstrationStopped');
  }

  /** While the participant may demonstrate; what they show ends with that. */
  protected stopWithPermission(stop: () => Promise<void>) {
    this.reactionDisposers.push(
      reaction(
        () => this.room.myPeer?.hasScreenSharingPermission,
        (isAllowed, wasAllowed) => {
          if (isAllowed === false && wasAllowed) void stop();
        },
        { name: `${this.kind.log.store} stop` },
      ),
    );
  }

  /** Where to start or stop. Rejecting is for mistakes of the caller: without a room there is nothing to click. */
  protected requireRoom(step: 'start' | 'stop') {
    const { spaceId, id: roomId } = this.room;
    if (spaceId && roomId) return { spaceId, roomId, clientUniqueId: getClientUniqueId() };
    const { store, subject, cases } = this.kind.log;
    logger.error(`${store}: failed to ${step}, no room info`, { case: cases[step] });
    throw new Error(`${subject} ${step}: no room info`);
  }

  protected async requestStop(
    target: { spaceId: string; roomId: string; clientUniqueId: string; demonstrationId: string },
    stop: (demonstration: typeof target) => Promise<{ error?: unknown }>,
    failure: ErrorKey,
  ) {
    const isAskedAgain = this.endedByMe === target.demonstrationId;
    this.endedByMe = target.demonstrationId;
    const { error } = await stop(target);
    // What has ended already, and only stands there until the service's event, can't be ended once more.
    if (!error || isAskedAgain) return;
    this.endedByMe = null;
    this.handleError(failure);
  }

  private take(payload: RoomEventPayloads[typeof RoomEvent.DemonstrationsUpdated]) {
    const { log, type, inUse } = this.kind;
    const { startedDemonstrationId: startedId, stoppedDemonstrationId: stoppedId, allDemonstrations } = payload;
    logger.info(log.updated, { case: log.cases.updated, startedId, stoppedId });
    const started = allDemonstrations.find(({ id }) => id === startedId);
    if (startedId && !started) logger.error(log.missing, { startedId, case: log.cases.updated });
    // Of two that began at once all show the first, as whoever comes later does, and the second when that ends.
    const running = allDemonstrations.find((demonstration) => demonstration.type === type);
    if (!this.isShown(running)) {
      if (this.demonstrationId) this.removeSlot(this.demonstrationId);
      if (running) this.addSlot(running);
    }
    const isHidden = started?.type === type && started !== running;
    if (isHidden && started.startedUserId === this.myId) this.handleError(inUse);
  }

  private isShown(running: Demonstration | undefined) {
    return running?.id === this.demonstrationId && (!running || this.slot !== null);
  }

  private listRunning(): Demonstration | undefined {
    const { report } = this;
    const loaded = this.room.calls.callData?.demonstrations;
    const all = report && report.outdated === loaded ? report.all : loaded;
    return all?.find(({ type }) => type === this.kind.type);
  }
}

/** A text out of what another participant sent. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
