/*
 * Keeps at most one Centrifuge client at a time, loading its code on demand, and hands out
 * subscriptions on it. connect() loads the library, makes the client, attaches the listeners and
 * waits until the line is up; the subscription methods throw while there is no client. The
 * client's events drive the connected and connecting flags. An end of the connection, whether
 * asked for here or reported by the client, clears the shared state, so that the next connect()
 * starts from scratch.
 */
import type {
  Centrifuge,
  ConnectedContext,
  ConnectingContext,
  DisconnectedContext,
  ErrorContext,
  ServerPublicationContext,
  Subscription,
  SubscriptionOptions,
  TransportEndpoint,
} from 'centrifuge';
import { settings } from '../../settings.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';
import { importWithRetry } from '../Chunks/importWithRetry.ts';
import type { Logger } from '../Telemetry/logger.ts';

export interface ConnectOptions {
  token: string;
  /** Brings a fresh token; when it fails, the client tries again later. */
  getToken: () => Promise<string>;
  /**
   * Goes to the service with the connect command.
   */
  data?: unknown;
  /** Hears what comes on the channels that the service chose for the token. */
  publicationEventsHandler?: (publication: ServerPublicationContext) => void;
  /**
   * Comes for the first attempt and again whenever a lost line is being restored.
   */
  connectingEventsHandler?: (context: ConnectingContext) => void;
  connectedEventsHandler?: (context: ConnectedContext) => void;
  disconnectedEventsHandler?: (context: DisconnectedContext) => void;
  errorEventsHandler?: (context: ErrorContext) => void;
}

/** Tried in this order. */
export const centrifugoTransports: TransportEndpoint[] = [
  { transport: 'websocket', endpoint: endpoint('/connection/websocket').replace(/^http/, 'ws') },
  { transport: 'sse', endpoint: endpoint('/connection/sse') },
];

/** Where a client without a WebSocket sends its commands. */
export const centrifugoEmulationEndpoint = `${settings.realtimeOrigin}/emulation`;

/** The client's code is a chunk of its own: most pages never connect. */
export const loadCentrifuge = () => import('centrifuge');

/** One connection to the realtime service, and its subscriptions. */
export class CentrifugeConnection {
  /** Held from its creation on, so that `disconnect` also ends a connection that is still being made. */
  private centrifuge: Centrifuge | null = null;
  /**
   * Also marks whose attempt is current: connect() compares it with its own promise after the
   * load. It stays set once loaded, until forget(). A failed load stays here too, but the next
   * connect() swallows that failure and loads again.
   */
  private loading: Promise<typeof import('centrifuge')> | null = null;
  private connected = false;
  /**
   * Not true together with connected once an event has been handled. Both are false while the
   * library is still loading, as there is no client yet.
   */
  private connecting = false;

  constructor(
    private readonly logger: Logger,
    readonly instanceName: string,
  ) {}

  get isConnected() {
    return this.connected;
  }

  get isConnecting() {
    return this.connecting;
  }

  /** Resolves once connected; rejects when the connection ends before that. */
  async connect(options: ConnectOptions): Promise<Centrifuge> {
    const { instanceName } = this;
    // Whoever began to load it makes the client.
    if (this.loading) await this.loading.catch(() => undefined);
    // A second caller shares the client that is there, so its own options, token and handlers
    // included, are not used. ready() resolves at once when connected and otherwise waits for the
    // attempt under way.
    if (this.centrifuge) {
      this.logger.info('SPA centrifuge connect. Returning existing client instance', { instanceName });
      await this.centrifuge.ready();
      return this.centrifuge;
    }
    this.logger.info('SPA centrifuge connect intent', { instanceName });
    if (!centrifugoTransports.length || centrifugoTransports.some(({ endpoint }) => !endpoint)) {
      throw new Error('Centrifuge client transport must be provided');
    }
    const loading = importWithRetry(loadCentrifuge);
    // Set before the await, so that a call coming in during the load waits for this one instead of
    // making a second client.
    this.loading = loading;
    const { Centrifuge: Client } = await loading;
    // disconnect() during the load sets the field to null, and a connect() after that puts another
    // promise there. In both cases this attempt is outdated and must not make a client, which
    // nobody could end any more.
    if (this.loading !== loading) throw new Error('The connection was given up before it was made');

    const { token, getToken, data } = options;
    const emulationEndpoint = centrifugoEmulationEndpoint;
    const centrifuge = new Client(centrifugoTransports, { token, getToken, data, emulationEndpoint });
    this.centrifuge = centrifuge;
    this.connecting = true;
    // The listeners go on before connect(), so that the first change of state is heard too.
    this.listen(centrifuge, options);
    centrifuge.connect();
    // Also rejects when disconnect() ends the attempt, although the listeners are gone by then:
    // the promise does not depend on them.
    await centrifuge.ready();
    return centrifuge;
  }

