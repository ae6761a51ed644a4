/*
 * Maps the name of each controller to a function that builds it from the stores its signature asks
 * for. Nothing is built until an entry is called, and no result is kept here. The room is passed
 * along so that controllers can find one another through it; effectsSDK alone gets none. The order
 * of the parameters differs between entries, so a caller has to follow each signature.
 */
import { RoomAccessLinks } from '../AccessLinks/RoomAccessLinks.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { ChatStore } from '../Chat/ChatStore.ts';
import { Broadcast } from '../Demonstrations/Broadcast.ts';
import { createDemoBoard } from '../Demonstrations/createDemoBoard.ts';
import { EmbeddedContent } from '../Demonstrations/EmbeddedContent.ts';
import { EffectsSDKStore } from '../Effects/EffectsSDKStore.ts';
import { IframeEvents } from '../Embedding/IframeEvents.ts';
import type { EventStore } from '../Event/EventStore.ts';
import { GridStore } from '../Grid/GridStore.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { PaymentStore } from '../Payment/PaymentStore.ts';
import { PeersMedia } from '../PeersMedia/PeersMedia.ts';
import { PollsStore } from '../Polls/PollsStore.ts';
import { RoomEventBroker } from '../Realtime/RoomEventBroker.ts';
import type { CloudRoomRecorder } from '../Record/CloudRoomRecorder.ts';
import { RecordBroadcast } from '../Record/RecordBroadcast.ts';
import type { RecordStore } from '../Record/RecordStore.ts';
import { RemoteControlStore } from '../RemoteControl/RemoteControlStore.ts';
import { RemoteDrawingStore } from '../RemoteDrawing/RemoteDrawingStore.ts';
import { RoomCall } from '../RoomCall/RoomCall.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';
import type { UiStore } from '../Ui/UiStore.ts';
import type { UserStore } from '../User/UserStore.ts';
import { WaitingRoom } from '../WaitingRoom/WaitingRoom.ts';
import { WaitingRoomManagement } from '../WaitingRoom/WaitingRoomManagement.ts';
import { ActiveSpeakers } from './ActiveSpeakers.ts';
import { CallsStore } from './CallsStore.ts';
import { DevicesController } from './DevicesController.ts';
import { PutHandDownAutomaticallyStore } from './PutHandDownAutomaticallyStore.ts';
import { RoomReactions } from './RoomReactions.ts';
import { RoomStateSync } from './RoomStateSync.ts';
import type { RoomStore } from './RoomStore.ts';
import { ScreenWakeLock } from './ScreenWakeLock.ts';

/**
 * Makes the controllers that the room store is composed of. The store calls them in this order, since some read their
 * elder siblings from the room while they are built.
 */
export const roomControllers = {
  // One of the reactions hands over the audio tracks as soon as it is set up, so this controller
  // has to be on the room by then.
  activeSpeakers: (room: RoomStore) => new ActiveSpeakers(room),
  reactions: (room: RoomStore) => new RoomReactions(room),
  putHandDownAutomatically: (room: RoomStore) => new PutHandDownAutomaticallyStore(room),
  screenLock: (room: RoomStore) => new ScreenWakeLock(room),
  calls: (room: RoomStore) => new CallsStore(room),
  // A broadcast started by the participant is stopped through this one when the right to share the
  // screen is taken away.
  broadcast: (room: RoomStore, authStore: AuthStore) => new Broadcast(room, authStore),
  // Made by a function with named fields, not by a constructor. When a call is finished, a board
  // that fails to stop is logged and the rest goes on.
  demoBoard: (room: RoomStore, authStore: AuthStore) => createDemoBoard({ room, auth: authStore }),
  // On finishing a call this is stopped after the board, not together with it.
  embeddedContent: (room: RoomStore, authStore: AuthStore) => new EmbeddedContent(room, authStore),
  waitingRoom: (room: RoomStore, participantStore: ParticipantStore) => new WaitingRoom(room, participantStore),
  waitingRoomManagement: (room: RoomStore) => new WaitingRoomManagement(room),
  // The recorder comes from the caller, here as in roomCall; no entry of this table makes one.
  roomStateSync: (room: RoomStore, recorder: CloudRoomRecorder) => new RoomStateSync(room, recorder),
  roomEventBroker: (room: RoomStore, participantStore: ParticipantStore) => new RoomEventBroker(room, participantStore),
  recordBroadcast: (room: RoomStore, recordStore: RecordStore, participantStore: ParticipantStore) =>
    new RecordBroadcast(room, recordStore, participantStore),
  effectsSDK: (participantStore: ParticipantStore) => new EffectsSDKStore(participantStore),
  // Its links are reset when the owner id in the access token changes, but not when the first id
  // appears.
  accessLinks: (room: RoomStore) => new RoomAccessLinks(room),
  remoteControl: (room: RoomStore, participantStore: ParticipantStore) =>
    new RemoteControlStore({ room, participant: participantStore }),
  // The UI store comes as a function, so it need not exist yet when this entry is called. The
  // pagination of the tiles is reached through the grid when a shared screen appears.
  grid: (room: RoomStore, participant: ParticipantStore, getUiStore: () => UiStore, user: UserStore) =>
    new GridStore({ room, participant, user, getUiStore }),
  remoteDrawing: (room: RoomStore, participantStore: ParticipantStore) =>
    new RemoteDrawingStore({ room, participant: participantStore }),
  devicesController: (room: RoomStore) => new DevicesController(room),
  // Takes the participant store before the room, the reverse of the entries around it.
  iframeEvents: (participantStore: ParticipantStore, room: RoomStore) =>
    new IframeEvents({ participant: participantStore, room }),
  // The reaction that loads the peers treats this one as optional and does nothing while the room
  // has none.
  roomCall: (
    room: RoomStore,
    participantStore: ParticipantStore,
    userStore: UserStore,
    recorder: CloudRoomRecorder,
    metrics: Metrics,
  ) => new RoomCall(room, participantStore, userStore, recorder, metrics),
  peersMedia: (room: RoomStore, paymentStore: PaymentStore) => new PeersMedia(room, paymentStore),
  // The user store comes before the participant store here, while in roomCall it is the other way
  // round.
  chat: (
    room: RoomStore,
    userStore: UserStore,
    participantStore: ParticipantStore,
    eventStore: EventStore,
    authStore: AuthStore,
  ) => new ChatStore(room, userStore, participantStore, eventStore, authStore),
  // finishCall asks for the end of a poll only if there is a current one. It starts that before it
  // stops the board, and waits for it at most three seconds once the board and the embedded
  // content are done.
  polls: (room: RoomStore, userStore: UserStore) => new PollsStore(room, userStore),
};
