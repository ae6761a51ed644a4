/*
 * Grants and revokes a participant's temporary role in a room, resolving with `error` instead of
 * rejecting when a request fails.
 */
import type { AxiosInstance } from 'axios';
import type { RoomRole } from '#shared/roles.ts';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { path } from '#shared/path.ts';

/** Temporary room roles for the running call. */
export class TemporaryRolesApi {
  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async grantTemporaryRole({
    spaceId,
    roomId,
    participantId,
    role,
  }: RoomParticipant & { role: RoomRole }): Promise<ApiResponse> {
    // The participant travels in the body here, but in the query when the role is revoked.
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/temporary-roles`, { participantId, role });
  }

  @catchApiErrors()
  async revokeTemporaryRole({ spaceId, roomId, participantId }: RoomParticipant): Promise<ApiResponse> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/temporary-roles/revoke`;
    // `params` makes this `.../temporary-roles/revoke?participantId=p`; the request has no body.
    return this.api.delete(address, { params: { participantId } });
  }
}

interface RoomParticipant {
  spaceId: string;
  roomId: string;
  participantId: string;
}
