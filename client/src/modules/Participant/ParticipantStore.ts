import { action, reaction, runInAction } from 'mobx';
import { createMediaClient } from '#media-client/createMediaClient.ts';
import type { LocalTrack, MediaClient } from '#media-client/types.ts';
import { settings } from '../../settings.ts';
import { BreakoutRoomsLocalStorage } from '../Breakout/BreakoutRoomsLocalStorage.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { DeviceStore } from '../Devices/DeviceStore.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { PdfSharing } from '../Sharing/PdfSharing.ts';
import { ScreenSharing } from '../Sharing/ScreenSharing.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { isAndroid, isIOS } from '#shared/clientInfo.ts';
import { AUDIO_SDK_ID, AUDIO_SDK_VERSION, DEFAULT_AVATAR_PATH, EFFECTS_SDK_VERSION } from '#shared/constants.ts';
import { getSignalingApiBaseUrl } from '#shared/deployment.ts';
import { getTabId } from '#shared/identifiers.ts';
import { type TrackLabel, type TrackStateReason, TrackToggleSource } from '#shared/media.ts';
import { RoomLeavingState } from '#shared/rooms.ts';
import { debounce } from '#shared/timing.ts';
import { NoticeLevel, SidePanelContent } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId } from '../Telemetry/rum.ts';
import { UserSettings } from '../User/UserSettings.ts';
import { VideoConfigStore } from '../VideoConfig/VideoConfigStore.ts';
import { CallRejoin } from './CallRejoin.ts';
import { listenChannelEvents } from './channelEvents.ts';
import { OwnCamera } from './OwnCamera.ts';
import { OwnMicrophone } from './OwnMicrophone.ts';
import { discardTrack } from './ownTracks.ts';
import { ParticipantProfile } from './ParticipantProfile.ts';

/**
 * The local participant: who that is, the page's one media client, and what the participant does in a call. Everybody
 * reaches the own camera and microphone through this store.
 */
export class ParticipantStore extends ParticipantProfile {
  readonly client: MediaClient;
  readonly deviceStore: DeviceStore;
  readonly videoConfigStore: VideoConfigStore;
  readonly userSettings: UserSettings;
  readonly screenTrackSharing: ScreenSharing;
  readonly pdfTrackSharing: PdfSharing;
  private readonly camera: OwnCamera;
  private readonly microphone = new OwnMicrophone(this);
  private readonly rejoin = new CallRejoin(this);
  /** A move counts from the room where the one before it ended. */
  private latestMove: Promise<void> = Promise.resolve();
  private stopKeepingMicrophone = () => {};
  /** When a moderator last turned the device off. */
  private readonly turnedOffAt = new Map<TrackLabel, number>();

  /**
   * Brings camera and microphone to the state that was chosen before the call was joined, or joined again. Who was lost
   * goes on with everything else first: a camera is for the stage.
   */
  readonly applyMediaDevicesState = debounce(async () => {
    await this.rootStore.roomStore.roomCall?.comeback.resume(() => this.startDevices());
  }, 100);

  constructor(rootStore: RootStore, client = createPageClient()) {
    super(rootStore);
    this.client = client;
    this.camera = new OwnCamera(this);
    this.videoConfigStore = new VideoConfigStore(rootStore);
    this.userSettings = new UserSettings(rootStore);
    this.deviceStore = new DeviceStore(this);

    const { videoConfigStore } = this;
    const sharing = { getId: () => this.id, client, getRoomStore: () => rootStore.roomStore, videoConfigStore };
    this.screenTrackSharing = new ScreenSharing(sharing);
    this.pdfTrackSharing = new PdfSharing(sharing);

    listenChannelEvents(this);
    eventBus.register(this);
    // The room store comes after this one, in the same turn.
    if (isIOS) queueMicrotask(() => this.keepMicrophoneAfterJoin());
  }

