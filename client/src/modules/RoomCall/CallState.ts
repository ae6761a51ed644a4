import { action, observable } from 'mobx';
import type { RejoinReason } from '#shared/rooms.ts';
import { logger, type LogContext } from '../Telemetry/logger.ts';

/** How far the participant is with one call. */
export abstract class CallState {
  @observable accessor isJoiningCall = false;
  @observable accessor isJoinedCall = false;
  @observable accessor isReJoiningCall = false;
  /** The last rejoin succeeded. */
  @observable accessor isReJoinedCall = false;
  /** From the first check of a join to its end. */
  @observable accessor isJoinCallInProgress = false;
  @observable accessor isJoinCallFailed = false;
  @observable accessor reJoinReason: RejoinReason | null = null;
  /** The person has left, and only a new `join` may bring them back. */
  @observable accessor hasLeft = false;
  /** In milliseconds since the epoch, as `leftAt`. A rejoin keeps it. */
  @observable accessor joinedAt: number | null = null;
  @observable accessor leftAt: number | null = null;
  @observable accessor isPreferRelayForForeignParticipants = false;

  /** In whole seconds. Null before the first join, and for a call that was entered by a move. */
  get duration(): number | null {
    return this.joinedAt === null ? null : Math.floor(((this.leftAt ?? Date.now()) - this.joinedAt) / 1000);
  }

  /** Back to the state of a call that was never joined. */
  @action reset() {
    this.isJoiningCall = false;
    this.isJoinedCall = false;
    this.isReJoiningCall = false;
    this.isReJoinedCall = false;
    this.isJoinCallInProgress = false;
    this.isJoinCallFailed = false;
    this.reJoinReason = null;
    this.joinedAt = null;
    this.leftAt = null;
  }

  protected logState(message: string, { case: operation, ...more }: LogContext) {
    const { isJoinedCall, isJoiningCall, isReJoiningCall, isReJoinedCall, isJoinCallInProgress } = this;
    const { isJoinCallFailed, reJoinReason } = this;
    const flags = { isJoinedCall, isJoiningCall, isReJoiningCall, isReJoinedCall, isJoinCallInProgress };
    logger.info(message, { case: operation, ...flags, isJoinCallFailed, reJoinReason, ...more });
  }

  @action resetReJoinReason() {
    this.reJoinReason = null;
  }
  @action setIsPreferRelayForForeignParticipants(value: boolean) {
    this.isPreferRelayForForeignParticipants = value;
  }
  @action setIsJoiningCall(value: boolean) {
    this.isJoiningCall = value;
  }
  @action setIsReJoiningCall(value: boolean) {
    this.isReJoiningCall = value;
  }
  @action setIsReJoinedCall(value: boolean) {
    this.isReJoinedCall = value;
  }
  @action setIsJoinCallFailed(value: boolean) {
    this.isJoinCallFailed = value;
  }
  @action setIsJoinCallInProgress(value: boolean) {
    this.isJoinCallInProgress = value;
  }
  @action setJoinedAt(value: number | null) {
    this.joinedAt = value;
  }
  @action protected setHasLeft(value: boolean) {
    this.hasLeft = value;
  }
}
