/*
 * Drives the real media signaling through in-memory sockets and a simulated clock. A page is both
 * the socket that signaling writes to and the browser behind it: an emitted message goes in, and
 * answers and notices come back through `send` into one list. All of this happens synchronously,
 * so a test can compare results right after asking. A call is set up anew per test, and its
 * members share the channel `room`.
 */
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { signalingPath, type Requests, type RequestName } from '#media-client/protocol.ts';
import { createMediaSignaling, type Admission } from './signaling.ts';

// The clock has to be replaced before a socket is accepted, because accepting starts the heartbeat
// interval. With a real interval, advancing the clock would not move it.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** The page's end of a socket, without a network between. */
class Page extends EventEmitter {
  /**
   * Answers and notices arrive mixed, in the order sent. An answer carries `answerTo`, a notice
   * carries `type`.
   */
  readonly received: any[] = [];
  /** Its network is there. */
  isReached = true;
  private lastId = 0;

  /**
   * Fields are initialised right after `super()`, so `received` exists by the time signaling
   * registers its listeners on this object.
   */
  constructor(accept: (socket: WebSocket) => void) {
    super();
    accept(this as unknown as WebSocket);
  }

  /**
   * Returns the error code as a string if the request was refused, otherwise the result, which is
   * undefined for requests that give none. The answer must already be there when `emit` returns. A
   * message that gets no answer makes the destructuring throw.
   */
  ask<Name extends RequestName>(name: Name, body: Requests[Name][0]) {
    const id = (this.lastId += 1);
    this.emit('message', JSON.stringify({ id, name, body }));
    const { result, error } = this.received.find(({ answerTo }) => answerTo === id);
    return error?.code ?? result;
  }

  /**
   * The pong comes back within the ping call. Signaling counts the ping before sending it, so the
   * count returns to 0 and not to 1.
   */
  ping = () => this.isReached && this.emit('pong');
  send = (text: string) => this.received.push(JSON.parse(text));
  close = (code: number) => this.emit('close', code);
  /**
   * 1006 stands for a connection that ended without a close frame. Signaling treats it as a broken
   * network and holds the place for a while.
   */
  terminate = () => this.emit('close', 1006);
  get notices() {
    return this.received.flatMap(({ type }) => type ?? []);
  }
}

function openCall() {
  const media = createMediaSignaling();
  const accept = media.sockets![signalingPath] as (socket: WebSocket) => void;
  const enter = (participantId: string, fields: Partial<Admission> = {}) => {
    const page = new Page(accept);
    const token = media.createJoinToken({
      participantId,
      channelId: 'room',
      role: 'host',
      producePermissions: ['microphone'],
      isModerator: false,
      ...fields,
    });
    // A refused join gives a string here, which leaves `session` undefined instead of failing at
    // this line.
    const { session } = page.ask('join', { token, appData: {} }) as { session: string };
    return Object.assign(page, { session });
  };
  const peers = () =>
    media
      .channel('room')
      .state()
      .peers.map(({ id }) => id);
  return { media, accept, enter, peers };
}

type Published = Requests['publish'][0];
const microphone: Published = { kind: 'audio', label: 'microphone', paused: false, layers: [] };
const camera: Published = { kind: 'video', label: 'camera', paused: false, layers: [] };

test('only what is permitted is published, and only a moderator permits', () => {
  const { enter } = openCall();
  const [guest, moderator] = [enter('guest'), enter('moderator', { isModerator: true })];
  const permission = { peerId: 'guest', label: 'camera', isAllowed: true } as const;

  // The default admission permits the microphone only. The same request succeeds below, once the
  // moderator has allowed the camera.
  expect(guest.ask('publish', camera)).toBe('not_permitted');
  expect(guest.ask('setPermission', permission)).toBe('not_permitted');
  moderator.ask('setPermission', permission);
  expect(guest.ask('publish', camera)).toHaveProperty('producerId');
});

test('who a participant is comes with the token, whatever the own record says', () => {
  const { media, accept } = openCall();
  const token = media.createJoinToken({
    participantId: 'eve',
    channelId: 'room',
    role: 'host',
    producePermissions: [],
    isModerator: false,
    marks: { roleInRoom: 'role_room_guest' },
  });
  const claimed = {
    name: 'Eve',
    userId: 'olga',
    roleInRoom: 'role_room_owner',
    isScreensharingPeer: true,
    isBroadcaster: true,
  };
  const eve = new Page(accept);
  // A name that is no string is refused before a member is created, so the same token can still be
  // used for the proper join on the next line.
  expect(eve.ask('join', { token, appData: { name: { a: 1 } } })).toBe('refused');
  eve.ask('join', { token, appData: claimed });
  eve.ask('updateAppData', { appData: claimed });
  const [state] = media.channel('room').state().peers;
  expect(JSON.parse(JSON.stringify(state!.appData))).toEqual({ name: 'Eve', roleInRoom: 'role_room_guest' });
});

