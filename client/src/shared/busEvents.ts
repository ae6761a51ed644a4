/** Topics of the event bus that concern the whole application. Each comment names the payload. */
export const AppEvent = {
  /** An `AppState`: a page opened, or a room was joined or left. */
  ChangeAppState: 'change_app_state',
  /** `{ roomId }`: this participant is moved into a breakout room or back. */
  MovingToRoom: 'moving_to_room',
  /** An `ErrorCode`: the error page opens with it. */
  Error: 'app_error',
  RoomEvent: 'room_event',
  /** The values of the sign-up form, once the account exists and is signed in. */
  SignUp: 'sign_up',
  /** The display name of the plan whose purchase starts. */
  PlanBuyAttempt: 'plan_buy_attempt',
  /** The current plan of the space, or null when it could not be fetched. */
  PlanLoaded: 'plan_loaded',
  /** The record of the signed-in user. */
  UserInfoLoaded: 'user_info_loaded',
  /** `{ isActive }` */
  BrowserTabChanged: 'browser_tab_changed',
} as const;
export type AppEvent = (typeof AppEvent)[keyof typeof AppEvent];

/** Where the person is. Decides, among other things, which keyboard shortcuts are live. */
export const AppState = {
  RoomNavigate: 'room_navigate',
  RoomsListNavigate: 'rooms_list_navigate',
  SpacesListNavigate: 'spaces_list_navigate',
  RoomJoined: 'room_joined',
  RoomLeft: 'room_left',
  /** Also a topic of its own, posted with the handle of the chat once the chat is ready. */
  ChatInitialized: 'chat_initialized',
} as const;
export type AppState = (typeof AppState)[keyof typeof AppState];

/** Topics of what happens during a call. */
export const CallEvent = {
  /** The peer. */
  PeerAdded: 'peer_added',
  /** The peer. */
  PeerDeleted: 'peer_deleted',
  /** `{ isMyDemo, demoType }` */
  StartDemo: 'start_demo',
  /** `{ isMyDemo, demoType }` */
  StopDemo: 'stop_demo',
  /** `{ peer }` */
  ActiveSpeakerChanged: 'active_speaker_changed',
  /** `{ volume }` */
  MyPeerAudioVolumeChanged: 'my_peer_audio_volume_changed',
  /** `{ peerId, isOutOfScreen }` */
  OutOfScreen: 'out_of_screen',
  /** `{ peerId }` */
  PeerRoleChanged: 'peer_role_changed',
  /** `{ isMe, name, originalName, isChangeNameInCall }` */
  PeerNameChanged: 'peer_name_changed',
  /** `{}`: somebody else removed the board that this participant started. */
  AdminTurnedOffMiroBoard: 'admin_turned_off_miro_board',
  /** `{}`: somebody else removed the embedded content that this participant started. */
  AdminTurnedOffEmbeddedContent: 'admin_turned_off_embedded_content',
} as const;
export type CallEvent = (typeof CallEvent)[keyof typeof CallEvent];

/** Topics of the screen. The full-screen ones carry `{ slotId }`. */
export const UiEvent = {
  FullScreenOpen: 'full_screen_open',
  FullScreenClose: 'full_screen_close',
  /** Posted before the tile leaves full screen. */
  FullScreenCloseIntent: 'full_screen_close_intent',
  SidePanelContentChange: 'side_panel_content_change',
  /** `{ value }`: whether picture-in-picture is open now. */
  PipOpen: 'pip_open',
} as const;
export type UiEvent = (typeof UiEvent)[keyof typeof UiEvent];

export const WaitingRoomEvent = {
  /** `{}`: the waiting room let this participant in. */
  JoinApproved: 'join_approved',
} as const;
export type WaitingRoomEvent = (typeof WaitingRoomEvent)[keyof typeof WaitingRoomEvent];

export const ReactionEvent = {
  /** `{ reactionName }` */
  emitReaction: 'emit-reaction',
  /** `{ userImage, userName }` */
  emitRaisedHand: 'emit-raised-hand',
} as const;
export type ReactionEvent = (typeof ReactionEvent)[keyof typeof ReactionEvent];

/** Topics of what this participant starts and ends in the cloud. */
export const RecordEvent = {
  /** `{ roomId, spaceId }` */
  RecordStart: 'recordStart',
  /** `{ roomId, spaceId }` */
  RecordStop: 'recordStop',
  /** `{ roomId, spaceId, rtmpUrl, rtmpSecret }`, the last one a secret: the call goes out to another service. */
  RecordBroadcastStart: 'recordBroadcastStart',
} as const;
export type RecordEvent = (typeof RecordEvent)[keyof typeof RecordEvent];

/** Topics of notices that this client makes itself. */
export const NoticeKind = {
  /** `{ peerId }` */
  PeerLeft: 'peerLeft',
  ParticipantTemporaryRoleAssignmentIntent: 'participantTemporaryRoleAssignmentIntent',
} as const;
export type NoticeKind = (typeof NoticeKind)[keyof typeof NoticeKind];
