import type { AxiosInstance } from 'axios';

/** A participant of a space in a call. */
export class ParticipantApi {
  constructor(readonly api: AxiosInstance) {}
}
