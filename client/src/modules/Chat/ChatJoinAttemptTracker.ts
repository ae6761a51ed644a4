/*
 * Keeps the state of one attempt to open the chat and turns signals from the client and the chat
 * package into a single outcome, success or failure. `beginAttempt` starts a timer; events with a
 * join scope are first checked for staleness, then move the steps on, until readiness, a failure
 * or the timer settles the attempt. The state is an immutable record that `change` replaces, and
 * sets of keys remember what was already handled. The outcome goes to the handlers of the attempt,
 * the options of the tracker, telemetry and the log.
 */
import type { ChatJoinStep as PackageStep, ChatLogLevel, JoinScope } from '#chat/boundary.ts';
import { randomUuid } from '#shared/identifiers.ts';
import { type LogContext, logger } from '../Telemetry/logger.ts';
import { TelemetryCollector, TelemetryEvent } from '../Telemetry/TelemetryCollector.ts';

/** The steps of the package, and those of the client around it. */
export type ChatJoinStep =
  | PackageStep
  | 'start'
  | 'token_fetch'
  | 'token_fetch_custom'
  | 'chat_ready'
  | 'chat_init_wait'
  | 'chat_reload';

export interface ChatJoinHandlers {
  /** How long the chat may take to become usable. */
  timeoutInMs: number;
  /**
   * Called at most once per attempt, whichever of the two success events comes first.
   */
  onReady?(): void;
  /** Without an error when the time ran out. */
  onError?(error?: unknown): void;
}

export interface ChatJoinFailure {
  step: ChatJoinStep;
  reason: string;
  /**
   * When it is missing, `fail` still settles the attempt and tells the handlers, but writes no log
   * record.
   */
  error?: unknown;
  errorCode?: string;
  durationMs?: number;
}

interface TrackerOptions {
  /** Adds to a log record where the chat stands. */
  getHostLogContext(context: LogContext): LogContext;
  onTerminalSuccess(): void;
  /**
   * Runs before the `onError` of the attempt. It must not reset the tracker, because `onError` is
   * looked up afterwards and would be gone.
   */
  onTerminalFailure(): void;
}

/** Replaced with every change. */
interface ChatJoinAttempt {
  /**
   * Counts from 1 and goes on across resets, so a number is not used twice by the same tracker.
   */
  readonly attemptSeq: number;
  readonly chatJoinAttemptId: string;
  /** The join of the package that the attempt follows. The package may join several times for one attempt. */
  readonly sdkJoinGeneration: number | null;
  readonly tokenResolvedAt: number | null;
  /**
   * Null between steps: completing a step clears it until the next one starts.
   */
  readonly currentStep: ChatJoinStep | null;
  readonly currentStepStartedAt: number | null;
  readonly lastCompletedStep: ChatJoinStep | null;
  /**
   * Can be set while the attempt is still open, because the package may join again. A newer join
   * clears it.
   */
  readonly failedStep: ChatJoinStep | null;
  readonly hasCustomTokenProvider: boolean;
  readonly tokenResolved: boolean;
  /**
   * Leaves 'none' once and then stays. Both `completeSuccess` and `fail` check for 'none' before
   * they settle anything.
   */
  readonly terminalStatus: 'none' | 'success' | 'failed';
  readonly terminalReason: string | null;
  readonly lastFailureReason: string | null;
}

/**
 * Follows one attempt to open the chat at a time: how far it is, whether it became usable in time, and if not, at which
 * step and why. What an earlier attempt or an earlier join still reports is dropped.
 */
export class ChatJoinAttemptTracker {
  /**
   * Base of the duration reported on success. It may lie before `beginAttempt` was called.
   */
  private initStartedAt = 0;
  // These two outlive a reset.
  private chatJoinAttemptId = '';
  private chatInitAttempt = 0;

  private joinAttempt: ChatJoinAttempt | null = null;
  private handlers: ChatJoinHandlers | null = null;
  private initTimeoutHandle: ReturnType<typeof setTimeout> | undefined;
  private hasNotifiedReady = false;
  /**
   * Keys of stale events already logged, so that a repeated one warns only once.
   */
  private readonly staleAttemptEvents = new Set<string>();
  /**
   * Holds attempt, join and step, so a step counts once per join but again after a rejoin.
   */
  private readonly completedSdkStageSteps = new Set<string>();
  private readonly handledReadyAttemptIds = new Set<string>();
  /**
   * Which of the two success events have come. It tells the expected second one from a real
   * repeat.
   */
  private readonly handledCompletionSources = new Set<string>();

