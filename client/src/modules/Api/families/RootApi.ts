import type { AxiosInstance } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { path } from '#shared/path.ts';

/** Requests about the service itself. */
export class RootApi {
  constructor(readonly api: AxiosInstance) {}

  /** Puts the signed-in person on the plan that a link of the `trf` address parameter gives away. */
  @catchApiErrors()
  async activatePlanSubscription(linkId: string): Promise<ApiResponse> {
    return this.api.post(path`/subscription-activation-links/${linkId}`);
  }
}
