import {
  action,
  compareShallow,
  compareStructural,
  computed,
  observable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import { ScreensharingKind } from '#bridge/types.ts';
import type { ApiResponse } from '../Api/catchApiErrors.ts';
import { type RemoteDrawingApi, RemoteDrawingRejectReason } from '../Api/families/RemoteDrawingApi.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { RemoteDrawingRole } from '../Peers/peerAppData.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RoomRequestParams } from '../RemoteControl/RoomRequestStore.ts';
import { NoticeKind } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import { toError } from '../Sharing/TrackSharing.ts';
import { DrawersCanvasState } from '../Sketch/DrawersCanvasState.ts';
import type { SketchController } from '../Sketch/canvas/SketchController.ts';
import { RemoteDrawingEventType } from '../OutsideData/remoteDrawing.ts';
import { logger } from '../Telemetry/logger.ts';
import { type DrawingParties, RemoteDrawingState, RemoteSessionStatus } from './RemoteDrawingState.ts';
import { RemoteDrawingTools } from './RemoteDrawingTools.ts';

interface Erasure {
  drawerId: string;
  /** Everybody's drawing but this drawer's. */
  notThis: boolean;
}

/**
 * Who draws on whose demonstration: both sides ask, answer and end it here. The service tells the two of each step and,
 * once drawing was granted, names a channel for the strokes.
 */
export class RemoteDrawingStore extends RemoteDrawingTools {
  /** A request to the service runs. */
  @observable accessor isBusy = false;
  @observableRef accessor sessions: readonly RemoteDrawingState[] = [];
  /** The drawing on this participant's own shared file. */
  @observableRef accessor localSketchState = new DrawersCanvasState();
  /** When this participant last deleted what they drew on another's demonstration. */
  ownPathsDeletedAt = 0;
  /** Of the tile with that file, while it is there. */
  private pdfSketchController: SketchController | null = null;
  /** Whose session here has ended while their drawing is still to be seen, and on what they drew. */
  private readonly erasableDrawers = observable.map<string, string>();
  /** Whom this participant let draw, and on what, until it ends. Nobody else draws here. */
  private grants: readonly DrawingParties[] = [];

  constructor(
    params: RoomRequestParams,
    private readonly api: Pick<
      RemoteDrawingApi,
      'request' | 'accept' | 'reject' | 'finish'
    > = pelQuintApiClient.remoteDrawing,
  ) {
    super(params);
    eventBus.register(this);
    this.startReactions();
  }

  override dispose() {
    eventBus.unregister(this);
    super.dispose();
  }

  /** Those who ask to draw on this participant's demonstration. */
  @computed({ equals: compareShallow }) get waitingForRemoteDrawing(): readonly RemoteDrawingState[] {
    return this.sessions.filter(({ status }) => status === RemoteSessionStatus.Confirmation);
  }
  @computed get isMeDrawer(): boolean {
    return this.myId !== undefined && this.isDrawer(this.myId);
  }
  isDrawer(peerId: string) {
    return this.activeSessions.some(({ drawerId }) => drawerId === peerId);
  }
  isHost(peerId: string) {
    return this.activeSessions.some(({ hostId }) => hostId === peerId);
  }
  getDrawerDemoId(peerId: string): string | undefined {
    return this.activeSessions.find(({ drawerId }) => drawerId === peerId)?.demoId;
  }
  isMeDrawingOn(hostId: string, demoId: string | undefined) {
    const { myId } = this;
    return this.activeSessions.some(
      (session) => session.drawerId === myId && session.hostId === hostId && session.demoId === demoId,
    );
  }
  isRemoteDrawingRequested(parties: DrawingParties) {
    return this.sessions.some(
      (session) => session.status === RemoteSessionStatus.Requested && session.isBetween(parties),
    );
  }
  /** The peer draws on what this participant shares. */
  isDrawingActive({ drawerId }: Pick<DrawingParties, 'drawerId'>) {
    const { myId } = this;
    return this.activeSessions.some((session) => session.drawerId === drawerId && session.hostId === myId);
  }
  /** This participant let somebody draw, also before the service has told of it. */
  isGranted({ hostId, drawerId, demoId }: DrawingParties) {
    return this.grants.some(
      (grant) => grant.hostId === hostId && grant.drawerId === drawerId && grant.demoId === demoId,
    );
  }
  /** Something that the peer drew there can still be taken away. */
  isDrawingErasable(drawer: Pick<DrawingParties, 'drawerId'>) {
    const { drawerId } = drawer;
    const hasDrawn = this.erasableDrawers.has(drawerId) || this.localSketchState.hasDrawingOf(drawerId);
    return hasDrawn || this.isDrawingActive(drawer);
  }

