import { action, observableRef } from 'mobx';
import type { ApiResponse } from '../Api/catchApiErrors.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { logger } from '../Telemetry/logger.ts';

export interface RoomRequestParams {
  room: RoomStore;
  participant: ParticipantStore;
}

export interface RoomRequestError {
  /** The key of a text. */
  text?: string;
  /** Why the other side refused. */
  code?: string;
}

/** What the stores share that agree with another participant on working on a demonstration together. */
export class RoomRequestStore {
  /** The last failure to show. */
  @observableRef accessor error: RoomRequestError | null = null;
  /** The reactions that a subclass starts when it is made; `dispose` stops them. */
  protected readonly reactionDisposers: (() => void)[] = [];

  constructor(readonly params: RoomRequestParams) {}

  @action reset(): void | Promise<void> {
    this.error = null;
  }

  dispose() {
    for (const stop of this.reactionDisposers.splice(0)) stop();
    void this.reset();
  }

  /** The answer comes back as it is; a failure is also shown, where there is a text for it. */
  async callApi<Body>(
    request: (spaceId: string, roomId: string) => Promise<ApiResponse<Body>>,
    operation: string,
    errorText?: string,
    ignoredErrors: readonly { code: string; message: string }[] = [],
  ): Promise<ApiResponse<Body>> {
    const { id: roomId, spaceId } = this.params.room;
    if (!roomId || !spaceId) {
      const error = 'Room: roomId and spaceId are required';
      logger.error(error, { case: operation });
      return { error };
    }
    const answer = await request(spaceId, roomId);
    if (!answer.error || !errorText) return answer;

    const { errorCode, errorMessage } = answer.errorDetails ?? {};
    const isIgnored = ignoredErrors.some(({ code, message }) => code === errorCode && message === errorMessage);
    if (!isIgnored) this.handleError(errorText);
    return answer;
  }

  @action handleError(text: string | undefined, code?: string, error?: unknown) {
    logger.error('Room: request error', { case: 'handleError', errorText: text, errorCode: code, error });
    this.error = { text, code };
  }
}
