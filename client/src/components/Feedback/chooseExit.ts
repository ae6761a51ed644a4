import { generatePath } from 'react-router';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { RoomRole } from '#shared/roles.ts';
import { AppRoute } from '#shared/routes.ts';
import type { FeedbackState } from '../Room/leaving/endCallPage.ts';

/** What the page after a call reads of the record that leaving the room hands to it. */
export type EndedCall = Pick<FeedbackState, 'spaceId' | 'roomUrl' | 'roomOriginalRole' | 'userId' | 'parentRoomId'>;

export interface Leaver {
  /** Came for this one call, without an account. */
  isVisitor: boolean;
  isUser: boolean;
  /** Unknown until the profile has come. */
  userId: string | undefined;
  isIframe: boolean;
  isWhiteLabel: boolean;
  roomAlias: string;
  /** Where the address leads on, checked. */
  target: string | null;
  /** Null for whoever opened the page by its address. */
  call: EndedCall | null;
}

/** Where a person goes on to from the page after a call. */
export function chooseExit(leaver: Leaver): string {
  const { isVisitor, isUser, userId, isIframe, isWhiteLabel, roomAlias, target, call } = leaver;
  if (isVisitor && !isIframe) return `${PRODUCT_SITE_ORIGIN}/call_end_v2`;
  if (!call) return target ?? generatePath(AppRoute.Room, { roomAlias });
  if (isIframe) return thanksPath(roomAlias, isWhiteLabel);
  if (!isUser) return AppRoute.SignUp;
  // Who has signed in with another account during the call would find that this one can't open the call's space.
  if (call.userId && userId && call.userId !== userId) return AppRoute.Root;
  return (!callRoles.has(call.roomOriginalRole) && target) || AppRoute.Root;
}

/** Whoever has one of these is at home elsewhere. */
const callRoles = new Set<RoomRole | undefined>([RoomRole.Guest, RoomRole.CoModerator]);

export function thanksPath(roomAlias: string, isWhiteLabel: boolean): string {
  return generatePath(AppRoute.Thanks, { roomAlias }) + (isWhiteLabel ? '?iswhitelabel=1' : '');
}