  createSubscription({
    channel,
    subscribe,
    subscriptionOpts,
  }: {
    channel: string;
    subscribe: boolean;
    subscriptionOpts?: Partial<SubscriptionOptions>;
  }): Subscription {
    const { instanceName } = this;
    const scope = { instanceName, channel, subscribe };
    this.logger.info('SPA centrifuge create subscription intent', scope);
    if (!this.centrifuge) this.logger.warn('No centrifuge instance for subscription creation', scope);

    // The library throws when the client already has a subscription to this channel, so callers
    // that may meet an existing one ask getSubscription() first, as PeerChannel does.
    const subscription = this.clientFor('create').newSubscription(channel, { ...subscriptionOpts });
    subscription.on('error', ({ error }) => {
      const message = `Centrifuge: SPA centrifuge subscription error(${instanceName})`;
      this.logger.warn(message, { instanceName, channel, error, case: CASE });
    });
    subscription.on('state', ({ oldState, newState }) => {
      const context = { channel, oldState, newState, instanceName, case: CASE };
      this.logger.info('SPA centrifuge state change', context);
    });
    // Comes after the listeners, so that the step from unsubscribed to subscribing is logged as
    // well. Without the flag the caller has to subscribe on its own.
    if (subscribe) subscription.subscribe();
    this.logger.info('SPA centrifuge subscription created', scope);
    return subscription;
  }

  getSubscription(channel: string): Subscription | null {
    const scope = { instanceName: this.instanceName, channel };
    this.logger.info('SPA centrifuge get subscription intent', scope);
    if (!this.centrifuge) this.logger.warn('No centrifuge instance for getting a subscription', scope);
    return this.clientFor('get').getSubscription(channel);
  }

  removeSubscription(subscription: Subscription) {
    // Read before the removal, which itself unsubscribes and so changes the state.
    const { channel, state } = subscription;
    const scope = { instanceName: this.instanceName, channel, state };
    this.logger.info('SPA centrifuge remove subscription intent', scope);
    this.clientFor('remove').removeSubscription(subscription);
  }

  /** Quietly: no handler hears of it. */
  disconnect() {
    this.logger.info('SPA centrifuge disconnect intent', { instanceName: this.instanceName, case: 'centrifuge' });
    const { centrifuge } = this;
    // forget() empties the field, hence the local copy above. The listeners have to go before the
    // client disconnects, or its 'disconnected' event would reach the caller's handler. Without
    // listeners an old client also can't clear the state of a newer one later on.
    this.forget();
    centrifuge?.removeAllListeners();
    centrifuge?.disconnect();
  }

  private listen(centrifuge: Centrifuge, options: ConnectOptions) {
    const { logger, instanceName } = this;
    const scope = { instanceName, case: CASE };

    centrifuge.on('state', ({ oldState, newState }) => {
      logger.info(`SPA centrifuge state is ${oldState} to ${newState}`, { oldState, newState, ...scope });
    });
    // An error leaves the flags alone: the client may go on trying, and a real change of state
    // arrives as an event of its own.
    centrifuge.on('error', (context) => {
      options.errorEventsHandler?.(context);
      const { error, transport } = context;
      const message = `Centrifuge: SPA centrifuge connection error happened${instanceName}`;
      logger.warn(message, { error: serializeApiError(error.message), transport, ...scope });
    });
    centrifuge.on('connecting', (context) => {
      options.connectingEventsHandler?.(context);
      logger.info('SPA centrifuge connecting', { code: context.code, reason: context.reason, ...scope });
      this.connecting = true;
      this.connected = false;
    });
    centrifuge.on('connected', (context) => {
      options.connectedEventsHandler?.(context);
      this.connected = true;
      this.connecting = false;
      logger.info('SPA centrifuge connected', { client: context.client, transport: context.transport, ...scope });
    });
    // The client reports this when it won't reconnect by itself; a line that is merely lost goes
    // back to 'connecting'. The client is therefore dropped, and its subscriptions with it.
    centrifuge.on('disconnected', (context) => {
      options.disconnectedEventsHandler?.(context);
      centrifuge.removeAllListeners();
      this.forget();
      logger.info('SPA centrifuge was disconnected', { code: context.code, reason: context.reason, ...scope });
    });
    // Hears the server-side subscriptions; those made with createSubscription() have their own
    // listeners.
    if (options.publicationEventsHandler) centrifuge.on('publication', options.publicationEventsHandler);
  }

  /**
   * The operation only shapes the message: for the instance 'room' and 'create' it begins with
   * "SPA room-create subscription error".
   */
  private clientFor(operation: 'create' | 'get' | 'remove'): Centrifuge {
    if (this.centrifuge) return this.centrifuge;
    const subject = `SPA ${this.instanceName}-${operation} subscription error`;
    throw new Error(`${subject}. Create a Centrifuge connection first`);
  }

  /**
   * Emptying loading is what makes a connect() that still waits for the library give up.
   */
  private forget() {
    this.centrifuge = null;
    this.loading = null;
    this.connected = false;
    this.connecting = false;
  }
}

const CASE = 'centrifuge-event';

/**
 * Runs while the module loads, so the origin has to be in the settings before the first import.
 * For the WebSocket the leading http of the result is replaced by ws, which also turns https into
 * wss.
 */
function endpoint(path: string) {
  return `${settings.realtimeOrigin}${path}?cf_protocol_version=v1`;
}
