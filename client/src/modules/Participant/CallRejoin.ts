import { action, observableRef, when } from 'mobx';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { RoomCall } from '../RoomCall/RoomCall.ts';
import { logger } from '../Telemetry/logger.ts';

const PAUSE_MS = 2000;

interface RejoiningParticipant {
  readonly isRecorder: boolean;
  reset(): void;
  readonly rootStore: { readonly roomStore: RoomStore; readonly uiStore: { readonly hasPageError: boolean } };
}

/** Brings the participant back into a call that the media client has lost, with several attempts. */
export class CallRejoin {
  /** One sequence of attempts at a time. */
  @observableRef accessor rejoinRequiredAction: Promise<boolean> | null = null;

  constructor(private readonly participant: RejoiningParticipant) {}

  /** Resolves when the attempts have ended, or at once when there is nothing to do. */
  async handleRejoinRequired(reason: string) {
    const context = { reason, case: 'handleRejoinRequired' };
    logger.info('Rejoin required', context);
    const { roomStore } = this.participant.rootStore;
    const { roomCall: call, room } = roomStore;
    if (!call || call.isReJoiningCall || call.isJoinCallInProgress) return;
    if (this.rejoinRequiredAction) {
      logger.warn('Rejoin already in progress, skipping', context);
      return;
    }
    if (!room) return;
    let isRejoined = false;
    try {
      const attempts = this.handleRejoinWithRetry(call, reason);
      this.setRejoinRequiredAction(attempts);
      isRejoined = await attempts;
    } finally {
      this.setRejoinRequiredAction(null);
    }
    if (!isRejoined) {
      // A file that waited for the next attempt is closed with the call.
      if (roomStore.roomCall === call && !call.isJoinedCall) this.participant.reset();
      return;
    }
    // The connection may be lost again before the answer is here.
    logger.info('Rejoined call, refetching actual room info', { case: 'handleRejoinRequired' });
    await roomStore.prepareToJoinCall(room.alias);
  }

  /** Whether one of the attempts brought the participant back. */
  private async handleRejoinWithRetry(call: RoomCall, reason: string): Promise<boolean> {
    const { roomStore, uiStore } = this.participant.rootStore;
    // Whoever moved on or left must not be brought back, and nobody behind an error page.
    const isOver = () => roomStore.roomCall !== call || call.hasLeft || uiStore.hasPageError;
    // Meanwhile the person may come back by themselves.
    const isSettled = () => isOver() || call.isJoinedCall;

    for (let attempts = this.participant.isRecorder ? 20 : 5; attempts > 0; attempts -= 1) {
      const isRejoined = await call.reJoin();
      if (isOver()) return false;
      if (isRejoined) return true;
      await when(isSettled, { timeout: PAUSE_MS }).catch(() => {});
      if (isSettled()) return !isOver();
    }
    logger.error('Room: Rejoin failed after max retries', { reason, case: 'handleRejoinRequired' });
    return false;
  }

  @action private setRejoinRequiredAction(attempts: Promise<boolean> | null) {
    this.rejoinRequiredAction = attempts;
  }
}
