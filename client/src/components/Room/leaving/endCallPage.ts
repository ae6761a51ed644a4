import { generatePath } from 'react-router';
import type { RoomRole } from '#shared/roles.ts';
import type { ClientInfo } from '#shared/clientInfo.ts';
import type { RoomLeavingState, RoomType } from '#shared/rooms.ts';
import { AppRoute } from '#shared/routes.ts';

/** What the page that follows a call is told of it. */
export type EndCallPageState = CallTimeLimitState | FirstCallState | FeedbackState;

interface CommonState extends Omit<ClientInfo, 'userAgent'> {
  endCallReason: RoomLeavingState;
  /** The key of the brand. */
  project: string;
  /** The address of the room's page when the person left. */
  roomUrl: string;
  spaceId: string;
}

/** The call of a free plan has lasted its time. */
export interface CallTimeLimitState extends CommonState {
  endCallDialog: 'callTimeLimit';
  roomAlias: string;
}

interface CommonFeedbackState extends CommonState {
  endCallDialog: 'feedback';
  accountId?: string;
  roomId: string;
  roomType: RoomType;
}

/** The first call of an owner or moderator. */
export interface FirstCallState extends CommonFeedbackState {
  postCallSummary: PostCallSummary;
}

export interface PostCallSummary {
  peakPeers: number;
  hadRecording: boolean;
  roomAlias: string;
  /** In seconds. */
  callDuration: number;
  /** Somebody else was there, and they had time to talk. */
  hasValidCall: boolean;
}

export interface FeedbackState extends CommonFeedbackState {
  /** The room to return to after a breakout room. */
  parentRoomId?: string | null;
  planAlias?: string;
  clientUniqueId?: string;
  userId?: string;
  userRole?: RoomRole;
  participantId?: string;
  callId?: string;
  roomOriginalRole?: RoomRole;
  peakParticipants: number;
  callDurationSeconds?: number;
}

interface EndCallUrl {
  /** A query without its question mark. */
  utm: string;
  roomAlias: string;
  isIframe: boolean;
  isWhiteLabel: boolean;
  /** Where the page leads on. */
  to?: string;
}

export function buildEndCallUrl({ utm, roomAlias, isIframe, isWhiteLabel, to }: EndCallUrl): string {
  const query = `?${utm}${isWhiteLabel && isIframe ? '&isWhiteLabel=1' : ''}${to ? `&to=${to}` : ''}`;
  return generatePath(AppRoute.EndCall, { roomAlias }) + (query === '?' ? '' : query);
}
