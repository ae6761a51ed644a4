import { Emitter } from './Emitter.ts';
import {
  signalingPath,
  type ChannelState,
  type Notice,
  type RequestName,
  type Requests,
  type ServerMessage,
  type Welcome,
} from './protocol.ts';
import { MediaClientError, type JoinOptions, type MediaErrorCode } from './types.ts';

type SignalingEvents = {
  notice: Notice;
  lost: undefined;
  /** The place in the channel was kept; this is how the channel looks now. */
  restored: ChannelState;
  /** The place in the channel is gone. */
  expired: undefined;
  /** Somebody has ended the call, or this participant's part in it, while the service was out of reach. */
  sentOut: undefined;
};

type Posted = Requests['signal'][0];

interface Pending {
  name: RequestName;
  askedAt: number;
  resolve(result: any): void;
  reject(error: Error): void;
}

/** A changed network closes no socket: it falls silent, and only a request without an answer tells. */
const signOfLifeMs = 3000;
const requestTimeoutMs = 10_000;
/** How long a socket may be silent after the network has changed, and when another person isn't reached any more. */
const patienceMs = { newNetwork: 1000, nobodyReached: 2000 };
/** A loss that is over by then isn't told, unless something that was asked for got lost in it. */
const unnoticedMs = 1000;
/** Nobody misses an answer to these: they are repeated, or of no more use. */
const unmissed = new Set<RequestName>(['alive', 'signal', 'resume', 'leave']);
/** For what came while the page slept: its timers may run before the answers that waited. */
const wakingMs = 500;
const goodbyeTimeoutMs = 700;
/** Waits before the tries to get a lost socket back; the last one repeats. */
const reconnectDelaysMs = [0, 500, 1000, 2000, 4000];
/** Closes a socket without giving up the place in the channel, as a close without a code does. */
const abandonedCode = 4000;

/**
 * The conversation with the signalling service: one socket, which finds its way back after a network failure, also after
 * one that closes nothing.
 */
export class Signaling {
  readonly observer = new Emitter<SignalingEvents>();
  private socket?: WebSocket;
  private session?: string;
  private reconnectTimer?: ReturnType<typeof setTimeout>;
  private lifeTimer?: ReturnType<typeof setInterval>;
  /** Runs while a loss isn't told yet. What is asked for meanwhile fails, and then it is told at once. */
  private lossTimer?: ReturnType<typeof setTimeout>;
  private lastRequestId = 0;
  /** Counts the conversations, so that what an ended one still waits for changes nothing in the next. */
  private turn = 0;
  /** What the service took for its latest answer. */
  private answerMs = 0;
  /** A socket is dead some time before it closes: both ends keep count, to repeat what went into it meanwhile. */
  private heardNotices = 0;
  private lastSignalNumber = 0;
  private readonly unconfirmed = new Set<Posted>();
  private readonly pending = new Map<number, Pending>();

  /** `baseUrl` is the http address that the service's other calls go to. */
  constructor(private readonly baseUrl: string) {}

  async join(options: JoinOptions & { meta: Record<string, unknown> }): Promise<Welcome> {
    this.close();
    await this.open();
    try {
      const welcome = await this.request('join', options);
      this.session = welcome.session;
      this.lifeTimer = setInterval(() => {
        if (!this.isLost) this.request('alive', {}).catch(() => {});
      }, signOfLifeMs);
      return welcome;
    } catch (error) {
      this.close();
      throw error;
    }
  }

  /** Whether the service is being looked for again. What is posted meanwhile waits. */
  get isLost() {
    return this.reconnectTimer !== undefined;
  }

  request<Name extends RequestName>(name: Name, body: Requests[Name][0]): Promise<Requests[Name][1]> {
    const { socket } = this;
    if (!unmissed.has(name)) this.tellLoss();
    if (socket?.readyState !== WebSocket.OPEN) return Promise.reject(new MediaClientError('connection_lost'));

    const id = (this.lastRequestId += 1);
    return new Promise<Requests[Name][1]>((resolve, reject) => {
      let timer = setTimeout(() => {
        timer = setTimeout(() => {
          reject(new MediaClientError('timeout', `${name} got no answer`));
          this.lose(socket);
        }, wakingMs);
      }, requestTimeoutMs);
      const settle =
        <Value>(pass: (value: Value) => void) =>
        (value: Value) => {
          clearTimeout(timer);
          pass(value);
        };
      this.pending.set(id, { name, askedAt: performance.now(), resolve: settle(resolve), reject: settle(reject) });
      socket.send(JSON.stringify({ id, name, body }));
    }).finally(() => this.pending.delete(id));
  }

  /** Something for another person, which waits while the socket is lost. */
  post(message: Omit<Posted, 'number'>) {
    const posted = { ...message, number: (this.lastSignalNumber += 1) };
    this.unconfirmed.add(posted);
    if (this.session && !this.isLost) this.pass(posted);
  }

  /** The network is back, or another one. */
  followNetwork() {
    if (this.isLost) this.reconnect();
    else void this.check(patienceMs.newNetwork, unnoticedMs);
  }

