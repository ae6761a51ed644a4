import type { Subscription } from 'centrifuge';
import { action, compareShallow, computed, observable, observableRef } from 'mobx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus, subscribe } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { logger } from '../Telemetry/logger.ts';
import { readWaitingUser, type WaitingUser } from './WaitingUser.ts';

/** The people who wait to be let in, for the moderators, and what these decide. */
export class WaitingRoomManagement {
  /** In the order of their coming. */
  @observableRef accessor waitingUsers: readonly WaitingUser[] = [];
  /** The notice that is on the screen. */
  @observable accessor waitingSnackbarState: WaitingSnackbarState = WaitingSnackbarState.Initial;
  @observable accessor isSubscribed = false;
  /** To the comings and goings in the waiting room. */
  private subscription: Subscription | null = null;
  /** Changes when the subscription is wanted anew or no more: who then still prepares one gives up. */
  private wish: object | null = null;
  /** By the id of a connection: whose wait it keeps up. */
  private readonly connections = new Map<string, string>();
  /** Connections in whose place a later one has come. The service counts them until it gives up their dead line. */
  private readonly replaced = new Set<string>();

  constructor(readonly roomStore: RoomStore) {
    eventBus.register(this);
  }

  @computed({ equals: compareShallow })
  get waitingUsersIds() {
    return this.waitingUsers.map(({ waitId }) => waitId);
  }

  async subscribeToWaitingRoomLeaveJoinEvent() {
    const { spaceId, id: roomId } = this.roomStore;
    if (!spaceId || !roomId) {
      log.info('Waiting room management skipping join-leave subscription. Room or space not loaded yet');
      return;
    }
    if (this.subscription) {
      log.info('Already subscribed to waiting room management. Skipping');
      return;
    }
    const wish = (this.wish = {});
    const requestToken = () => api.getWaitingRoomAdminJoinToken({ spaceId, roomId });
    const { data, error } = await requestToken();
    if (this.wish !== wish) return;
    if (!data?.token) {
      log.warn('WaitingRoom: failed to get waiting room token', { error });
      return;
    }

    const refreshToken = async () => {
      log.info('Waiting room management going to refresh admin join token');
      const answer = await requestToken();
      if (!answer.data?.token) {
        log.warn('WaitingRoom: get subscription refresh token error', { error: answer.error });
        throw new Error('Waiting room management get subscription refresh token error');
      }
      log.info('Waiting room management get subscription refresh token success');
      return answer.data.token;
    };
    this.subscription = this.createSubscription(`waitroom:${roomId}`, data.token, refreshToken);
    await this.subscription.ready();
    log.info('Waiting room management subscription is ready');
  }

  private createSubscription(channel: string, token: string, getToken: () => Promise<string>) {
    const { roomEventBroker } = this.roomStore;
    const { centrifuge } = roomEventBroker;
    // The connection takes one subscription of a channel, and remembers one that has ended.
    const ended = centrifuge.getSubscription(channel);
    if (ended) centrifuge.removeSubscription(ended);

    const subscription = roomEventBroker.createSubscription({
      channel,
      subscribe: true,
      subscriptionOpts: { token, getToken, joinLeave: true },
    });
    subscription.on('join', (context) => {
      log.info('Waiting room management: participant join channel');
      this.joinWaitingRoomListener(context);
    });
    subscription.on('leave', (context) => {
      log.info('Waiting room management: participant leave channel');
      this.leaveWaitingRoomListener(context);
    });
    subscription.on('subscribed', () => {
      log.info('Waiting room management: admin subscribed to channel');
      this.setIsSubscribed(true);
    });
    subscription.on('unsubscribed', ({ code }) => {
      log.info('Waiting room management: admin unsubscribed from channel', { code });
      this.setIsSubscribed(false);
    });
    subscription.on('error', ({ error }) => {
      log.info('Waiting room management: admin subscription error', { error });
      this.setIsSubscribed(false);
    });
    subscription.on('state', ({ oldState, newState }) => {
      log.info('Waiting room management: subscription state changed', { oldState, newState });
    });
    return subscription;
  }

  unsubscribe() {
    log.info('Waiting room management: unsubscribe intent');
    this.wish = null;
    const { subscription } = this;
    if (!subscription) return;
    this.subscription = null;
    subscription.unsubscribe();
    subscription.removeAllListeners();
    log.info('Waiting room management: subscription unsubscribe has been triggered');
  }

  /** The reason is for the log. A failed request leaves the list as it is. */
  async fetchUsersList(reason: string) {
    const { spaceId, id: roomId } = this.roomStore;
    if (!spaceId || !roomId) {
      log.info('Waiting room management: skipping fetch users list. No space or room loaded yet', { reason });
      return;
    }
    const { data, error } = await api.getWaitingRoomPresence({ spaceId, roomId });
    // Meanwhile the person has gone to another room.
    if (this.roomStore.id !== roomId) return;
    if (!data) {
      log.warn('WaitingRoom: Failed to fetch waiting users list', { reason, error });
      return;
    }
    const places = new Map(this.waitingUsersIds.map((waitId, place) => [waitId, place]));
    this.connections.clear();
    const users = new Map<string, WaitingUser>();
    for (const [client, { user: record }] of Object.entries(data.presence)) {
      const user = readWaitingUser(record);
      if (!user) continue;
      if (!this.replaced.has(client)) this.connections.set(client, user.waitId);
      // A dead line brings nobody back. But the answer may be older than the connection that came in its place.
      else if (!places.has(user.waitId)) continue;
      users.set(user.waitId, user);
    }
    log.debug('Updating users list with just fetched data', { reason, usersCount: users.size });
    // The answer has an order of its own: with every one of them the rows would change places under the pointer.
    const placeOf = ({ waitId }: WaitingUser) => places.get(waitId) ?? places.size;
    this.setWaitingUsers([...users.values()].toSorted((one, other) => placeOf(one) - placeOf(other)));
  }

