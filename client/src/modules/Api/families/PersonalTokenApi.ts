import type { AxiosInstance } from 'axios';

/** The user's personal API tokens. */
export class PersonalTokenApi {
  constructor(readonly api: AxiosInstance) {}
}
