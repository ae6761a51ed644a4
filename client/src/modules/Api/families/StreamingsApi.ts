/*
 * Starts, stops and looks up restreaming with three requests under the same room address, each
 * resolving with `error` when it fails.
 */
import type { AxiosInstance } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { path } from '#shared/path.ts';

/** Restreaming of a room's call to an outside server. */
export class StreamingsApi {
  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async start({
    spaceId,
    roomId,
    rtmpUrl,
    rtmpSecret,
  }: RoomId & { rtmpUrl: string; rtmpSecret: string }): Promise<ApiResponse> {
    // The ids only build the address; the body holds just the target URL and its secret.
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/streamings/start`, { rtmpUrl, rtmpSecret });
  }

  @catchApiErrors()
  async stop({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/streamings/stop`);
  }

  @catchApiErrors()
  async getCurrent({ spaceId, roomId }: RoomId): Promise<ApiResponse<{ callId: string; [field: string]: unknown }>> {
    // `callId` is the one field the result type promises; the index signature lets others through
    // untyped.
    return this.api.get(path`spaces/${spaceId}/rooms/${roomId}/streamings/current`, { reads: 'callId' });
  }
}

interface RoomId {
  spaceId: string;
  roomId: string;
}
