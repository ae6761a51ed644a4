/*
 * Carries a breakout session through its states and keeps the draft of rooms, the poller and this
 * participant's own place in step with it. The state changes from three sides: a moderator's start
 * or stop here, events from the bus, and polled answers. Reactions set up in the constructor do
 * what follows, such as emptying the rooms once the state is Stopped. A successful request alone
 * sets neither Started nor Stopped: the event or a later poll does. The participant's own moves go
 * through `moves` after a random delay. `dispose` has to end the reactions, the timer and the bus
 * registration.
 */
import { action, compareShallow, observable, reaction } from 'mobx';
import { lock } from '../Api/lock.ts';
import type { BreakoutRoom, BreakoutRooms, RoomApi } from '../Api/families/RoomApi.ts';
import type { BreakoutSessionStatus } from '../Api/records.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { Peer } from '../Peers/Peer.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { t } from '#locales/i18n.ts';
import { Poller } from '#shared/Poller.ts';
import { BreakoutMoveReason, BreakoutReturnReason, BreakoutSessionState } from '#shared/rooms.ts';
import { runWithRandomDelay } from '#shared/timing.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { logger } from '../Telemetry/logger.ts';
import { BreakoutMoves, type BreakoutRoomParams } from './BreakoutMoves.ts';
import { BreakoutPeople } from './BreakoutPeople.ts';

const { Initializing, Started, Starting, Stopped, Stopping, Unknown } = BreakoutSessionState;

/**
 * Reactions call these functions, so a change is noticed only if they read observable state. They
 * are also taken out of the object and called alone, so they must not depend on `this`.
 */
interface BreakoutRoomsContext {
  roomApi: Pick<
    RoomApi,
    | 'getBreakoutRooms'
    | 'createBreakoutRooms'
    | 'updateBreakoutRooms'
    | 'startBreakoutRooms'
    | 'stopBreakoutRooms'
    | 'deleteRoom'
    | 'getRoomById'
  >;
  getPeers(): readonly Peer[];
  /** Null while the room is not known, as between two of them. */
  getRoomParams(): BreakoutRoomParams | null;
  isInCall(): boolean;
  getAccessLinkId(roomId: string): string | null;
}

interface SessionEvent {
  action: string;
  groups: { room: { id: string; alias: string }; participantIds: string[] }[];
}

/**
 * The breakout rooms of a room and their session. It lives as long as the page of the room: everybody follows the
 * session. Moderators in the parent room also look after the rooms, from a panel that they open and close.
 */
export class BreakoutRoomsStore extends BreakoutPeople {
  /** Of this participant. */
  readonly moves = new BreakoutMoves(
    this.localStorage,
    () => this.context.getRoomParams(),
    () => this.sessionState === Started,
  );
  /** Key of the text that says what failed last. */
  @observable accessor error: BreakoutError | null = null;
  @observable accessor isLoading = false;
  @observable accessor isBusy = false;
  /** The session was just started or stopped: for a while it can't be changed again. */
  @observable accessor isSafetyDelay = false;
  /**
   * The first answer about the rooms has been taken. Until then an answer is accepted even if
   * something changed meanwhile; a switch to another parent room sets it back.
   */
  @observable accessor isInitialized = false;
  readonly openBreakoutRoomsSections = observable.set<string>();
  readonly breakoutRoomsPoller = new Poller<BreakoutRooms>({
    fetchCallback: () => this.fetchUnlessChanging(),
    intervalInMs: 5000,
  });
  /** A moderator has the panel open. */
  private isWatched = false;
  private safetyDelay: ReturnType<typeof setTimeout> | undefined;
  private readonly stopReactions: () => void;
  private isDisposed = false;

  /**
   * Reactions start after the fields are set, because two of them fire at once and already use the
   * moves, the poller and the context.
   */
  constructor(private readonly context: BreakoutRoomsContext) {
    super();
    const reactions = this.startReactions();
    this.stopReactions = () => reactions.forEach((stop) => stop());
    eventBus.register(this);
  }

  dispose() {
    // A return to the parent room may still be waiting out its random delay; it looks at this flag
    // when the delay ends.
    this.isDisposed = true;
    eventBus.unregister(this);
    this.clearSafetyDelay();
    this.stopReactions();
    this.breakoutRoomsPoller.dispose();
    this.setSessionState(Initializing);
  }

  /** For a moderator who looks at the rooms from the parent room, until `stopWatching`. */
  @lock('isLoading')
  async init() {
    // Set before polling starts, since `mayPoll` reads it and would refuse otherwise.
    this.isWatched = true;
    await this.startBreakoutRoomsPolling(true);
  }
  stopWatching() {
    this.isWatched = false;
    this.breakoutRoomsPoller.reset();
  }