  /** A dead line closes no socket. Done once the socket has answered, or is given up. */
  async check(patience = patienceMs.nobodyReached, tellAfterMs = 0) {
    const { socket } = this;
    if (!this.session || this.isLost || !socket) return;
    // Where answers take their time the line is slow, not dead.
    const timer = setTimeout(() => this.lose(socket, tellAfterMs), Math.max(patience, 2 * this.answerMs));
    await this.request('alive', {}).catch(() => {});
    clearTimeout(timer);
  }

  /** Says goodbye first. A service that can't be reached notices by itself. */
  async leave() {
    const { turn } = this;
    const goodbye = this.request('leave', {}).catch(() => {});
    await Promise.race([goodbye, new Promise((resolve) => setTimeout(resolve, goodbyeTimeoutMs))]);
    if (turn === this.turn) this.close();
  }

  /** Ends the conversation; the service takes it as leaving. */
  close() {
    this.turn += 1;
    clearTimeout(this.reconnectTimer);
    this.reconnectTimer = undefined;
    clearInterval(this.lifeTimer);
    this.endSilence();
    this.session = undefined;
    this.heardNotices = 0;
    this.unconfirmed.clear();
    const { socket } = this;
    this.socket = undefined;
    socket?.close(1000);
    this.rejectPending();
  }

  private pass(posted: Posted) {
    this.request('signal', posted).then(
      () => this.unconfirmed.delete(posted),
      () => {},
    );
  }

  private open(): Promise<void> {
    const socket = new WebSocket(socketAddress(this.baseUrl));
    this.socket = socket;
    socket.addEventListener('message', ({ data }) => {
      // What a lost socket still brings is told again on the next one.
      if (this.socket === socket) this.receive(JSON.parse(String(data)) as ServerMessage);
    });
    return new Promise((resolve, reject) => {
      const fail = () => {
        clearTimeout(timer);
        reject(new MediaClientError('connection_lost', 'The signalling service does not answer'));
        this.lose(socket);
      };
      const timer = setTimeout(fail, requestTimeoutMs);
      socket.addEventListener('close', fail);
      socket.addEventListener('open', () => {
        clearTimeout(timer);
        resolve();
      });
    });
  }

  /** The socket is of no more use, closed or not. */
  private lose(socket: WebSocket, tellAfterMs = 0) {
    if (this.socket !== socket) return;
    if (!this.session || this.isLost) return this.abandon();
    const isMissed = [...this.pending.values()].some(({ name }) => !unmissed.has(name));
    this.lossTimer = setTimeout(() => this.tellLoss(), tellAfterMs);
    this.reconnect();
    if (isMissed || !tellAfterMs) this.tellLoss();
  }

  private tellLoss() {
    if (this.lossTimer === undefined) return;
    this.endSilence();
    this.observer.emit('lost');
  }

  private endSilence() {
    clearTimeout(this.lossTimer);
    this.lossTimer = undefined;
  }

  private abandon() {
    const { socket } = this;
    this.socket = undefined;
    socket?.close(abandonedCode);
    this.rejectPending();
  }

  /** Looks for the service from now on, in place of any earlier try. */
  private reconnect(attempt = 0) {
    const session = this.session!;
    clearTimeout(this.reconnectTimer);
    this.abandon();
    const delay = reconnectDelaysMs[Math.min(attempt, reconnectDelaysMs.length - 1)];
    const timer = setTimeout(async () => {
      try {
        await this.open();
        const state = await this.request('resume', { session, heard: this.heardNotices });
        if (timer !== this.reconnectTimer) return;
        this.reconnectTimer = undefined;
        this.endSilence();
        for (const posted of this.unconfirmed) this.pass(posted);
        this.observer.emit('restored', state);
      } catch (error) {
        if (timer !== this.reconnectTimer) return;
        const outcome = error instanceof MediaClientError && outcomes[error.errorCode];
        if (outcome) {
          this.tellLoss();
          this.close();
          return this.observer.emit(outcome);
        }
        this.reconnect(attempt + 1);
      }
    }, delay);
    this.reconnectTimer = timer;
  }

  private receive(message: ServerMessage) {
    if (!('answerTo' in message)) {
      this.heardNotices += 1;
      return this.observer.emit('notice', message);
    }
    const request = this.pending.get(message.answerTo);
    if (!request) return;
    this.answerMs = performance.now() - request.askedAt;
    if (message.error) return request.reject(new MediaClientError(message.error.code, message.error.message));
    request.resolve(message.result);
  }

  private rejectPending() {
    for (const { reject } of this.pending.values()) reject(new MediaClientError('connection_lost'));
  }
}

/** What it means that the service refuses to give the place in the channel back. */
const outcomes: Partial<Record<MediaErrorCode, 'expired' | 'sentOut'>> = { not_joined: 'expired', sent_out: 'sentOut' };

/** The base address ends in the version of the interface, which the path of the socket holds as well. */
function socketAddress(baseUrl: string) {
  const { protocol, host } = new URL(baseUrl);
  return `${protocol === 'http:' ? 'ws' : 'wss'}://${host}${signalingPath}`;
}
