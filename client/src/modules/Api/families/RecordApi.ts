import type { AxiosInstance } from 'axios';

/** Cloud recording of a room and its records. */
export class RecordApi {
  constructor(readonly api: AxiosInstance) {}
}
