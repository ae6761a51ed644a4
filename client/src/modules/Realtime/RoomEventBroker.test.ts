/*
 * Runs the room event broker against a test service started in this process, over real WebSockets,
 * and watches what it posts to the event bus and logs as warnings. The socket class and the
 * service's origin are put in place before the broker is imported. One broker serves nearly all
 * tests and is stopped after each; the test of silence makes its own, with a mocked connection and
 * fake timers.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestService } from '../../../../service/testService.ts';
import { settings } from '../../settings.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { logger } from '../Telemetry/logger.ts';
import { RoomEvent } from './roomEvents.ts';

const service = await startTestService();
afterAll(() => service.close());
const { realtime } = service.hosted;

/**
 * Keeps each socket that is opened, so that a test can cut the latest one.
 */
const sockets: WebSocket[] = [];
vi.stubGlobal(
  'WebSocket',
  class extends WebSocket {
    constructor(...options: ConstructorParameters<typeof WebSocket>) {
      super(...options);
      sockets.push(this);
    }
  },
);
// CentrifugeConnection builds its endpoints while it loads, so the origin must be set before the
// import below, which is dynamic for this reason.
Object.assign(settings, { realtimeOrigin: service.origin });
const { RoomEventBroker } = await import('./RoomEventBroker.ts');

const broker = new RoomEventBroker(undefined as never, undefined as never);
const posted = vi.spyOn(eventBus, 'post');
const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
beforeEach(() => {
  // Clears the recorded calls but keeps the spies, so counts start from zero in each test.
  vi.clearAllMocks();
  vi.spyOn(logger, 'info').mockImplementation(() => {});
});
// A connection left open would post into the next test, and fake timers would stall its waiting.
afterEach(() => {
  broker.stop();
  vi.useRealTimers();
});

const grant = (lifetimeSeconds?: number) =>
  realtime.connectionToken({ user: 'ann', channels: ['room:1'], lifetimeSeconds });
const getToken = async () => grant();
/**
 * Asks the service rather than the client, so it also shows connections that the broker has lost
 * sight of.
 */
const connections = () => Object.keys(realtime.presence('room:1')).length;

test('only events of rooms reach the bus, with their payload as it came', async () => {
  await broker.start(grant(), getToken);
  expect(posted.mock.calls).toEqual([[RoomEvent.RoomCentrifugeConnected, {}]]);

  const payload = { callId: 'call', restrictions: { kickOutTimeSec: 60 }, ofNewerClients: [1] };
  // The event that may pass goes last: once it has arrived, the three before it have had their
  // turn and were dropped. undefined stands for a message without a name.
  for (const event of ['change_app_state', 'nonsense', undefined, 'restrictionsUpdated']) {
    service.hosted.postToRoom('1', event as string, payload);
  }
  await vi.waitFor(() => expect(posted.mock.calls.slice(1)).toEqual([['restrictionsUpdated', payload]]));
});

const odd = { a: 1 };
/**
 * A valid pin, from which the table derives a broken one by changing a single field.
 */
const pin = { targetId: 'a', type: 'participant', meta: { slotId: 'a', slotViewType: 'big' } };

// Each row holds a title, the event, the payload as sent and the payload expected on the bus. null
// as the last one means that nothing is posted. The long description, for example, goes in with
// 100000 characters and comes out with 2000.
test.each<[string, string, unknown, unknown]>([
  [
    'fields of another type are absent',
    'roomUpdated',
    { room: { name: odd, alias: 5, parentRoomId: [], isPublic: true } },
    { room: { isPublic: true } },
  ],
  [
    'a plan grants what it names',
    'planUpdated',
    { newPlan: { alias: 'x', features: 1 } },
    { newPlan: expect.objectContaining({ alias: 'x', features: {}, restrictions: {} }) },
  ],
  [
    'texts on the screen are cut, records without an id left out',
    'announcementsUpdated',
    { activeAnnouncements: [null, { id: 'a', title: odd, description: 'x'.repeat(1e5) }, { title: 'b' }] },
    { activeAnnouncements: [{ id: 'a', type: 'promo_button', auditory: 'all', description: 'x'.repeat(2000) }] },
  ],
  [
    'a pin of an unknown view is left out',
    'pinsUpdatedInCall',
    { pins: [pin, { ...pin, meta: { ...pin.meta, slotViewType: 'huge' } }] },
    { pins: [pin] },
  ],
  ['an event that ends the call needs no payload', 'finishRoomCallForEveryone', null, {}],
  ['what makes no sense is dropped', 'newReaction', { peerId: 'a', reactionType: 'secret' }, null],
])('%s', (_, event, payload, expected) => {
  // Handed over directly, without a connection, so no announcement of one is among the posted
  // calls.
  broker.handleMessageFromCentrifuge({ data: { event, payload } });
  expect(posted.mock.calls).toEqual(expected ? [[event, expected]] : []);
  // The kind is told, the content is not.
  expect(JSON.stringify(warn.mock.calls)).not.toMatch(/secret|huge/);
  if (!expected)
    expect(warn).toHaveBeenCalledExactlyOnceWith(expect.any(String), expect.objectContaining({ kind: event }));
});