  @lock()
  async startSession() {
    // Only a session known to be stopped can start. Unknown is refused too, so after a request the
    // event or a poll has to settle the state first.
    if (this.sessionState !== Stopped) throw new Error('Session already started');
    this.startSafetyDelay(Starting);
    const created = await this.createMissingRooms();
    // Null alone means failure. An empty list, when no room was missing, is truthy and goes on.
    if (!created) {
      this.failSessionChange(Stopped);
      return;
    }
    // Comes before the groups are built, so that they can carry the ids of the rooms just made.
    this.store.updateBreakoutRooms(created);

    const groups = this.participantGroups.map(({ room, participants }) => ({
      roomId: room.roomId,
      participantIds: participants.map(({ id }) => id),
    }));
    // Stopping empties the rooms, and so does a start that fails: people go back to where they are now.
    this.persistLastSessionRoomsSnapshot();
    const { error } = await this.context.roomApi.startBreakoutRooms({ ...this.roomIds, groups });
    if (error) {
      this.setError('breakoutRooms.startError');
      this.failSessionChange(Stopped);
    } else this.awaitSessionChange(Starting);
  }

  @lock()
  async stopSession() {
    if (this.sessionState !== Started) throw new Error('Session is not started');
    this.startSafetyDelay(Stopping);
    const { error } = await this.context.roomApi.stopBreakoutRooms(this.roomIds);
    if (error) {
      this.setError('breakoutRooms.stopError');
      this.failSessionChange(Started);
    } else this.awaitSessionChange(Stopping);
  }

  @subscribe(RoomEvent.BreakoutRoomsSessionEvent)
  handleSessionEvent({ payload }: BusEvent<typeof RoomEvent.BreakoutRoomsSessionEvent>) {
    // Whatever is not 'stop' means that a session is running, but only 'start' takes the people in
    // its groups along. Another action sets the state to Started and moves nobody from here.
    const { action: change, groups } = payload;
    if (change === 'stop') {
      this.setSessionState(Stopped);
      void this.returnAfterSession();
      return;
    }
    const { distributionManager } = this.store;
    // A distribution that still waits for more rooms belongs to the draft, so it is dropped once
    // the session runs.
    distributionManager.setInsufficientRooms(false);
    distributionManager.setDistributionParams([], 0);
    this.setSessionState(Started);

    const group = this.findOwnGroup(groups);
    if (!group) {
      // Does nothing for those who may not poll; a moderator who stays in the parent room gets
      // fresh rooms at once.
      void this.startBreakoutRoomsPolling(true);
      logger.info('Breakout room: session start, not in groups, skipping', {
        participantId: this.room?.participantId,
        groupParticipantIds: groups.flatMap(({ participantIds }) => participantIds),
      });
    } else if (change === 'start') void this.followSession(group.room);
  }

  /** The end of the session may have come while there was no connection. */
  @subscribe(RoomEvent.RoomCentrifugeConnected)
  handleRoomCentrifugeConnected() {
    void this.leaveEndedSession();
  }

  /** Before a session into another room of the draft, or with the parent room's id out of all; later for real. */
  moveParticipantToRoom(participantId: string, roomId: string, onError?: (error: Error, reason: string) => void) {
    // Empty ids or an unknown room make this a silent no-op, and so does any state other than
    // Stopped and Started, for instance while a start is under way.
    const { room } = this;
    if (!participantId || !roomId || !room) return;
    if (this.sessionState === Stopped) {
      if (roomId === room.roomId) this.store.removeParticipant(participantId);
      else this.store.moveParticipant(roomId, participantId);
      // The draft is laid out again from scratch when the state next becomes Stopped, so a move
      // made by hand has to be saved as well.
      this.persistLastSessionRoomsSnapshot();
    } else if (this.sessionState === Started) {
      void room.moderator.moveParticipant({ participantId, spaceId: room.spaceId, roomId }, onError);
    }
  }

  /** Makes the rooms that the waiting distribution needs first. */
  @lock()
  async createRoomsAndDistribute() {
    // Both values are read before the wait, so the distribution uses the count that the number of
    // rooms was worked out from. With 10 people waiting and 4 per room, 3 rooms are needed; if
    // there are 2, the amount is first raised to 3. A count of 0 needs no rooms and sends no
    // request.
    const { roomsNeeded, distributionCountPerRoom } = this.store.distributionManager;
    if (roomsNeeded > this.store.breakoutRooms.length) await this.updateBreakoutRoomsCount(roomsNeeded);
    this.distribute(distributionCountPerRoom);
  }

