import { action, observable, observableRef, runInAction } from 'mobx';
import { RoomAccessLinks } from '../AccessLinks/RoomAccessLinks.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { ChatStore } from '../Chat/ChatStore.ts';
import { Broadcast } from '../Demonstrations/Broadcast.ts';
import { createDemoBoard } from '../Demonstrations/createDemoBoard.ts';
import { EmbeddedContent } from '../Demonstrations/EmbeddedContent.ts';
import { EffectsSDKStore } from '../Effects/EffectsSDKStore.ts';
import { IframeEvents } from '../Embedding/IframeEvents.ts';
import { GridStore } from '../Grid/GridStore.ts';
import { audioElementPool } from '../MediaElements/AudioElementPool.ts';
import type { Peer } from '../Peers/Peer.ts';
import { PeersMedia } from '../PeersMedia/PeersMedia.ts';
import { PollsStore } from '../Polls/PollsStore.ts';
import { RoomEventBroker } from '../Realtime/RoomEventBroker.ts';
import { RecordBroadcast } from '../Record/RecordBroadcast.ts';
import { RemoteControlStore } from '../RemoteControl/RemoteControlStore.ts';
import { RemoteDrawingStore } from '../RemoteDrawing/RemoteDrawingStore.ts';
import { RoomCall } from '../RoomCall/RoomCall.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { RejoinReason, RoomType, type WaitingRoomAudience } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import { TelemetryCollector, TelemetryEvent } from '../Telemetry/TelemetryCollector.ts';
import type { ParticipantIdentity } from '../User/ParticipantIdentity.ts';
import { WaitingRoom } from '../WaitingRoom/WaitingRoom.ts';
import { WaitingRoomManagement } from '../WaitingRoom/WaitingRoomManagement.ts';
import { ActiveSpeakers } from './ActiveSpeakers.ts';
import { CallsStore } from './CallsStore.ts';
import { createRoom, tryCreateDefaultSpace } from './createRooms.ts';
import { DevicesController } from './DevicesController.ts';
import { finishCall } from './finishCall.ts';
import { PutHandDownAutomaticallyStore } from './PutHandDownAutomaticallyStore.ts';
import { RoomLoading } from './RoomLoading.ts';
import { RoomReactions } from './RoomReactions.ts';
import { RoomStateSync } from './RoomStateSync.ts';
import { ScreenWakeLock } from './ScreenWakeLock.ts';
import { setupReactions } from './setupReactions.ts';

/**
 * The room that the person is in, and the call that goes on there: joining, moving and leaving. The record of the room,
 * its people and its loading stand in the classes below, one file each.
 */
export class RoomStore extends RoomLoading {
  readonly activeSpeakers;
  readonly reactions;
  readonly putHandDownAutomatically;
  readonly screenLock;
  readonly calls;
  readonly broadcast;
  @observableRef accessor demoBoard;
  readonly embeddedContent;
  readonly waitingRoom;
  readonly waitingRoomManagement;
  readonly roomStateSync;
  readonly roomEventBroker;
  readonly recordBroadcast;
  readonly effectsSDK;
  readonly accessLinks;
  readonly remoteControl;
  readonly grid;
  readonly remoteDrawing;
  readonly devicesController;
  readonly iframeEvents;
  readonly peersMedia;
  readonly chat;
  readonly polls;

  /** The peers of the joined call are here. */
  @observable accessor isPeersAndParticipantsLoaded = false;
  /** The media client lost its connection and has not found it again. */
  @observable accessor isConnectionLost = false;
  @observable accessor isMovingParticipant = false;
  /** The page runs inside a frame of another site. */
  @observable accessor isIframe = false;
  /** The reload of this room's page was counted. */
  @observable accessor reloadTracked = false;
  /** Everybody in the call, at most 300 ms late, and the moderators among them. */
  @observableRef accessor debouncedParticipantPeers: readonly Peer[] = [];
  @observableRef accessor debouncedModeratorsPeers: readonly Peer[] = [];
  joinCallInProgress = false;
  /** Dispose them and the store stops following the call. */
  readonly reactionDisposers: readonly (() => void)[];

