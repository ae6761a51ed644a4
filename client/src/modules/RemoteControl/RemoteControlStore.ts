import { observable, observableRef } from 'mobx';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Handing mouse and keyboard to another participant. */
export class RemoteControlStore {
  /** Somebody asks to control this participant's screen. */
  @observable accessor hasRemoteControlRequest = false;
  @observable accessor isController = false;
  @observable accessor controllerId: string | null = null;
  @observable accessor controlledId: string | null = null;
  @observableRef accessor error: { readonly text: string } | null = null;
  readonly remoteControlSession: object | null = null;

  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}

  /** The one who asks to control this participant's screen, if anybody does. */
  get waitingForRemoteControl(): readonly { controllerId: string }[] {
    const { controllerId, hasRemoteControlRequest } = this;
    return hasRemoteControlRequest && controllerId ? [{ controllerId }] : [];
  }

  // Not built yet: the room already tells it what it must know.
  async acceptControl() {}
  async rejectControl(_controllerId: string, _controlledId: string, _reason: 'user_reject') {}
  async finishControl(_participantId: string) {}
  reset() {}
}
