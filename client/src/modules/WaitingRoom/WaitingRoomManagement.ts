import { observable, observableRef } from 'mobx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Somebody who waits to be let in. */
export interface WaitingUser {
  /** Of this wait, not of the person. */
  waitId: string;
  name: string;
  email?: string;
}

/** The people who wait to be let in. */
export class WaitingRoomManagement {
  /** How the people who wait are announced. */
  @observable accessor waitingSnackbarState: 'initial' | 'one-waiting-snackbar' | 'crowd-waiting-snackbar' = 'initial';
  // Nobody is listed yet.
  @observableRef accessor waitingUsers: readonly WaitingUser[] = [];

  constructor(readonly room: RoomStore) {}

  async allowParticipantEnterRoom(waitId: string) {
    await pelQuintApiClient.room.allowParticipantEnterRoom({ ...this.address, waitId });
  }
  async declineParticipantEnterRoom(waitId: string) {
    await pelQuintApiClient.room.declineParticipantEnterRoom({ ...this.address, waitId });
  }
  async allowEverybodyEnterRoom() {
    await pelQuintApiClient.room.allowEverybodyEnterRoom(this.address);
  }
  async declineEverybodyEnterRoom() {
    await pelQuintApiClient.room.declineEverybodyEnterRoom(this.address);
  }

  private get address() {
    const { spaceId, id: roomId } = this.room;
    if (!spaceId || !roomId) throw new Error('Missing spaceId or roomId');
    return { spaceId, roomId };
  }
}
