import type { AxiosError, AxiosInstance } from 'axios';
import type { IAxiosRetryConfig } from 'axios-retry';
import { API_RETRY_CONFIG } from '../httpBase.ts';

/** The credentials with which a participant joins a call. */
export class CallApi {
  constructor(readonly api: AxiosInstance) {}

  /** Rejects when the request fails. */
  async createJoinCredentials(participant: JoiningParticipant, tries: JoinTries = {}): Promise<JoinCredentials> {
    const { data } = await this.api.post<JoinCredentials>('calls/join-credentials', participant, {
      reads: 'signalingToken',
      'axios-retry': retriesOf(tries),
    });
    return data;
  }
}

function retriesOf({ signal, isWayBack = false }: JoinTries): IAxiosRetryConfig {
  const isWorthATry = (failure: AxiosError) =>
    API_RETRY_CONFIG.retryCondition!(failure) || (isWayBack && isOverloaded(failure));
  return {
    retryCondition: (failure) => !signal?.aborted && isWorthATry(failure),
    onRetry: (attempt, failure, request) => {
      void API_RETRY_CONFIG.onRetry!(attempt, failure, request);
      // Ends the pause before the next try too. Each try then gets the signal that all requests have.
      if (signal) request.signal = signal;
    },
  };
}

function isOverloaded({ response }: AxiosError) {
  const status = response?.status ?? 0;
  return status === 429 || status >= 500;
}

interface JoinTries {
  /** Once it has fired no further try follows. */
  signal?: AbortSignal;
  /** After an outage everybody asks at once: who was in the call waits until the service can take them. */
  isWayBack?: boolean;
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
