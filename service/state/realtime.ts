import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import { parseJsonObject } from '#shared/records.ts';
import { isExpired, readJwt, signJwt } from './jwt.ts';

export interface ConnectionGrant {
  /** Who connects. Presence and join events show it; a waiting participant's is a whole record as JSON text. */
  user: string;
  /** Shown with `user` in presence and join events. */
  info?: unknown;
  /** Channels that the server subscribes for the connection. */
  channels?: string[];
  lifetimeSeconds?: number;
}

/** A reason to close a connection. From 3500 on the client does not come back by itself. */
const Ending = {
  Shutdown: { code: 3001, reason: 'shutdown' },
  Expired: { code: 3005, reason: 'connection expired' },
  Lost: { code: 3012, reason: 'no pong' },
  InvalidToken: { code: 3500, reason: 'invalid token' },
  BadRequest: { code: 3501, reason: 'bad request' },
} as const;

const Failure = {
  PermissionDenied: { code: 103, message: 'permission denied' },
  MethodNotFound: { code: 104, message: 'method not found' },
  AlreadySubscribed: { code: 105, message: 'already subscribed' },
  BadRequest: { code: 107, message: 'bad request' },
  TokenExpired: { code: 109, message: 'token expired' },
} as const;
type Failure = (typeof Failure)[keyof typeof Failure];

/** Clients take the line for dead ten seconds after a ping that did not come. */
const pingSeconds = 12;
const pongSeconds = 8;
/** How long an expired connection may still bring a fresh token. */
const expiryGraceSeconds = 25;
/** Who is away for longer joins their call anew. */
const keptSeconds = 60;

/** The realtime channels, in Centrifugo's JSON protocol. */
export class Realtime {
  private readonly subscribedListeners: ((channel: string, user: string) => void)[] = [];
  private readonly connections = new Set<Connection>();
  /** Channels that a user may subscribe to and publish on without a token of their own. */
  private readonly openChannels = new Map<string, Set<string>>();
  private readonly streams = new Map<string, Stream>();
  /** A position in a stream means nothing to another run of the service. */
  private readonly epoch = randomUUID();

  /** Called with a channel and the user who has just come onto it, once they can hear what it says. */
  onSubscribed(listener: (channel: string, user: string) => void) {
    this.subscribedListeners.push(listener);
  }

  connectionToken({ user, info, channels = [], lifetimeSeconds = 3600 }: ConnectionGrant): string {
    return signJwt({ type: 'realtime', sub: user, info, channels }, lifetimeSeconds);
  }

  subscriptionToken(user: string, channel: string, lifetimeSeconds = 3600): string {
    return signJwt({ type: 'subscription', sub: user, channel }, lifetimeSeconds);
  }

  /** Lets these users talk to each other on a channel that only they know. */
  openChannel(channel: string, users: string[]) {
    this.openChannels.set(channel, new Set(users));
  }

  closeChannel(channel: string) {
    this.openChannels.delete(channel);
    for (const connection of this.connections) connection.unsubscribe(channel);
  }

  publish(channel: string, data: unknown, info?: ClientInfo) {
    for (const connection of this.connections) connection.push(channel, { pub: { data, info } });
  }

  /** Whoever has lost the line for a moment hears it when they are back. */
  publishReliably(channel: string, data: unknown) {
    const stream = this.streamOf(channel);
    stream.offset += 1;
    const pub = { data, offset: stream.offset };
    stream.latest.push(pub);
    setTimeout(() => stream.latest.shift(), keptSeconds * 1000).unref();
    for (const connection of this.connections) connection.push(channel, { pub });
  }

  /** Adds a channel to what a user's living connections receive; `isFor` chooses among them by their grant's `info`. */
  subscribe(user: string, channel: string, isFor = (_info: unknown) => true) {
    for (const connection of this.of(user)) {
      if (isFor(connection.info.conn_info)) connection.subscribeFromServer(channel);
    }
  }

  unsubscribe(user: string, channel: string) {
    for (const connection of this.of(user)) connection.unsubscribe(channel);
  }

  /** Ends a user's connections for good, or with a code below 3500 until the client comes back by itself. */
  disconnect(user: string, { code, reason } = { code: 3503, reason: 'force disconnect' }) {
    for (const connection of this.of(user)) connection.end({ code, reason });
  }

  /** Breaks connections as a failing network does; without a user all of them. */
  lose(user?: string) {
    for (const connection of user === undefined ? [...this.connections] : this.of(user)) connection.lose();
  }