  /** The overlay that shows a drawing can lie over a display or a part of it, not over a window. */
  get canDrawOverMyScreen(): boolean {
    const { desktopScreenSharingKind: kind } = this.params.participant.screenTrackSharing;
    return kind !== null && kind !== ScreensharingKind.Window;
  }

  /** A drawer draws in one place at a time. */
  @lock()
  async requestDrawing(parties: DrawingParties): Promise<void> {
    await this.finishDrawing(parties.drawerId);
    // The service may tell of the other's answer before it answers itself.
    this.setSessions([...this.sessions, this.createSession(parties, RemoteSessionStatus.Requested)]);
    const { error } = await this.call('request', 'requestDrawing', parties);
    if (error) await this.finishDrawing(parties.drawerId, undefined, true);
  }

  /** Takes a request back that nobody has answered. */
  async abortDrawingRequest(drawerId: string | undefined): Promise<void> {
    if (drawerId) await this.finishDrawing(drawerId);
  }

  @lock()
  async acceptDrawingRequest(parties: DrawingParties): Promise<void> {
    this.grants = [...this.grants, parties];
    const { error } = await this.call('accept', 'acceptDrawing', parties);
    if (error) await this.finishDrawing(parties.drawerId);
  }

  /** Where nothing can be drawn on the own screen, those who asked for it are refused. */
  async acceptDrawingRequestFor(requests: readonly DrawingParties[]): Promise<void> {
    // One overlay shows them all.
    const opening = requests.some((request) => this.isOnMyScreen(request)) && this.openOverlay();
    await Promise.all(
      requests.map(async (request) => {
        if (!this.isOnMyScreen(request) || (await opening)) await this.acceptDrawingRequest(request);
        else await this.rejectDrawingRequest(request, RemoteDrawingRejectReason.UserReject);
      }),
    );
  }

  @lock()
  async rejectDrawingRequest(parties: DrawingParties, reason: RemoteDrawingRejectReason): Promise<void> {
    // Nobody is asked about them again, however long the service takes.
    void this.finishDrawing(parties.drawerId, undefined, true);
    await this.callApi(
      (spaceId, roomId) => this.api.reject({ spaceId, roomId, ...idsOf(parties), reason }),
      'rejectDrawing',
      REQUEST_FAILED,
    );
  }

  async rejectDrawingRequestFor(requests: readonly DrawingParties[], reason: RemoteDrawingRejectReason): Promise<void> {
    await Promise.all(requests.map((request) => this.rejectDrawingRequest(request, reason)));
  }

  /** Lets somebody draw who has not asked. The session begins when the service tells of it. */
  @lock()
  async giveDrawing(parties: DrawingParties): Promise<void> {
    if (this.isOnMyScreen(parties) && !(await this.openOverlay())) return;
    this.grants = [...this.grants, parties];
    const { error } = await this.call('accept', 'giveDrawing', parties);
    if (error) await this.finishDrawing(parties.drawerId);
    else if (this.isGranted(parties)) await this.publishRole(RemoteDrawingRole.Host);
  }

  /** Ends all sessions of a drawer or of a host. `isToldAlready`: the service knows of it. */
  @lock()
  async finishDrawing(drawerId?: string, hostId?: string, isToldAlready = false): Promise<void> {
    const isMeant = (session: DrawingParties) =>
      (drawerId !== undefined && session.drawerId === drawerId) || (hostId !== undefined && session.hostId === hostId);
    this.grants = this.grants.filter((grant) => !isMeant(grant));
    const ended = this.sessions.filter(isMeant);
    // Nothing more is drawn, however long the service takes.
    runInAction(() => {
      for (const session of ended) {
        const isMine = session.hostId === this.myId && session.drawerId !== this.myId;
        if (isMine && session.hasDrawerPaths) this.erasableDrawers.set(session.drawerId, session.demoId);
        session.dispose();
      }
      this.setSessions(this.sessions.filter((session) => !isMeant(session)));
    });
    if (!isToldAlready) {
      await Promise.all(ended.map((session) => this.call('finish', 'finishDrawing', session, ENDED_ALREADY)));
    }
    const { myId } = this;
    if (myId && !this.isDrawer(myId) && !this.isHost(myId)) await this.publishRole(RemoteDrawingRole.None);
  }

