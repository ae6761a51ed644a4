import { action, computed, observable, observableRef, reaction, runInAction } from 'mobx';
import { ScreensharingKind } from '#bridge/types.ts';
import {
  type RemoteControlAction,
  type RemoteControlApi,
  RemoteControlRejectReason,
} from '../Api/families/RemoteControlApi.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { RemoteControlRole } from '../Peers/peerAppData.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { NoticeKind } from '#shared/busEvents.ts';
import { logger } from '../Telemetry/logger.ts';
import { RemoteControlSession } from './RemoteControlSession.ts';
import { type RoomRequestParams, RoomRequestStore } from './RoomRequestStore.ts';

export const RemoteControlStatus = {
  Ready: 'ready',
  /** This participant asked and waits. */
  Requested: 'requested',
  Aborted: 'aborted',
  /** Somebody asks this participant. */
  Confirmation: 'confirmation',
  Active: 'active',
} as const;
export type RemoteControlStatus = (typeof RemoteControlStatus)[keyof typeof RemoteControlStatus];

/**
 * Handing mouse and keyboard to another participant: both sides ask, answer and end it here. The service tells the two
 * of each step and, once control was granted, names a channel for the input.
 */
export class RemoteControlStore extends RoomRequestStore {
  @observable accessor status: RemoteControlStatus = RemoteControlStatus.Ready;
  /** A request to the service runs. */
  @observable accessor isBusy = false;
  @observable accessor controllerId: string | null = null;
  @observable accessor controlledId: string | null = null;
  @observableRef accessor remoteControlSession: RemoteControlSession | null = null;
  /** Whom this participant let control this computer. Without it nobody's input gets through. */
  private grantedTo: string | null = null;
  /** This participant asked for control, or took what was given unasked. Nothing else lets it begin on this page. */
  private isWanted = false;
  /** Of the control that this participant was given. */
  private givenChannel: string | undefined;
  /** How often everything was forgotten. */
  private resets = 0;

  constructor(
    params: RoomRequestParams,
    private readonly api: Pick<
      RemoteControlApi,
      'request' | 'accept' | 'reject' | 'finish'
    > = pelQuintApiClient.remoteControl,
  ) {
    super(params);
    eventBus.register(this);
    this.reactionDisposers.push(
      reaction(
        () => this.params.room.roomScreenVideoTracks.length,
        (count) => {
          if (count === 0 && this.isController && this.controlledId) void this.finishControl(this.controlledId);
        },
        { name: 'Finish remote control' },
      ),
      reaction(
        () => this.params.room.isScreenSharingOpenByMe,
        (isShared) => isShared || this.withdrawControl(),
        { name: 'Withdraw remote control' },
      ),
      reaction(
        () => this.params.room.isConnectionLost,
        (isLost) => isLost || this.publishRoleAgain(),
        { name: 'Publish remote control role again' },
      ),
      // The others have seen them leave: who joins anew has agreed on nothing yet.
      reaction(
        () => this.params.room.myPeer,
        (myPeer) => myPeer || void this.reset(),
        { name: 'Forget remote control' },
      ),
    );
  }

  override dispose() {
    eventBus.unregister(this);
    super.dispose();
  }

  @computed get isRemoteControlRequested() {
    return this.status === RemoteControlStatus.Requested;
  }
  /** Somebody asks to control this participant's screen. */
  @computed get hasRemoteControlRequest() {
    return this.status === RemoteControlStatus.Confirmation;
  }
  @computed get waitingForRemoteControl(): readonly { controllerId: string }[] {
    const { controllerId, hasRemoteControlRequest } = this;
    return hasRemoteControlRequest && controllerId ? [{ controllerId }] : [];
  }
  /** What everybody sees, see `Peer`. */
  @computed get isController() {
    return this.params.room.myPeer?.isRemoteController ?? false;
  }
  /** Somebody has given control unasked, and nothing has begun yet. */
  get isControlOffered() {
    return this.controlledId !== null && this.isController && !this.isWanted;
  }
  @computed get isControlled() {
    return this.params.room.myPeer?.isRemoteControlled ?? false;
  }