  /** Everybody who is subscribed to the channel, by connection. */
  presence(channel: string): Record<string, ClientInfo> {
    const present = [...this.connections].filter((connection) => connection.has(channel));
    return Object.fromEntries(present.map(({ info }) => [info.client, info]));
  }

  accept(socket: WebSocket) {
    const connection = new Connection(socket, this);
    socket.on('message', (data) => connection.receive(String(data)));
    socket.on('close', () => {
      this.connections.delete(connection);
      connection.close();
    });
  }

  close() {
    for (const connection of this.connections) connection.end(Ending.Shutdown);
  }

  /** For connections only. */
  admit(connection: Connection) {
    this.connections.add(connection);
  }

  /** For connections only. */
  announce(channel: string, change: 'join' | 'leave', info: ClientInfo) {
    // After the answer to the connection, which the client awaits before it listens.
    if (change === 'join') {
      setImmediate(() => this.subscribedListeners.forEach((listener) => listener(channel, info.user)));
    }
    for (const connection of this.connections) {
      if (connection.hearsJoins(channel)) connection.push(channel, { [change]: { info } });
    }
  }

  /** For connections only: where the channel stands, and what was said there since the client lost it. */
  catchUp(channel: string, lost?: Position) {
    const { offset, latest } = this.streamOf(channel);
    const position = { recoverable: true, epoch: this.epoch, offset };
    const firstMissed = latest.length - (offset - (lost?.offset ?? 0));
    if (lost?.epoch !== this.epoch || firstMissed < 0) return position;
    return { ...position, recovered: true, publications: latest.slice(firstMissed) };
  }

  isOpenFor(user: string, channel: string) {
    return this.openChannels.get(channel)?.has(user) ?? false;
  }

  private streamOf(channel: string): Stream {
    const known = this.streams.get(channel);
    if (known) return known;
    const fresh = { offset: 0, latest: [] };
    this.streams.set(channel, fresh);
    return fresh;
  }

  private of(user: string) {
    return [...this.connections].filter((connection) => connection.info.user === user);
  }
}

export interface ClientInfo {
  client: string;
  user: string;
  conn_info?: unknown;
}

/** What is said reliably on a channel, in numbered publications. */
interface Stream {
  /** The last one's number. */
  offset: number;
  latest: { data: unknown; offset: number }[];
}

interface Position {
  epoch?: string;
  offset?: number;
}

interface Command {
  id?: number;
  connect?: { token?: string; subs?: Record<string, Position> };
  subscribe?: { channel: string; token?: string; join_leave?: boolean };
  unsubscribe?: { channel: string };
  publish?: { channel: string; data: unknown };
  presence?: { channel: string };
  presence_stats?: { channel: string };
  refresh?: { token: string };
  sub_refresh?: { channel: string; token: string };
  ping?: object;
}

class Refused extends Error {
  constructor(readonly failure: Failure) {
    super(failure.message);
  }
}

class Connection {
  info: ClientInfo = { client: randomUUID(), user: '' };
  private readonly channels = new Map<string, { hearsJoins: boolean }>();
  private isConnected = false;
  private expiryTimer?: NodeJS.Timeout;
  private pingTimer?: NodeJS.Timeout;
  private pongTimer?: NodeJS.Timeout;

  constructor(
    private readonly socket: WebSocket,
    private readonly realtime: Realtime,
  ) {}

  /** One frame holds one or more commands, a line each; an empty command answers a ping. */
  receive(frame: string) {
    for (const line of frame.split('\n').filter(Boolean)) {
      const command = parseJsonObject<Command>(line);
      if (!command) return this.end(Ending.BadRequest);
      if (command.id === undefined) {
        clearTimeout(this.pongTimer);
        continue;
      }
      if (!this.isConnected && !command.connect) return this.end(Ending.BadRequest);
      try {
        const result = this.answer(command);
        if (result) this.send({ id: command.id, ...result });
      } catch (error) {
        if (error instanceof Refused) {
          this.send({ id: command.id, error: error.failure });
          continue;
        }
        console.error('Realtime', error);
        return this.end(Ending.BadRequest);
      }
    }
  }

  has = (channel: string) => this.channels.has(channel);
  hearsJoins = (channel: string) => this.channels.get(channel)?.hearsJoins ?? false;

  push(channel: string, event: object) {
    if (this.has(channel)) this.send({ push: { channel, ...event } });
  }

  subscribeFromServer(channel: string) {
    if (this.has(channel)) return;
    this.join(channel, false);
    this.send({ push: { channel, subscribe: {} } });
  }

  unsubscribe(channel: string) {
    if (!this.has(channel)) return;
    this.send({ push: { channel, unsubscribe: { code: 2000, reason: 'server unsubscribe' } } });
    this.leave(channel);
  }

