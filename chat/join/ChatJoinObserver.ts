/*
 * Follows a join of the chat from its parameters to the first channel that is both shown and
 * subscribed. Callers report each step as it happens; the reports pass through one log method that
 * drops repeats, and failures become error objects that are either sent to the client or returned.
 * Showing a channel and subscribing to it may come in either order, so both paths run the same
 * checks, and one of them learns that the join is complete. All this state belongs to one join,
 * and `setScope` must be called before the next one, or its steps count as repeats.
 */
import type { TraceContext } from '../api/ChatHttp.ts';
import {
  ChatEvent,
  type ChatJoinError,
  type ChatJoinErrorCode,
  type ChatJoinStep,
  type ChatLogLevel,
  type JoinScope,
} from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger, serializeFailure } from '../ChatLogger.ts';
import { isPublicSocketChannel, socketChannelOf } from '../realtime/socketChannels.ts';

type StepResult = 'start' | 'success' | 'failed' | 'scheduled';

/**
 * Times are in milliseconds, as `Date.now()` gives them. `withDuration` turns the start into a
 * duration before anything is logged.
 */
interface Started {
  startedAt: number;
}

interface ShownChannel {
  id: string;
  externalId: string;
}

/**
 * Tells the client how a join of the chat goes: each step once, in the log, and as events that it failed, that the
 * first channel is shown, and that this channel also receives.
 */
export class ChatJoinObserver {
  private scope: JoinScope = { joinGeneration: 0 };
  /**
   * Holds step and result together, so the start and the success of one step are both logged.
   */
  private readonly tracedSteps = new Set<string>();
  /** The realtime channel of the channel that was shown first. */
  private renderedSocketChannel: string | null = null;
  private readonly socketSubscribeStartedAtByChannel = new Map<string, number>();
  /**
   * Filled for channels that aren't shown yet too, since a subscription may be there before its
   * channel is on the screen.
   */
  private readonly subscribedSocketChannels = new Set<string>();
  private hasCompletedJoin = false;

  /**
   * A function, not a value: it is called for each trace context, so later changes reach later
   * requests.
   */
  constructor(private readonly getTraceContextValues: () => Omit<TraceContext, 'chatJoinAttemptId'>) {}

  /** Begins with a new join and forgets the one before. */
  setScope({ chatJoinAttemptId, joinGeneration }: JoinScope) {
    // A new object takes the place of the old one, so a scope that was handed out earlier keeps
    // the values of its own join.
    this.scope = { chatJoinAttemptId, joinGeneration };
    this.tracedSteps.clear();
    this.renderedSocketChannel = null;
    this.socketSubscribeStartedAtByChannel.clear();
    this.subscribedSocketChannels.clear();
    this.hasCompletedJoin = false;
  }

  getScope(): JoinScope {
    return this.scope;
  }

  /** For the requests of a join. */
  getJoinTraceContext(): TraceContext {
    return { chatJoinAttemptId: this.scope.chatJoinAttemptId, ...this.getTraceContextValues() };
  }

  /** For all later ones. */
  getRuntimeTraceContext(): TraceContext {
    return this.getTraceContextValues();
  }

  initParamsFailed(reason: string) {
    // Without `failStep`, because there is neither a start time nor a caught error here.
    const fields = { reason, errorCode: 'missing_params', failedStep: 'init_params' };
    this.trace('error', 'Chat join: init params missing', 'init_params', 'failed', fields);
    this.emitInitError(this.createJoinError('init_params', 'missing_params', reason, undefined, 'critical'));
  }

  settingsFetchStarted(place: { appId: string; channelExternalId: string }) {
    this.trace('info', 'Chat join: settings fetch started', 'settings_fetch', 'start', place);
  }

  settingsFetchSucceeded(place: Started & { appId: string; channelExternalId: string }) {
    this.trace('info', 'Chat join: settings fetch completed', 'settings_fetch', 'success', withDuration(place));
  }

  settingsFetchFailed(place: Started & { appId: string; channelExternalId: string; error: unknown }) {
    const error = this.failStep('settings_fetch', 'settings_fetch_failed', 'Settings fetch failed', place);
    // Goes out at each call. Only the log line is held to once in a join.
    this.emitInitError(error);
  }

  getInitialStarted(externalId: string) {
    this.trace('info', 'Chat join: initial data request started', 'get_initial', 'start', { externalId });
  }

  getInitialSucceeded(place: Started & { externalId: string; channelsCount: number }) {
    this.trace('info', 'Chat join: initial data received', 'get_initial', 'success', withDuration(place));
  }

  /** Returns the error for its caller to throw. */
  getInitialFailed(place: Started & { externalId: string; appId: string; error: unknown }): ChatJoinError {
    return this.failStep('get_initial', 'get_initial_failed', 'Initial data request failed', place);
  }

