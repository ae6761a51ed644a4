import type { AxiosInstance } from 'axios';

/** The steps of a drawing session on somebody's demonstration. */
export class RemoteDrawingApi {
  constructor(readonly api: AxiosInstance) {}
}
