import { jwtDecode } from 'jwt-decode';
import { action, observable, runInAction, when } from 'mobx';
import { getApiErrorCode, getApiErrorMessage } from '../Api/apiErrors.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { CallPeers } from '../Peers/CallPeers.ts';
import type { CloudRoomRecorder } from '../Record/CloudRoomRecorder.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { isSkarnoveticDomain } from '#shared/deployment.ts';
import { JoinApprovalStatus, RejoinReason, RoomErrorCode } from '#shared/rooms.ts';
import { featureFlags } from '../Telemetry/featureFlags.ts';
import { type LogContext, Logger, logger } from '../Telemetry/logger.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';
import { rum, RumMeasurementId } from '../Telemetry/rum.ts';
import { TelemetryEvent } from '../Telemetry/TelemetryCollector.ts';
import type { UserStore } from '../User/UserStore.ts';
import { CallQos } from './CallQos.ts';
import { Comeback } from './Comeback.ts';
import { getInitialAppData } from './initialAppData.ts';
import { checkParticipantName, logJoinAttempt, reportJoin, validateJoinParams } from './joinChecks.ts';
import { hideJoinFailedToast, showDeviceNotSupportedToast, showJoinFailedToast } from './joinNotices.ts';
import { PeerModeration } from './PeerModeration.ts';
import { RoomCallMetrics } from './RoomCallMetrics.ts';

/**
 * One joined call: gets the credentials, opens the realtime channel of the room, joins through the media client, joins
 * again after a failure, and leaves. All calls of the page share the one media client.
 */
export class RoomCall {
  @observable accessor isJoiningCall = false;
  @observable accessor isJoinedCall = false;
  @observable accessor isReJoiningCall = false;
  /** The last rejoin succeeded. */
  @observable accessor isReJoinedCall = false;
  /** From the first check of a join to its end. */
  @observable accessor isJoinCallInProgress = false;
  @observable accessor isJoinCallFailed = false;
  @observable accessor reJoinReason: RejoinReason | null = null;
  /** The person has left, and only a new `join` may bring them back. */
  @observable accessor hasLeft = false;
  /** In milliseconds since the epoch, as `leftAt`. A rejoin keeps it. */
  @observable accessor joinedAt: number | null = null;
  @observable accessor leftAt: number | null = null;
  @observable accessor isPreferRelayForForeignParticipants = false;

  /** The one rejoin under way, shared by everybody who asks for one. */
  rejoinAction: Promise<boolean> | null = null;

  readonly peers: CallPeers;
  readonly moderation: PeerModeration;
  readonly callMetrics: RoomCallMetrics;
  readonly qos: CallQos;
  comeback = new Comeback(this);
  /** Fires when the person leaves: the join under way then waits for no answer any more. */
  private departure = new AbortController();

  constructor(
    readonly room: RoomStore,
    readonly participant: ParticipantStore,
    readonly user: UserStore,
    readonly recorder: CloudRoomRecorder,
    readonly metrics: Metrics,
  ) {
    this.peers = new CallPeers({ client: participant.client, room });
    this.moderation = new PeerModeration(room);
    this.callMetrics = new RoomCallMetrics(room, metrics, participant);
    this.qos = new CallQos(participant.client, this.peers);
  }

  /** In whole seconds. Null before the first join, and for a call that was entered by a move. */
  get duration(): number | null {
    return this.joinedAt === null ? null : Math.floor(((this.leftAt ?? Date.now()) - this.joinedAt) / 1000);
  }

  get isForeignParticipant() {
    return isSkarnoveticDomain();
  }

  get peersMedia() {
    return this.room.peersMedia;
  }

  /** Whether the call was joined. */
  async join(): Promise<boolean> {
    this.setHasLeft(false);
    this.comeback.stop();
    this.comeback = new Comeback(this);
    this.logState('RoomCall: Initial join start', { case: 'join' });
    const startedAt = Date.now();
    const result = await this.joinCall('join');

    if (!result.success) {
      const { waitingRoom, isWebinar } = this.room;
      if (isInvalidTicket(result.error)) {
        waitingRoom.setJoinApproval(JoinApprovalStatus.NeedApprove);
        this.setIsJoinCallFailed(false);
      } else if (isWebinar) waitingRoom.setIsConnectionError(true);
    }
    reportJoin(TelemetryEvent.ParticipantRoomJoin, startedAt, result.success);
    if (result.success) this.setJoinedAt(Date.now());
    this.logState('RoomCall: Initial join end', { case: 'join', isJoined: result });
    return result.success;
  }