  joinExternalStarted(externalId: string) {
    this.trace('info', 'Chat join: join-external started', 'join_external', 'start', { externalId });
  }

  joinExternalSkipped(place: Started & { externalId: string; channelId: string }) {
    // Shares step and result with `joinExternalSucceeded`, so a join logs only the one that comes
    // first; `skipped` tells them apart.
    const fields = { ...withDuration(place), skipped: true };
    this.trace('info', 'Chat join: join-external skipped, already joined', 'join_external', 'success', fields);
  }

  joinExternalSucceeded(place: Started & { externalId: string; channelId: string }) {
    this.trace('info', 'Chat join: join-external completed', 'join_external', 'success', withDuration(place));
  }

  /** Returns the error for its caller to throw. */
  joinExternalFailed(place: Started & { externalId: string; appId: string; error: unknown }): ChatJoinError {
    // The last argument keeps the hyphen in the log: by default the reason would only lose its
    // capital and read "join external failed".
    return this.failStep(
      'join_external',
      'join_external_failed',
      'Join external failed',
      place,
      'join-external failed',
    );
  }

  socketConnectStarted(socketUrl: string, externalId: string) {
    this.trace('info', 'Chat join: socket connect started', 'socket_connect', 'start', { socketUrl, externalId });
  }

  socketConnectSucceeded(place: Started & { client: string; transport: string }) {
    this.trace('info', 'Chat join: socket connected', 'socket_connect', 'success', withDuration(place));
  }

  socketConnectFailed(place: Started & { error?: unknown; [detail: string]: unknown }) {
    const fields = { ...withDuration(place), errorCode: 'socket_connect_failed', failedStep: 'socket_connect' };
    this.trace('error', 'Chat join: socket connect failed', 'socket_connect', 'failed', fields);
    // Without an error of its own, the whole report is serialised as the cause, so its details
    // still reach the client.
    this.emitInitError(this.createSocketConnectInitError(place.error ?? place));
  }

  centrifugeTokenStarted(externalId: string) {
    this.trace('info', 'Chat join: centrifuge token request started', 'centrifuge_token', 'start', { externalId });
  }

  centrifugeTokenSucceeded(place: Started & { externalId: string }) {
    this.trace('info', 'Chat join: centrifuge token received', 'centrifuge_token', 'success', withDuration(place));
  }

  centrifugeTokenFailed(place: Started & { externalId: string; error: unknown }) {
    const text = 'Centrifuge token request failed';
    this.emitInitError(this.failStep('centrifuge_token', 'centrifuge_token_failed', text, place));
  }

  socketSubscribing(socketChannel: string, at: number) {
    if (!isPublicSocketChannel(socketChannel)) return;
    // Noted before the check below, because the channel may be shown only later. Its start is then
    // not logged, but the completed step still gets a duration.
    this.socketSubscribeStartedAtByChannel.set(socketChannel, at);
    if (socketChannel !== this.renderedSocketChannel) return;
    const fields = { socketChannel, isJoinCritical: true };
    this.trace('info', 'Chat join: socket subscribe started', 'socket_subscribe', 'start', fields);
  }

  /** Whether the join is complete with it. */
  socketSubscribed(socketChannel: string): boolean {
    if (!isPublicSocketChannel(socketChannel)) return false;
    // Must come first: both calls below look the channel up in this set.
    this.subscribedSocketChannels.add(socketChannel);
    this.traceSubscribed();
    return this.tryCompleteJoin();
  }

  /** During a join. */
  isSubscribed(socketChannel: string): boolean {
    // A channel stays in the set until the next `setScope`; nothing here takes it out when a
    // subscription ends.
    return this.subscribedSocketChannels.has(socketChannel);
  }

  /** A channel is on the screen. Whoever gets `completed` completes the join. */
  channelRendered({ id: channelId, externalId }: ShownChannel) {
    // Only the first channel of a join counts.
    this.renderedSocketChannel ??= socketChannelOf(channelId);
    // When A is shown and then B, this is still A's, and `readyEmitted` is false for B.
    const socketChannel = this.renderedSocketChannel;
    this.traceSubscribed();
    const completed = this.tryCompleteJoin();
    // The fields are worked out in order: the scope is taken and the join marked as complete
    // before ChatIsReady goes out to the client.
    return {
      scope: this.scope,
      completed,
      readyEmitted: this.emitChannelReady({ socketChannel, channelId, externalId }),
    };
  }

  resetScheduled(delayMs: number, resetCounter: number) {
    const fields = { delayMs, resetCounter };
    this.trace('info', 'Chat join: SDK reset scheduled', 'reset_scheduled', 'scheduled', fields);
  }