  @lock()
  async updateBreakoutRoomsCount(amount: number) {
    const { data, error, errorDetails } = await this.context.roomApi.updateBreakoutRooms({ ...this.roomIds, amount });
    if (error) this.handleRoomsChangeError(errorDetails?.status, 'breakoutRooms.updateRoomsError');
    if (!data?.items) return;

    // The answer to the update only shows that it worked; the list itself is fetched anew and
    // replaces the one here. If that fails, the old list stays and the error is shown.
    const rooms = await this.getBreakoutRooms();
    if (rooms.data) {
      this.updateBreakoutRooms(rooms.data.items);
      this.persistLastSessionRoomsSnapshot();
    }
    if (!rooms.error) return;
    this.setError('breakoutRooms.loadRoomsError');
    const context = { case: 'updateBreakoutRoomsCount', error: rooms.error };
    logger.error('BreakoutRooms: Failed to get breakout rooms list after update', context);
  }

  /**
   * Sends no request: the room exists only in the draft until `startSession` has the missing ones
   * created.
   */
  increaseBreakoutRoomsAmount() {
    this.store.addBreakoutRoom();
  }
  @lock()
  async decreaseBreakoutRoomsAmount() {
    const room = this.store.findRoomToDelete();
    if (!room) throw new Error('Cant find room to delete');
    // A room without an alias is known only to the draft, so it is dropped without a request.
    // Otherwise the service has to delete it first, and a refusal keeps it in the list.
    if (room.alias) {
      const { spaceId } = this.roomIds;
      const { error, errorDetails } = await this.context.roomApi.deleteRoom(spaceId, room.roomId);
      if (error) {
        this.handleRoomsChangeError(errorDetails?.status, 'breakoutRooms.deleteRoomError');
        return;
      }
    }
    this.store.deleteBreakoutRoom(room.roomId);
  }

  /** Also for those who have not loaded the rooms and know only what the parent room's record says. */
  isSessionRunning() {
    // Starting, Stopping and Unknown all count as not running. The record of the room is asked
    // only before the first state is known.
    if (this.sessionState !== Initializing) return this.sessionState === Started;
    return this.room?.breakoutRooms.session?.status === 'started';
  }

  /**
   * Also true when there are no rooms.
   */
  get areAllBreakoutRoomsSectionsClosed() {
    return this.store.breakoutRooms.every(({ roomId }) => !this.isBreakoutRoomsSectionOpen(roomId));
  }
  isBreakoutRoomsSectionOpen(roomId: string) {
    return this.openBreakoutRoomsSections.has(roomId);
  }
  @action addOpenBreakoutRoomsSection(roomId: string) {
    this.openBreakoutRoomsSections.add(roomId);
  }
  @action toggleBreakoutRoomsSection(roomId: string) {
    // `delete` returns false when the section was not open, and then it is opened.
    if (!this.openBreakoutRoomsSections.delete(roomId)) this.openBreakoutRoomsSections.add(roomId);
  }
  @action closeAllBreakoutRoomsSections() {
    this.openBreakoutRoomsSections.clear();
  }