  /**
   * After a lost connection. Whether the call is joined again; never once the person has left it, or has been away so long
   * that they have to come back by the join form.
   */
  async reJoin(): Promise<boolean> {
    const subject = this.participant.isRecorder ? 'recorder' : 'participant';
    this.logState(`RoomCall: Rejoin ${subject} start`, { case: 'reJoin' });
    if (this.rejoinAction) {
      logger.warn(`RoomCall: Rejoin ${subject} already in progress`, { case: 'reJoin' });
      return this.rejoinAction;
    }
    if (this.hasLeft) return false;
    if (this.comeback.isUpToPerson) {
      await this.returnToForm();
      return false;
    }

    this.rejoinAction = subject === 'recorder' ? this.reJoinRecorder() : this.reJoinParticipant(RejoinReason.Reconnect);
    const isRejoined = await this.rejoinAction;
    this.rejoinAction = null;
    this.logState(`RoomCall: Rejoin ${subject} end`, { case: 'reJoin', isRejoined });
    return isRejoined;
  }

  async reJoinParticipant(reason: RejoinReason): Promise<boolean> {
    runInAction(() => {
      this.reJoinReason = reason;
      this.isReJoinedCall = false;
      this.isReJoiningCall = true;
    });
    const result = await this.joinCall('rejoin');

    if (!result.success && isInvalidTicket(result.error)) {
      this.room.waitingRoom.reset();
      this.room.waitingRoom.setJoinApproval(JoinApprovalStatus.NeedApprove);
      this.reset();
      // Further attempts would be refused as well, until a moderator lets the person in again.
      this.setHasLeft(true);
      tellOfForm();
    }
    this.setIsReJoiningCall(false);
    this.setIsReJoinedCall(result.success);
    this.logState('RoomCall: Rejoin participant end', { case: 'reJoinParticipant' });
    return result.success;
  }

  /** Joins the page of the cloud recorder. Without the recorder's token it stays outside. */
  async joinRecorder() {
    this.logState('RoomCall: Join recorder start', { case: 'joinRecorder' });
    const startedAt = Date.now();
    const { signalingToken, centrifugeToken } = this.recorder;
    logJoinAttempt('recorder', this);
    this.beginJoining();

    if (!signalingToken) {
      logger.error('RoomCall: Missing cloud recorder signaling token', { case: 'joinRecorder' });
      reportJoin(TelemetryEvent.RecorderRoomJoin, startedAt, false);
      this.setIsJoiningCall(false);
      return;
    }
    try {
      if (centrifugeToken) {
        logger.info('RoomCall: Start room data sync', { case: 'joinRecorder' });
        // A recording does without the events rather than start late.
        this.startRoomEvents(centrifugeToken).catch((error: unknown) =>
          logger.warn('RoomCall: Room data sync failed', { case: 'joinRecorder', error }),
        );
      } else logger.warn('RoomCall: Missing centrifuge token', { case: 'joinRecorder' });

      this.client.setMeta({ ...Logger.getClientMeta(), isSkarnovetic: true, isRecorder: true });
      await this.client.join({ token: signalingToken, appData: { isBroadcaster: true } });
    } catch (error) {
      const context = { error, case: 'joinRecorder', isRecorder: true };
      logger.error('RoomCall: SDK client failed to join recorder', context);
      this.room.roomEventBroker.stop();
      reportJoin(TelemetryEvent.RecorderRoomJoin, startedAt, false);
      this.setIsJoiningCall(false);
      throw error;
    }
    reportJoin(TelemetryEvent.RecorderRoomJoin, startedAt, true);
    this.finishJoining();
    this.setJoinedAt(Date.now());
    this.logState('RoomCall: join recorder end', { case: 'joinRecorder' });
  }