  /** What happened while there was no connection is missing in the list. */
  @subscribe(RoomEvent.RoomCentrifugeConnected)
  handleRoomCentrifugeConnected() {
    const { roomPermissions } = this.roomStore.rootStore.participantStore;
    if (roomPermissions?.canUseWaitingRoomManagement) void this.fetchUsersList('room-connected');
  }

  // The list changes when those who were decided on leave the waiting room, not with the decision.

  async allowParticipantEnterRoom(waitId: string) {
    log.debug('Waiting room management: Allowing participant to enter room', this.describe(waitId));
    const { room } = this;
    if (room && waitId) await api.allowParticipantEnterRoom({ ...room, waitId });
  }

  async declineParticipantEnterRoom(waitId: string) {
    log.debug('Waiting room management: Declining participant from entering room', this.describe(waitId));
    const { room } = this;
    if (room && waitId) await api.declineParticipantEnterRoom({ ...room, waitId });
  }

  async allowEverybodyEnterRoom() {
    const { room } = this;
    if (!room) {
      log.info('Waiting room management: skipping allow everyone to enter room. No space or room loaded yet');
      return;
    }
    log.info('Waiting room management: allowing everyone to enter room');
    await api.allowEverybodyEnterRoom(room);
  }

  async declineEverybodyEnterRoom() {
    const { room } = this;
    if (!room) {
      log.info('Waiting room management: skipping decline everyone to enter room. No space or room loaded yet');
      return;
    }
    log.info('Waiting room management: declining everyone from entering room');
    await api.declineEverybodyEnterRoom(room);
  }

  /** The room that people wait for. A breakout room has no door of its own. */
  private get room() {
    const { spaceId, parentRoomId, id } = this.roomStore;
    const roomId = parentRoomId || id;
    return spaceId && roomId ? { spaceId, roomId } : null;
  }

  private describe(waitId: string) {
    const { roomId = '-', spaceId = '-' } = this.room ?? {};
    return { waitId: waitId || '-', roomId, spaceId };
  }

  joinWaitingRoomListener({ info }: PresenceChange) {
    const user = readWaitingUser(info.user);
    if (!user) return;
    for (const [client, waitId] of this.connections) {
      if (waitId === user.waitId && client !== info.client) this.replace(client);
    }
    this.connections.set(info.client, user.waitId);
    this.addNewUser(user);
  }
  leaveWaitingRoomListener({ info }: PresenceChange) {
    const user = readWaitingUser(info.user);
    if (!user || this.replaced.delete(info.client)) return;
    this.connections.delete(info.client);
    // After a change of network the person waits on by another connection.
    if (![...this.connections.values()].includes(user.waitId)) this.removeUser(user.waitId);
  }
  private replace(client: string) {
    this.connections.delete(client);
    this.replaced.add(client);
    // What still counts then is another tab of the same person.
    setTimeout(() => this.replaced.delete(client), LONGEST_DEAD_LINE_MS);
  }

  @action setWaitingUsers(users: readonly WaitingUser[]) {
    this.waitingUsers = [...users];
  }
  @action addNewUser(user: WaitingUser) {
    const { waitId } = user;
    log.info('Waiting room management: add new user', { waitId });
    const place = this.waitingUsersIds.indexOf(waitId);
    // Whoever is on the screen stays in their place, and isn't announced again.
    this.waitingUsers = place < 0 ? [...this.waitingUsers, user] : this.waitingUsers.with(place, user);
  }
  @action removeUser(waitId: string) {
    log.info('Waiting room management: remove user', { waitId });
    this.waitingUsers = this.waitingUsers.filter((user) => user.waitId !== waitId);
  }

  @action setWaitingSnackbarState(state: WaitingSnackbarState) {
    this.waitingSnackbarState = state;
  }
  @action setIsSubscribed(isSubscribed: boolean) {
    this.isSubscribed = isSubscribed;
  }
}

export const WaitingSnackbarState = {
  Initial: 'initial',
  OneWaiting: 'one-waiting-snackbar',
  CrowdWaiting: 'crowd-waiting-snackbar',
} as const;
export type WaitingSnackbarState = (typeof WaitingSnackbarState)[keyof typeof WaitingSnackbarState];

interface PresenceChange {
  /** `client` is the connection's id. */
  info: { client: string; user: string };
}

/** By then the service has noticed that a line is dead. */
const LONGEST_DEAD_LINE_MS = 60_000;

const api = pelQuintApiClient.room;

const writer =
  (level: 'debug' | 'info' | 'warn') =>
  (message: string, context: object = {}) =>
    logger[level](message, { case: 'waiting-room-management', ...context });
const log = { debug: writer('debug'), info: writer('info'), warn: writer('warn') };