  private startReactions() {
    const { getPeers, getRoomParams, isInCall } = this.context;
    const calmly = { delay: 100 };
    // The reaction that syncs the room runs only on a change, so the room that is already there is
    // taken here. The last reaction fires at once and reads it.
    this.moves.syncRoom();
    return [
      reaction(getPeers, (peers) => this.setPeers(peers), calmly),
      reaction(
        () => (isInCall() ? getRoomParams() : null),
        (room) => room && this.moves.syncRoom(),
        { name: 'BreakoutRoom sync', equals: compareShallow },
      ),
      reaction(
        // The end of the session may have come while the page was loading, or on the way here.
        isInCall,
        (isIn) => isIn && void this.leaveEndedSession(),
        { name: 'BreakoutRooms ended session', fireImmediately: true },
      ),
      reaction(
        () => this.participants,
        (participants) => {
          // The ids are collected first, because removing people changes the map that is being
          // read.
          const gone = [...this.store.participantsRoom.keys()].filter((id) => !participants.has(id));
          for (const id of gone) this.store.removeParticipant(id);
          this.store.distributionManager.keepPending((id) => participants.has(id));
        },
        { ...calmly, name: 'BreakoutRoomsParticipantsReaction', equals: compareShallow },
      ),
      reaction(
        () => this.breakoutRoomsPoller.data,
        (rooms) => rooms && this.takeBreakoutRooms(rooms),
        { name: 'BreakoutRooms update' },
      ),
      reaction(
        () => this.breakoutRoomsPoller.error,
        (error) => {
          if (!error) return;
          this.setError('breakoutRooms.loadRoomsError');
          logger.error('BreakoutRooms: Failed to get breakout rooms list', { case: 'loadRoomsError', error });
        },
      ),
      reaction(
        () => this.sessionState,
        (state) => {
          if (state !== Stopped) return;
          if (!this.mayPoll) this.breakoutRoomsPoller.stop();
          // Emptying comes first, so that the distribution after it starts from clear rooms. This
          // runs on every change to Stopped, including a start that failed and the first answer
          // that says so.
          this.store.resetBreakoutRooms();
          this.distributeParticipants();
        },
        { name: 'BreakoutRooms stop' },
      ),
      reaction(
        () => this.room?.parentRoomId ?? this.room?.roomId,
        (_, previous) => {
          // The watched value is the parent's id, both in the parent and in its breakout rooms.
          // Going from room 'p' to one whose parent is 'p' changes nothing; only a different
          // parent clears the rooms. Without a previous value there is nothing to forget.
          if (!previous) return;
          this.forgetRooms();
          this.isInitialized = false;
        },
        { name: 'BreakoutRooms of another room' },
      ),
      reaction(
        () => this.room,
        (room) => {
          // The place is stored on the way in both directions. Polling stops inside a breakout
          // room and starts again, with an immediate request, in the parent.
          if (room?.parentRoomId) {
            this.localStorage.updateData({ breakoutRoom: { id: room.roomId, alias: room.roomAlias } });
            this.breakoutRoomsPoller.stop();
          } else if (room) {
            this.localStorage.updateData({ parentRoomId: room.roomId });
            void this.startBreakoutRoomsPolling(true);
          }
        },
        { name: 'BreakoutRooms poller start', fireImmediately: true },
      ),
    ];
  }

  /** Only moderators in the parent room look after the rooms. */
  private get mayPoll() {
    return this.isWatched && Boolean(this.room?.isModeratorRoomRole) && !this.moves.isInBreakoutRoom();
  }
  private async startBreakoutRoomsPolling(isNow = false) {
    if (!this.mayPoll || (this.breakoutRoomsPoller.isRunning && !isNow)) return;
    await this.breakoutRoomsPoller.start({ doPollAtStart: isNow });
  }

  /** An answer from before a change would undo it here. The next one tells. */
  private async fetchUnlessChanging() {
    // Taken before the request and compared after it. If a poll leaves while the state is Started
    // and the moderator stops the session meanwhile, the state is Stopping when the answer comes,
    // so it is replaced by an empty one.
    const { isBusy, sessionState } = this;
    const answer = await this.getBreakoutRooms();
    const isChanged = isBusy || this.isBusy || this.sessionState !== sessionState;
    return isChanged && this.isInitialized ? {} : answer;
  }

  private async getBreakoutRooms(): Promise<{ data?: BreakoutRooms; error?: string }> {
    // Inside a breakout room `roomIds` names that room and not the parent, so no request is made.
    return this.moves.isInBreakoutRoom() ? {} : this.context.roomApi.getBreakoutRooms(this.roomIds);
  }

  /**
   * As one action: reactions to the new state run only after the rooms and people below are in
   * place.
   */
  @action private takeBreakoutRooms({ items, session }: BreakoutRooms) {
    this.setSessionState(stateOfStatus[session.status] ?? Unknown);
    this.updateBreakoutRooms(items);
    if (this.isInitialized) return;
    this.isInitialized = true;
    // Default rooms are made only on the first answer, so a moderator who later removes rooms does
    // not get them back with the next poll.
    if (this.sessionState === Stopped && !items.length) this.store.createDefaultBreakoutRooms(this.roomIds.roomId);
    // The reaction on the peers reports changes only, so those already present are handed over
    // here.
    this.setPeers(this.context.getPeers());
  }

  /** Null when they could not be made. */
  private async createMissingRooms(): Promise<BreakoutRoom[] | null> {
    // The new rooms continue the numbering. With 5 rooms in the draft, 2 of them not created, it
    // starts at 5 - 2 + 1 = 4, which gives 4 and 5.
    const amount = this.store.findNotCreatedRooms().length;
    if (!amount) return [];
    const { data, error } = await this.context.roomApi.createBreakoutRooms({
      ...this.roomIds,
      // The service adds the number.
      namePrefix: t('breakoutRooms.prefix', { roomNumber: '' }),
      amount,
      enumerationStartIdx: this.store.breakoutRooms.length - amount + 1,
    });
    if (!error) return data?.items ?? [];
    logger.error('BreakoutRooms: Failed to create breakout rooms', { case: 'createMissingRooms', error });
    this.setError('breakoutRooms.startError');
    return null;
  }