  @lock()
  async requestControl(controllerId: string, controlledId: string, wanted: RemoteControlAction): Promise<void> {
    runInAction(() => {
      void this.reset();
      this.setParties(controllerId, controlledId);
      this.status = RemoteControlStatus.Requested;
      this.isWanted = true;
    });
    const { error } = await this.callApi(
      (spaceId, roomId) => this.api.request({ spaceId, roomId, controlledId, controllerId, action: wanted }),
      'requestControl',
      REQUEST_FAILED,
    );
    if (error) await this.reset();
  }

  /** Takes a request back that nobody has answered. */
  async abortControlRequest(): Promise<void> {
    const { controlledId } = this;
    if (!this.isRemoteControlRequested || !controlledId) return;
    // The other may accept it at the same moment.
    this.isWanted = false;
    await this.finishControl(controlledId);
    // Something new may have begun meanwhile.
    if (this.status === RemoteControlStatus.Ready) runInAction(() => (this.status = RemoteControlStatus.Aborted));
  }

  /** Begins the control that somebody has given unasked. */
  takeGivenControl() {
    if (!this.isControlOffered) return;
    this.isWanted = true;
    if (this.givenChannel) this.startRemoteControlSession(this.givenChannel);
  }

  /** Says yes to the one who asks. */
  @lock()
  acceptControl(): Promise<void> {
    return this.grantControl('acceptControl');
  }

  /** Hands control over unasked. */
  @lock()
  async giveControl(controllerId: string, controlledId: string): Promise<void> {
    for (const { controllerId: waitingId } of this.waitingForRemoteControl) {
      if (waitingId === controllerId) continue;
      void this.rejectControl(waitingId, controlledId, RemoteControlRejectReason.AlreadyHaveControlRequest);
    }
    this.setParties(controllerId, controlledId);
    await this.grantControl('giveControl');
  }

  @lock()
  async rejectControl(controllerId: string, controlledId: string, reason: RemoteControlRejectReason): Promise<void> {
    if (!controllerId || !controlledId) {
      logger.error(INVALID_PARAMS, { controllerId, controlledId, reason, case: 'rejectControl' });
      return;
    }
    // Not after the answer: another may have been given control by then. With this reason the one who asked first still
    // waits.
    if (reason !== RemoteControlRejectReason.AlreadyHaveControlRequest) void this.reset();
    await this.callApi(
      (spaceId, roomId) => this.api.reject({ spaceId, roomId, controllerId, controlledId, reason }),
      'rejectControl',
      REQUEST_FAILED,
    );
  }

  /** Either of the two ends it; it is named after the one who is controlled. */
  @lock()
  async finishControl(participantId: string | null | undefined): Promise<void> {
    if (!participantId) return;
    // The other loses the mouse at once, however long the service takes.
    this.closeSession();
    const { resets } = this;
    const { error } = await this.callApi(
      (spaceId, roomId) => this.api.finish({ spaceId, roomId, participantId }),
      'finishControl',
    );
    // The service tells of the end before it answers, and something new may have begun since.
    if (this.resets !== resets) return;
    if (error) this.handleError(REQUEST_FAILED);
    await this.reset();
  }

  override async reset(): Promise<void> {
    this.resets += 1;
    runInAction(() => {
      void super.reset();
      this.status = RemoteControlStatus.Ready;
      this.isBusy = false;
      this.controllerId = null;
      this.controlledId = null;
      this.isWanted = false;
      this.givenChannel = undefined;
      this.closeSession();
    });
    await this.withdrawRole();
  }

  startRemoteControlSession(channel: string | undefined) {
    const { controllerId, controlledId, params } = this;
    if (!controllerId || !controlledId || !channel) {
      const context = { case: 'startRemoteControlSession', controllerId, controlledId, channel };
      logger.warn('RemoteControl: invalid parameters', context);
      return;
    }
    this.remoteControlSession?.dispose();
    const { centrifuge } = params.room.roomEventBroker;
    const isController = !this.isMe(controlledId);
    const onClosed = () => void this.handleRemoteControlFinish();
    const session = new RemoteControlSession({ channel, isController, centrifuge, onClosed });
    runInAction(() => (this.remoteControlSession = session));
  }

