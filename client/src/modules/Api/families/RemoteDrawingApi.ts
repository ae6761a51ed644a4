/*
 * Sends the steps of a remote-drawing session as POST requests below the room's address. Every
 * step names the host, the drawer and the demonstration, so a caller keeps these ids from the
 * request to the finish; nothing is stored here. A shared private method builds the body, to which
 * a rejection adds its reason.
 */
import type { AxiosInstance } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { path } from '#shared/path.ts';

export const RemoteDrawingRejectReason = {
  UserReject: 'user_reject',
  PlatformNotSupported: 'platform_not_supported',
  AlreadyHaveDrawingRequest: 'already_have_drawing_request',
  CantDrawOnDemonstration: 'cant_draw_on_demonstration',
} as const;
export type RemoteDrawingRejectReason = (typeof RemoteDrawingRejectReason)[keyof typeof RemoteDrawingRejectReason];

/** The steps of a drawing session on somebody's demonstration. `accept` also hands the pen over unasked. */
export class RemoteDrawingApi {
  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async request(session: Session): Promise<ApiResponse> {
    return this.post('request', session);
  }

  @catchApiErrors()
  async accept(session: Session): Promise<ApiResponse> {
    return this.post('accept', session);
  }

  @catchApiErrors()
  async reject({ reason, ...session }: Session & { reason: RemoteDrawingRejectReason }): Promise<ApiResponse> {
    // `reason` was split off from the session because the shared method copies just the fields it
    // knows; without the extra argument it would be lost.
    return this.post('reject', session, { reason });
  }

  @catchApiErrors()
  async finish(session: Session): Promise<ApiResponse> {
    return this.post('finish', session);
  }

  /**
   * `demoId` goes out under the name `demonstrationId`. `further` is spread last, so a field in it
   * would replace one of the ids of the same name.
   */
  private post(step: string, { spaceId, roomId, hostId, drawerId, demoId }: Session, further = {}) {
    const body = { hostId, demonstrationId: demoId, drawerId, ...further };
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/remote-drawing/${step}`, body);
  }
}

interface Session {
  spaceId: string;
  roomId: string;
  /** Whose demonstration is drawn on. */
  hostId: string;
  drawerId: string;
  demoId: string;
}
