/** What the side panel of a room shows; `HIDDEN` means that it is closed. */
export const SidePanelContent = {
  USERS: 'users',
  CHAT: 'chat',
  ANNOUNCEMENTS: 'announcements',
  HIDDEN: 'hidden',
  EFFECTS: 'effects',
  POLLS: 'polls',
} as const;
export type SidePanelContent = (typeof SidePanelContent)[keyof typeof SidePanelContent];

export const ReactionType = {
  Heart: 'heart',
  ThumbUp: 'thumb-up',
  ThumbDown: 'thumb-down',
  Fire: 'fire',
} as const;
export type ReactionType = (typeof ReactionType)[keyof typeof ReactionType];

/** The level of a toast. A notice given as a bare text is `Info`. */
export const NoticeLevel = {
  Info: 'Info',
  Warn: 'Warn',
  Success: 'Success',
  Error: 'Error',
} as const;
export type NoticeLevel = (typeof NoticeLevel)[keyof typeof NoticeLevel];

/** Keyboard shortcuts, by the code of the physical key. */
export const Hotkey = {
  Camera: 'KeyC',
  Microphone: 'Space',
  PiP: 'KeyP',
  Record: 'KeyR',
  ExitFullScreen: 'Escape',
  Debug: 'KeyD',
  Feature: 'KeyF',
  DataUpdate: 'KeyU',
} as const;
export type Hotkey = (typeof Hotkey)[keyof typeof Hotkey];

/** The kinds of grid tiles. The dynamic one, which follows the active speaker, also has this value as its id. */
export const SlotType = {
  DynamicParticipant: 'dynamicParticipantSlot',
  Participant: 'participantSlot',
  Demo: 'demoSlot',
} as const;
export type SlotType = (typeof SlotType)[keyof typeof SlotType];

/** What a tile that is not a participant shows. */
export const DemoSlotType = {
  MiroBoard: 'MiroBoard',
  Microboard: 'Microboard',
  Broadcast: 'Broadcast',
  EmbeddedContent: 'EmbeddedContent',
  InviteSlot: 'InviteSlot',
  EmptySlot: 'EmptySlot',
  DynamicSlot: 'DynamicSlot',
} as const;
export type DemoSlotType = (typeof DemoSlotType)[keyof typeof DemoSlotType];

export const GridViewSetting = {
  SlotsWithoutVideo: 'slots_without_video',
  DynamicSlot: 'dynamic_slot',
  DynamicSlotOnlyWithPaginatedSlots: 'dynamic_slot_only_with_paginated_slots',
  RaisedHands: 'raised_hands',
  SpeakingParticipants: 'speaking_participants',
  ParticipantsNamesInSlots: 'participants_names_in_slots',
  MaxNumberOfParticipantsSlots: 'max_number_of_participants_slots',
  AutoSyncGridView: 'auto_sync_grid_view_with_others',
} as const;
export type GridViewSetting = (typeof GridViewSetting)[keyof typeof GridViewSetting];

/** What holds for a person who has saved nothing. */
export const DEFAULT_GRID_VIEW_SETTINGS: Readonly<Partial<Record<GridViewSetting, boolean>>> = {
  [GridViewSetting.SlotsWithoutVideo]: true,
  [GridViewSetting.DynamicSlot]: false,
  [GridViewSetting.DynamicSlotOnlyWithPaginatedSlots]: false,
  [GridViewSetting.RaisedHands]: false,
  [GridViewSetting.SpeakingParticipants]: false,
  [GridViewSetting.ParticipantsNamesInSlots]: true,
  [GridViewSetting.MaxNumberOfParticipantsSlots]: true,
};

/** Saved values of these are not applied in a webinar. */
export const CONFERENCE_ONLY_GRID_VIEW_SETTINGS: ReadonlySet<GridViewSetting> = new Set([
  GridViewSetting.DynamicSlot,
  GridViewSetting.DynamicSlotOnlyWithPaginatedSlots,
  GridViewSetting.MaxNumberOfParticipantsSlots,
]);

/** For whom a grid view setting is available. */
export const GridViewSettingAudience = {
  Admins: 'admin',
  All: 'all',
} as const;
export type GridViewSettingAudience = (typeof GridViewSettingAudience)[keyof typeof GridViewSettingAudience];

/** What the image cropper edits. */
export const UploadKind = {
  spaceLogo: 'space-logo',
  userAvatar: 'user-avatar',
} as const;
export type UploadKind = (typeof UploadKind)[keyof typeof UploadKind];

/** The areas where toasts appear. */
export const ToastContainer = {
  Action: 'action',
  Feedback: 'feedback',
  Help: 'help',
  Common: 'common',
  TopCenter: 'topCenter',
  Chat: 'Chat',
  Grid: 'Grid',
  WaitingRoom: 'waitingRoom',
} as const;
export type ToastContainer = (typeof ToastContainer)[keyof typeof ToastContainer];

/** Developer switches of the features panel. Each keeps its state under `LOCAL_FEATURE_KEY_PREFIX` and its key. */
export const LocalFeatureToggles = {
  HidePeersWoVideo: { title: 'Hide peer without video', key: 'hide-peer-wo-video' },
  LocalVideoConfig: { title: 'Turn on local video config', key: 'local-video-config' },
  ShowNRVideoEffects: { title: 'Show not ready video effects', key: 'show-not-ready-video-effects' },
} as const;
