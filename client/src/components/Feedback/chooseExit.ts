import { generatePath } from 'react-router';
import { RoomRole } from '#shared/roles.ts';
import { AppRoute } from '#shared/routes.ts';
import { settings } from '../../settings.ts';
import type { FeedbackState } from '../Room/leaving/endCallPage.ts';

/** What the page after a call reads of the record that leaving the room hands to it. */
export type EndedCall = Pick<FeedbackState, 'spaceId' | 'roomUrl' | 'roomOriginalRole'>;

export interface Leaver {
  /** Came for this one call, without an account. */
  isVisitor: boolean;
  isUser: boolean;
  isIframe: boolean;
  isWhiteLabel: boolean;
  roomAlias: string;
  /** Where the address leads on, checked. */
  target: string | null;
  /** Null for whoever opened the page by its address. */
  call: EndedCall | null;
}

/** Where a person goes on to from the page after a call. */
export function chooseExit({ isVisitor, isUser, isIframe, isWhiteLabel, roomAlias, target, call }: Leaver): string {
  if (isVisitor && !isIframe) return `${settings.productOrigin}/call_end_v2`;
  if (!call) return target ?? generatePath(AppRoute.Room, { roomAlias });
  if (isIframe) return thanksPath(roomAlias, isWhiteLabel);
  if (!isUser) return AppRoute.SignUp;
  return (call.roomOriginalRole !== RoomRole.Guest && target) || AppRoute.Root;
}

export function thanksPath(roomAlias: string, isWhiteLabel: boolean): string {
  return generatePath(AppRoute.Thanks, { roomAlias }) + (isWhiteLabel ? '?iswhitelabel=1' : '');
}