  constructor(private readonly options: TrackerOptions) {}

  beginAttempt({
    hasCustomTokenProvider,
    startedAt = Date.now(),
    ...handlers
  }: ChatJoinHandlers & { hasCustomTokenProvider: boolean; startedAt?: number }) {
    // Must come first: it stops the timer of the previous attempt, which would otherwise fail the
    // new one too early.
    this.reset();
    this.initStartedAt = startedAt;
    this.handlers = handlers;
    this.chatInitAttempt += 1;
    this.chatJoinAttemptId = randomUuid();
    const attempt: ChatJoinAttempt = {
      attemptSeq: this.chatInitAttempt,
      chatJoinAttemptId: this.chatJoinAttemptId,
      sdkJoinGeneration: null,
      tokenResolvedAt: null,
      currentStep: 'start',
      currentStepStartedAt: Date.now(),
      lastCompletedStep: null,
      failedStep: null,
      hasCustomTokenProvider,
      tokenResolved: false,
      terminalStatus: 'none',
      terminalReason: null,
      lastFailureReason: null,
    };
    this.joinAttempt = attempt;
    // The full time counts from now, even when `startedAt` is earlier. With a start 2 s ago and a
    // limit of 30 s, a success just before the limit reports about 32 s.
    this.initTimeoutHandle = setTimeout(() => this.handleTimeout(handlers.timeoutInMs), handlers.timeoutInMs);
    return { attemptSeq: attempt.attemptSeq, chatJoinAttemptId: attempt.chatJoinAttemptId };
  }

  /**
   * Drops the attempt silently: no handler is called and no outcome is reported. Afterwards the
   * methods that change the attempt do nothing.
   */
  reset() {
    clearTimeout(this.initTimeoutHandle);
    this.initStartedAt = 0;
    this.joinAttempt = null;
    this.handlers = null;
    this.hasNotifiedReady = false;
    this.staleAttemptEvents.clear();
    this.completedSdkStageSteps.clear();
    this.handledReadyAttemptIds.clear();
    this.handledCompletionSources.clear();
  }

  /** Of the latest attempt, also after a reset. */
  getCurrentAttemptId(): string | undefined {
    return this.chatJoinAttemptId || undefined;
  }

  /**
   * Lets a caller that has waited for something find out whether its attempt is still the current
   * one. False after a reset.
   */
  isActiveAttempt(attemptSeq: number): boolean {
    return this.joinAttempt?.attemptSeq === attemptSeq;
  }

  isTerminalSuccess(): boolean {
    return this.joinAttempt?.terminalStatus === 'success';
  }

  /** Where the attempt stands, for the log. */
  getDiagnostics() {
    const attempt = this.joinAttempt;
    if (!attempt) return { tokenResolved: false };
    return {
      chatJoinAttemptId: attempt.chatJoinAttemptId,
      ...timesOf(attempt),
      tokenResolved: attempt.tokenResolved,
      hasCustomTokenProvider: attempt.hasCustomTokenProvider,
      terminalStatus: attempt.terminalStatus,
      attempt: attempt.attemptSeq,
      ...withValues({
        joinGeneration: attempt.sdkJoinGeneration,
        currentStep: attempt.currentStep,
        lastCompletedStep: attempt.lastCompletedStep,
        failedStep: attempt.failedStep,
        terminalReason: attempt.terminalReason,
        lastFailureReason: attempt.lastFailureReason,
      }),
    };
  }

  /** A value of the given record wins over what the attempt knows. */
  getLogContext(context: LogContext): LogContext {
    // Undefined values of the given record are filtered out so that they don't hide what the
    // attempt knows. A null does replace it.
    const attempt = this.joinAttempt;
    return this.options.getHostLogContext({
      chatJoinAttemptId: attempt?.chatJoinAttemptId,
      joinGeneration: attempt?.sdkJoinGeneration ?? undefined,
      currentStep: attempt?.currentStep,
      lastCompletedStep: attempt?.lastCompletedStep,
      failedStep: attempt?.failedStep,
      tokenResolved: attempt?.tokenResolved ?? false,
      hasCustomTokenProvider: attempt?.hasCustomTokenProvider,
      ...Object.fromEntries(Object.entries(context).filter(([, value]) => value !== undefined)),
    });
  }

