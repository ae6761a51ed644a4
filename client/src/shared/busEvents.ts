/** Topics of the event bus that concern the whole application. What each carries stands in `BusPayloads`. */
export const AppEvent = {
  ChangeAppState: 'change_app_state',
  MovingToRoom: 'moving_to_room',
  Error: 'app_error',
  RoomEvent: 'room_event',
  SignUp: 'sign_up',
  PlanBuyAttempt: 'plan_buy_attempt',
  PlanLoaded: 'plan_loaded',
  UserInfoLoaded: 'user_info_loaded',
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
  /** Also a topic of its own. */
  ChatInitialized: 'chat_initialized',
} as const;
export type AppState = (typeof AppState)[keyof typeof AppState];

/** Topics of what happens during a call. */
export const CallEvent = {
  PeerAdded: 'peer_added',
  PeerDeleted: 'peer_deleted',
  StartDemo: 'start_demo',
  StopDemo: 'stop_demo',
  ActiveSpeakerChanged: 'active_speaker_changed',
  MyPeerAudioVolumeChanged: 'my_peer_audio_volume_changed',
  OutOfScreen: 'out_of_screen',
  PeerRoleChanged: 'peer_role_changed',
  PeerNameChanged: 'peer_name_changed',
  AdminTurnedOffMiroBoard: 'admin_turned_off_miro_board',
  AdminTurnedOffEmbeddedContent: 'admin_turned_off_embedded_content',
} as const;
export type CallEvent = (typeof CallEvent)[keyof typeof CallEvent];

/** Topics of the screen. */
export const UiEvent = {
  FullScreenOpen: 'full_screen_open',
  FullScreenClose: 'full_screen_close',
  FullScreenCloseIntent: 'full_screen_close_intent',
  SidePanelContentChange: 'side_panel_content_change',
  PipOpen: 'pip_open',
} as const;
export type UiEvent = (typeof UiEvent)[keyof typeof UiEvent];

export const WaitingRoomEvent = {
  JoinApproved: 'join_approved',
} as const;
export type WaitingRoomEvent = (typeof WaitingRoomEvent)[keyof typeof WaitingRoomEvent];

export const ReactionEvent = {
  emitReaction: 'emit-reaction',
  emitRaisedHand: 'emit-raised-hand',
} as const;
export type ReactionEvent = (typeof ReactionEvent)[keyof typeof ReactionEvent];

/** Topics of what this participant starts and ends in the cloud. */
export const RecordEvent = {
  RecordStart: 'recordStart',
  RecordStop: 'recordStop',
  RecordBroadcastStart: 'recordBroadcastStart',
} as const;
export type RecordEvent = (typeof RecordEvent)[keyof typeof RecordEvent];

/** Topics of notices that this client makes itself. */
export const NoticeKind = {
  PeerLeft: 'peerLeft',
  ParticipantTemporaryRoleAssignmentIntent: 'participantTemporaryRoleAssignmentIntent',
} as const;
export type NoticeKind = (typeof NoticeKind)[keyof typeof NoticeKind];
