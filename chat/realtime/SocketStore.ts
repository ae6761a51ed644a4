import {
  Centrifuge,
  type ServerJoinContext,
  type ServerPublicationContext,
  State,
  type TransportEndpoint,
} from 'centrifuge';
import { action, observable, runInAction } from 'mobx';
import { readRequest } from '../api/ChatHttp.ts';
import { traceOf } from '../api/scope.ts';
import type { JoinScope } from '../boundary.ts';
import { chatLogger, serializeFailure } from '../ChatLogger.ts';
import { ChunkedQueue } from '../ChunkedQueue.ts';
import type { Root } from '../models/Root.ts';
import { syncPublicChannelsPolls } from '../polls/syncPolls.ts';
import type { SocketOptions } from './buildSocketOptions.ts';
import { processMessageChunk, type QueuedMessage } from './messageChunk.ts';
import { handlePublication } from './publications.ts';
import { catchUp, getRecoveryPoints, type RecoveryPoint, resubscribe } from './recovery.ts';
import { isPublicSocketChannel } from './socketChannels.ts';

/**
 * The chat's realtime connection. The back end chooses its channels; what comes on them changes the models, messages in
 * batches.
 */
export class SocketStore {
  /** Stays true while the connection comes back by itself. */
  @observable accessor isSocketConnected = false;
  transport: string | undefined;
  /** Where every channel stood when the connection was lost. A new connection goes on from there, too. */
  recoveryPoints: RecoveryPoint[] = [];
  private centrifuge: Centrifuge | undefined;
  /** Messages since the last second. */
  private messageRate = 0;

  private readonly messageChunk = new ChunkedQueue<QueuedMessage>({ delayMs: 300, chunkSize: 1000 }, (chunk) =>
    processMessageChunk(this.root, chunk),
  );

  constructor(private readonly root: Root) {}

  /** Applies the messages that wait, until the returned function is called. */
  startMessageProcessing() {
    const stop = this.messageChunk.start();
    const timer = setInterval(() => {
      // For whoever looks into a busy chat with the browser's console.
      Object.assign(globalThis, { chatRate: this.messageRate });
      this.messageRate = 0;
    }, 1000);
    return () => {
      stop();
      clearInterval(timer);
    };
  }

  queueMessage(message: QueuedMessage) {
    this.messageRate += 1;
    this.messageChunk.add(message);
  }

  /** Messages that came are not kept waiting for others. */
  applyQueuedMessages() {
    this.messageChunk.flush();
  }

  @action setIsSocketConnected(isConnected: boolean) {
    this.isSocketConnected = isConnected;
  }

  /** What others write is not heard at the moment. */
  get isLineLost() {
    return this.centrifuge?.state !== State.Connected;
  }

  /** `scope` is the join that the connection is made for, if there is one. */
  connect(options: SocketOptions, externalId: string, scope: JoinScope | null) {
    const { socketUrl, socketTransportEndpoints, centrifugeOptions, configuredTransportOrder } = options;
    chatLogger.info('Start connecting to socket', {
      socketUrl,
      socketTransportEndpoints,
      socketEmulationEndpoint: centrifugeOptions.emulationEndpoint,
      configuredTransportOrder,
    });
    if (scope) this.root.chat.joinObserver.socketConnectStarted(socketUrl, externalId);

    this.drop();
    const session = new Session(this.root, this, externalId, scope, configuredTransportOrder.length);
    const centrifuge = new Centrifuge(options.centrifugeEndpoint as string | TransportEndpoint[], {
      ...centrifugeOptions,
      getToken: () => session.getToken(),
    });
    this.centrifuge = centrifuge;
    connectionCount += 1;
    freedConnections.register(centrifuge, connectionCount);
    session.listen(centrifuge);
    centrifuge.connect();
  }

  /** The next connection asks for one that names all channels of today, and brings them back by itself. */
  renewToken() {
    this.centrifuge?.setToken('');
  }

  dispose() {
    this.drop();
  }

  private drop() {
    this.centrifuge?.removeAllListeners();
    this.centrifuge?.disconnect();
    this.centrifuge = undefined;
  }
}

let connectionCount = 0;
/** Tells in the log that an old connection doesn't linger in memory. */
const freedConnections = new FinalizationRegistry<number>((number) =>
  chatLogger.debug(`centrifuge#${number} garbage collected`),
);

/** What else is known of a connection may hold its person's name. */
const loggedPerson =
  (message: string) =>
  ({ channel, info: { user } }: ServerJoinContext) =>
    chatLogger.info(message, { channel, user });

/** One connection, with what it knows of the join that it was made for. */
class Session {
  private readonly startedAt = Date.now();
  /** A join hears once how its connection went. */
  private isReported = false;
  private wasConnected = false;

  constructor(
    private readonly root: Root,
    private readonly store: SocketStore,
    private readonly externalId: string,
    private readonly scope: JoinScope | null,
    /** Many a network lets no WebSocket through: the library then goes on with the next transport by itself. */
    private untriedTransports: number,
  ) {}