  startStep(step: ChatJoinStep, at = Date.now()) {
    // A settled attempt starts no further steps, so late logs can't make it look as if it were
    // still under way.
    if (this.joinAttempt?.terminalStatus === 'none') this.change({ currentStep: step, currentStepStartedAt: at });
  }

  completeStep(step: ChatJoinStep) {
    // Clears whatever step is current, even if another one than the named step was running.
    this.change({ currentStep: null, currentStepStartedAt: null, lastCompletedStep: step });
  }

  markTokenResolved(at = Date.now()) {
    this.change({ tokenResolved: true, tokenResolvedAt: at });
  }

  /** Whether the event belongs to an earlier attempt or join and must change nothing. */
  handleStaleEvent(name: string, { chatJoinAttemptId, joinGeneration }: Partial<JoinScope>, step?: string): boolean {
    const attempt = this.joinAttempt;
    // An event with an id is also stale when no attempt exists, for example after a reset.
    if (chatJoinAttemptId && chatJoinAttemptId !== attempt?.chatJoinAttemptId) {
      this.logStaleEvent(name, { chatJoinAttemptId, joinGeneration }, step);
      return true;
    }
    // Without an attempt or a join number there is nothing to compare, so the event passes.
    if (!attempt || joinGeneration === undefined) return false;
    // If the attempt follows join 3, an event of join 2 is dropped, while one of join 4 goes on to
    // the sync below and moves the attempt to join 4.
    if (attempt.sdkJoinGeneration !== null && joinGeneration < attempt.sdkJoinGeneration) {
      this.logStaleEvent(name, { chatJoinAttemptId, joinGeneration }, step);
      return true;
    }
    this.syncJoinGeneration(joinGeneration);
    return false;
  }

  /** A failed step only explains a failure; that the join failed comes as an event. */
  handleSdkJoinLog(level: ChatLogLevel, message: string, meta: Record<string, unknown>) {
    if (!isJoinLog(meta)) return;
    const { step, result } = meta;
    if (this.handleStaleEvent('ChatLog', meta, step)) return;

    // Read only after the stale check, which may have replaced the record with one for a newer
    // join.
    const attempt = this.joinAttempt;
    if (result === 'success') {
      const key = [attempt?.chatJoinAttemptId ?? 'unknown', attempt?.sdkJoinGeneration ?? 'unknown', step].join(':');
      // A repeated success leaves before the log and the telemetry, so the duration of a stage is
      // not reported twice for one join.
      if (this.completedSdkStageSteps.has(key)) return;
      this.completedSdkStageSteps.add(key);
    }
    logger[level](message, this.getLogContext(meta));
    if (!attempt) return;

    if (result === 'start' || result === 'scheduled') this.startStep(step);
    if (result === 'success') {
      this.completeStep(step);
      if (typeof meta.durationMs === 'number') reportStage(step, meta.durationMs);
    }
    if (result === 'failed') {
      // The package may name a more exact step than the one that logged. Without a usable reason
      // the step gives it: 'token_fetch' becomes 'token_fetch_failed'.
      const failedStep = (meta.failedStep as ChatJoinStep | undefined) ?? step;
      const lastFailureReason = toErrorReason(meta.reason ?? meta.error, `${step}_failed`);
      this.change({ failedStep, lastFailureReason });
    }
  }

  /** The first channel is shown. */
  handleReady({ chatJoinAttemptId, joinGeneration }: Partial<JoinScope>) {
    const attempt = this.joinAttempt;
    const key = [
      chatJoinAttemptId ?? attempt?.chatJoinAttemptId ?? 'unknown',
      joinGeneration ?? attempt?.sdkJoinGeneration ?? 'unknown',
    ].join(':');
    const ignored = { case: 'chat_join', step: 'channel_ready', result: 'ignored' };
    // After a timeout the failure has already been reported, so a chat that becomes ready late
    // does not turn it into a success.
    if (!attempt || attempt.terminalStatus === 'failed') {
      logger.warn('Chat join: ready event ignored', this.getLogContext(ignored));
      return;
    }
    if (this.handledReadyAttemptIds.has(key)) {
      logger.warn('Chat join: duplicate ChatIsReady ignored', this.getLogContext(ignored));
      return;
    }
    this.handledReadyAttemptIds.add(key);
    this.completeStep('channel_ready');
    // Runs while the status is still 'none'. The call inside `completeSuccess` then finds the flag
    // set and does nothing.
    this.notifyReady();
    this.completeSuccess('ChatIsReady');
  }

