import { when } from 'mobx';
import type { RoomStore } from '../Room/RoomStore.ts';
import { logger } from '../Telemetry/logger.ts';

const PAUSE_MS = 2000;

interface RejoiningParticipant {
  readonly isRecorder: boolean;
  readonly rootStore: { readonly roomStore: RoomStore };
}

/** Brings the participant back into a call that the media client has lost, with several attempts. */
export class CallRejoin {
  /** One sequence of attempts at a time. */
  rejoinRequiredAction: Promise<void> | null = null;

  constructor(private readonly participant: RejoiningParticipant) {}

  /** Resolves when the attempts have ended, or at once when there is nothing to do. */
  async handleRejoinRequired(reason: string) {
    const context = { reason, case: 'handleRejoinRequired' };
    logger.info('Rejoin required', context);
    const call = this.participant.rootStore.roomStore.roomCall;
    if (!call || call.isReJoiningCall || call.isJoinCallInProgress) return;
    if (this.rejoinRequiredAction) {
      logger.warn('Rejoin already in progress, skipping', context);
      return;
    }
    try {
      this.rejoinRequiredAction = this.handleRejoinWithRetry(reason);
      await this.rejoinRequiredAction;
    } finally {
      this.rejoinRequiredAction = null;
    }
  }

  private async handleRejoinWithRetry(reason: string) {
    const { roomStore } = this.participant.rootStore;
    const { roomCall: call, room } = roomStore;
    if (!call || !room) return;
    const context = { case: 'handleRejoinRequired' };
    // Whoever moved on or left must not be brought back.
    const isOver = () => roomStore.roomCall !== call || call.hasLeft;

    for (let attempts = this.participant.isRecorder ? 20 : 5; attempts > 0; attempts -= 1) {
      const isRejoined = await call.reJoin();
      if (isOver()) return;
      if (isRejoined) {
        logger.info('Rejoined call, refetching actual room info', context);
        await roomStore.prepareToJoinCall(room.alias);
        return;
      }
      await when(isOver, { timeout: PAUSE_MS }).catch(() => {});
      if (isOver()) return;
    }
    logger.error('Room: Rejoin failed after max retries', { reason, ...context });
  }
}
