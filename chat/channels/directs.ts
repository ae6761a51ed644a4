import type { ChatUser } from '../models/ChatUser.ts';
import type { Root } from '../models/Root.ts';

/** The other one in a direct conversation. */
export function getDirectCompanion(root: Root, channelId: string): ChatUser | undefined {
  const ownId = Number(root.auth.me?.id);
  return root.chat.channels.get(channelId)?.directUsersOnly.find(({ id }) => Number(id) !== ownId);
}

/** A direct conversation is called by the other one's name. */
export function getDirectChannelName(root: Root, channelId: string): string {
  const companion = getDirectCompanion(root, channelId);
  return companion?.displayName || companion?.username || '';
}