  /** Everywhere where it is seen. What was drawn on another's demonstration is there alone. */
  async deleteDrawerPaths(erasure: Erasure): Promise<void> {
    const { drawerId } = erasure;
    if (drawerId === this.myId) this.ownPathsDeletedAt = Date.now();
    const session = this.sessions.find((session) => session.drawerId === drawerId);
    if (!session && !this.isDrawingErasable(erasure)) return;
    session?.remoteDrawingSession?.postEvent({
      type: RemoteDrawingEventType.DeletePaths,
      payload: { drawerId, demoId: session.demoId },
    });
    if (session && session.hostId !== this.myId) return;
    this.forgetErasableDrawers(erasure);
    this.localSketchState.deleteFromAllPages(erasure);
    // Also what is not finished.
    this.pdfSketchController?.deleteDrawerPaths(erasure);
    await globalThis.desktopRemoteDrawingApi?.deleteDrawerPaths(erasure);
  }

  /** It has been shown. The next one is news, also when it says the same. */
  @action resetError() {
    this.error = null;
  }

  /** The tile with the own file is there until the returned function is called. */
  attachPdfSketch(controller: SketchController) {
    this.pdfSketchController = controller;
    return () => {
      if (this.pdfSketchController === controller) this.pdfSketchController = null;
    };
  }

  @action forgetErasableDrawers({ drawerId, notThis }: Erasure) {
    const isMeant = (id: string) => (id === drawerId) !== notThis;
    for (const id of this.erasableDrawers.keys()) if (isMeant(id)) this.erasableDrawers.delete(id);
    for (const session of this.sessions) if (isMeant(session.drawerId)) session.clearDrawerPaths();
  }

  override async reset(): Promise<void> {
    runInAction(() => {
      void super.reset();
      this.forgetSessions();
      this.setSlotAnnotationsPanelVisible(false);
      this.erasableDrawers.clear();
    });
    await this.publishRole(RemoteDrawingRole.None);
  }

  @action private forgetSessions() {
    for (const session of this.sessions) session.dispose();
    this.setSessions([]);
    this.grants = [];
  }

  @subscribe(RoomEvent.RemoteDrawingRequested)
  async handleRemoteDrawingRequest({ payload }: BusEvent<typeof RoomEvent.RemoteDrawingRequested>): Promise<void> {
    const parties = toParties(payload);
    const isShared = this.params.room.myPeer?.activePublishers.some(({ producerId }) => producerId === parties.demoId);
    // The sharing may have ended before the request came.
    if (this.isOnMyScreen(parties) ? !this.canDrawOverMyScreen : !isShared) {
      await this.rejectDrawingRequest(parties, RemoteDrawingRejectReason.CantDrawOnDemonstration);
      return;
    }
    const known = this.find(parties);
    if (known?.status === RemoteSessionStatus.Confirmation) {
      await this.rejectDrawingRequest(parties, RemoteDrawingRejectReason.AlreadyHaveDrawingRequest);
      return;
    }
    if (!known) this.setSessions([...this.sessions, this.createSession(parties, RemoteSessionStatus.Confirmation)]);
  }

  @subscribe(RoomEvent.RemoteDrawingAccepted)
  async handleRemoteDrawingAccepted({ payload }: BusEvent<typeof RoomEvent.RemoteDrawingAccepted>): Promise<void> {
    const { myId } = this;
    if (!myId) return;
    const parties = toParties(payload);
    const isDrawer = parties.drawerId === myId;
    if (!isDrawer && !this.isGranted(parties)) {
      logger.warn('Remote drawing: drawing was not granted here', { case: 'handleRemoteDrawingAccepted', ...parties });
      // It was taken back before the service told of it. The other would draw for nobody.
      if (parties.hostId === myId) await this.call('finish', 'finishDrawing', parties, ENDED_ALREADY);
      return;
    }
    runInAction(() => {
      const known = this.find(parties);
      const session = known ?? this.createSession(parties, RemoteSessionStatus.Active);
      if (!known) this.setSessions([...this.sessions, session]);
      session.startRemoteDrawingSession(payload.p2pChannel, isDrawer);
      if (!isDrawer) return;
      this.setSlotAnnotationsPanelVisible(true);
      this.setActiveTool('pencil');
    });
    if (isDrawer) await this.publishRole(RemoteDrawingRole.Drawer);
    else await this.publishRole(RemoteDrawingRole.Host);
  }

