import type { ChatBusPayloads } from '#chat/boundary.ts';
import type {
  AppEvent,
  AppState,
  CallEvent,
  NoticeKind,
  ReactionEvent,
  RecordEvent,
  UiEvent,
  WaitingRoomEvent,
} from '#shared/busEvents.ts';
import type { DemoType } from '#shared/media.ts';
import type { Plan } from '../Api/records.ts';
import type { GridViewSettingsEvent } from '../Grid/GridViewSettings.ts';
import type { GridViewSettingItem } from '../OutsideData/activeCall.ts';
import type { RoomEventPayloads } from '../OutsideData/roomEventPayloads.ts';
import type { Peer } from '../Peers/Peer.ts';
import type { DrawerPointer, DrawnStrokes } from '../Sketch/canvas/SketchCanvasView.ts';
import type { DrawnPrimitive } from '../Sketch/canvas/SketchController.ts';
import type { RemoteDrawingEventType } from '../OutsideData/remoteDrawing.ts';
import type { UserInfoRecord } from '../User/UserStore.ts';

/** What travels on the event bus, by topic. Events of the room come from the service and are read by their schemas. */
export interface BusPayloads extends RoomEventPayloads, ChatBusPayloads {
  /** A page opened, or a room was joined or left. */
  [AppEvent.ChangeAppState]: AppState;
  /** This participant is moved into a breakout room or back. */
  [AppEvent.MovingToRoom]: { roomId: string };
  /** An `ErrorCode`: the error page opens with it. */
  [AppEvent.Error]: string | undefined;
  /** The values of the sign-up form, once the account exists and is signed in. */
  [AppEvent.SignUp]: object;
  /** The display name of the plan whose purchase starts. */
  [AppEvent.PlanBuyAttempt]: string;
  /** The current plan of the space, or null when it could not be fetched. */
  [AppEvent.PlanLoaded]: Plan | null;
  [AppEvent.UserInfoLoaded]: UserInfoRecord;
  [AppEvent.BrowserTabChanged]: { isActive: boolean };
  /** The chat is ready: its element. */
  [AppState.ChatInitialized]: HTMLElement | null | undefined;

  [CallEvent.PeerAdded]: Peer;
  /** The peer's id. */
  [CallEvent.PeerDeleted]: string;
  [CallEvent.StartDemo]: DemoChange;
  [CallEvent.StopDemo]: DemoChange;
  [CallEvent.ActiveSpeakerChanged]: { peer: { id: string } };
  [CallEvent.MyPeerAudioVolumeChanged]: { volume: number };
  [CallEvent.OutOfScreen]: { peerId: string; isOutOfScreen?: boolean };
  [CallEvent.PeerRoleChanged]: { peerId: string };
  [CallEvent.PeerNameChanged]: { isMe: boolean; name?: string; originalName?: string; isChangeNameInCall: boolean };
  /** Somebody else removed the board that this participant started. */
  [CallEvent.AdminTurnedOffMiroBoard]: object;
  /** Somebody else removed the embedded content that this participant started. */
  [CallEvent.AdminTurnedOffEmbeddedContent]: object;
  [NoticeKind.PeerLeft]: { peerId: string };

  [UiEvent.FullScreenOpen]: { slotId: string };
  [UiEvent.FullScreenClose]: { slotId: string | null };
  /** Posted before the tile leaves full screen. */
  [UiEvent.FullScreenCloseIntent]: { slotId: string | null };
  /** Whether picture-in-picture is open now. */
  [UiEvent.PipOpen]: { value: boolean };
  /** One setting has another value now. */
  [GridViewSettingsEvent.SettingUpdated]: { item: GridViewSettingItem; updatedByMe: boolean };

  /** The waiting room let this participant in. */
  [WaitingRoomEvent.JoinApproved]: object;
  /** `newAnchorName` names the anchor when it is not the reaction's own. */
  [ReactionEvent.emitReaction]: { reactionName?: string; newAnchorName?: string };
  [ReactionEvent.emitRaisedHand]: { userImage?: string | null; userName?: string };

  [RecordEvent.RecordStart]: { roomId: string; spaceId: string };
  [RecordEvent.RecordStop]: { roomId: string; spaceId: string };
  /** The call goes out to another service. */
  [RecordEvent.RecordBroadcastStart]: { roomId: string | null; spaceId: string | null; rtmpUrl: string };

  [RemoteDrawingEventType.DrawPaths]: DrawnStrokes;
  [RemoteDrawingEventType.DrawTempPaths]: DrawnStrokes;
  [RemoteDrawingEventType.DeletePaths]: { drawerId: string; notThis?: boolean };
  [RemoteDrawingEventType.MouseMove]: DrawerPointer;
  [RemoteDrawingEventType.Primitive]: DrawnPrimitive;
}

interface DemoChange {
  isMyDemo: boolean;
  demoType: DemoType;
}
