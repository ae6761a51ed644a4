import type { AxiosInstance } from 'axios';

/** Invitation links to a space. */
export class InviteApi {
  constructor(readonly api: AxiosInstance) {}
}