  @subscribe(RoomEvent.RemoteControlRequested)
  async handleRemoteControlRequest({
    payload: { controllerId, controlledId },
  }: BusEvent<typeof RoomEvent.RemoteControlRequested>): Promise<void> {
    const isFree = this.status === RemoteControlStatus.Ready || this.status === RemoteControlStatus.Aborted;
    if (!isFree || this.grantedTo) {
      await this.rejectControl(controllerId, controlledId, RemoteControlRejectReason.AlreadyHaveControlRequest);
      return;
    }
    const { desktopScreenSharingKind, videoTrack } = this.params.participant.screenTrackSharing;
    // A yes that comes after the end of the sharing would hold for the next one.
    if (!videoTrack || desktopScreenSharingKind === ScreensharingKind.Window) {
      await this.rejectControl(controllerId, controlledId, RemoteControlRejectReason.CantControlWindowSharing);
      return;
    }
    runInAction(() => {
      this.setParties(controllerId, controlledId);
      this.status = RemoteControlStatus.Confirmation;
    });
  }

  @subscribe(RoomEvent.RemoteControlAccepted)
  async handleRemoteControlAccepted({ payload }: BusEvent<typeof RoomEvent.RemoteControlAccepted>): Promise<void> {
    const { controllerId, controlledId, p2pChannel } = payload;
    const isController = !this.isMe(controlledId);
    // Control was given unasked.
    if (!this.controllerId && !this.controlledId && isController) {
      runInAction(() => {
        this.setParties(controllerId, controlledId);
        this.status = RemoteControlStatus.Requested;
      });
    }
    if (!this.isBetween(controllerId, controlledId)) return;
    if (!isController && this.grantedTo !== controllerId) {
      const context = { case: 'handleRemoteControlAccepted', controllerId, controlledId };
      logger.warn('RemoteControl: control was not granted here', context);
      return;
    }
    logger.info('RemoteControl: handleRemoteControlAccepted', { controllerId, controlledId, p2pChannel });
    const role = isController ? RemoteControlRole.Controller : RemoteControlRole.Controlled;
    await this.params.room.myPeer?.setRemoteControlRole(role);
    if (!this.isStillAgreed(controllerId, controlledId)) return;
    runInAction(() => (this.status = RemoteControlStatus.Active));
    this.givenChannel = p2pChannel;
    // Keys that are meant for this page would go to whoever gives control at that moment.
    if (isController && !this.isWanted) return;
    this.startRemoteControlSession(p2pChannel);
  }

  @subscribe(RoomEvent.RemoteControlRejected)
  async handleRemoteControlRejected({
    payload: { controllerId, controlledId, reason },
  }: BusEvent<typeof RoomEvent.RemoteControlRejected>): Promise<void> {
    if (!this.isBetween(controllerId, controlledId)) return;
    logger.info('RemoteControl: handleRemoteControlRejected', { reason });
    await this.reset();
    this.handleError(reason && rejectionTexts[reason], reason);
  }

  @subscribe(RoomEvent.RemoteControlFinish)
  async handleRemoteControlFinish(_event?: BusEvent<typeof RoomEvent.RemoteControlFinish>): Promise<void> {
    if (this.controllerId || this.controlledId) logger.info('RemoteControl: handleRemoteControlFinish');
    await this.reset();
  }

  @subscribe(NoticeKind.PeerLeft)
  async handlePeerLeft({ payload: { peerId } }: BusEvent<typeof NoticeKind.PeerLeft>): Promise<void> {
    if (peerId === this.controllerId || peerId === this.controlledId) await this.reset();
  }

  /** The service may have ended it with the request already. */
  private async finishWithdrawn(participantId: string) {
    await this.callApi((spaceId, roomId) => this.api.finish({ spaceId, roomId, participantId }), 'finishControl');
  }

