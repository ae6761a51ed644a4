import type { AxiosInstance } from 'axios';

/** The rooms of a space and what happens in their calls. */
export class RoomApi {
  constructor(readonly api: AxiosInstance) {}
}
