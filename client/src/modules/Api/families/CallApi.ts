import type { AxiosInstance } from 'axios';
import type { IAxiosRetryConfig } from 'axios-retry';
import { API_RETRY_CONFIG } from '../httpBase.ts';

/** The credentials with which a participant joins a call. */
export class CallApi {
  constructor(readonly api: AxiosInstance) {}

  /** Rejects when the request fails. Once the signal has fired it is not tried again. */
  async createJoinCredentials(participant: JoiningParticipant, signal?: AbortSignal): Promise<JoinCredentials> {
    const { data } = await this.api.post<JoinCredentials>('calls/join-credentials', participant, {
      reads: 'signalingToken',
      'axios-retry': retriesUntil(signal),
    });
    return data;
  }
}

function retriesUntil(signal?: AbortSignal): IAxiosRetryConfig {
  return {
    retryCondition: (failure) => !signal?.aborted && API_RETRY_CONFIG.retryCondition!(failure),
    onRetry: (attempt, failure, request) => {
      void API_RETRY_CONFIG.onRetry!(attempt, failure, request);
      // Ends the pause before the next try too. Each try then gets the signal that all requests have.
      if (signal) request.signal = signal;
    },
  };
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