test('nobody gives themselves another role, or a track another label', () => {
  const { media, enter } = openCall();
  const guest = enter('guest');
  const member = media.channel('room').find('guest');
  // This is the service's own way to change a role. The request below goes through `takeAppData`,
  // which may change the name but must keep the role.
  member.updateAppData({ roleInRoom: 'role_room_speaker' });
  guest.ask('updateAppData', { appData: { name: 'Eve', roleInRoom: 'role_room_owner' } });
  const { producerId } = guest.ask('publish', microphone) as { producerId: string };
  // The spread also sends the camera's kind and label. The handler passes on only `paused` and
  // `layers`, so the track stays a microphone and is merely paused.
  guest.ask('changeProducer', { producerId, ...camera, paused: true });

  expect(member.state()).toMatchObject({
    appData: { name: 'Eve', roleInRoom: 'role_room_speaker' },
    producers: [{ ...microphone, paused: true }],
  });
});

test('a track is steered by whoever receives it, and only by them', () => {
  const { enter } = openCall();
  const [anna, boris, eve] = [enter('anna'), enter('boris'), enter('eve')];
  const { producerId } = anna.ask('publish', microphone) as { producerId: string };
  const subscription = { consumerId: 'c', producerId, isMuted: true };

  expect(anna.ask('subscribe', subscription), 'nobody hears themselves').toBe('not_found');
  expect(boris.ask('subscribe', subscription)).toBeUndefined();
  expect(eve.ask('changeConsumer', { consumerId: 'c', isMuted: false })).toBe('not_found');
  // Its answer is not looked at. Had it removed the consumer of boris, the last two notices to
  // anna would differ.
  eve.ask('unsubscribe', { consumerId: 'c' });
  boris.ask('changeConsumer', { consumerId: 'c', isMuted: false });
  expect(anna.notices.slice(-2)).toEqual(['consumer-added', 'consumer-changed']);
});

// The grace period is 10,000 ms, so the waits of 9,000 and 11,000 lie on either side of it. Code
// 1001 counts as a goodbye and skips the grace period.
test.each([
  ['a closed page gives its place up at once', 1001, 0, false, []],
  ['a broken network keeps it for a while', 1006, 9_000, true, ['app-data']],
  ['but not for ever, and tells what was missed until then', 1006, 11_000, false, ['app-data']],
])('%s', (_, code, waitMs, isKept, told) => {
  const { accept, enter, peers } = openCall();
  const [anna, boris] = [enter('anna'), enter('boris')];
  boris.close(code);
  // Happens while boris is away, so it is the one notice he can have missed.
  anna.ask('updateAppData', { appData: { name: 'Anna B.' } });
  vi.advanceTimersByTime(waitMs);
  expect(peers()).toEqual(isKept ? ['anna', 'boris'] : ['anna']);

  const returned = new Page(accept);
  const state = returned.ask('resume', { session: boris.session, heard: 0 });
  // The channel state is an object, an error code is a string.
  expect(typeof state).toBe(isKept ? 'object' : 'string');
  expect(returned.notices).toEqual(told);
});

test('a line that falls silent without closing loses its place within half a minute', () => {
  const { enter, peers } = openCall();
  enter('anna');
  const boris = enter('boris');
  vi.advanceTimersByTime(60_000);
  expect(peers()).toEqual(['anna', 'boris']);
  boris.isReached = false;
  // Pings go out every 4 seconds. Two stay unanswered, after 4 and 8 seconds, the socket is
  // terminated at 12, and 10 seconds of grace end at 22, inside the 30 allowed.
  vi.advanceTimersByTime(30_000);
  expect(peers()).toEqual(['anna']);
});

test('the same participant in a second page replaces the first', () => {
  const { enter, peers } = openCall();
  const first = enter('anna');
  enter('anna');
  expect(first.notices).toEqual(['disconnected']);
  expect(first.ask('updateAppData', { appData: {} }), 'who is out has no say').toBe('not_joined');
  // The close of the replaced page arrives late and must not take away the place that the second
  // page now holds.
  first.close(1001);
  expect(peers()).toEqual(['anna']);
});

test('a signal for an earlier visit does not reach the next one, and a repeated one arrives once', () => {
  const { media, enter } = openCall();
  const boris = enter('boris');
  const signalAnna = (visit: string, number: number) =>
    boris.ask('signal', { to: 'anna', visit, number, signal: { type: 'key-frame', consumerId: 'c' } });
  const visitOf = (id: string) => media.channel('room').find(id).visit;

  const first = enter('anna');
  const firstVisit = visitOf('anna');
  first.close(1001);
  const second = enter('anna');
  // This signal is dropped for its outdated visit, yet its number is used up. The next one
  // therefore needs 2, and the repeated 2 is dropped as not higher than the last.
  signalAnna(firstVisit, 1);
  expect(second.notices).toEqual([]);
  signalAnna(visitOf('anna'), 2);
  signalAnna(visitOf('anna'), 2);
  expect(second.notices).toEqual(['signal']);
});

test('what makes no sense ends the conversation, not the service', () => {
  const { accept } = openCall();
  // In turn: text that fails to parse, a name that exists only on the prototype of the handler
  // table, a known name without a body, and valid JSON that is no object.
  for (const text of ['no json', '{"id":1,"name":"constructor","body":{}}', '{"id":1,"name":"join"}', 'null']) {
    const page = new Page(accept);
    const closed = vi.fn();
    page.on('close', closed);
    // Emitted directly, since `ask` would look for an answer that never comes.
    page.emit('message', text);
    expect(closed, text).toHaveBeenCalledWith(1008);
  }
});