  /** How often the room was left: what began before a leave ends when it sees another number. */
  private timesLeft = 0;
  private lastMove: Promise<void> = Promise.resolve();

  constructor(rootStore: RootStore) {
    super(rootStore);
    const { authStore, userStore, participantStore, recordStore, paymentStore } = rootStore;

    // In this order: some read their elder siblings from the room while they are built.
    this.activeSpeakers = new ActiveSpeakers(this);
    this.reactions = new RoomReactions(this);
    this.putHandDownAutomatically = new PutHandDownAutomaticallyStore(this);
    this.reactionDisposers = setupReactions(this);
    this.calls = new CallsStore(this);
    this.broadcast = new Broadcast(this, authStore);
    this.demoBoard = createDemoBoard({ room: this, auth: authStore });
    this.embeddedContent = new EmbeddedContent(this, authStore);
    this.waitingRoom = new WaitingRoom(this, participantStore);
    this.screenLock = new ScreenWakeLock(this);
    this.waitingRoomManagement = new WaitingRoomManagement(this);
    this.roomStateSync = new RoomStateSync(this, recordStore.cloudRoomRecorder);
    this.roomEventBroker = new RoomEventBroker(this, participantStore);
    this.recordBroadcast = new RecordBroadcast(this, recordStore, participantStore);
    this.effectsSDK = new EffectsSDKStore(participantStore);
    this.accessLinks = new RoomAccessLinks(this);
    this.remoteControl = new RemoteControlStore({ room: this, participant: participantStore });
    this.grid = new GridStore({
      room: this,
      participant: participantStore,
      user: userStore,
      getUiStore: () => rootStore.uiStore,
    });
    this.remoteDrawing = new RemoteDrawingStore({ room: this, participant: participantStore });
    this.devicesController = new DevicesController(this);
    this.iframeEvents = new IframeEvents({ participant: participantStore, room: this });
    // The grid follows it already.
    runInAction(() => (this.roomCall = this.createRoomCall()));
    this.peersMedia = new PeersMedia(this, paymentStore);
    this.chat = new ChatStore(this, userStore, participantStore, authStore);
    this.polls = new PollsStore(this, userStore);
    globalThis.room = this;
  }

  /** In the call or on the way there, also between two rooms and two attempts to come back. */
  get isInCall() {
    const { roomCall, joinCallInProgress, isRoomJoined } = this;
    const isJoining = joinCallInProgress || Boolean(roomCall?.isJoinCallInProgress);
    return isRoomJoined || isJoining || this.rootStore.participantStore.isBetweenCalls;
  }

  /** Joins the call of the loaded room, or asks to be let in. Does nothing while a join is under way. */
  async joinCall(identity: ParticipantIdentity) {
    const context = contextOf(identity);
    if (this.isRoomJoined) {
      logger.info('JoinCall - already joined call. No need to join again', context);
      return;
    }
    if (this.joinCallInProgress) {
      logger.info('JoinCall is already in progress. Skipping another attempt', context);
      return;
    }
    this.joinCallInProgress = true;
    try {
      await this.doJoinCall(identity);
    } finally {
      this.joinCallInProgress = false;
    }
  }

