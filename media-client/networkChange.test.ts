/*
 * Runs the client against the signalling service in one process, on fake time, and checks what it
 * does when its network changes, breaks or slows down. Socket holds both ends of a connection and
 * carries messages as timers, governed by the shared `line`. Each test enters a call, alters
 * `line` or fires a browser event, moves the clock on and compares `happened`, which collects
 * client events, path restarts and reported errors in order.
 */
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { createMediaSignaling, type Admission } from '../service/media/signaling.ts';
import { createMediaClient } from './createMediaClient.ts';
import { signalingPath } from './protocol.ts';
import type { MediaClient } from './types.ts';

/** The way to the service. What was opened on an earlier network gets nothing through any more, and is not closed. */
const line = { network: 0, isThere: true, delayMs: 50 };
/**
 * Set by enterCall before the client joins, because a Socket hands its service end over here when
 * it opens.
 */
let accept: (socket: WebSocket) => void;

class Socket extends EventTarget {
  static OPEN = 1;
  readyState = 0;
  /**
   * Kept from the moment of opening, so raising `line.network` cuts this socket off while its
   * readyState stays open and no close event comes.
   */
  private readonly network = line.network;
  private readonly service = Object.assign(new EventEmitter(), {
    send: (data: string) => this.pass(() => this.dispatchEvent(Object.assign(new Event('message'), { data }))),
    ping: () => this.pass(() => this.service.emit('pong')),
    close: () => {},
    terminate: () => {},
  });

  constructor() {
    super();
    this.pass(() => {
      accept(this.service as unknown as WebSocket);
      this.readyState = Socket.OPEN;
      this.dispatchEvent(new Event('open'));
    });
  }

  send = (text: string) => this.pass(() => this.service.emit('message', text));
  close = (code = 1005) => this.pass(() => this.service.emit('close', code));

  /**
   * Whether the line carries something is decided on arrival, so a network change also loses what
   * is under way. The delay is the one at sending: with 50 ms, opening, a request and its answer
   * take 150 ms together.
   */
  private pass(arrive: () => void) {
    setTimeout(() => line.isThere && this.network === line.network && arrive(), line.delayMs);
  }
}

let happened: string[] = [];
let connections: Connection[];
let tellOnline: () => void;

class Connection extends EventTarget {
  connectionState = 'new';
  getTransceivers = () => [];
  restartIce = () => happened.push('paths looked for');
  close = () => {};
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(line, { network: 0, isThere: true, delayMs: 50 });
  connections = [];
  vi.stubGlobal('reportError', (error: unknown) => happened.push(String(error)));
  vi.stubGlobal('WebSocket', Socket);
  // Called with `new`, which an arrow function doesn't allow; the object returned takes the place
  // of the new one.
  vi.stubGlobal('RTCPeerConnection', function () {
    connections.push(new Connection());
    return connections.at(-1);
  });
  vi.stubGlobal('navigator', { mediaDevices: new EventTarget() });
  vi.stubGlobal('addEventListener', (name: string, listener: () => void) => {
    if (name === 'online') tellOnline = listener;
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const admit = (participantId: string): Admission => ({
  participantId,
  channelId: 'room',
  role: 'host',
  producePermissions: [],
  isModerator: false,
});

/** Anna is in a call with Boris, and leads their connection. */
async function enterCall() {
  const media = createMediaSignaling();
  accept = media.sockets![signalingPath] as typeof accept;
  const channel = media.channel('room');
  channel.join(admit('boris'), {});
  const client = createMediaClient({ signalingServerUrl: 'http://localhost/v1' });
  const joined = client.join({
    token: media.createJoinToken(admit('anna')),
    appData: {},
  });
  await vi.advanceTimersByTimeAsync(1000);
  await joined;
  channel.find('anna').tell({ type: 'signal', from: 'boris', signal: { type: 'key-frame', consumerId: 'c' } });
  await vi.advanceTimersByTimeAsync(1000);

  happened = [];
  client.observer.on('connection-lost', () => happened.push('lost'));
  client.observer.on('connection-restored', () => happened.push('restored'));
  client.observer.on('channel-rejoin-required', () => happened.push('place lost'));
  return client;
}

const changeNetwork = () => {
  // Raised before the event: a socket opened in answer to it must already belong to the new
  // network.
  line.network += 1;
  tellOnline();
};
const breakPath = () => {
  connections[0]!.connectionState = 'disconnected';
  connections[0]!.dispatchEvent(new Event('connectionstatechange'));
};

test.each([
  ['another network', changeNetwork, 1.5, ['paths looked for', 'restored']],
  [
    'another network, while something is asked for',
    (client: MediaClient) => {
      changeNetwork();
      client.updateAppData({}).catch(() => {});
    },
    1.5,
    ['lost', 'paths looked for', 'restored'],
  ],
  [
    'another network that leads nowhere yet',
    () => {
      line.isThere = false;
      changeNetwork();
    },
    2.5,
    ['paths looked for', 'lost'],
  ],
  ['a second network beside the one in use', () => tellOnline(), 1.5, ['paths looked for']],
  ['a broken path to somebody', breakPath, 0.5, ['paths looked for']],
  [
    'a line that falls silent',
    () => {
      // No online event is fired here; the broken path is the only one the client gets.
      line.network += 1;
      breakPath();
    },
    2.5,
    ['lost', 'paths looked for', 'restored'],
  ],
  [
    'a line that has just become too slow to be told from a dead one',
    () => {
      // An answer now takes 3 seconds, and a new socket needs 4.5 until its first one, which fits
      // into the 10 seconds given.
      line.delayMs = 1500;
      breakPath();
    },
    10,
    ['lost', 'paths looked for', 'restored'],
  ],
])('%s', async (_, change, seconds, expected) => {
  change(await enterCall());
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  expect(happened).toEqual(expected);
});

test('a network that is back is used at once, whatever was tried last', async () => {
  await enterCall();
  // The network number stays and no event is fired, so the loss has to show from silence alone.
  line.isThere = false;
  await vi.advanceTimersByTimeAsync(15_000);
  expect(happened).toEqual(['lost']);
  line.isThere = true;
  changeNetwork();
  // Twice the 150 ms that a new socket needs for its first answer, which leaves no room for a long
  // pause before the next try.
  await vi.advanceTimersByTimeAsync(300);
  expect(happened).toEqual(['lost', 'restored']);
});

test('a slow line is not given up', async () => {
  await enterCall();
  // Answers take 2.4 seconds from here on, and the client has 10 seconds of that before the path
  // breaks.
  line.delayMs = 1200;
  await vi.advanceTimersByTimeAsync(10_000);
  breakPath();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(happened).toEqual(['paths looked for']);
});