  /** Two events tell of a success. The first one counts, the other belongs to it. */
  completeSuccess(source: 'ChatIsReady' | 'ChatJoinCompleted') {
    const attempt = this.joinAttempt;
    if (attempt?.terminalStatus !== 'none') {
      // After 'ChatIsReady' has settled the attempt, the first 'ChatJoinCompleted' is noted
      // silently; a second one is logged as a duplicate. Any source is logged when the attempt has
      // failed or is gone.
      const isExpected = attempt?.terminalStatus === 'success' && !this.handledCompletionSources.has(source);
      if (isExpected) this.handledCompletionSources.add(source);
      else this.logDuplicateCompletion(source);
      return;
    }
    this.handledCompletionSources.add(source);
    const durationMs = since(this.initStartedAt);
    clearTimeout(this.initTimeoutHandle);
    // The status changes before the callbacks run, so a success or failure reported from inside
    // them can't settle the attempt again.
    this.change({ terminalStatus: 'success', terminalReason: null });
    this.notifyReady();
    TelemetryCollector.pushEvent(TelemetryEvent.ChatLoaded, { duration: String(durationMs), success: 'true' });
    const { postTokenElapsedMs } = timesOf(attempt);
    const context = { case: 'chat_join', step: 'chat_ready', durationMs, postTokenElapsedMs, result: 'success' };
    logger.info('Chat join: ready', this.getLogContext({ ...context, completionSource: source }));
    this.options.onTerminalSuccess();
  }

  fail({ step, reason, error, errorCode, durationMs }: ChatJoinFailure) {
    const attempt = this.joinAttempt;
    // The first outcome stands: a later failure is ignored, also after a success.
    if (attempt?.terminalStatus !== 'none') return;
    clearTimeout(this.initTimeoutHandle);
    // Steps and times are taken before the callbacks, which run ahead of the log record and may
    // take a while or change the tracker.
    const before = { ...stepsOf(attempt), ...timesOf(attempt) };
    this.change({
      failedStep: step,
      lastFailureReason: reason,
      terminalStatus: 'failed',
      terminalReason: reason,
    });
    this.options.onTerminalFailure();
    TelemetryCollector.pushEvent(TelemetryEvent.ChatJoinFail, { stage: step, reason });
    this.handlers?.onError?.(error);
    // The timeout comes without an error and has already been logged by `handleTimeout`.
    if (!error) return;
    const failure = { case: 'chat_join', step, result: 'failed', reason, errorCode, failedStep: step, durationMs };
    logger.warn('Chat join: terminal failure recorded', this.getLogContext({ ...before, ...failure }));
  }

  private handleTimeout(timeoutInMs: number) {
    const attempt = this.joinAttempt;
    if (attempt?.terminalStatus !== 'none') return;
    const context = { case: 'chat_join', step: 'chat_init_wait', result: 'timeout', timeoutInMs };
    // Logged before `fail`, which overwrites `failedStep` with 'chat_init_wait'. This record still
    // shows the step that had failed earlier.
    const state = { ...stepsOf(attempt), failedStep: attempt.failedStep, ...timesOf(attempt) };
    logger.error('Chat: timed out waiting for readiness', this.getLogContext({ ...context, ...state }));
    this.fail({ step: 'chat_init_wait', reason: 'timeout' });
  }

  /** The steps of an earlier join are forgotten; the token stays. */
  private syncJoinGeneration(joinGeneration: number) {
    const attempt = this.joinAttempt;
    // Events of the join already followed must leave the steps alone, or each of them would wipe
    // the progress made so far.
    if (!attempt || attempt.sdkJoinGeneration === joinGeneration) return;
    // A new join does not fetch the token again in this record: once resolved, the token step
    // counts as the last completed one.
    const tokenStep = attempt.hasCustomTokenProvider ? 'token_fetch_custom' : 'token_fetch';
    this.change({
      sdkJoinGeneration: joinGeneration,
      currentStep: null,
      currentStepStartedAt: null,
      lastCompletedStep: attempt.tokenResolved ? tokenStep : attempt.lastCompletedStep,
      failedStep: null,
      lastFailureReason: null,
    });
  }

