import type { AxiosInstance } from 'axios';

/** Sign-up, the signed-in user and their profile, chat tokens and permission checks. */
export class UserApi {
  constructor(readonly api: AxiosInstance) {}
}