  end({ code, reason }: { code: number; reason: string }) {
    this.socket.close(code, reason);
  }

  lose() {
    this.socket.terminate();
  }

  close() {
    for (const timer of [this.expiryTimer, this.pongTimer]) clearTimeout(timer);
    clearInterval(this.pingTimer);
    for (const channel of this.channels.keys()) this.leave(channel);
  }

  private answer(command: Command): object | undefined {
    if (command.connect) return this.connect(command.connect);
    if (command.subscribe) return this.subscribe(command.subscribe);
    if (command.publish) return this.publish(command.publish);
    if (command.refresh) return { refresh: this.renew(command.refresh.token) };
    if (command.ping) return { ping: {} };
    if (command.unsubscribe) {
      this.leave(command.unsubscribe.channel);
      return { unsubscribe: {} };
    }
    if (command.presence) return { presence: { presence: this.presence(command.presence.channel) } };
    if (command.presence_stats) {
      const present = Object.values(this.presence(command.presence_stats.channel));
      const users = new Set(present.map(({ user }) => user));
      return { presence_stats: { num_clients: present.length, num_users: users.size } };
    }
    if (command.sub_refresh) {
      this.checkSubscriptionToken(command.sub_refresh.channel, command.sub_refresh.token);
      return { sub_refresh: {} };
    }
    throw new Refused(Failure.MethodNotFound);
  }

  private connect({ token, subs: lost }: NonNullable<Command['connect']>) {
    if (this.isConnected) throw new Refused(Failure.BadRequest);
    const claims = readJwt(token, 'realtime');
    if (!claims) return void this.end(Ending.InvalidToken);
    const life = this.renew(token);

    this.info = { client: this.info.client, user: claims.sub, conn_info: claims.info };
    this.isConnected = true;
    this.realtime.admit(this);
    const channels = claims.channels as string[];
    for (const channel of channels) this.join(channel, false);

    this.pingTimer = setInterval(() => this.ping(), pingSeconds * 1000);
    const subs = Object.fromEntries(
      channels.map((channel) => [channel, this.realtime.catchUp(channel, lost?.[channel])]),
    );
    return { connect: { ...life, subs, ping: pingSeconds, pong: true } };
  }

  /** Takes a connection token's end of life as this connection's own. */
  private renew(token: string | undefined) {
    const claims = readJwt(token, 'realtime');
    if (!claims || (this.isConnected && claims.sub !== this.info.user)) throw new Refused(Failure.PermissionDenied);
    if (isExpired(claims)) throw new Refused(Failure.TokenExpired);

    const ttl = Math.ceil(claims.exp - Date.now() / 1000);
    clearTimeout(this.expiryTimer);
    this.expiryTimer = setTimeout(() => this.end(Ending.Expired), (ttl + expiryGraceSeconds) * 1000);
    return { client: this.info.client, version: 'local', expires: true, ttl };
  }

  private subscribe({ channel, token, join_leave }: { channel: string; token?: string; join_leave?: boolean }) {
    if (this.has(channel)) throw new Refused(Failure.AlreadySubscribed);
    if (token) this.checkSubscriptionToken(channel, token);
    else if (!this.realtime.isOpenFor(this.info.user, channel)) throw new Refused(Failure.PermissionDenied);
    this.join(channel, Boolean(join_leave));
    return { subscribe: {} };
  }

  private checkSubscriptionToken(channel: string, token: string) {
    const claims = readJwt(token, 'subscription');
    if (claims?.channel !== channel || claims.sub !== this.info.user) throw new Refused(Failure.PermissionDenied);
    if (isExpired(claims)) throw new Refused(Failure.TokenExpired);
  }

  private publish({ channel, data }: { channel: string; data: unknown }) {
    if (!this.realtime.isOpenFor(this.info.user, channel)) throw new Refused(Failure.PermissionDenied);
    this.realtime.publish(channel, data, this.info);
    return { publish: {} };
  }

  private presence(channel: string) {
    if (!this.has(channel)) throw new Refused(Failure.PermissionDenied);
    return this.realtime.presence(channel);
  }

  private join(channel: string, hearsJoins: boolean) {
    this.realtime.announce(channel, 'join', this.info);
    this.channels.set(channel, { hearsJoins });
  }

  private leave(channel: string) {
    if (this.channels.delete(channel)) this.realtime.announce(channel, 'leave', this.info);
  }

  private ping() {
    this.send({});
    this.pongTimer = setTimeout(() => this.end(Ending.Lost), pongSeconds * 1000);
  }

  private send(message: object) {
    this.socket.send(JSON.stringify(message));
  }
}
