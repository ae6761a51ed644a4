import type { RecordState } from '../Record/RecordState.ts';
import type { RoomRole, SpaceRole } from '#shared/roles.ts';
import type { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import type { ReactionType } from '#shared/ui.ts';

// The records of the service that several families answer with. Dates are texts here.

export interface ItemsPage<Item> {
  items: Item[];
  total: number;
}

export interface RoomInfo extends RoomSettings {
  id: string;
  /** The last part of the room's address. */
  alias: string;
  /** The media application of the room. */
  appId: string;
  /** The media server's channel of the room. */
  channelId: string;
  spaceId: string;
  /** Set for a breakout room: the room it was split from. */
  parentRoomId: string | null;
  breakoutRooms: BreakoutRoomsSettings;
  joinSettings: { fields: JoinField[] };
  /** The role of whoever asked. */
  roleInRoom: RoomRole;
  isRecordAllowed: boolean;
}

/** What people are asked for before they join. */
export interface JoinField {
  slug: 'userName' | 'email' | 'phone';
  /** A text key. */
  title: string;
  type: string;
  enabled: boolean;
  /** Unset for an e-mail, it means that one is required. */
  required?: boolean;
}

export interface RoomSettings {
  name: string;
  type: RoomType;
  isPublic: boolean;
  waitingRoomAudience: WaitingRoomAudience;
  /** Opened after the call ends. */
  redirectUrl: string | null;
  isScreensharingAllowed: boolean;
  isChatAllowed: boolean;
  isAutoRecordingAllowed: boolean;
  isMicrophonePublishingAllowed: boolean;
  isCameraPublishingAllowed: boolean;
  isScreenMediaPublishingAllowed: boolean;
  isCustomMediaPublishingAllowed: boolean;
  isAvatarsAllowed: boolean;
  isSelfRenamingAllowed: boolean;
  isHandRaisingAllowed: boolean;
  isRemoteDrawingAllowed: boolean;
  notificationSettings: Record<'joinRequest' | 'userJoined' | 'demoStarted' | 'raiseHand', boolean>;
  reactionSettings: Record<ReactionType, boolean>;
  participantsCounterSettings: Record<'hideOnJoinScreen' | 'hideInRoom', boolean>;
}

export interface BreakoutRoomsSettings {
  /** "enabled" when breakout rooms are on. */
  status: string;
  session: { status: BreakoutSessionStatus } | null;
}

export type BreakoutSessionStatus = 'ready' | 'started' | 'stopped';

export interface RoomJoinData {
  room: RoomInfo;
  /** The plan of the room's space. */
  planData: Plan | null;
  /** The record that the cloud recorder makes now. */
  activeRecord?: CloudRecord | null;
  /** The id of the room's chat application. */
  chatToken: string;
}

export interface SpaceInfo {
  id: string;
  name: string;
  description?: string | null;
  logo?: string | null;
  isPublic?: boolean;
  /** The id of the space's chat application. */
  chatToken?: string;
  accountId?: string;
  /** The role of whoever asked. */
  roleInSpace?: SpaceRole;
  planId?: string;
  planAlias?: string;
  /** Whether the plan that was paid for still runs, and until when. */
  isSubscriptionActive?: boolean;
  subscriptionEndsAt?: string | null;
  [field: string]: unknown;
}

export interface Plan {
  id: string;
  alias: string;
  name: string;
  /** Of the whole period, in roubles; negative when it is agreed on request. */
  price: number;
  periodInDays: number;
  isForSale: boolean;
  isActive: boolean;
  isPromo: boolean;
  isRecurrent: boolean;
  canUseIntegrations: boolean;
  /** A missing feature is not granted. */
  features: Partial<Record<PlanFeature, boolean>>;
  restrictions: Partial<Record<'maxNumberOfDemoSlots' | 'breakoutRoomsMaxLimit', PlanLimit>>;
}

export interface PlanLimit {
  enabled: boolean;
  value: number;
}

export type PlanFeature =
  | 'chat'
  | 'whiteLabel'
  | 'customSpaceLogo'
  | 'apiAccess'
  | 'cloudRecording'
  | 'callsAnalytics'
  | 'extendedAnalytics'
  | 'noiseSuppression'
  | 'miroBoard'
  | 'hidePrivilegedParticipantsInRecording'
  | 'disableMobileAppRedirect'
  | 'recordAudioTracks'
  | 'transcribationMakeSummary'
  | 'transcribationTranscribeAudioTracks'
  | 'transcribationOnDemand';

export interface CloudRecord {
  id: string;
  spaceId: string;
  roomId: string;
  name: string;
  state: RecordState;
  createdAt: string;
  startedAt?: string | null;
  stoppedAt?: string | null;
  finishedAt?: string | null;
  /** In milliseconds, recorded so far. */
  duration?: number;
  publicationStatus: RecordPublicationStatus;
  /** Absent when no transcription was ever asked for. */
  transcriptionStatus?: TranscriptionStatus;
  /** The record's player on an outside video platform. */
  kinescopeEmbedLink?: string;
  /** In bytes. */
  fileSize?: number;
  /** Of the public page of a published record. */
  playbackEventAlias?: string;
  /** The record's own page in the web application. */
  privateUrl: string;
}

export type TranscriptionStatus = 'pending' | 'finished' | 'failed';

export type RecordPublicationStatus = 'published' | 'unpublished';
