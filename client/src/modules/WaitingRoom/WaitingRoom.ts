import { jwtDecode } from 'jwt-decode';
import { action, computed, observable, reaction, runInAction } from 'mobx';
import { getApiErrorCode } from '../Api/apiErrors.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { CentrifugeConnection } from '../Realtime/CentrifugeConnection.ts';
import { isRegularRoomRole, type RoomRole } from '#shared/roles.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { WaitingRoomEvent } from '#shared/busEvents.ts';
import { isValidEmail } from '#shared/email.ts';
import { JoinApprovalStatus, RoomErrorCode, WaitingRoomAudience } from '#shared/rooms.ts';
import { getLocalStorageItem, removeLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { runWithRandomDelay } from '#shared/timing.ts';
import { Absence } from '../RoomCall/Absence.ts';
import { logger } from '../Telemetry/logger.ts';
import { TICKET_KEY } from './ticketKey.ts';

/**
 * Waiting for a moderator to let this person in: asks for it, hears the decision on a realtime connection of its own,
 * keeps the ticket that proves the approval, and starts the join.
 */
export class WaitingRoom {
  @observable accessor ticket: string | null = null;
  @observable accessor joinApproval: JoinApprovalStatus = JoinApprovalStatus.Initial;
  /** The person asked to join under a name. */
  @observable accessor hasUsernameToJoinRoom = false;
  /** The person has asked to be let in, and nobody has decided yet. No change of the room during a call brings it back. */
  @observable accessor isUndecided = false;
  @observable accessor connectionState: RealtimeConnectionState = RealtimeConnectionState.Disconnected;
  @observable accessor _isConnectionError = false;
  @observable accessor _hasInvalidJoinEmail = false;
  /** The service's code of the last join that failed. */
  lastErrorCode: string | null = null;

  private centrifuge = createConnection();
  private watchConnectingTimerId: ReturnType<typeof setTimeout> | undefined;
  /** Of the person who waits. */
  private readonly absence = new Absence();
  private returnTimer: ReturnType<typeof setTimeout> | undefined;
  /** The person was away for long, and it is not known yet whether the waiting room was turned off meanwhile. */
  private isTurnUnclear = false;

  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {
    reaction(
      () => this.room.roomAlias,
      () => runInAction(() => (this.ticket = this.getTicketFromLS())),
      { name: 'Waiting room ticket from LS' },
    );
  }

  /** Whether people wait here at all. */
  @computed get isEnabled() {
    const { waitingRoomAudience } = this.room;
    return waitingRoomAudience !== WaitingRoomAudience.Nobody && waitingRoomAudience !== WaitingRoomAudience.Everybody;
  }
  get isJoinApprovalNeeded() {
    return this.joinApproval === JoinApprovalStatus.NeedApprove;
  }
  /** For a decision, or for the turn to join after it. */
  get isWaiting() {
    return (
      this.hasUsernameToJoinRoom && (this.isJoinApprovalNeeded || this.joinApproval === JoinApprovalStatus.Approved)
    );
  }
  get hasInvalidTicket() {
    return this.lastErrorCode === RoomErrorCode.WaitRoomInvalidTicket;
  }
  /** After a refusal the connection is closed on purpose. */
  get isConnectionError() {
    return this._isConnectionError && this.joinApproval !== JoinApprovalStatus.Denied;
  }
  get hasInvalidJoinEmail() {
    return this._hasInvalidJoinEmail;
  }
  get isConnected() {
    return this.connectionState === RealtimeConnectionState.Connected;
  }
  get isConnecting() {
    return this.connectionState === RealtimeConnectionState.Connecting;
  }
  /** A breakout room goes by the ticket of the room that it was split from. */
  get localStorageKey() {
    return `${TICKET_KEY}${this.room.parentRoomId ?? this.room.id}`;
  }

  /** With every load of the room the question is open again; only a ticket answers it for those who must wait. */
  setInitialJoinApproval(role: RoomRole) {
    const mustWait = this.isClosedTo(role) && !this.ticket;
    this.setJoinApproval(mustWait ? JoinApprovalStatus.NeedApprove : JoinApprovalStatus.NotNeedApprove);
  }

  /** Whether the participant is here because a moderator let them in. */
  get hasLetIn() {
    return Boolean(this.ticket) && this.isClosedTo(this.room.roleInRoom);
  }

  private isClosedTo(role: RoomRole) {
    return this.isEnabled && isRegularRoomRole(role) && !this.room.isBreakoutRoom;
  }

  /** Resolves when the request is made and the connection tried, not when a moderator has decided. */
  async requestApproval(name: string, email = '') {
    const { spaceId, id: roomId, roleInRoom } = this.room;
    if (!spaceId || !roomId || !name) {
      const message = 'WaitingRoom: Skip sending approval request for waiting room, not all params still exist';
      logger.error(message, LOG_SCOPE);
      return;
    }
    this.lastErrorCode = null;
    this.setHasInvalidJoinEmail(false);
    this.watchConnecting();
    this.absence.watch();
    this.isTurnUnclear = false;
    this.setHasUsernameToJoinRoom(true);
    this.setConnectionState(RealtimeConnectionState.Connecting);
    logger.info('Waiting room user connection going to be initialized', { ...LOG_SCOPE, name, roleInRoom });

    const { centrifuge } = this;
    // The site whose link brought the person may have spoilt it, and the form has no field then to correct it.
    const asker = { name, email: isValidEmail(email) ? email : undefined };
    const request = () => pelQuintApiClient.room.getWaitingRoomUserJoinToken({ spaceId, roomId, ...asker });
    const { data, error, errorDetails } = await request();
    if (!data) {
      logger.error('WaitingRoom: get centrifuge connect token error', { ...LOG_SCOPE, error: errorDetails ?? error });
      if (errorDetails?.status === 400) this.refuseEmail();
      return;
    }
    // Given up meanwhile.
    if (centrifuge !== this.centrifuge) return;
    // Over a satellite the request alone takes seconds, and so does the connection.
    this.watchConnecting();

    logger.info('Waiting room got centrifuge connect token. Going to establish connection', LOG_SCOPE);
    await this.connect(data.token, async () => {
      logger.info('Waiting room going to get centrifuge refresh token', LOG_SCOPE);
      const answer = await request();
      if (!answer.data) {
        const context = { ...LOG_SCOPE, error: answer.error };
        logger.warn('WaitingRoom: get centrifuge refresh token error', context);
        throw new Error('Waiting room get centrifuge refresh token error');
      }
      logger.info('Waiting room got centrifuge refresh token', LOG_SCOPE);
      return answer.data.token;
    });
    logger.info('Waiting room connection established', LOG_SCOPE);
  }

  private async connect(token: string, getToken: () => Promise<string>) {
    const { centrifuge } = this;
    let wasConnected = false;
    try {
      await centrifuge.connect({
        token,
        getToken,
        publicationEventsHandler: ({ data }) => this.waitingRoomListener(data as WaitingRoomMessage),
        connectingEventsHandler: () => {
          clearTimeout(this.returnTimer);
          this.absence.begin();
          this.setConnectionState(RealtimeConnectionState.Connecting);
        },
        connectedEventsHandler: () => {
          // From now on the client comes back by itself. On a page that slept the watchdog would ring before it can.
          this.stopWatchConnecting();
          // What was decided meanwhile is told first, and finds the person away.
          this.returnTimer = setTimeout(() => this.absence.watch(), RETURN_MS);
          this.setConnectionState(RealtimeConnectionState.Connected);
          this.setIsConnectionError(false);
          if (wasConnected) void this.catchUpWithRoom();
          wasConnected = true;
        },
        disconnectedEventsHandler: () => {
          this.setConnectionState(RealtimeConnectionState.Disconnected);
          this.setIsConnectionError(true);
        },
      });
    } catch {
      // A connection that was given up on purpose has not failed.
      if (centrifuge === this.centrifuge) this.setIsConnectionError(true);
    }
  }

  /** Decisions are told again when the line is back, but not that the waiting room was turned off. */
  private async catchUpWithRoom() {
    // The absence is forgotten before a slow answer comes, or the answer to the next question after a lost one.
    this.isTurnUnclear ||= this.absence.isPastTurn;
    const { centrifuge } = this;
    try {
      await this.room.reloadRoomInfo();
    } catch (error) {
      logger.warn('Waiting room: Failed to renew room info', { ...LOG_SCOPE, error });
      return;
    }
    if (centrifuge !== this.centrifuge || !this.isUndecided) return;
    if (!this.isEnabled) this.enterOpenRoom(this.isTurnUnclear);
    this.isTurnUnclear = false;
  }

  private waitingRoomListener({ event, payload }: WaitingRoomMessage) {
    const { callId, waitId, ticket, waitingRoomAudience } = payload ?? {};
    logger.info('Waiting room channel event received', { ...LOG_SCOPE, event, callId, waitId });

    if (event === WaitingRoomChannelEvent.UpdateRoomSettings) {
      if (this.room.waitingRoomAudience !== WaitingRoomAudience.All || waitingRoomAudience) return;
      this.enterOpenRoom();
    }
    if (event === WaitingRoomChannelEvent.JoinRoom && ticket) {
      logger.info('Waiting room access approved', LOG_SCOPE);
      this.setTicket(ticket);
      this.setJoinApproval(JoinApprovalStatus.Approved);
      eventBus.post(WaitingRoomEvent.JoinApproved, {});
      this.enter();
    }
    if (event === WaitingRoomChannelEvent.ExitWait) {
      logger.info('Waiting room access denied', LOG_SCOPE);
      this.setJoinApproval(JoinApprovalStatus.Denied);
      this.hangUp();
    }
  }

  private enterOpenRoom(isPastTurn?: boolean) {
    logger.info('Waiting room is turned off', LOG_SCOPE);
    this.setJoinApproval(JoinApprovalStatus.NotNeedApprove);
    this.enter(isPastTurn);
  }

  private enter(isPastTurn = this.absence.isPastTurn) {
    this.hangUp();
    // The audience of a webinar is neither seen nor heard.
    if (!this.room.isWebinar && isPastTurn) {
      logger.info('Waiting room: away too long, back to the join form', LOG_SCOPE);
      // Who presses "Join" to see what goes on is not heard in it.
      this.participantStore.deviceStore.joinWithDevicesOff();
      this.setHasUsernameToJoinRoom(false);
      return;
    }
    this.startJoinCall().catch((error: unknown) =>
      logger.error('WaitingRoom: Failed to join after approval', { ...LOG_SCOPE, error }),
    );
  }

  /** The audience of a webinar, let in all at once, comes in over a few seconds. */
  async startJoinCall() {
    const join = () => this.room.joinCall(this.participantStore.participantInfo);
    if (!this.room.isWebinar) return join();

    await runWithRandomDelay({
      maxDelayMs: WEBINAR_JOIN_SPREAD_MS,
      callback: () => {
        if (this.joinApproval !== JoinApprovalStatus.Initial) return join();
        logger.debug('Waiting room: join call skipped because approval status is still initial', LOG_SCOPE);
      },
    });
  }

  /** Whether a join failed because the service does not accept the ticket any more: the person must wait again. */
  handleJoinError(error: unknown): boolean {
    this.lastErrorCode = getApiErrorCode(error);
    if (!this.hasInvalidTicket) return false;
    this.forgetTicket();
    this.setJoinApproval(JoinApprovalStatus.NeedApprove);
    return true;
  }

  @action setTicket(ticket: string) {
    this.ticket = ticket;
    setLocalStorageItem(this.localStorageKey, ticket);
  }

  /** For whoever was put out, or whose call is over. */
  removeTicket() {
    this.forgetTicket();
    this.setHasUsernameToJoinRoom(false);
  }

  /** The stored ticket, unless it expires so soon that the call would outlast it. */
  getTicketFromLS(): string | null {
    const ticket = getLocalStorageItem(this.localStorageKey);
    if (typeof ticket !== 'string' || !ticket) return null;
    try {
      const secondsLeft = (jwtDecode(ticket).exp ?? 0) - Math.floor(Date.now() / 1000);
      return secondsLeft > MIN_TICKET_LIFE_SECONDS ? ticket : null;
    } catch {
      return null;
    }
  }

  /** Back to the start. The stored ticket stays. */
  @action reset() {
    this.ticket = null;
    this.joinApproval = JoinApprovalStatus.Initial;
    this.hasUsernameToJoinRoom = false;
    this.isUndecided = false;
    this.lastErrorCode = null;
    this.connectionState = RealtimeConnectionState.Disconnected;
    this._hasInvalidJoinEmail = false;
    this.resetCentrifuge();
  }

  watchConnecting() {
    this.stopWatchConnecting();
    this.watchConnectingTimerId = setTimeout(() => {
      if (this.centrifuge.isConnected) return;
      this.resetCentrifuge();
      this.setConnectionState(RealtimeConnectionState.Disconnected);
      this.setIsConnectionError(true);
    }, CONNECT_TIMEOUT_MS);
  }

  stopWatchConnecting() {
    clearTimeout(this.watchConnectingTimerId);
  }

  resetCentrifuge() {
    this.hangUp();
    this.centrifuge = createConnection();
  }

  private hangUp() {
    this.centrifuge.disconnect();
    this.stopWatchConnecting();
    clearTimeout(this.returnTimer);
    this.absence.stop();
  }

  @action setJoinApproval(status: JoinApprovalStatus) {
    logger.info('Waiting room setting join approval status', { ...LOG_SCOPE, status });
    this.joinApproval = status;
    if (!this.isJoinApprovalNeeded) this.isUndecided = false;
  }
  @action setHasUsernameToJoinRoom(value: boolean) {
    this.hasUsernameToJoinRoom = value;
    this.isUndecided = value && this.isJoinApprovalNeeded;
  }
  @action setHasInvalidJoinEmail(value: boolean) {
    this._hasInvalidJoinEmail = value;
  }
  @action setIsConnectionError(value: boolean) {
    this._isConnectionError = value;
    if (value) this.isUndecided = false;
  }
  @action setConnectionState(state: RealtimeConnectionState) {
    this.connectionState = state;
  }

  private refuseEmail() {
    this.setHasInvalidJoinEmail(true);
    this.setHasUsernameToJoinRoom(false);
    this.setConnectionState(RealtimeConnectionState.Disconnected);
    this.hangUp();
  }

  @action private forgetTicket() {
    this.ticket = null;
    removeLocalStorageItem(this.localStorageKey);
  }
}

export const RealtimeConnectionState = {
  Disconnected: 'disconnected',
  Connecting: 'connecting',
  Connected: 'connected',
} as const;
export type RealtimeConnectionState = (typeof RealtimeConnectionState)[keyof typeof RealtimeConnectionState];

/** What the service tells somebody who waits. */
const WaitingRoomChannelEvent = {
  JoinRoom: 'waitroomJoinRoom',
  ExitWait: 'waitroomExitWait',
  UpdateRoomSettings: 'roomUpdated',
} as const;

interface WaitingRoomMessage {
  event: string;
  payload?: { ticket?: string; waitingRoomAudience?: WaitingRoomAudience; callId?: string; waitId?: string } | null;
}

const LOG_SCOPE = { case: 'waiting-room-participant' };
const CONNECT_TIMEOUT_MS = 7000;
/** By then the service has repeated its last word, and no moderator has answered to the return. */
const RETURN_MS = 2000;
const WEBINAR_JOIN_SPREAD_MS = 5750;
const MIN_TICKET_LIFE_SECONDS = 25 * 60;

function createConnection() {
  return new CentrifugeConnection(logger, 'waiting-room');
}