  createSocketConnectInitError(error: unknown): ChatJoinError {
    return this.createJoinError('socket_connect', 'socket_connect_failed', 'Socket connect failed', error);
  }

  createChatRuntimeInitError(error: unknown): ChatJoinError {
    return this.createJoinError('chat_runtime', 'unhandled_error', 'Chat initialization failed', error);
  }

  emitInitError(error: ChatJoinError) {
    emitChatEvent(ChatEvent.ChatInitError, error);
  }

  /**
   * Doesn't check that the join is complete. That is up to the caller, who has got true from
   * `socketSubscribed` or `completed` from `channelRendered`.
   */
  emitJoinCompleted(joinGeneration = this.scope.joinGeneration) {
    const { chatJoinAttemptId } = this.scope;
    emitChatEvent(ChatEvent.ChatJoinCompleted, { chatJoinAttemptId, joinGeneration });
  }

  private emitChannelReady(fields: { socketChannel: string; channelId: string; externalId: string }) {
    const isFirst = this.trace('info', 'Chat join: channel ready', 'channel_ready', 'success', {
      isJoinCritical: true,
      ...fields,
    });
    // The log's check for repeats also guards the event, so the client hears of it once in a join.
    if (isFirst) emitChatEvent(ChatEvent.ChatIsReady, this.scope);
    return isFirst;
  }

  private traceSubscribed() {
    const socketChannel = this.renderedSocketChannel;
    if (!socketChannel || !this.subscribedSocketChannels.has(socketChannel)) return;
    const startedAt = this.socketSubscribeStartedAtByChannel.get(socketChannel);
    const place = { socketChannel, isJoinCritical: true };
    // Measured up to this call. With a start at 1000, a subscription at 1400 and the channel shown
    // at 2000, it is 1000 ms; if the channel was shown before 1400, it is 400 ms.
    const fields = startedAt === undefined ? place : withDuration({ startedAt, ...place });
    this.trace('info', 'Chat join: socket subscribe completed', 'socket_subscribe', 'success', fields);
  }

  /** True once in a join: when its first channel is both shown and subscribed. */
  private tryCompleteJoin() {
    const channel = this.renderedSocketChannel;
    if (this.hasCompletedJoin || !channel || !this.subscribedSocketChannels.has(channel)) return false;
    // Set before anybody is told, so of the two paths that ask, only the first gets true.
    this.hasCompletedJoin = true;
    return true;
  }

  /**
   * Logs the failure and builds its error, but sends nothing: the caller decides between an event
   * and a throw. The reason must not be empty, as its first letter is read for the log.
   */
  private failStep(
    step: ChatJoinStep,
    errorCode: ChatJoinErrorCode,
    reason: string,
    place: Started & { error: unknown },
    logged = reason[0]!.toLowerCase() + reason.slice(1),
  ) {
    const fields = { ...withDuration(place), reason, errorCode, failedStep: step };
    this.trace('error', `Chat join: ${logged}`, step, 'failed', fields);
    return this.createJoinError(step, errorCode, reason, place.error);
  }

  private createJoinError(
    step: ChatJoinStep,
    code: ChatJoinErrorCode,
    message: string,
    error?: unknown,
    severity: ChatJoinError['severity'] = 'error',
  ): ChatJoinError {
    // Only undefined leaves the field out; a thrown null is still serialised.
    const cause = error === undefined ? {} : { error: serializeFailure(error) };
    return { step, code, severity, message, reason: message || code, ...this.scope, ...cause };
  }

  /** Logs a step once in a join; answers whether this was the time. */
  private trace(
    level: ChatLogLevel,
    message: string,
    step: ChatJoinStep,
    result: StepResult,
    fields: Record<string, unknown>,
  ) {
    // After "socket_connect:failed", a later "socket_connect:success" is logged, but a second
    // failure is not until `setScope` clears the set.
    const key = `${step}:${result}`;
    if (this.tracedSteps.has(key)) return false;
    this.tracedSteps.add(key);
    chatLogger[level](message, { case: 'chat_join', ...this.scope, step, result, ...fields });
    return true;
  }
}

/**
 * Join errors are plain objects without a class, so they are known by their fields. Only the
 * presence of the four names is checked, not their values.
 */
export function isJoinError(value: unknown): value is ChatJoinError {
  return (
    typeof value === 'object' &&
    value !== null &&
    ['step', 'code', 'severity', 'message'].every((field) => field in value)
  );
}

function withDuration<Fields extends Started>({ startedAt, ...fields }: Fields) {
  // A start at 5000 gives 350 at 5350. If the clock was set back to 4200 meanwhile, it gives 0 and
  // not -800.
  return { durationMs: Math.max(0, Date.now() - startedAt), ...fields };
}