test('a connection that is stopped while it is made ends, and a second start leaves one', async () => {
  const first = broker.start(grant(), getToken);
  // Begins before the first has finished, which makes the first reject. A single announcement
  // shows that the first never got as far as being connected.
  const second = broker.start(grant(), getToken);
  await expect(first).rejects.toBeDefined();
  await second;
  await vi.waitFor(() => expect(connections()).toBe(1));
  expect(posted).toHaveBeenCalledTimes(1);

  broker.stop();
  const stopped = broker.start(grant(), getToken);
  broker.stop();
  await expect(stopped).rejects.toBeDefined();
  await vi.waitFor(() => expect(connections()).toBe(0));
  expect(broker.centrifuge.isConnecting).toBe(false);
  // After the stop there is no client, so asking for a subscription throws instead of waiting for
  // one.
  expect(() => broker.createSubscription({ channel: 'x', subscribe: true })).toThrow('SPA room-create subscription');
});

test('a line that was lost is announced again when it is back', async () => {
  await broker.start(grant(), getToken);
  // Breaks the socket without a closing handshake, as a failing network would. The client then
  // reconnects by itself, after a delay that the longer timeout allows for.
  sockets.at(-1)!.terminate();
  const announced = () => posted.mock.calls.filter(([topic]) => topic === RoomEvent.RoomCentrifugeConnected);
  await vi.waitFor(() => expect(announced()).toHaveLength(2), 8000);
});

test('a token that runs out is replaced, and events keep coming', async () => {
  const renew = vi.fn(getToken);
  // The token is valid for one second, so renewal falls within the test. The event sent afterwards
  // shows that the line outlived the first token.
  await broker.start(grant(1), renew);
  await vi.waitFor(() => expect(renew).toHaveBeenCalled(), 3000);
  service.hosted.postToRoom('1', 'updateRoom');
  await vi.waitFor(() => expect(posted).toHaveBeenCalledWith('updateRoom', {}));
});

test('a connection that the service refuses to go on with is made anew, until it is stopped', async () => {
  // The first request for a token fails and the second succeeds, hence the two calls expected
  // below: one failure must not end the attempts.
  const renew = vi.fn(getToken).mockRejectedValueOnce(new Error('No network'));
  await broker.start(grant(), renew);
  realtime.disconnect('ann');
  await vi.waitFor(() => expect(connections()).toBe(0));
  await vi.waitFor(() => expect(connections()).toBe(1), 8000);
  expect(renew).toHaveBeenCalledTimes(2);
  service.hosted.postToRoom('1', 'updateRoom');
  await vi.waitFor(() => expect(posted).toHaveBeenCalledWith('updateRoom', {}));

  renew.mockImplementation(async () => {
    // Stops the broker while it waits for the token. The token still arrives, but must not lead to
    // a connection.
    broker.stop();
    return grant();
  });
  realtime.disconnect('ann');
  await vi.waitFor(() => expect(renew).toHaveBeenCalledTimes(3), 8000);
  // That nothing happens can't be polled for, as the count is 0 from the start; a late connection
  // gets 300 ms to show up.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(connections()).toBe(0);
});

test('silence of both channels is reported once, and never again after a sign of life', async () => {
  const silent = new RoomEventBroker(undefined as never, undefined as never);
  vi.useFakeTimers();
  // Connecting succeeds without any event, so the channel stays silent. The timers are faked
  // before start(), or the broker's wait would run in real time.
  vi.spyOn(silent.centrifuge, 'connect').mockResolvedValue(undefined as never);
  await silent.start('', getToken);
  vi.advanceTimersByTime(5000);
  expect(warn.mock.calls).toEqual([['RoomEventBroker: Stale event channels']]);

  // A sign of life from the other channel is enough. The count of 1 below is still the warning
  // from the first start.
  silent.handleSDKClientEvent();
  await silent.start('', getToken);
  vi.advanceTimersByTime(5000);
  expect(warn).toHaveBeenCalledTimes(1);
});