  async reJoinRecorder(): Promise<boolean> {
    this.setIsReJoinedCall(false);
    this.setIsReJoiningCall(true);
    try {
      await this.leaveCall();
      await this.joinRecorder();
    } catch (error) {
      this.setIsJoinCallFailed(true);
      logger.error('RoomCall: failed to rejoin recorder', { error, case: 'reJoinRecorder' });
    }
    this.setIsReJoiningCall(false);
    this.setIsReJoinedCall(this.isJoinedCall);
    if (this.isJoinedCall) logger.info('RoomCall: Room is rejoined by recorder', { case: 'reJoinRecorder' });
    return this.isJoinedCall;
  }

  /** Ends the call for this person, a join that is still under way included. Never fails. */
  async leave() {
    // The join under way may take its time to end.
    this.participant.reset();
    this.departure.abort();
    await this.leaveForAnother();
  }

  /** As `leave`. But what was asked of the service is waited for: late, it would bring the person back into this room. */
  async leaveForAnother() {
    this.setHasLeft(true);
    if (this.isBusyJoining) {
      // Frees a join that waits for a realtime service that does not answer.
      this.room.roomEventBroker.stop();
      await when(() => !this.isBusyJoining);
    }
    await this.leaveCall();
  }

  /** Back to the state of a call that was never joined. */
  @action reset() {
    this.isJoiningCall = false;
    this.isJoinedCall = false;
    this.isReJoiningCall = false;
    this.isReJoinedCall = false;
    this.isJoinCallInProgress = false;
    this.isJoinCallFailed = false;
    this.reJoinReason = null;
    this.joinedAt = null;
    this.leftAt = null;
  }

  /** Another call takes the place of this one. */
  dispose() {
    this.peers.dispose();
  }

  /** The peers follow once the media client reports the channel as synced. */
  async startPeersLoading() {
    try {
      await this.client.requestChannelStateSync();
    } catch (error) {
      const context = { error: serializeApiError(error), case: 'startPeersLoading' };
      logger.warn('RoomCall: Failed to load peers via channel state sync', context);
      this.room.setIsConnectionLost(true);
    }
  }

  /** A fresh token for the realtime channel. An ordinary failure makes the realtime client try again later. */
  readonly getCentrifugeToken = async (): Promise<string> => {
    const { spaceId, waitingRoom } = this.room;
    const { id } = this.participant;
    if (!spaceId || !id) throw new Error('getCentrifugeToken: missing params');

    const ticket = waitingRoom.ticket ?? undefined;
    const { data, error } = await pelQuintApiClient.participant.createCentrifugeToken(spaceId, id, ticket);
    if (!data) {
      logger.warn('RoomCall: get centrifuge refresh token error', { case: 'getCentrifugeToken', error });
      throw new Error('RoomCall: get centrifuge refresh token error');
    }
    logger.info('RoomCall: get centrifuge refresh token success', { case: 'getCentrifugeToken' });
    return data.token;
  };

  @action resetReJoinReason() {
    this.reJoinReason = null;
  }
  @action setIsPreferRelayForForeignParticipants(value: boolean) {
    this.isPreferRelayForForeignParticipants = value;
  }
  @action setIsJoiningCall(value: boolean) {
    this.isJoiningCall = value;
  }
  @action setIsReJoiningCall(value: boolean) {
    this.isReJoiningCall = value;
  }
  @action setIsReJoinedCall(value: boolean) {
    this.isReJoinedCall = value;
  }
  @action setIsJoinCallFailed(value: boolean) {
    this.isJoinCallFailed = value;
  }
  @action setIsJoinCallInProgress(value: boolean) {
    this.isJoinCallInProgress = value;
  }
  @action setIsJoinedCall(value: boolean) {
    this.isJoinedCall = value;
  }
  @action setJoinedAt(value: number | null) {
    this.joinedAt = value;
  }
  @action setLeftAt(value: number | null) {
    this.leftAt = value;
  }
  @action private setHasLeft(value: boolean) {
    this.hasLeft = value;
  }

  private get client() {
    return this.participant.client;
  }

  private get isBusyJoining() {
    return this.isJoinCallInProgress || this.isJoiningCall || this.isReJoiningCall;
  }

