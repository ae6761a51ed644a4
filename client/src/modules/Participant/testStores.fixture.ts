/*
 * Builds a ParticipantStore on a fake media client and a hand-made root store, then gives it one
 * camera and two microphones. The parts come back together with the participant, so a test can
 * change the state they hold or read the calls their spies recorded. The helpers at the end are
 * constants, which works because they are read when createParticipant runs, after the module has
 * been evaluated.
 */
import { observable } from 'mobx';
import { vi } from 'vitest';
import { RoomType } from '#shared/rooms.ts';
import { ParticipantStore } from './ParticipantStore.ts';
import { TestMediaClient } from './testMediaClient.fixture.ts';

/** A participant in a joined call, with real devices stores and everything around them faked. */
export function createParticipant() {
  const client = new TestMediaClient();
  const myPeer = {
    peerId: 'me',
    appData: {} as { image?: string },
    hasCameraPermission: true,
    hasMicrophonePermission: true,
    hasAudioStreamingPermission: true,
    setIsNoMic: vi.fn(),
    setIsNoCam: vi.fn(),
    setImage: vi.fn(),
    setTransformParams: vi.fn(),
    checkMicrophoneProducers: vi.fn(),
    getMicrophoneProducersSnapshot: () => ({}),
  };
  // With deep set to false the fields are observable but their values stay as they are, so
  // roomStore.myPeer is the very object returned as myPeer. Setting the field to null notifies
  // observers; changing something inside the peer does not.
  const roomStore = observable.object(
    {
      myPeer: myPeer as typeof myPeer | null,
      id: 'room',
      spaceId: 'space',
      roomAlias: 'alias',
      room: { alias: 'alias' },
      type: RoomType.Lesson as RoomType,
      isWebinar: false,
      isRoomJoined: false,
      effectsSDK: { isDenosierEnabled: false },
      peersMedia: { audioPlayback: { subscribePublishers() {} }, videoPlayback: { subscribePage() {} } },
      roomCall: createCall(async () => true),
      waitingRoom: { removeTicket: vi.fn() },
      chat: { externalUserId: 'guest' },
      setIsPeersLoaded() {},
      prepareToJoinCall: vi.fn(),
      moveToRoom: vi.fn(),
    },
    {},
    { deep: false },
  );
  const uiStore = {
    roomLeavingState: null,
    hasPageError: false,
    setCommonToast: vi.fn(),
    leaveRoom: vi.fn(),
    setIsAntivirusBlocksConnectionWarningOpen: vi.fn(),
    setIsFirewallBlocksConnectionWarningOpen: vi.fn(),
  };
  const rootStore = {
    roomStore,
    uiStore,
    authStore: { isUser: false },
    userStore: {},
    spaceStore: { chatToken: 'chat' },
    pelQuintApiClient: { user: { updateChatUserProfile: vi.fn() } },
    paymentStore: { currentPlan: null },
    metrics: { trackCameraInUse() {}, trackMicrophoneInUse() {} },
  };
  const participant = new ParticipantStore(rootStore as never, TestMediaClient.asClient(client));
  // The root gets the participant after the constructor has returned, so code that the constructor
  // runs finds no participantStore there.
  Object.assign(rootStore, { participantStore: participant });
  const { deviceStore } = participant;
  deviceStore.setAvailableVideoDevices(list('videoinput', 'webcam'));
  deviceStore.setAvailableAudioDevices(list('audioinput', 'headset', 'built-in'));
  return { participant, deviceStore, client, myPeer, rootStore, roomStore, uiStore, createCall };
}

/**
 * Unlike the room store, a call is deeply observable. Its resume starts the devices at once and
 * hands back their promise.
 */
const createCall = (reJoin: () => Promise<boolean>) =>
  observable({
    reJoin,
    hasLeft: false,
    isReJoiningCall: false,
    isJoinCallInProgress: false,
    peers: { loadPeers() {} },
    comeback: { resume: (startDevices: () => Promise<void>) => startDevices() },
  });

const list = (kind: MediaDeviceKind, ...ids: string[]) =>
  ids.map((deviceId) => ({ deviceId, groupId: '', kind, label: deviceId }));
