import type { AxiosInstance } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { path } from '#shared/path.ts';

/** A participant of a space in a call. */
export class ParticipantApi {
  constructor(readonly api: AxiosInstance) {}

  /** Renames a participant, or moves them into another room by its id. Rejects when the request fails. */
  async update({ spaceId, participantId, name, roomId, image }: ParticipantChange): Promise<unknown> {
    const { data } = await this.api.put(path`spaces/${spaceId}/participants/${participantId}`, { name, roomId, image });
    return data;
  }

  async kick({ spaceId, roomId, participantId }: { spaceId: string; roomId: string; participantId: string }) {
    await this.api.post(path`spaces/${spaceId}/rooms/${roomId}/participants/kick`, { participantId });
  }

  /** `appData` is the peer's whole application data. */
  @catchErrorText()
  async updatePeerAppData(
    spaceId: string,
    participantId: string,
    change: { peerId: string; appData: object },
  ): Promise<TextResult<object>> {
    await this.api.put(path`spaces/${spaceId}/participants/${participantId}/app-data`, change);
    return {};
  }

  /** A fresh token for the realtime connection of the room. */
  @catchApiErrors()
  async createCentrifugeToken(
    spaceId: string,
    participantId: string,
    ticket?: string,
  ): Promise<ApiResponse<{ token: string }>> {
    const address = path`spaces/${spaceId}/participants/${participantId}/centrifuge-token`;
    return this.api.post(address, { ticket }, { reads: 'token' });
  }
}

interface ParticipantChange {
  spaceId: string;
  participantId: string;
  name?: string;
  roomId?: string;
  image?: string | null;
}