  /** Lets one join run at a time and answers how it ended. A joined call is left first. */
  private async joinCall(joinAction: 'join' | 'rejoin'): Promise<JoinResult> {
    logJoinAttempt('participant', this);
    const isRejoining = this.isReJoiningCall;
    if (this.isJoinCallInProgress) {
      logger.error(`RoomCall: already in ${joinAction} process`, { case: 'joinCall', isRejoining });
      return { success: false, error: 'Already in progress' };
    }
    this.setIsJoinCallFailed(false);
    this.setIsJoinCallInProgress(true);
    try {
      if (this.isJoinedCall) await (joinAction === 'rejoin' ? this.interruptCall() : this.leaveCall());
      validateJoinParams(this);
      checkParticipantName(this.participant);
      await this.joinParticipant();
      this.callMetrics.start();
      logger.info(`RoomCall: ${joinAction} success`, { case: 'joinCall', isRejoining });
      return { success: true };
    } catch (error) {
      this.setIsJoinCallFailed(true);
      const context = { error, case: 'join', isRejoining };
      if (isInvalidTicket(error)) {
        const reason = 'interrupted because of waitroom invalid ticket';
        logger.info(`RoomCall: participant ${joinAction} ${reason}`, context);
      } else logger.error(`RoomCall: participant ${joinAction} failed`, context);
      return { success: false, error };
    } finally {
      this.setIsJoiningCall(false);
      this.setIsJoinCallInProgress(false);
    }
  }

  private async joinParticipant() {
    const { room, participant, client } = this;
    const { id: roomId, spaceId, waitingRoom } = room;
    if (!roomId || !spaceId) throw new Error('joinParticipant: missing params spaceId or roomId');
    if (this.hasLeft) throw new Error(LEFT);
    this.beginJoining();

    try {
      const { signal } = (this.departure = new AbortController());
      const joining = {
        participantName: participant.participantInfo.username,
        clientUniqueId: participant.clientUniqueId,
        roomId,
        ticket: waitingRoom.ticket ?? undefined,
      };
      const tries = { signal, isWayBack: this.isReJoiningCall };
      const credentials = pelQuintApiClient.call.createJoinCredentials(joining, tries);
      const { signalingToken, centrifugeToken } = await unlessFired(signal, credentials);
      participant.setId(jwtDecode(signalingToken).sub!);
      this.comeback.prepare();
      await unlessFired(signal, this.startRoomEvents(centrifugeToken));

      // The computer may have been asleep since.
      if (this.comeback.isUpToPerson) throw new Error('RoomCall: away too long while joining');
      client.setMeta({ ...Logger.getClientMeta(), isSkarnovetic: true });
      // A rejoin keeps the preference with which the lost connection is to be overcome.
      if (!this.isReJoiningCall) {
        client.setPreferRelay(this.isPreferRelayForForeignParticipants && this.isForeignParticipant);
      }
      await client.join({
        token: signalingToken,
        appData: getInitialAppData(this, { spaceId, roomId }),
        preferredDC: featureFlags.getFlagValue('preferredDC'),
      });
    } catch (error) {
      await this.giveUpJoining(error);
      throw error;
    }
    this.finishJoining();
    this.comeback.arrive();
    // The settings may have changed after the room was loaded, and before its events were heard.
    void this.room.catchUpWithSettings();
    // The form begins it; a rejoin and a move come without.
    if (rum.isActive(RumMeasurementId.RoomJoinCall)) rum.stopMeasurement(RumMeasurementId.RoomJoinCall);
  }

  private async giveUpJoining(error: unknown) {
    this.room.roomEventBroker.stop();
    try {
      await this.client.leave(!this.isReJoiningCall);
    } catch (failure) {
      const context = { error: serializeApiError(failure), case: 'joinParticipant' };
      logger.warn('RoomCall: Failed to call release in client on join error', context);
    }
    this.handleJoinParticipantError(error);
    this.setIsJoiningCall(false);
  }

