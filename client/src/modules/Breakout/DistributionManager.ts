import { action, compareShallow, computed, observable, observableRef } from 'mobx';
import type { BreakoutRoomsDraft } from './BreakoutRoomsDraft.ts';

/** How the moderator wants people spread over the rooms, and a distribution that waits for more rooms. */
export class DistributionManager {
  /** The last distribution stopped because there were too few rooms. */
  @observable accessor isInsufficientRooms = false;
  /** Those who lead the call or speak in it are distributed too. */
  @observable accessor isAllAdminsInDistribution = false;
  /** Of the waiting distribution. */
  @observable accessor distributionCountPerRoom = 0;
  @observableRef accessor pendingDistributionParticipants: readonly string[] = [];
  /** How many go into each room, as the forms say; 0 spreads people evenly. */
  @observable accessor distributeByCount = 0;
  @observable accessor shuffleByCount = 0;

  constructor(readonly store: BreakoutRoomsDraft) {}

  /** Everybody who has a room. */
  @computed({ equals: compareShallow }) get breakoutRoomsParticipantIds(): string[] {
    return [...this.store.participantsRoom.keys()];
  }

  /** By the waiting distribution. */
  get roomsNeeded(): number {
    const { distributionCountPerRoom: count, pendingDistributionParticipants: waiting } = this;
    return count ? Math.ceil(waiting.length / count) : 0;
  }

  @action setInsufficientRooms(isInsufficient: boolean) {
    this.isInsufficientRooms = isInsufficient;
  }
  @action setAllAdminsInDistribution(isIncluded: boolean) {
    this.isAllAdminsInDistribution = isIncluded;
  }
  @action setDistributionParams(participantIds: readonly string[], countPerRoom: number) {
    this.pendingDistributionParticipants = participantIds;
    this.distributionCountPerRoom = countPerRoom;
  }
  /** Of those who wait for a distribution some may have left. */
  @action keepPending(isPresent: (participantId: string) => boolean) {
    this.pendingDistributionParticipants = this.pendingDistributionParticipants.filter(isPresent);
  }
  @action setDistributeByCount(count: number) {
    this.distributeByCount = count;
  }
  @action setShuffleByCount(count: number) {
    this.shuffleByCount = count;
  }
}
