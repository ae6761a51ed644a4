import { signJwt } from './jwt.ts';
import { sessionOf, type ServiceRequest } from '../http/module.ts';

/**
 * What lets somebody into the chat of a room or an event, under a name and with the rights of a role. All tabs of a
 * browser are one person there: the chat in a window of its own goes on with the same conversations.
 */
export function createChatToken(request: ServiceRequest, channelId: string, displayName: string, role: string) {
  return signJwt({ type: 'chat', sub: sessionOf(request).subject, channelId, displayName, role }, 24 * 60 * 60);
}