  private logStaleEvent(name: string, { chatJoinAttemptId, joinGeneration }: Partial<JoinScope>, step?: string) {
    const attempt = this.joinAttempt;
    const staleId = chatJoinAttemptId ?? attempt?.chatJoinAttemptId;
    // The step is not part of the key, so several stale steps of one join give a single warning
    // per event name.
    const key = [name, staleId ?? 'unknown', joinGeneration ?? 'unknown'].join(':');
    if (this.staleAttemptEvents.has(key)) return;
    this.staleAttemptEvents.add(key);
    const context = {
      case: 'chat_join',
      step,
      result: 'stale',
      staleChatJoinAttemptId: staleId,
      activeChatJoinAttemptId: attempt?.chatJoinAttemptId,
      staleJoinGeneration: joinGeneration,
      activeJoinGeneration: attempt?.sdkJoinGeneration,
    };
    logger.warn(`Chat join: stale ${name} ignored`, this.getLogContext(context));
  }

  private logDuplicateCompletion(completionSource: string) {
    const context = { case: 'chat_join', step: 'chat_ready', result: 'ignored', completionSource };
    logger.warn('Chat join: duplicate completion event ignored', this.getLogContext(context));
  }

  private notifyReady() {
    if (this.hasNotifiedReady) return;
    // Set before the handler is called, so that a handler which leads back here is not called
    // twice.
    this.hasNotifiedReady = true;
    this.handlers?.onReady?.();
  }

  private change(changes: Partial<ChatJoinAttempt>) {
    // Makes a new record instead of writing into the old one. Methods that hold `attempt` in a
    // variable therefore keep the values from before the change.
    if (this.joinAttempt) this.joinAttempt = { ...this.joinAttempt, ...changes };
  }
}

interface JoinLog extends Record<string, unknown>, Partial<JoinScope> {
  step: ChatJoinStep;
}

/** Whether the package logged a step of its join. */
export function isJoinLog(meta: Record<string, unknown>): meta is JoinLog {
  // The type guard checks only these three fields. The join scope and the other values are taken
  // as the package gave them.
  return meta.from_chat_sdk === true && meta.case === 'chat_join' && typeof meta.step === 'string';
}

/** The shortest text that says why something failed. */
export function toErrorReason(value: unknown, fallback = 'unknown'): string {
  if (typeof value === 'string') return value || fallback;
  if (value instanceof Error) return value.message || fallback;
  const { reason, message, code } = (value ?? {}) as Record<string, unknown>;
  // The first non-empty text wins, in this order: `{ message: 'no access', code: 'E1' }` gives 'no
  // access'. A numeric code is skipped and leads to the fallback.
  return [reason, message, code].find((text): text is string => typeof text === 'string' && text !== '') ?? fallback;
}

/** How long a step took that succeeded. */
export function reportStage(stage: ChatJoinStep, durationMs: number) {
  const duration = String(durationMs);
  TelemetryCollector.pushEvent(TelemetryEvent.ChatJoinStageDuration, { stage, success: 'true', duration });
}

/**
 * Never negative, even if the clock was set back after the start.
 */
const since = (time: number) => Math.max(0, Date.now() - time);

const stepsOf = ({ currentStep, lastCompletedStep }: ChatJoinAttempt) => ({ currentStep, lastCompletedStep });

/**
 * Undefined means that no step is running or no token has come, which differs from an elapsed time
 * of 0.
 */
const timesOf = ({ currentStepStartedAt, tokenResolvedAt }: ChatJoinAttempt) => ({
  currentStepElapsedMs: currentStepStartedAt === null ? undefined : since(currentStepStartedAt),
  postTokenElapsedMs: tokenResolvedAt === null ? undefined : since(tokenResolvedAt),
});

/**
 * Drops every falsy value, 0 and false included. A flag whose false matters, such as
 * `tokenResolved`, has to stay outside.
 */
const withValues = (record: LogContext): LogContext =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => Boolean(value)));