  /** Waits before the move: everybody hears of the session at the same moment. */
  private async followSession({ id, alias }: { id: string; alias: string }) {
    const move = () => this.moves.moveToBreakoutRoom(id, alias, BreakoutMoveReason.SessionStart);
    await runWithRandomDelay({ maxDelayMs: 4500, callback: move });
    logger.info('Execution of moveToBreakoutRoom finished', { case: 'handleSessionEvent' });
  }

  /** Nobody stays alone in a breakout room whose session is over. */
  private async leaveEndedSession() {
    const { getAccessLinkId, getRoomParams, isInCall, roomApi } = this.context;
    const room = getRoomParams();
    if (!room?.parentRoomId || !isInCall()) return;
    try {
      const linkId = getAccessLinkId(room.parentRoomId);
      const parent = await roomApi.getRoomById(room.spaceId, room.parentRoomId, linkId);
      if (parent.room.breakoutRooms.session?.status === 'started') return;
      this.setSessionState(Stopped);
      await this.returnAfterSession();
    } catch (error) {
      logger.warn('Breakout rooms: failed to look for a running session', { case: 'leaveEndedSession', error });
    }
  }
  private async returnAfterSession() {
    const move = () => !this.isDisposed && this.moves.returnToParentRoom(BreakoutReturnReason.SessionOver);
    await runWithRandomDelay({ maxDelayMs: 2500, callback: move });
    logger.info('Execution of returnToParentRoom finished', { case: 'handleSessionEvent' });
  }

  /**
   * Looks for the participant id of the room first, then for the id of the own peer. An id that is
   * not known matches no group.
   */
  private findOwnGroup(groups: SessionEvent['groups']) {
    const myPeerId = [...this.peerParticipants.values()].find(({ peer }) => peer?.isMe)?.id;
    const withId = (id: string | undefined) => groups.find(({ participantIds }) => id && participantIds.includes(id));
    return withId(this.room?.participantId) ?? withId(myPeerId);
  }

  private get room() {
    return this.moves.room;
  }
  private get roomIds() {
    if (!this.room) throw new Error('Room info is not available');
    const { spaceId, roomId } = this.room;
    return { spaceId, roomId };
  }

  @action private startSafetyDelay(state: typeof Starting | typeof Stopping) {
    // An older timer would end the new delay too early: one set at 0 s fires at 7 s, only 2 s into
    // a change begun at 5 s.
    this.clearSafetyDelay();
    this.isSafetyDelay = true;
    this.setSessionState(state);
    this.safetyDelay = setTimeout(() => this.clearSafetyDelay(), 7000);
  }
  @action private clearSafetyDelay() {
    clearTimeout(this.safetyDelay);
    this.isSafetyDelay = false;
  }
  /** Unless its event came already, it or the next poll tells how the session is now. */
  private awaitSessionChange(from: BreakoutSessionState) {
    // If the event arrived before the answer to the request, the state is already Started or
    // Stopped and must not be overwritten.
    if (this.sessionState === from) this.setSessionState(Unknown);
  }
  @action private failSessionChange(state: typeof Started | typeof Stopped) {
    // Nothing changed on the service's side as far as is known, so the wait ends at once and the
    // moderator can try again.
    this.clearSafetyDelay();
    this.setSessionState(state);
  }

  private handleRoomsChangeError(status: number | undefined, error: BreakoutError) {
    // Status 409 gets the text about an active call, whichever change was refused, and a toast
    // besides the stored error.
    if (status !== 409) {
      this.setError(error);
      return;
    }
    this.setError('breakoutRooms.deleteRoomActiveCallError');
    showErrorToast(t('breakoutRooms.deleteRoomActiveCallError'));
  }
  @action private setError(error: BreakoutError) {
    this.error = error;
  }
}

type BreakoutError =
  `breakoutRooms.${'loadRooms' | 'start' | 'stop' | 'updateRooms' | 'deleteRoom' | 'deleteRoomActiveCall'}Error`;

/**
 * A status without an entry here becomes Unknown, from which a session can be neither started nor
 * stopped.
 */
const stateOfStatus: Partial<Record<BreakoutSessionStatus, BreakoutSessionState>> = {
  ready: Stopped,
  stopped: Stopped,
  started: Started,
};