  get cameraTrack() {
    return this.camera.cameraTrack;
  }
  get cameraPreviewTrack() {
    return this.camera.preview.track;
  }
  get isVideoDisabled() {
    return this.camera.isVideoDisabled;
  }
  get isEnableVideoLock() {
    return this.camera.operations.isBusy;
  }
  enableVideo(source: TrackToggleSource = TrackToggleSource.Button) {
    return this.camera.enableVideo(source);
  }
  enableVideoFacing(facingMode: string) {
    return this.camera.enableVideoFacing(facingMode);
  }
  disableVideo() {
    return this.camera.disableVideo();
  }
  toggleCamera(callback?: (isDone: boolean) => void) {
    return this.camera.toggleCamera(callback);
  }
  toggleCameraWithoutThrottle() {
    return this.camera.toggleCameraWithoutThrottle();
  }
  disableCameraWithLock() {
    return this.camera.disableCameraWithLock();
  }
  createCameraPreviewTrack() {
    return this.camera.preview.create();
  }
  deleteCameraPreviewTrack() {
    return this.camera.preview.delete();
  }
  takeOverCameraPreview() {
    return this.camera.preview.takeOver();
  }
  stopCameraPreview() {
    return this.camera.preview.stop();
  }
  untilCameraIsSettled() {
    return this.camera.operations.untilSettled();
  }
  async toggleCameraPreview() {
    if (this.cameraPreviewTrack) await this.deleteCameraPreviewTrack();
    else await this.deviceStore.createCameraPreview();
  }
  deleteCameraTrack() {
    return this.camera.deleteCameraTrack();
  }
  unPublishCameraTrack() {
    return this.camera.unPublishCameraTrack();
  }
  republishCameraTrack() {
    return this.camera.republishCameraTrack();
  }
  replaceCameraTrack(deviceId: string) {
    return this.camera.replaceCameraTrack(deviceId);
  }
  disableVideoEffects() {
    return this.camera.disableVideoEffects();
  }
  setIsVideoDisabled(value: boolean) {
    this.camera.setIsVideoDisabled(value);
  }
  setCameraTrack(track: LocalTrack | undefined) {
    this.camera.setCameraTrack(track);
  }

  get microphoneTrack() {
    return this.microphone.microphoneTrack;
  }
  get isAudioDisabled() {
    return this.microphone.isAudioDisabled;
  }
  get isEnableAudioLock() {
    return this.microphone.operations.isBusy;
  }
  get isNoiseSuppressionAvailable() {
    return this.microphone.capture.isNoiseSuppressionAvailable;
  }
  enableAudio(source: TrackToggleSource) {
    return this.microphone.enableAudio(source);
  }
  disableAudio(source: TrackToggleSource) {
    return this.microphone.disableAudio(source);
  }
  toggleMicrophone(source: TrackToggleSource) {
    return this.microphone.toggleMicrophone(source);
  }
  tryToCreateMicrophoneAudioTrack() {
    return this.microphone.tryToCreateMicrophoneAudioTrack();
  }
  replaceMicrophoneTrack(deviceId: string) {
    return this.microphone.replaceMicrophoneTrack(deviceId);
  }
  deleteMicrophoneTrack() {
    return this.microphone.deleteMicrophoneTrack();
  }
  enableMicNoiseSuppression() {
    return this.microphone.enableMicNoiseSuppression();
  }
  disableMicNoiseSuppression() {
    return this.microphone.disableMicNoiseSuppression();
  }
  setIsAudioDisabled(value: boolean, reason: TrackStateReason) {
    this.microphone.setIsAudioDisabled(value, reason);
  }
  setMicrophoneTrack(track: LocalTrack | undefined) {
    this.microphone.setMicrophoneTrack(track);
  }

  noteTurnedOff(device: TrackLabel) {
    this.turnedOffAt.set(device, performance.now());
  }
  /** By a moderator. Whoever was about to do the same presses a moment later, and would be on again. */
  wasJustTurnedOff(device: TrackLabel) {
    return performance.now() - (this.turnedOffAt.get(device) ?? -Infinity) < LATE_PRESS_MS;
  }

  /** The quality of what the participant sends, track by track. */
  get connectionScores() {
    const { microphoneTrack, cameraTrack, screenTrackSharing: screen, pdfTrackSharing: pdf } = this;
    return {
      devices: { audio: soundOf(microphoneTrack), video: pictureOf(cameraTrack) },
      ...(screen.videoTrack && {
        screenShare: { audio: soundOf(screen.audioTrack), video: pictureOf(screen.videoTrack) },
      }),
      ...(pdf.videoTrack && { pdf: { video: pictureOf(pdf.videoTrack) } }),
    };
  }

