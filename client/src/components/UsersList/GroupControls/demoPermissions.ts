/*
 * Sums up the permissions to share the screen as one of two words or a number for GroupExtraMenu.
 */
import type { Peer } from '#modules/Peers/Peer.ts';

/** Who may demonstrate; a number counts those who don't moderate. */
export type DemoPermissionSummary = 'for-all' | 'admins-only' | number;

interface People {
  isWebinar: boolean;
  usersPeers: readonly Pick<Peer, 'isModerator' | 'hasScreenSharingPermission'>[];
  /** The room's rule for those who come later. */
  isAllowedInRoom: boolean;
}

export function summarizeDemoPermissions({ isWebinar, usersPeers, isAllowedInRoom }: People): DemoPermissionSummary {
  if (isWebinar) return 'admins-only';
  const allowed = usersPeers.filter((peer) => peer.hasScreenSharingPermission);
  const moderators = usersPeers.filter((peer) => peer.isModerator);
  const others = allowed.filter((peer) => !peer.isModerator);

  // With no others allowed, equal counts mean that every moderator has the permission.
  const isForModeratorsAlone = !others.length && allowed.length === moderators.length;
  if (isForModeratorsAlone) {
    // If moderators are the only ones present, or nobody is, the room's rule decides.
    return moderators.length === usersPeers.length && isAllowedInRoom ? 'for-all' : 'admins-only';
  }
  // With five peers, of whom two moderators and one other are allowed, the result is 1.
  return allowed.length === usersPeers.length ? 'for-all' : others.length;
}