  async getToken(): Promise<string> {
    const { externalId, root } = this;
    const { joinObserver } = root.chat;
    if (!this.isUsable) throw new Error('Stale chat join attempt');
    const startedAt = Date.now();
    if (this.isJoining) joinObserver.centrifugeTokenStarted(externalId);
    chatLogger.info('Getting centrifuge token', { externalId });
    try {
      const trace = traceOf(root, this.isJoining ? this.scope : null);
      const { token } = await readRequest<{ token: string }>('centrifuge-token', { externalId }, trace);
      if (!this.isUsable) return token;
      if (!token) throw new Error('Failed to get centrifuge token, empty response');
      if (this.isJoining) joinObserver.centrifugeTokenSucceeded({ startedAt, externalId });
      return token;
    } catch (error) {
      if (this.isUsable) {
        const phase = this.isJoining ? 'join' : 'runtime';
        if (this.isJoining) {
          this.isReported = true;
          joinObserver.centrifugeTokenFailed({ startedAt, externalId, error });
        }
        const context = { case: 'getToken', error: serializeFailure(error), phase };
        chatLogger.error('Failed to get centrifuge token', context);
      }
      throw error;
    }
  }

  listen(centrifuge: Centrifuge) {
    const { root, store, scope } = this;

    centrifuge.on('connected', (context) => this.handleConnected(context));
    centrifuge.on('connecting', (context) => {
      if (!this.isUsable) return;
      this.captureRecoveryPoints();
      chatLogger.info('Centrifuge connecting', { ...context });
    });
    centrifuge.on('disconnected', (context) => {
      if (!this.isUsable) return;
      this.captureRecoveryPoints();
      this.reportConnectFailure({ ...context });
      chatLogger.info('Centrifuge disconnected', { ...context });
      store.setIsSocketConnected(false);
    });
    centrifuge.on('error', ({ error, type, transport }) => {
      if (!this.isUsable) return;
      this.captureRecoveryPoints();
      if (type === 'transport') this.untriedTransports -= 1;
      if (type !== 'transport' || this.untriedTransports <= 0) this.reportConnectFailure({ error, type, transport });
      const context = { case: 'chat centrifuge error handler', error, type, transport };
      chatLogger.error('Chat centrifuge error', context);
    });
    centrifuge.on('join', loggedPerson('Centrifuge joined to channel'));
    centrifuge.on('leave', loggedPerson('Centrifuge leaved from channel'));
    centrifuge.on('state', (context) => chatLogger.info('Centrifuge state changed', { ...context }));

    centrifuge.on('subscribing', (context) => {
      if (!this.isLive) return;
      if (scope) root.chat.joinObserver.socketSubscribing(context.channel, Date.now());
      chatLogger.info('Centrifuge subscribing to channel', { channel: context.channel });
    });
    centrifuge.on('subscribed', (context) => {
      if (!this.isLive) return;
      if (scope && root.chat.joinObserver.socketSubscribed(context.channel)) {
        root.completeJoinAttempt(scope);
        root.chat.joinObserver.emitJoinCompleted(scope.joinGeneration);
      }
      chatLogger.info('Centrifuge subscribed to channel', { channel: context.channel, recovered: context.recovered });
    });
    centrifuge.on('unsubscribed', (context) => {
      if (!this.isUsable) return;
      chatLogger.info('Centrifuge unsubscribed from channel', { ...context });
      if (!isPublicSocketChannel(context.channel)) return;
      chatLogger.info('Centrifuge tries to resubscribed to channel', { ...context });
      void resubscribe(root, context.channel, root.currentJoinScope && scope);
    });
    centrifuge.on('publication', ({ channel, data }: ServerPublicationContext) => {
      handlePublication(root, { channel, data, isStale: !this.isUsable });
    });
  }

  private handleConnected({ client, transport }: { client: string; transport: string }) {
    if (!this.isUsable) return;
    const { root, scope, startedAt } = this;
    const { recoveryPoints } = this.store;
    this.store.recoveryPoints = [];
    this.wasConnected = true;
    this.store.transport = transport;
    if (!this.isReported) {
      this.isReported = true;
      if (scope) root.chat.joinObserver.socketConnectSucceeded({ startedAt, client, transport });
    }
    chatLogger.info('Centrifuge connected', { client, transport });
    runInAction(() => this.store.setIsSocketConnected(true));
    void syncPublicChannelsPolls(root, 'socket_connected');
    if (recoveryPoints.length) catchUp(root, recoveryPoints);
  }

  /** From here on messages may be missed. Tries that fail change nothing about that, nor do failures on a line that holds. */
  private captureRecoveryPoints() {
    const { root, store } = this;
    if (!this.wasConnected || !store.isLineLost || root.isJoinInFlight || store.recoveryPoints.length) return;
    store.recoveryPoints = getRecoveryPoints(root);
  }

  private reportConnectFailure(details: Record<string, unknown>) {
    if (!this.isLive || this.isReported) return;
    this.isReported = true;
    const { startedAt } = this;
    if (this.scope) this.root.chat.joinObserver.socketConnectFailed({ startedAt, ...details });
  }

  /** A start of the chat makes a new store. */
  private get isCurrent() {
    return this.root.socket === this.store;
  }

  /** Its join, if there is one, is under way. */
  private get isLive() {
    return this.isCurrent && (!this.scope || this.isJoining);
  }

  /** It serves on after its join, until another one begins. */
  private get isUsable() {
    return this.isCurrent && (!this.scope || !this.root.isJoinInFlight || this.isJoining);
  }

  private get isJoining() {
    return this.root.isActiveJoinAttempt(this.scope);
  }
}
