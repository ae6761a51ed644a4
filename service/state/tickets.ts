import type { Hosted } from './hosted.ts';
import { signJwt, verifyJwt } from './jwt.ts';

/** Proves that a moderator let somebody in. It holds for a day, or until that person is sent out of the room. */
export function createTicket(hosted: Hosted, roomId: string, waitId: string): string {
  hosted.calls.admitted.add(waitId);
  return signJwt({ type: 'ticket', sub: waitId, roomId }, 24 * 60 * 60);
}

/** The approval behind a ticket that still counts. */
export function readTicket(hosted: Hosted, roomId: string, ticket: unknown): string | undefined {
  const claims = typeof ticket === 'string' ? verifyJwt(ticket, 'ticket') : null;
  return claims?.roomId === roomId && hosted.calls.admitted.has(claims.sub) ? claims.sub : undefined;
}
