/*
 * Joins the mark of the own user and the name of the role into one translated line.
 */
import { t } from '#locales/i18n.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { RoomRole } from '#shared/roles.ts';

/** "You | Owner", under somebody's name. Of ordinary people it says nothing. */
export function describePeer({ isMe, appData }: Peer): string {
  // For oneself as a guest only "You" remains; for another guest the result is an empty string.
  const role = appData.roleInRoom && roleNames[appData.roleInRoom];
  return [isMe && t('common.you'), role && t(role)].filter(Boolean).join(' | ');
}

const roleNames = {
  [RoomRole.Owner]: 'common.owner',
  [RoomRole.Moderator]: 'common.moderator',
  [RoomRole.CoModerator]: 'common.coModerator',
  [RoomRole.Speaker]: 'common.speaker',
  [RoomRole.User]: undefined,
  [RoomRole.Guest]: undefined,
} as const;
