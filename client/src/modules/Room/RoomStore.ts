import type { RootStore } from '../Root/RootStore.ts';
import { roomControllers } from './roomControllers.ts';

/** The room that the person is in, and the call that goes on there. */
export class RoomStore {
  readonly activeSpeakers = roomControllers.activeSpeakers(this);
  readonly reactions = roomControllers.reactions(this);
  readonly putHandDownAutomatically = roomControllers.putHandDownAutomatically();
  readonly screenLock = roomControllers.screenLock(this);
  readonly calls = roomControllers.calls(this);
  readonly broadcast;
  readonly demoBoard;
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
  readonly roomCall;
  readonly peersMedia;
  readonly chat;
  readonly polls;

  constructor(readonly rootStore: RootStore) {
    const { authStore, userStore, participantStore, recordStore, paymentStore, eventStore, metrics } = rootStore;

    this.broadcast = roomControllers.broadcast(this, authStore);
    this.demoBoard = roomControllers.demoBoard(this, authStore);
    this.embeddedContent = roomControllers.embeddedContent(this, authStore);
    this.waitingRoom = roomControllers.waitingRoom(this, participantStore);
    this.waitingRoomManagement = roomControllers.waitingRoomManagement(this);
    this.roomStateSync = roomControllers.roomStateSync(this, recordStore.cloudRoomRecorder);
    this.roomEventBroker = roomControllers.roomEventBroker(this, participantStore);
    this.recordBroadcast = roomControllers.recordBroadcast(this, recordStore, participantStore);
    this.effectsSDK = roomControllers.effectsSDK(participantStore);
    this.accessLinks = roomControllers.accessLinks(this);
    this.remoteControl = roomControllers.remoteControl(this, participantStore);
    this.grid = roomControllers.grid(this, participantStore, () => rootStore.uiStore, userStore);
    this.remoteDrawing = roomControllers.remoteDrawing(this, participantStore);
    this.devicesController = roomControllers.devicesController(this);
    this.iframeEvents = roomControllers.iframeEvents(participantStore, this);
    this.roomCall = roomControllers.roomCall(this, participantStore, userStore, recordStore.cloudRoomRecorder, metrics);
    this.peersMedia = roomControllers.peersMedia(this, paymentStore);
    this.chat = roomControllers.chat(this, userStore, participantStore, eventStore, authStore);
    this.polls = roomControllers.polls(this, userStore);
  }
}
