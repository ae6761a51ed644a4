import type { AxiosInstance } from 'axios';
import { SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';

/** Invitation links to a space. Both methods reject when the request fails. */
export class InviteApi {
  constructor(readonly api: AxiosInstance) {}

  /** The id of the new invite. */
  async createInvite(spaceId: string, role: string): Promise<string> {
    const options = { ...SENT_ONCE, reads: 'id' };
    const { data } = await this.api.post<{ id: string }>(path`spaces/${spaceId}/invites`, { role }, options);
    return data.id;
  }

  async activateInvite(spaceId: string, inviteId: string): Promise<boolean> {
    const { status } = await this.api.post(path`spaces/${spaceId}/invites/${inviteId}/activate`);
    return status === 200;
  }
}