  async doJoinCall(identity: ParticipantIdentity) {
    const { roomCall, waitingRoom, timesLeft } = this;
    const { participantStore } = this.rootStore;
    logger.info('JoinCall intent has been triggered', contextOf(identity));
    if (!roomCall) return;
    const { isJoinCallInProgress, isJoiningCall, isReJoiningCall } = roomCall;
    if (isJoinCallInProgress || isJoiningCall || isReJoiningCall) {
      const flags = { isJoinCallInProgress, isJoiningCall, isReJoiningCall };
      logger.warn('Room.joinCall: already in join/rejoin process, skipping', { ...flags, case: 'Room.joinCall' });
      return;
    }
    if (!identity?.username) throw new Error('Join error: username not provided');

    // Before the first wait: only now does the click of the person let the page play sounds later.
    void this.peersMedia.audioPlayback.whiteListAudio(participantStore.deviceStore.usedAudioOutputDeviceId);
    audioElementPool.startSpares();

    const nameOfLink = this.accessLinks.roomAccessLink?.name;
    if (nameOfLink) identity.setUsername(nameOfLink, false);
    participantStore.setParticipantInfo(identity);
    waitingRoom.setHasUsernameToJoinRoom(true);

    if (this.roomAlias && !(await this.prepareToJoinCall(this.roomAlias))) {
      // The error page says why. Marked as failed, so that the room page does not try again by itself.
      roomCall.setIsJoinCallFailed(true);
      return;
    }
    const hasLeft = () => this.timesLeft !== timesLeft;
    // Whoever went back from the waiting notice has taken the wish back too.
    if (hasLeft() || !waitingRoom.hasUsernameToJoinRoom) return;

    const context = { participantId: participantStore.id, case: 'Room.joinCall' };
    const requestApproval = () => waitingRoom.requestApproval(identity.username, identity.email);
    if (waitingRoom.isJoinApprovalNeeded) {
      logger.info('Requesting approval to join room', context);
      await requestApproval();
      return;
    }
    if ((await roomCall.join()) || !waitingRoom.hasInvalidTicket || hasLeft()) return;
    logger.info('Waiting room ticket is invalid. Requesting approval again', context);
    void requestApproval();
  }

  /** Takes the participant into a breakout room or back. Never fails; moves run one after another. */
  moveToRoom(roomId: string): Promise<void> {
    const { timesLeft } = this;
    this.lastMove = this.lastMove.then(() => this.doMoveToRoom(roomId, () => this.timesLeft !== timesLeft));
    return this.lastMove;
  }

  private async doMoveToRoom(destRoomId: string, hasLeft: () => boolean) {
    if (hasLeft()) return;
    const startedAt = Date.now();
    const report = (isMoved: boolean) => {
      const attributes = { duration: String(Date.now() - startedAt), success: String(isMoved) };
      TelemetryCollector.pushEvent(TelemetryEvent.BreakoutRoomMove, attributes);
    };
    this.setIsMovingParticipant(true);
    try {
      const { id: originalRoom } = this;
      const target = await this.fetchTargetRoom(destRoomId);
      if (hasLeft()) {
        this.setIsRoomInfoLoaded(true);
        return;
      }
      const { deviceStore } = this.rootStore.participantStore;
      // The other room may have another meeting by now.
      if (this.roomCall?.comeback.absence.isLong) deviceStore.joinWithDevicesOff();
      await this.resetStore();
      deviceStore.resetCameraError();
      deviceStore.resetMicrophoneError();
      this.setRoom(target);
      this.setIsRoomInfoLoaded(true);
      this.setIsInitialRoomInfoFetched();
      const roomCall = this.createRoomCall();
      runInAction(() => (this.roomCall = roomCall));
      if (hasLeft()) return;

      const isRejoined = await roomCall.reJoinParticipant(RejoinReason.Move);
      const isMoved = isRejoined && this.room !== null;
      report(isMoved);
      const context = { originalRoom, case: 'moveToRoom' };
      if (isMoved) logger.info('Moved to another room', context);
      else logger.error('RoomCall: failed to move to another room', { ...context, destRoomId });
    } catch (error) {
      report(false);
      const context = { peerId: this.rootStore.participantStore.client.id, case: 'moveToRoom', error };
      logger.error('RoomCall: Failed to join participant to another room', context);
    } finally {
      this.setIsMovingParticipant(false);
    }
  }

  /** The present room stays as it is when the other one can't be had. */
  private async fetchTargetRoom(roomId: string) {
    const { spaceId, isRoomInfoLoaded: wasLoaded } = this;
    if (!spaceId) throw new Error('Missing space Id');
    this.setIsRoomInfoLoaded(false);
    try {
      const accessLinkId = this.accessLinks.getAccessLinkId({ roomId });
      const { room } = await pelQuintApiClient.room.getRoomById(spaceId, roomId, accessLinkId);
      if (!room) throw new Error('Room not exists');
      // Until the other room is in its place no join may begin.
      return room;
    } catch (error) {
      // Join data that was on its way may have come meanwhile.
      if (wasLoaded) this.setIsRoomInfoLoaded(true);
      throw error;
    }
  }