  /** On the way to another room or back into a lost call, the pauses between the attempts included. */
  get isBetweenCalls() {
    const { isMovingParticipant, isRoomReJoining } = this.rootStore.roomStore;
    return isMovingParticipant || isRoomReJoining || this.rejoin.rejoinRequiredAction !== null;
  }

  handleRejoinRequired(reason: string): Promise<void> {
    return this.rejoin.handleRejoinRequired(reason);
  }
  changeIceTransportPolicy(policy: RTCIceTransportPolicy) {
    return this.client.changeIceTransportPolicy(policy);
  }
  restartIce() {
    return this.client.restartIce();
  }

  /** Opens a chat with one other participant. */
  async startDirectChat(secondParticipantId: string) {
    const { roomStore, uiStore, pelQuintApiClient } = this.rootStore;
    const { id: roomId, spaceId, chat } = roomStore;
    const context = { roomId, spaceId, secondParticipantId, tabId: getTabId() };
    if (!secondParticipantId || !roomId || !spaceId) {
      logger.error('Chat: Failed to start direct chat', context);
      return;
    }
    // While the sharing panel is open, the chat has no other place than a window of its own.
    if (uiStore.isDesktopAppSharingActive && !(await chat.openInPopupWindowAndWaitReady())) {
      logger.error('Chat: direct chat popup did not become ready', context);
      uiStore.setCommonToast({ message: 'chat.displayChatFail', type: NoticeLevel.Error });
      return;
    }
    const { chatUserToken } = chat;
    const tellChat = chat.announceDirectChat(secondParticipantId);
    const { error, data } = await pelQuintApiClient.room.startDirectChat({ ...context, roomId, spaceId });
    // A chat that has begun anew meanwhile shows another talk, or that of all.
    if (error || chat.chatUserToken !== chatUserToken) {
      tellChat('refused', data?.id);
      uiStore.setCommonToast({ message: 'chat.displayChatFail', type: NoticeLevel.Error });
      return;
    }
    tellChat('created', data?.id);
    if (!uiStore.isDesktopAppSharingActive) uiStore.setSidePanelContent(SidePanelContent.CHAT);
  }

  /** The call is over. */
  @action reset() {
    this.resetDevices();
    this.pdfTrackSharing.reset();
  }

  /** The media client ends the captures of camera and microphone when it leaves, which follows at once. */
  @action resetDevices() {
    this.applyMediaDevicesState.cancel();
    this.screenTrackSharing.reset();
    this.camera.reset();
    this.microphone.reset();
    this.releaseKeptMicrophone();
  }

  dispose() {
    this.stopKeepingMicrophone();
    eventBus.unregister(this);
  }

  /** The service moved a participant to another room, or threw them out. */
  @subscribe('updateParticipant')
  handleUpdateParticipant({ payload }: BusEvent<'updateParticipant'>) {
    const { participantId, roomId } = payload;
    // Between two rooms there is no own peer.
    const myId = this.peer?.peerId ?? this.id;
    if (participantId !== myId || roomId === undefined) return;

    const { roomStore, uiStore } = this.rootStore;
    if (!roomId) {
      roomStore.waitingRoom.removeTicket();
      // Out of a breakout room too: the page of the main room would lead back there past its waiting room.
      new BreakoutRoomsLocalStorage().updateData({ breakoutRoom: undefined, parentRoomId: undefined });
      void uiStore.leaveRoom(RoomLeavingState.LeftDueCallKickedOut);
      return;
    }
    this.latestMove = this.latestMove.then(() => {
      if (roomId === roomStore.id || uiStore.roomLeavingState) return;
      // Out of the breakout room, and not to be sent back there.
      if (roomId === roomStore.parentRoomId) new BreakoutRoomsLocalStorage().updateData({ breakoutRoom: undefined });
      return roomStore.moveToRoom(roomId);
    });
  }

  @subscribe(CallEvent.PeerNameChanged)
  handlePeerNameChanged({ payload }: BusEvent<typeof CallEvent.PeerNameChanged>) {
    if (!payload.isMe) return;
    this.participantInfo.setUsername(payload.name ?? '', false);
    // Whoever renames themselves has told the chat already.
    if (payload.isChangeNameInCall && payload.name) this.renameInChat(payload.name);
    if (this.peer?.appData.image === DEFAULT_AVATAR_PATH) void this.peer.setImage(null);
  }