  @subscribe(RoomEvent.RemoteDrawingRejected)
  async handleRemoteDrawingRejected({
    payload: { drawerId, demonstrationId, reason },
  }: BusEvent<typeof RoomEvent.RemoteDrawingRejected>): Promise<void> {
    // A late one may answer a request that was taken back, while another one waits or has been granted.
    const waiting = this.sessions.find(({ status }) => status === RemoteSessionStatus.Requested);
    if (waiting?.drawerId !== drawerId || (demonstrationId && waiting.demoId !== demonstrationId)) return;
    runInAction(() => {
      if (!this.isMeDrawer) {
        this.setSlotAnnotationsPanelVisible(false);
        this.setActiveTool('pointer');
      }
      this.handleError(reason && rejectionTexts[reason], reason);
    });
    // Whoever asked anew before the service knows of the end would lose that request to it.
    await this.call('finish', 'finishDrawing', waiting, ENDED_ALREADY);
    if (!waiting.isActive) this.setSessions(this.sessions.filter((session) => session !== waiting));
  }

  @subscribe(RoomEvent.RemoteDrawingFinish)
  async handleRemoteDrawingFinish({ payload }: BusEvent<typeof RoomEvent.RemoteDrawingFinish>): Promise<void> {
    await this.finishDrawing(payload.drawerId, undefined, true);
  }

  @subscribe(NoticeKind.PeerLeft)
  async handlePeerLeft({ payload: { peerId } }: BusEvent<typeof NoticeKind.PeerLeft>): Promise<void> {
    await this.finishDrawing(peerId, peerId);
    this.forgetErasableDrawers({ drawerId: peerId, notThis: false });
  }

  @subscribe(RoomEvent.DemonstrationsUpdated)
  async handleDemonstrationsUpdate({ payload }: BusEvent<typeof RoomEvent.DemonstrationsUpdated>): Promise<void> {
    const { stoppedDemonstrationId: stoppedId } = payload;
    if (!stoppedId) return;
    const ended = this.sessions.filter(({ demoId }) => demoId === stoppedId);
    await Promise.all(ended.map(({ drawerId, hostId }) => this.finishDrawing(drawerId, hostId, true)));
    runInAction(() => {
      for (const [drawerId, demoId] of this.erasableDrawers) {
        if (demoId === stoppedId) this.erasableDrawers.delete(drawerId);
      }
    });
  }

  private get myId() {
    return this.params.room.myPeer?.peerId;
  }
  @computed({ equals: compareShallow }) private get activeSessions(): readonly RemoteDrawingState[] {
    return this.sessions.filter(({ isActive }) => isActive);
  }

  private find(parties: DrawingParties) {
    return this.sessions.find((session) => session.isBetween(parties));
  }

  private isOnMyScreen({ demoId }: DrawingParties) {
    return demoId === this.params.participant.screenTrackSharing.videoTrack?.producerId;
  }

  /** Answers whether what others draw on the own screen can be seen. If not, this participant reads why. */
  private async openOverlay(): Promise<boolean> {
    try {
      await globalThis.desktopRemoteDrawingApi?.activateCanvas();
      // The share may have ended meanwhile.
      return this.canDrawOverMyScreen;
    } catch (error) {
      this.params.participant.screenTrackSharing.setToggleError(toError(error));
      return false;
    }
  }

  private createSession(parties: DrawingParties, status: RemoteSessionStatus) {
    const { myPeer, roomEventBroker } = this.params.room;
    const myFile = myPeer?.activePublishers.find(({ label }) => label === TrackLabel.CustomVideo);
    const isCustomVideoTrackDrawing = myFile?.producerId === parties.demoId;
    return new RemoteDrawingState({
      ...idsOf(parties),
      status,
      centrifuge: roomEventBroker.centrifuge,
      isCustomVideoTrackDrawing,
      onClosed: () => void this.finishDrawing(parties.drawerId, undefined, true),
    });
  }

  @action private setSessions(sessions: readonly RemoteDrawingState[]) {
    this.sessions = sessions;
    if (sessions.length === 0) this.setActiveTool('pointer');
  }

  private call(
    step: 'request' | 'accept' | 'finish',
    operation: string,
    parties: DrawingParties,
    ignoredErrors?: typeof ENDED_ALREADY,
  ): Promise<ApiResponse> {
    const send = (spaceId: string, roomId: string) => this.api[step]({ spaceId, roomId, ...idsOf(parties) });
    return this.callApi(send, operation, REQUEST_FAILED, ignoredErrors);
  }

  /** What changed while the line was lost has not reached the others, and this participant's buttons go by it too. */
  private async publishRoleAgain() {
    const { myId } = this;
    if (!myId) return;
    const roleAtHome = this.isHost(myId) ? RemoteDrawingRole.Host : RemoteDrawingRole.None;
    await this.publishRole(this.isDrawer(myId) ? RemoteDrawingRole.Drawer : roleAtHome);
  }