  /** Leaves the call and the room. What is known of the room stays, for the page that follows. */
  async leave() {
    this.timesLeft += 1;
    if (this.roomAlias) this.rootStore.metrics.marketing.trackLeaveRoom(this.roomAlias);
    await this.roomCall?.leave();
    this.accessLinks.reset();
    this.accessLinks.setTempRole(null);
    eventBus.post(AppEvent.ChangeAppState, AppState.RoomLeft);
    this.calls.callLimit.stopTimer();
  }

  /** Leaves the call and forgets the room, for another one. */
  async resetStore() {
    logger.info('RoomStore reset');
    await this.roomCall?.leaveForAnother();
    this.accessLinks.reset();
    this.chat.reset();
    this.polls.resetForNewRoom();
    this.forgetCall();
  }

  /** No page needs the room any more. The tab keeps the link with which the person entered it. */
  @action forgetRoom() {
    this.forgetCall();
    this.roomAlias = null;
    this.fetchRoomJoinDataPromise = null;
    this.rootStore.participantStore.roomPermissions = null;
    this.roomCall = this.createRoomCall();
  }

  @action private forgetCall() {
    this.roomCall?.dispose();
    this.roomCall = null;
    this.clearRecord();
    this.isRoomInfoLoaded = false;
    this.isInitialRoomInfoFetched = false;
    this.roomAuthenticationFailReason = '';
    this.peakParticipantsInRoom = 0;
    this.activeSpeakers.reset();
    void this.remoteControl.reset();
    void this.remoteDrawing.reset();
    this.peersMedia.videoPlayback.reset();
    this.grid.slots.reset();
  }

  /** The page of the room closes. Whoever still waits there must not find themselves in its call later. */
  stopSync() {
    this.roomEventBroker.stop();
    if (this.waitingRoom.isWaiting) this.waitingRoom.reset();
  }

  /** Ends the call for all. Rejects when it goes on. */
  finishCallForEveryone(): Promise<void> {
    return finishCall(this);
  }

  /** The alias of the new room, or null. */
  createRoom(name: string, spaceId: string, type: RoomType, waitingRoomAudience: WaitingRoomAudience) {
    return createRoom({ name, spaceId, type, waitingRoomAudience });
  }
  createLesson(name: string, spaceId: string) {
    return createRoom({ name, spaceId, type: RoomType.Lesson });
  }
  createWebinar(name: string, spaceId: string) {
    return createRoom({ name, spaceId, type: RoomType.Webinar });
  }
  /** The first space of a new user, with a room of each type; null when any of them could not be made. */
  tryCreateDefaultSpace() {
    return tryCreateDefaultSpace();
  }

  private createRoomCall() {
    const { participantStore, userStore, recordStore, metrics } = this.rootStore;
    return new RoomCall(this, participantStore, userStore, recordStore.cloudRoomRecorder, metrics);
  }

  @action setIsPeersLoaded(isLoaded: boolean) {
    this.isPeersAndParticipantsLoaded = isLoaded;
  }
  @action setIsConnectionLost(isLost: boolean) {
    this.isConnectionLost = isLost;
    if (isLost) this.roomCall?.comeback.loseLine();
  }
  @action setIsIframe(isIframe: boolean) {
    this.isIframe = isIframe;
  }
  @action setDemoBoard(demoBoard: typeof this.demoBoard) {
    this.demoBoard = demoBoard;
  }
  @action setReloadTracked(isTracked: boolean) {
    this.reloadTracked = isTracked;
  }
  @action private setIsMovingParticipant(isMoving: boolean) {
    this.isMovingParticipant = isMoving;
  }
}

function contextOf(identity: ParticipantIdentity | undefined) {
  return { participantName: identity?.username, email: identity?.email, case: 'Room.joinCall' };
}

declare global {
  // oxlint-disable-next-line no-var
  var room: RoomStore | undefined;
}
