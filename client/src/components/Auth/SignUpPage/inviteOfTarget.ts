import { getRedirectTarget } from '#shared/address.ts';

/** The invite from which the person came to sign up, if they did. */
export function getInviteOfTarget() {
  return parseInvitePath(new URL(getRedirectTarget(), location.href));
}

export function parseInvitePath({ pathname }: { pathname: string }): Partial<Record<InvitePart, string>> {
  return invitePath.exec(pathname)?.groups ?? {};
}

type InvitePart = 'spaceId' | 'inviteId' | 'roomId';
const invitePath = /^\/invite\/(?<spaceId>[\da-f]{24})\/(?<inviteId>[\da-f]{24})\/*(?<roomId>[\da-zA-Z]+)?$/;