  @subscribe(CallEvent.AdminTurnedOffMiroBoard)
  handleAdminTurnedOffMiroBoard() {
    this.warn('warnings.adminTurnedOffMiroBoard');
  }
  @subscribe(CallEvent.AdminTurnedOffEmbeddedContent)
  handleAdminTurnedOffEmbeddedContent() {
    this.warn('warnings.adminTurnedOffEmbeddedContent');
  }

  private warn(message: string) {
    this.rootStore.uiStore.setCommonToast({ message, type: NoticeLevel.Warn });
  }

  private async startDevices() {
    const { deviceStore, clientUniqueId } = this;
    const { isWebinar } = this.rootStore.roomStore;
    if (isWebinar && !this.isWebinarHost) {
      // Called up to the stage once more, nobody is heard or seen before a press.
      deviceStore.joinWithDevicesOff();
      return this.releaseKeptMicrophone();
    }

    // What the room forbids stays off. Allowed later, it must not go on by itself when the connection comes back.
    if (this.peer?.hasMicrophonePermission === false) deviceStore.setShouldEnableMicrophoneAfterJoin(false);
    if (this.peer?.hasCameraPermission === false) deviceStore.setShouldEnableCameraAfterJoin(false);

    const source = TrackToggleSource.JoinAuto;
    if (deviceStore.shouldEnableMicrophoneAfterJoin) {
      const metadata = { clientUniqueId, shouldEnableMicrophoneAfterJoin: true, source };
      if (this.isAudioDisabled) rum.startMeasurement(RumMeasurementId.MicrophoneEnable, metadata);
      await this.enableAudio(source);
    } else {
      await this.disableAudio(source);
      // Opened now, an Android microphone is ready the moment the person wants to speak.
      if (isAndroid && this.peer) await this.tryToCreateMicrophoneAudioTrack();
    }
    // A microphone that did not go on must not listen either.
    this.releaseKeptMicrophone();

    if (!deviceStore.shouldEnableCameraAfterJoin) {
      await this.disableVideo();
      return;
    }
    const metadata = { clientUniqueId, shouldEnableCameraAfterJoin: true };
    if (this.isVideoDisabled) rum.startMeasurement(RumMeasurementId.CameraEnable, metadata);
    await this.enableVideo(source);
  }

  /** Nobody but this store ends the capture that an iPhone kept for the call. */
  private releaseKeptMicrophone() {
    const track = this.deviceStore.iosMicTrackForPromotion;
    if (!track) return;
    this.deviceStore.iosMicTrackForPromotion = undefined;
    void discardTrack(this.client, track, 'Microphone: Failed to destroy microphone track', { case: 'reset' });
  }

  private keepMicrophoneAfterJoin() {
    this.stopKeepingMicrophone = reaction(
      () => this.rootStore.roomStore.isRoomJoined,
      (isJoined) => {
        if (isJoined) runInAction(() => this.deviceStore.preserveMicAudioTrackForPromotion());
      },
    );
  }
}

const LATE_PRESS_MS = 500;

const soundOf = (track?: LocalTrack) => ({
  Qa: track?.connectionScores.Qa,
  bitrate: track?.audioWebRTCStats?.bitrate,
});
const pictureOf = (track?: LocalTrack) => ({
  Qv: track?.connectionScores.Qv,
  bitrate: track?.videoWebRTCStats?.bitrate,
});

function createPageClient(): MediaClient {
  const { origin } = globalThis.location ?? { origin: '' };
  const kit = (version: string, localDir: string) => ({
    version,
    localDir,
    sdk_url: `${origin}${localDir}/${version}/`,
  });
  return createMediaClient({
    staticFilesPath: null,
    denoiser: AUDIO_SDK_ID,
    asdk: kit(AUDIO_SDK_VERSION, '/asdk'),
    effectsSDKParams: kit(EFFECTS_SDK_VERSION, '/esdk'),
    signalingServerUrl: getSignalingApiBaseUrl(),
    logLevel: 6,
    getStatsInterval: 1500,
    sendAnalytics: true,
    analyticsApiUrl: `${settings.analyticsOrigin}/media`,
  });
}
