/*
 * Turns space operations into requests on one axios instance, which the nested clients for
 * participants, the OAuth2 client and the webhook share. Ids enter addresses through the `path`
 * tag, which encodes each into a single path segment. Methods under `catchApiErrors` resolve even
 * when the request fails, so callers look at `error` before they use `data`.
 * `getSpacesWhereIamOwner` has no such wrapper and needs its own error handling. `reads` names the
 * response field that the declared result relies on.
 */
import type { AxiosInstance, AxiosResponse } from 'axios';
import type { SpaceRole } from '#shared/roles.ts';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';
import type { ItemsPage, SpaceInfo } from '../records.ts';
import { OAuth2ClientApi } from './OAuth2ClientApi.ts';
import { ParticipantApi } from './ParticipantApi.ts';
import { WebhookApi } from './WebhookApi.ts';

/** Spaces and their members. */
export class SpaceApi {
  readonly participants: ParticipantApi;
  readonly oauth2client: OAuth2ClientApi;
  readonly webhook: WebhookApi;

  constructor(readonly api: AxiosInstance) {
    this.participants = new ParticipantApi(api);
    this.oauth2client = new OAuth2ClientApi(api);
    this.webhook = new WebhookApi(api);
  }

  @catchApiErrors()
  async getUsers(spaceId: string): Promise<ApiResponse<{ items: SpaceMember[] }>> {
    return this.api.get(path`spaces/${spaceId}/users`, { reads: 'items' });
  }

  @catchApiErrors()
  async fetchSpaces(limit?: number, offset?: number, name?: string): Promise<ApiResponse<ItemsPage<SpaceInfo>>> {
    // Axios leaves out parameters that are undefined but keeps zero: (300, 0, 'N') gives
    // `?limit=300&offset=0&name=N`, and no arguments give no query.
    return this.api.get('spaces', { params: { limit, offset, name }, reads: 'items' });
  }

  @catchApiErrors()
  async getSpaceById(spaceId: string): Promise<ApiResponse<SpaceInfo>> {
    return this.api.get(path`spaces/${spaceId}`, { reads: 'id' });
  }

  /** Rejects when the request fails. */
  async getSpacesWhereIamOwner(): Promise<AxiosResponse<{ items: SpaceInfo[] }>> {
    return this.api.get('spaces?onlyOwnSpaces=true', { reads: 'items' });
  }

  @catchApiErrors()
  async createSpace(space: { name: string; [field: string]: unknown }): Promise<ApiResponse<SpaceInfo>> {
    // Creating is not idempotent, as a second identical POST could leave two spaces, so this
    // request takes the `SENT_ONCE` options.
    return this.api.post('spaces', space, { ...SENT_ONCE, reads: 'id' });
  }

  @catchApiErrors()
  async updateSpace({
    spaceId,
    name,
    description,
    logo,
    isPublic,
    chatToken,
  }: SpaceChange): Promise<ApiResponse<SpaceInfo>> {
    // The body is built field by field, so an extra property on the argument, such as `accountId`,
    // is not sent. Undefined fields vanish in JSON while null stays: { name: 'N', logo: null }
    // sends exactly these two.
    return this.api.put(path`spaces/${spaceId}`, { name, description, logo, isPublic, chatToken });
  }

  @catchApiErrors()
  async deleteSpace(spaceId: string): Promise<ApiResponse> {
    return this.api.delete(path`spaces/${spaceId}`);
  }

  /** How many people are in each room, by room id. */
  @catchApiErrors()
  async getStats(spaceId: string, roomId?: string): Promise<ApiResponse<{ totalByRooms: Record<string, number> }>> {
    return this.api.get(path`spaces/${spaceId}/statistics`, { params: { roomId }, reads: 'totalByRooms' });
  }

  @catchApiErrors()
  async changeUserRole(spaceId: string, userId: string, role: SpaceRole): Promise<ApiResponse> {
    return this.api.put(path`spaces/${spaceId}/users/role`, { userId, role });
  }

  @catchApiErrors()
  async revokeUserRole(spaceId: string, userId: string): Promise<ApiResponse> {
    // The second argument of axios `delete` is the config, so a body has to go under `data`.
    return this.api.delete(path`spaces/${spaceId}/users/role`, { data: { userId } });
  }

  @catchApiErrors()
  async changeOverriddenSpacePermissions(
    spaceId: string,
    permissions: { userId: string; spacePermissions: SpacePermissions },
  ): Promise<ApiResponse> {
    return this.api.patch(path`spaces/${spaceId}/overridden-permissions`, permissions);
  }
}

export interface SpaceMember {
  id: string;
  username?: string;
  email?: string;
  image?: string | null;
  role: SpaceRole;
  spacePermissions?: SpacePermissions;
  [field: string]: unknown;
}

export interface SpacePermissions {
  manageSpaceUsers: boolean;
}

interface SpaceChange {
  spaceId: string;
  name?: string;
  description?: string | null;
  /**
   * Null is sent as a value; leaving the field out keeps it out of the request.
   */
  logo?: string | null;
  isPublic?: boolean;
  chatToken?: string;
}
