/*
 * Keeps one small invitation tile in the grid in step with the room. Each event it listens to
 * leads to the same check, which reads the room's present state and not the content of the event,
 * so a repeated event does no harm. The check adds or removes the tile in the shared slots under
 * one fixed id. Listening starts in the constructor and lasts until dispose.
 */
import { action } from 'mobx';
import { eventBus, subscribe } from '../Bus/eventBus.ts';
import { isRecordPage } from '#shared/address.ts';
import { CallEvent, WaitingRoomEvent } from '#shared/busEvents.ts';
import { RoomType } from '#shared/rooms.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import type { GridRoom } from './gridParams.ts';
import type { GridSlots } from './GridSlots.ts';
import { Slot } from './Slot.ts';
import { SlotViewType, SpecialSlotId } from './slotViews.ts';

/** Offers to invite others while a host sits alone in a public room. */
export class InviteSlotProcessor {
  constructor(
    private readonly room: GridRoom,
    private readonly slots: GridSlots,
  ) {
    eventBus.register(this);
  }

  @action
  processInviteSlot() {
    const { room, type, myPeer, allPeers, totalDemoSlots, isIframe } = this.room;
    if (isRecordPage() || isIframe) return;
    if (type !== RoomType.Lesson || !room?.isPublic || !(myPeer?.isSpeaker || myPeer?.isModerator)) return;
    // One peer and no demo slots bring the tile; a second peer or a first demo slot takes it away.
    if (allPeers.length === 1 && totalDemoSlots === 0) this.addInviteSlot();
    else this.removeInviteSlot();
  }

  addInviteSlot() {
    // The check runs after every event, so the tile may stand already and must not be added twice.
    if (this.slots.getSlot(SpecialSlotId.Invite)) return;
    const slotData = { type: DemoSlotType.InviteSlot };
    this.slots.addCustomSlot(new Slot({ slotId: SpecialSlotId.Invite, slotViewType: SlotViewType.Small, slotData }));
  }

  removeInviteSlot() {
    this.slots.removeCustomSlot(SpecialSlotId.Invite);
  }

  @subscribe(CallEvent.PeerAdded)
  handlePeerAdded() {
    this.processInviteSlot();
  }
  @subscribe(CallEvent.PeerDeleted)
  handlePeerDeleted() {
    this.processInviteSlot();
  }
  @subscribe(WaitingRoomEvent.JoinApproved)
  handlePeerJoinApproved() {
    this.processInviteSlot();
  }
  @subscribe(CallEvent.StartDemo)
  handleStartDemo() {
    logger.info('Received StartDemo event in InviteSlotProcessor');
    this.processInviteSlot();
  }
  @subscribe(CallEvent.StopDemo)
  handleStopDemo() {
    logger.info('Received StopDemo event in InviteSlotProcessor');
    this.processInviteSlot();
  }

  dispose() {
    eventBus.unregister(this);
  }
}
