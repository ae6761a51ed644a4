/*
 * Starts and stops a live stream through the API and keeps its tile in step with the call's data.
 * A start yields the link and key for the starter's page and leaves a record in local storage; the
 * tile itself is added in syncFromCallData, once the call data names the running demonstration.
 * The record ties a demonstration to its room and user, so that after a reload the starter can
 * still stop it and see the link. When the demonstration ends or another takes its place, reset
 * clears the link, the key and the player, but not the record.
 */
import { action, observable, runInAction } from 'mobx';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { SpecialSlotId } from '../Grid/slotViews.ts';
import type { Demonstration } from '../OutsideData/activeCall.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { DemoType } from '#shared/media.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { DemonstrationType } from './DemonstrationType.ts';
import { KinescopeControl, type PlayerOptions } from './KinescopeControl.ts';
import { RoomDemonstration, textOf } from './RoomDemonstration.ts';

/** A live stream out of the participant's own streaming software, shown to all in a tile. */
export class Broadcast extends RoomDemonstration<
  'room.demo.broadcastStartError' | 'room.demo.broadcastStopError' | 'room.demo.broadcastLimit'
> {
  /** Where the stream comes in and the key to it, on the page that started the broadcast. */
  @observable accessor rtmpLink: string | null = null;
  /**
   * Held in memory alone, so after a reload it is null and hasInfo is false even where the link is
   * back.
   */
  @observable accessor streamKey: string | null = null;
  @observable accessor isBroadcastInfoDlgVisible = false;
  /** The dialog was closed once: from then on it only informs. */
  @observable accessor isBroadcastCreated = false;
  /** Whoever leads the room can end a broadcast that was left behind, so nobody needs to be told of it. */
  readonly hasNoOwnerInRoomNotice: boolean = false;
  private readonly kinescope = new KinescopeControl();

  constructor(room: RoomStore, authStore: AuthStore) {
    super(room, authStore, {
      type: DemonstrationType.Broadcast,
      slotId: SpecialSlotId.Broadcast,
      demoType: DemoType.Broadcast,
      inUse: 'room.demo.broadcastLimit',
      log: {
        store: 'Broadcast',
        subject: 'Broadcast',
        updated: 'Demonstrations updated',
        missing: 'Broadcast: Demonstrations not found',
        cases: { start: 'broadcast.start', stop: 'broadcast.stop', updated: 'broadcast.updated' },
      },
    });
  }

  get hasBroadcastSlot() {
    return this.slot !== null;
  }
  get hasInfo() {
    return this.hasBroadcastSlot && Boolean(this.streamKey && this.rtmpLink);
  }
  /** Also after a reload that brought the starter another token. */
  get canStopBroadcast(): boolean {
    // The record is consulted only when the base class says no. Demonstration, room and user must
    // all match: the record outlives its broadcast, and an old one must not give the right to stop
    // a newer one.
    if (this.canStop) return true;
    const { demonstrationId, room } = this;
    const record = readRecord();
    if (!demonstrationId || !record) return false;
    return record.demonstrationId === demonstrationId && record.roomId === room.id && this.isMine(record.userId);
  }

  @action setIsBroadcastInfoDlgVisible(isVisible: boolean) {
    this.isBroadcastInfoDlgVisible = isVisible;
    // Opening the dialog again leaves the flag as it is; only a new start or a reset takes it
    // back.
    if (!isVisible) this.isBroadcastCreated = true;
  }

  @lock('isStarting')
  async startBroadcast() {
    // Taken once, before the request: the record then names the room that the request was for,
    // even if the person has moved on when the answer comes.
    const target = this.requireRoom('start');
    const answer = await pelQuintApiClient.room.startBroadcast(target);
    // On a failure nothing is stored and the link, key and dialog stay as they were.
    if (!('data' in answer) || !answer.data) {
      this.handleError('room.demo.broadcastStartError');
      return;
    }
    const { privateMeta, startedDemonstrationId: demonstrationId } = answer.data;
    const { rtmpLink, streamKey } = privateMeta;
    const { roomId, clientUniqueId } = target;
    // The key is left out on purpose of storage. An unknown user is stored as null, which isMine
    // refuses, so such a record gives no right to stop.
    const started = { roomId, userId: this.myId ?? null, rtmpLink, clientUniqueId, demonstrationId };
    // Replaces the record of an earlier broadcast, whatever its room: the browser remembers the
    // latest start.
    setLocalStorageItem(STORAGE_KEY, { started });
    // After an await the code is outside any action. One batch also keeps observers from seeing
    // the link without its key.
    runInAction(() => {
      this.rtmpLink = rtmpLink;
      this.streamKey = streamKey;
      this.isBroadcastCreated = false;
      this.isBroadcastInfoDlgVisible = true;
    });
  }

  @lock('isStopping')
  async stopBroadcast() {
    const room = this.requireRoom('stop');
    const { demonstrationId } = this;
    // A stop without a demonstration is thrown to the caller, while a refused request goes through
    // requestStop with its error text.
    if (!demonstrationId) {
      logger.error('Broadcast: failed to stop, no broadcast slot', { case: 'broadcast.stop' });
      throw new Error('Broadcast stop: no broadcast slot');
    }
    await this.requestStop(
      { ...room, demonstrationId },
      (demonstration) => pelQuintApiClient.room.stopBroadcast(demonstration),
      'room.demo.broadcastStopError',
    );
  }

  /** Makes the frame with that id the page's player. Event pages and records use it too. Rejects when that fails. */
  initPlayer(options: PlayerOptions): Promise<void> {
    return this.kinescope.init(options);
  }
  destroyPlayer(reason: string) {
    this.kinescope.destroy(reason, this.demonstrationId);
  }

  @action
  override reset(reason = 'reset') {
    // Read before anything is torn down, so the log names the demonstration that is ending.
    const { demonstrationId } = this;
    logger.info('Broadcast: reset', { case: 'broadcast.reset', reason, demonstrationId });
    this.destroyPlayer(reason);
    this.rtmpLink = null;
    this.streamKey = null;
    this.isBroadcastCreated = false;
    super.reset();
  }

  /**
   * Brings the tile in line with what the call data says is running. From 'a' to 'b' it resets and
   * adds a slot; from none to 'b' it only adds one; with 'b' still running and its slot there,
   * only the stored info is looked at.
   */
  protected override syncFromCallData(running: Demonstration | undefined) {
    const { demonstrationId: previousId } = this;
    if (!running) {
      if (previousId) this.reset('callData.noBroadcast');
      return;
    }
    const { id } = running;
    if (id !== previousId) {
      const context = { previousDemonstrationId: previousId, nextDemonstrationId: id };
      logger.info('Broadcast: demonstration changed, reinitializing', {
        ...context,
        case: 'broadcast.demonstrationChanged',
      });
      // The first one may be the participant's own, whose link and key came with the answer to its start.
      if (previousId) this.reset('callData.demonstrationChanged');
      this.addSlot(running);
    } else if (!this.slot) {
      const context = { case: 'broadcast.slotMissing', demonstrationId: id };
      logger.warn('Broadcast: slot missing for active demonstration', context);
      this.addSlot(running);
    }
    // Comes last because it compares the record with this.demonstrationId, which must by then be
    // that of the running demonstration.
    this.loadBroadcastInfo();
  }

  /** After a reload the link is known again; the key was never stored. */
  @action
  private loadBroadcastInfo() {
    const record = readRecord();
    if (!record || record.demonstrationId !== this.demonstrationId || !this.isStartedByMe) return;
    this.rtmpLink = record.rtmpLink;
    // Right after a start the dialog is open and must still count as the first showing, so the
    // flag is set only when it is closed.
    if (!this.isBroadcastInfoDlgVisible) this.isBroadcastCreated = true;
  }

  protected override removeSlot(demonstrationId: string) {
    if (demonstrationId === this.demonstrationId) {
      const context = { case: 'broadcast.removeSlot', demonstrationId, reason: 'demonstrationStopped' };
      logger.info('Broadcast: removing slot', context);
    }
    super.removeSlot(demonstrationId);
  }

  /**
   * What the tile gets comes from the demonstration's own data; the link and key for the streaming
   * software are not part of it.
   */
  protected override makeSlotData({ id, meta, startedUserId }: Demonstration) {
    return {
      type: DemoSlotType.Broadcast,
      id,
      embedAlias: textOf(meta.embedAlias),
      playLink: textOf(meta.playLink),
      streamId: textOf(meta.streamId),
      startedUserId,
    };
  }

  /**
   * Matches either the peer's user or the token's group. The Boolean check keeps a null user from
   * matching a tokenGroupId that is null too.
   */
  private isMine(userId: string | null) {
    const { room, authStore } = this;
    return Boolean(userId) && (userId === room.myPeer?.userId || userId === authStore.tokenGroupId);
  }
}

const STORAGE_KEY = 'zk-broadcast';

interface StartedBroadcastRecord {
  roomId: string;
  userId: string | null;
  rtmpLink: string;
  clientUniqueId: string;
  demonstrationId: string;
}

/**
 * An absent entry and one without `started` both read as null.
 */
const readRecord = () => getLocalStorageItem<{ started?: StartedBroadcastRecord } | null>(STORAGE_KEY)?.started ?? null;
