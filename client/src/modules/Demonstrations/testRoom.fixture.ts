/*
 * Lets a store run against a made-up room instead of a server. Its requests are recorded and get
 * whatever `answer` returns, while the state behind `params` can be changed from the test.
 * `running` is the list of demonstrations: `loadCall` puts it into the call data, `start` and
 * `stop` post it on the event bus.
 */
import { observable, runInAction } from 'mobx';
import { type FakeAnswer, fakeService } from '../Api/fakeService.fixture.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { TestGrid } from '../Grid/testGrid.fixture.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { Demonstration } from '../OutsideData/activeCall.ts';

/** The joined call of somebody with the user id "me", whom the service tells of what others demonstrate. */
export class TestRoom {
  readonly grid = new TestGrid();
  readonly me = observable({
    userId: 'me' as string | undefined,
    isModerator: false,
    hasScreenSharingPermission: true,
  });
  readonly requests: string[] = [];
  answer: () => FakeAnswer | Promise<FakeAnswer> = () => [200, {}];
  private running: Demonstration[] = [];
  /**
   * Not deep, so `callData` is tracked by reference: a change inside it notifies nobody, and a new
   * object has to be assigned.
   */
  private readonly state = observable(
    { id: 'room', callData: null as object | null, isRoomJoined: true, isDemoCountLimitExceed: false },
    undefined,
    { deep: false },
  );

  constructor() {
    fakeService(pelQuintApiClient.room.api, ({ line }) => {
      this.requests.push(line.replace(/\?.*/, '').replace('spaces/space/rooms/room/demonstrations/', ''));
      return this.answer();
    });
  }

  /** What a store is made with: the room and the person's own store. */
  get params() {
    const { grid, me, state } = this;
    const room = {
      // Getters read the observable state at each access; plain values would stay as they were
      // when `params` was read.
      get id() {
        return state.id;
      },
      get roomCall() {
        return `call in ${state.id}`;
      },
      spaceId: 'space',
      grid: grid.grid,
      calls: state,
      myPeer: me,
      isPeersAndParticipantsLoaded: true,
      get isRoomJoined() {
        return state.isRoomJoined;
      },
      get isDemoCountLimitExceed() {
        return state.isDemoCountLimitExceed;
      },
    };
    return [room as never, { tokenGroupId: 'group' } as never] as const;
  }

  /** As the service answers it to whoever asks anew. */
  loadCall(...demonstrations: Demonstration[]) {
    this.running = demonstrations;
    runInAction(() => (this.state.callData = { callId: 'call', demonstrations }));
  }

  moveTo(id: string) {
    runInAction(() => (this.state.id = id));
  }

  /** Something else of the call has changed. */
  touchCall() {
    // A copy is a new reference, so observers run although the demonstrations are the same array.
    runInAction(() => (this.state.callData = { ...this.state.callData }));
  }

  start(demonstration: Demonstration) {
    // A new array leaves the lists that were already loaded or posted unchanged.
    this.running = [...this.running, demonstration];
    this.tell({ startedDemonstrationId: demonstration.id });
  }

  stop(id: string) {
    this.running = this.running.filter((one) => one.id !== id);
    this.tell({ stoppedDemonstrationId: id });
  }

  /**
   * The event carries the whole list beside the change; `callData` stays as it was last loaded.
   */
  private tell(change: object) {
    eventBus.post(RoomEvent.DemonstrationsUpdated, { ...change, allDemonstrations: this.running });
  }
}
