import { personOf } from './access.ts';
import { signJwt } from './jwt.ts';
import type { ServiceRequest } from './module.ts';

/** What lets somebody into the chat of a room or an event, under a name and with the rights of a role. */
export function createChatToken(request: ServiceRequest, channelId: string, displayName: string, role: string) {
  return signJwt({ type: 'chat', sub: personOf(request), channelId, displayName, role }, 24 * 60 * 60);
}
