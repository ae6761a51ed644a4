/*
 * Manages the access links of a room over HTTP and lets the person who asks give up a temporary
 * role there. Methods take one object that mixes the ids of the address with the fields to send;
 * destructuring parts them, so the ids go into the path and the rest into the body or the query.
 * `linksPath` builds the address of the list, and `linkPath` extends it for a single link.
 */
import type { AxiosInstance } from 'axios';
import type { RoomRole } from '#shared/roles.ts';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';

/** Links that give whoever enters by them a role. */
export class AccessLinkApi {
  constructor(readonly api: AxiosInstance) {}

  /** Without a participant it is for whoever asks. */
  @catchApiErrors()
  async activateAccessLink({ participantId, ...link }: LinkId & { participantId?: string }): Promise<ApiResponse> {
    // JSON leaves out an undefined `participantId`, so the body is then `{}`.
    return this.api.put(linkPath(link), { participantId });
  }

  @catchApiErrors()
  async getAccessLinkById(link: LinkId): Promise<ApiResponse<AccessLink>> {
    return this.api.get(linkPath(link), { reads: 'id' });
  }

  @catchApiErrors()
  async getAccessLinks({ name, ...room }: RoomId & { name?: string }): Promise<ApiResponse<AccessLink[]>> {
    // An empty `name` becomes undefined, which axios leaves out of the query, so no `name`
    // parameter is sent.
    return this.api.get(linksPath(room), { params: { name: name || undefined }, reads: 'length' });
  }

  @catchApiErrors()
  async createAccessLink({ name, role, type, ...room }: NewAccessLink): Promise<ApiResponse<AccessLink>> {
    return this.api.post(linksPath(room), { name, role, type }, { ...SENT_ONCE, reads: 'id' });
  }

  @catchApiErrors()
  async deleteAccessLink(link: LinkId): Promise<ApiResponse> {
    return this.api.delete(linkPath(link));
  }

  @catchApiErrors()
  async updateAccessLink({
    name,
    role,
    ...link
  }: LinkId & { name?: string; role?: RoomRole }): Promise<ApiResponse<AccessLink>> {
    // An undefined field drops out of the JSON: with a `role` and no `name` the body holds `role`
    // alone.
    return this.api.patch(linkPath(link), { name, role }, { reads: 'id' });
  }

  @catchApiErrors()
  async refuseOwnTemporaryRole({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.delete(path`spaces/${spaceId}/rooms/${roomId}/temporary-roles/refuse-own`);
  }
}

const linksPath = ({ spaceId, roomId }: RoomId) => path`spaces/${spaceId}/rooms/${roomId}/access-link`;
/**
 * With the ids `s1`, `r1` and `l1` this gives `spaces/s1/rooms/r1/access-link/l1`.
 */
const linkPath = ({ linkId, ...room }: LinkId) => linksPath(room) + path`/${linkId}`;

export interface AccessLink {
  id: string;
  name: string;
  role: RoomRole;
  type: AccessLinkType;
}

export type AccessLinkType = 'call' | 'one-time' | 'permanent';

interface RoomId {
  spaceId: string;
  roomId: string;
}

interface LinkId extends RoomId {
  linkId: string;
}

interface NewAccessLink extends RoomId {
  name: string;
  role: RoomRole;
  type: AccessLinkType;
}