  private async grantControl(operation: 'acceptControl' | 'giveControl') {
    const { controllerId, controlledId } = this;
    if (!controllerId || !controlledId) {
      logger.error(INVALID_PARAMS, { controllerId, controlledId, case: operation });
      return;
    }
    // Whoever had control until now has it no more.
    if (this.grantedTo !== controllerId) this.closeSession();
    // The service may tell of it before it answers.
    this.grantedTo = controllerId;
    const { error } = await this.callApi(
      (spaceId, roomId) => this.api.accept({ spaceId, roomId, controllerId, controlledId }),
      operation,
      REQUEST_FAILED,
    );
    if (!this.isStillAgreed(controllerId, controlledId)) {
      // An answer given while the line was lost arrives after its end. The other would believe to have control.
      if (!error && !this.controlledId) await this.finishWithdrawn(controlledId);
      return;
    }
    if (error) {
      await this.finishControl(controlledId);
      return;
    }
    runInAction(() => (this.status = RemoteControlStatus.Active));
    await this.params.room.myPeer?.setRemoteControlRole(RemoteControlRole.Controlled);
  }

  /** A screen that is no longer shared is out of reach, whatever the other client does. */
  private withdrawControl() {
    const { controlledId, status, params } = this;
    if (!controlledId || !this.isMe(controlledId)) return;
    // With the room's last screen the controller tells the service, which would refuse whoever came second.
    const isEndedThere = status === RemoteControlStatus.Active && params.room.roomScreenVideoTracks.length === 0;
    if (isEndedThere) this.closeSession();
    else void this.finishControl(controlledId);
  }

  /** What changed while the line was lost has not reached the others, and this participant's buttons go by it too. */
  private publishRoleAgain() {
    const { controlledId, status } = this;
    if (status === RemoteControlStatus.Active && controlledId) {
      const role = this.isMe(controlledId) ? RemoteControlRole.Controlled : RemoteControlRole.Controller;
      void this.params.room.myPeer?.setRemoteControlRole(role);
    }
    // While somebody is asked, the answer brings the role.
    if (status === RemoteControlStatus.Ready || status === RemoteControlStatus.Aborted) void this.withdrawRole();
  }

  private async withdrawRole() {
    const { myPeer } = this.params.room;
    // Also a role that is still on its way to the others.
    const role = myPeer?.appDataStore.latest.remoteControlRole;
    if (!myPeer || (role !== RemoteControlRole.Controller && role !== RemoteControlRole.Controlled)) return;
    void globalThis.desktopRemoteControlApi?.closeRequest();
    await myPeer.setRemoteControlRole(RemoteControlRole.None);
  }

  /** Nothing of the other's input gets through any more. */
  @action private closeSession() {
    const session = this.remoteControlSession;
    this.grantedTo = null;
    this.remoteControlSession = null;
    session?.dispose();
  }

  /** It may have ended meanwhile, and the same controller may ask anew. */
  private isStillAgreed(controllerId: string, controlledId: string) {
    return this.isBetween(controllerId, controlledId) && (!this.isMe(controlledId) || this.grantedTo === controllerId);
  }

  private isBetween(controllerId: string, controlledId: string) {
    return this.controllerId === controllerId && this.controlledId === controlledId;
  }

  private isMe(participantId: string) {
    return this.params.room.myPeer?.peerId === participantId;
  }

  @action private setParties(controllerId: string, controlledId: string) {
    this.controllerId = controllerId;
    this.controlledId = controlledId;
  }
}

const REQUEST_FAILED = 'remoteControl.failedRemoteControlRequest';
const INVALID_PARAMS = 'RemoteControl: invalid params';

const rejectionTexts: Partial<Record<RemoteControlRejectReason, string>> = {
  [RemoteControlRejectReason.AlreadyHaveControlRequest]: 'remoteControl.alreadyHaveRequest',
  [RemoteControlRejectReason.CantControlWindowSharing]: 'remoteControl.cantControlWindowSharing',
  [RemoteControlRejectReason.PlatformNotSupported]: 'remoteControl.unsupportedPlatform',
  [RemoteControlRejectReason.UserReject]: 'remoteControl.userReject',
};
