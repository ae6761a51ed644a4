/*
 * Wraps the remote control of a room so that components needn't know their own peer id. The hook
 * keeps one wrapper for each room store. The wrapper has no state of its own: its getters read the
 * store at the moment of access, which lets MobX track just what a component uses. The steps are
 * passed on to the store, some with the local id filled in.
 */
import { useMemo } from 'react';
import { RemoteControlAction, RemoteControlRejectReason } from '#modules/Api/families/RemoteControlApi.ts';
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** Remote control as the local participant has it: whom they control, who controls them, and every step to there. */
export function useRemoteControlActions(): RemoteControlActions {
  const { roomStore } = useStores();
  return useMemo(() => new RemoteControlActions(roomStore), [roomStore]);
}

/** Only what an observing component reads draws it again. */
export class RemoteControlActions {
  constructor(private readonly room: Pick<RoomStore, 'grid' | 'myPeer' | 'remoteControl'>) {}

  /** Somebody works on a shared screen of another one. */
  get hasRemoteControl() {
    // `isPeerSlot` has to come first, because other slots needn't have a peer to ask.
    return this.room.grid.slots.demo.some((slot) => slot.isPeerSlot() && slot.peer.hasRemoteControlRole);
  }
  get isRemoteControlRequested() {
    return this.store.isRemoteControlRequested;
  }
  get hasRemoteControlRequest() {
    return this.store.hasRemoteControlRequest;
  }
  get isController() {
    return this.store.isController;
  }
  get isControlled() {
    return this.store.isControlled;
  }
  get controllerId() {
    return this.store.controllerId;
  }
  get controlledId() {
    return this.store.controlledId;
  }
  get remoteControlSession() {
    return this.store.remoteControlSession;
  }
  get isBusy() {
    return this.store.isBusy;
  }
  get error() {
    return this.store.error;
  }

  readonly requestRemoteControl = async (controlledId: string) =>
    this.store.requestControl(this.myId, controlledId, RemoteControlAction.Control);

  readonly giveRemoteControl = async (controllerId: string) => this.store.giveControl(controllerId, this.myId);

  /**
   * Arrow fields keep `this`, so these can be handed over as event handlers.
   */
  readonly abortRemoteControlRequest = () => this.store.abortControlRequest();
  readonly acceptRemoteControl = () => this.store.acceptControl();
  readonly finishRemoteControl = (participantId: string) => this.store.finishControl(participantId);

  readonly rejectRemoteControl = async () => {
    const { controllerId, controlledId } = this.store;
    // Without both sides there is no request to turn down, and the call ends quietly.
    if (!controllerId || !controlledId) return;
    await this.store.rejectControl(controllerId, controlledId, RemoteControlRejectReason.UserReject);
  };

  /**
   * Read from the room each time and not kept, so it is always the room's current one.
   */
  private get store() {
    return this.room.remoteControl;
  }

  private get myId() {
    const { myPeer } = this.room;
    // The local peer must exist before control is requested or given; the other steps don't need
    // it.
    if (!myPeer) throw new Error('myPeer is not defined');
    return myPeer.peerId;
  }
}