  private async publishRole(role: RemoteDrawingRole) {
    const { myPeer } = this.params.room;
    // Also a role that is still on its way to the others.
    const known = myPeer?.appDataStore.latest.remoteDrawingRole ?? RemoteDrawingRole.None;
    if (myPeer && known !== role) await myPeer.setRemoteDrawingRole(role);
  }

  private startReactions() {
    const { room, participant } = this.params;
    this.reactionDisposers.push(
      participant.pdfTrackSharing.addListener((file) =>
        file ? this.localSketchState.clearPages() : this.startNewSketch(),
      ),
      reaction(
        () => room.roomScreenAndCustomVideoTracks.filter(({ peerStore }) => peerStore.isMe),
        (mine, before) => before.some((track) => !mine.includes(track)) && void this.handleMyTrackEnd(mine.length > 0),
        { name: 'Finish remote drawing', equals: compareShallow },
      ),
      reaction(
        () => room.isRemoteDrawingAllowed,
        (isAllowed) => {
          if (isAllowed) return;
          // Also those of whom the service has not told yet.
          for (const { drawerId } of this.grants) void this.finishDrawing(drawerId);
        },
        { name: 'Revoke active remote drawing when forbidden' },
      ),
      reaction(
        () => room.isConnectionLost,
        (isLost) => isLost || void this.publishRoleAgain(),
        { name: 'Publish remote drawing role again' },
      ),
      // The others have seen them leave: who joins anew has agreed on nothing yet.
      reaction(
        () => room.myPeer,
        (myPeer) => myPeer || this.forgetSessions(),
        { name: 'Forget remote drawing' },
      ),
      reaction(
        () => [this.isSlotAnnotationsPanelVisible, this.isMeDrawer] as const,
        ([isVisible, isDrawer], [, wasDrawer]) => this.syncAnnotationsTools(isVisible, isDrawer, wasDrawer),
        { name: 'Sync annotations panel tools', equals: compareStructural },
      ),
    );
  }

  /** Another file begins without the drawing on the last one. */
  @action private startNewSketch() {
    this.localSketchState = new DrawersCanvasState();
    if (this.isSlotAnnotationsPanelVisible && !this.isMeDrawer) this.localSketchState.openAnnotationsPanel();
  }

  private async handleMyTrackEnd(isStillSharing: boolean) {
    const { myId } = this;
    if (myId) await this.finishDrawing(undefined, myId);
    if (!isStillSharing) runInAction(() => this.erasableDrawers.clear());
  }

  /** The open toolbar begins with the pencil: on another's demonstration for a drawer, on the own file otherwise. */
  @action private syncAnnotationsTools(isVisible: boolean, isDrawer: boolean, wasDrawer: boolean) {
    const hasStopped = wasDrawer && !isDrawer;
    const isShown = isVisible && !hasStopped;
    if (hasStopped) this.setSlotAnnotationsPanelVisible(false);

    if (isShown && !isDrawer) this.localSketchState.openAnnotationsPanel();
    else this.localSketchState.closeAnnotationsPanel();

    if (!isDrawer && !wasDrawer) return;
    this.setActiveTool(isShown ? 'pencil' : 'pointer');
    this.setIsPencilSettingsVisible(isShown);
    this.setIsEraserSettingsVisible(false);
  }
}

/** As the service names them. */
interface DrawingNews {
  hostId: string;
  drawerId: string;
  demonstrationId: string;
}

const toParties = ({ hostId, drawerId, demonstrationId }: DrawingNews): DrawingParties => ({
  hostId,
  drawerId,
  demoId: demonstrationId,
});

const idsOf = ({ hostId, drawerId, demoId }: DrawingParties) => ({ hostId, drawerId, demoId });

const REQUEST_FAILED = 'remoteDrawing.failedRemoteDrawingRequest';
/** Whoever left took their sessions with them. */
const ENDED_ALREADY = [{ code: 'not_found', message: 'Participant not found' }];

const rejectionTexts: Record<RemoteDrawingRejectReason, string> = {
  [RemoteDrawingRejectReason.AlreadyHaveDrawingRequest]: 'remoteDrawing.alreadyHaveRequest',
  [RemoteDrawingRejectReason.CantDrawOnDemonstration]: 'remoteDrawing.cantDrawOnDemonstration',
  [RemoteDrawingRejectReason.PlatformNotSupported]: 'remoteDrawing.unsupportedPlatform',
  [RemoteDrawingRejectReason.UserReject]: 'remoteDrawing.userReject',
};
