import type { AxiosInstance } from 'axios';

/** The credentials with which a participant joins a call. */
export class CallApi {
  constructor(readonly api: AxiosInstance) {}

  /** Rejects when the request fails. */
  async createJoinCredentials(participant: JoiningParticipant): Promise<JoinCredentials> {
    const { data } = await this.api.post<JoinCredentials>('calls/join-credentials', participant, {
      reads: 'signalingToken',
    });
    return data;
  }
}

export interface JoiningParticipant {
  participantName: string;
  clientUniqueId: string;
  roomId: string;
  /** From the waiting room, for those who had to wait. */
  ticket?: string;
}

export interface JoinCredentials {
  /** A JSON Web Token whose subject is the participant's id. */
  signalingToken: string;
  /** Connects to the realtime channel of the room. */
  centrifugeToken: string;
}
