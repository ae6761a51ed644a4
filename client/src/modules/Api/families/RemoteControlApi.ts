/*
 * Sends the four steps of a remote-control session, request, accept, reject and finish, as POST
 * requests below the room's address. The public methods choose the step and its body, and one
 * private method builds the address and sends it. No session is remembered here, so a caller
 * passes the ids again at each step.
 */
import type { AxiosInstance } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { path } from '#shared/path.ts';

/**
 * The constant and the type share a name: code uses the members as values, and annotations accept
 * just those strings.
 */
export const RemoteControlAction = { View: 'view', Draw: 'draw', Control: 'control' } as const;
export type RemoteControlAction = (typeof RemoteControlAction)[keyof typeof RemoteControlAction];

export const RemoteControlRejectReason = {
  UserReject: 'user_reject',
  PlatformNotSupported: 'platform_not_supported',
  AlreadyHaveControlRequest: 'already_have_control_request',
  CantControlWindowSharing: 'cant_control_window_sharing',
} as const;
export type RemoteControlRejectReason = (typeof RemoteControlRejectReason)[keyof typeof RemoteControlRejectReason];

/** The steps of a remote-control session. `accept` also hands control over unasked. */
export class RemoteControlApi {
  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async request({ action, ...session }: Session & { action: RemoteControlAction }): Promise<ApiResponse> {
    // Picked by name because `session` also holds the space and room ids, which belong in the
    // address and not in the body.
    const { controlledId, controllerId } = session;
    return this.post('request', session, { controlledId, action, controllerId });
  }

  @catchApiErrors()
  async accept(session: Session): Promise<ApiResponse> {
    const { controllerId, controlledId } = session;
    return this.post('accept', session, { controllerId, controlledId });
  }

  @catchApiErrors()
  async reject({ reason, ...session }: Session & { reason: RemoteControlRejectReason }): Promise<ApiResponse> {
    const { controllerId, controlledId } = session;
    return this.post('reject', session, { controllerId, controlledId, reason });
  }

  /** `participantId` is whose session ends. */
  @catchApiErrors()
  async finish({ participantId, ...room }: Room & { participantId: string }): Promise<ApiResponse> {
    return this.post('finish', room, { participantId });
  }

  /**
   * `step` becomes the last part of the address, so it must be spelt as the service knows it:
   * 'reject' goes to remote-control/reject.
   */
  private post(step: string, { spaceId, roomId }: Room, body: object) {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/remote-control/${step}`, body);
  }
}

interface Room {
  spaceId: string;
  roomId: string;
}

interface Session extends Room {
  /** Who takes control. */
  controllerId: string;
  /** Whose screen is controlled. */
  controlledId: string;
}