  private handleJoinParticipantError(error: unknown) {
    if (this.room.waitingRoom.handleJoinError(error)) return;

    const isDeviceUnsupported = (error as { errorCode?: string } | null)?.errorCode === 'unsupported_device_error';
    if (isDeviceUnsupported) {
      const context = { case: 'handleJoinParticipantError', reason: 'unsupported_device_error' };
      logger.warn('RoomCall: Impossible to join room because of unsupported device', context);
      showDeviceNotSupportedToast();
      return;
    }
    const { isReJoiningCall } = this;
    const context = { error, case: 'handleJoinParticipantError', isReJoiningCall };
    logger.warn('RoomCall: Failed to join participant', context);
    // Who has left meanwhile broke the join off themselves.
    if (!isReJoiningCall && !this.hasLeft) showJoinFailedToast(getApiErrorCode(error));
    this.setIsJoinCallFailed(true);
  }

  /** Nothing of what goes on in the room reaches the person before they join again. */
  private async returnToForm() {
    logger.info('RoomCall: Away too long, back to the join form', { case: 'reJoin' });
    this.room.roomEventBroker.stop();
    this.room.chat.closeChatInPopupWindow();
    await this.leave();
    // Somebody else may speak by now: who presses "Join" to see what goes on is not heard in it.
    this.participant.deviceStore.joinWithDevicesOff();
    this.peers.clearPeers();
    tellOfForm();
    // After a failure no page joins by itself.
    this.setIsJoinCallFailed(true);
  }

  /** The leaving alone, without a look at joins under way. */
  private async leaveCall() {
    this.comeback.stop();
    // Also between two attempts to come back: a file may be waiting for the next one.
    this.participant.reset();
    await this.leaveChannel();
  }

  /** The connection is given up, not what the person was doing: that goes on in the call that is joined next. */
  private async interruptCall() {
    this.comeback.interrupt();
    this.participant.resetDevices();
    // It takes the end of a publication for the end of what was captured.
    this.peers.myPeer?.reset();
    await this.leaveChannel(false);
  }

  private async leaveChannel(isFinal = true) {
    this.logState('RoomCall: Leave call start', { case: 'leave' });
    if (this.isJoinedCall) {
      try {
        this.callMetrics.dispose();
        await this.client.leave(isFinal);
        this.peersMedia.audioPlayback.resetPublishersQueue();
        this.callMetrics.stop();
      } catch (error) {
        logger.error('RoomCall: failed to leave room', { error, case: 'leave' });
      }
    }
    this.room.rootStore.networkQualityStore.reset();
    this.setIsJoinedCall(false);
    this.setLeftAt(Date.now());
  }

  private async startRoomEvents(token: string) {
    if (this.hasLeft) throw new Error(LEFT);
    await this.room.roomEventBroker.start(token, this.getCentrifugeToken);
  }

  private beginJoining() {
    hideJoinFailedToast();
    this.setIsJoiningCall(true);
    this.room.setIsPeersLoaded(false);
    this.peers.clearPeers();
  }

  private finishJoining() {
    // What was lost was the connection of an earlier join.
    this.room.setIsConnectionLost(false);
    runInAction(() => {
      this.isJoiningCall = false;
      this.isJoinedCall = true;
      // The duration counts on.
      this.leftAt = null;
    });
  }

  private logState(message: string, { case: operation, ...more }: LogContext) {
    const { isJoinedCall, isJoiningCall, isReJoiningCall, isReJoinedCall, isJoinCallInProgress } = this;
    const { isJoinCallFailed, reJoinReason } = this;
    const flags = { isJoinedCall, isJoiningCall, isReJoiningCall, isReJoinedCall, isJoinCallInProgress };
    logger.info(message, { case: operation, ...flags, isJoinCallFailed, reJoinReason, ...more });
  }
}

const LEFT = 'RoomCall: left while joining';

/** What comes after the signal is nobody's concern any more, a failure included. */
function unlessFired<Answer>(signal: AbortSignal, answer: Promise<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(new Error(LEFT));
    if (signal.aborted) giveUp();
    signal.addEventListener('abort', giveUp, { once: true });
    answer.then(resolve, reject);
  });
}

/** There the space bar presses buttons again. */
function tellOfForm() {
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomNavigate);
}

type JoinResult = { success: true } | { success: false; error: unknown };

function isInvalidTicket(error: unknown): boolean {
  const text = error instanceof Error ? error.message : undefined;
  return [text, getApiErrorMessage(error)].includes(RoomErrorCode.WaitRoomInvalidTicket);
}
