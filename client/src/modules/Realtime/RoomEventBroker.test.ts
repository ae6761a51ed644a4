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

vi.stubGlobal('WebSocket', WebSocket);
Object.assign(settings, { realtimeOrigin: service.origin });
const { RoomEventBroker } = await import('./RoomEventBroker.ts');

const broker = new RoomEventBroker(undefined as never, undefined as never);
const posted = vi.spyOn(eventBus, 'post');
const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(logger, 'info').mockImplementation(() => {});
});
afterEach(() => {
  broker.stop();
  vi.useRealTimers();
});

const grant = (lifetimeSeconds?: number) =>
  realtime.connectionToken({ user: 'ann', channels: ['room:1'], lifetimeSeconds });
const getToken = async () => grant();
const connections = () => Object.keys(realtime.presence('room:1')).length;

test('only events of rooms reach the bus, with their payload as it came', async () => {
  await broker.start(grant(), getToken);
  expect(posted.mock.calls).toEqual([[RoomEvent.RoomCentrifugeConnected, {}]]);

  const payload = { newPlan: { id: 'plan' } };
  for (const event of ['change_app_state', 'nonsense', undefined, 'planUpdated']) {
    service.hosted.postToRoom('1', event as string, payload);
  }
  await vi.waitFor(() => expect(posted.mock.calls.slice(1)).toEqual([['planUpdated', payload]]));
});

test('a connection that is stopped while it is made ends, and a second start leaves one', async () => {
  const first = broker.start(grant(), getToken);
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
  expect(() => broker.createSubscription({ channel: 'x', subscribe: true })).toThrow('SPA room-create subscription');
});

test('a token that runs out is replaced, and events keep coming', async () => {
  const renew = vi.fn(getToken);
  await broker.start(grant(1), renew);
  await vi.waitFor(() => expect(renew).toHaveBeenCalled(), 3000);
  service.hosted.postToRoom('1', 'updateRoom');
  await vi.waitFor(() => expect(posted).toHaveBeenCalledWith('updateRoom', {}));
});

test('silence of both channels is reported once, and never again after a sign of life', async () => {
  const silent = new RoomEventBroker(undefined as never, undefined as never);
  vi.useFakeTimers();
  vi.spyOn(silent.centrifuge, 'connect').mockResolvedValue(undefined as never);
  await silent.start('', getToken);
  vi.advanceTimersByTime(5000);
  expect(warn.mock.calls).toEqual([['RoomEventBroker: Stale event channels']]);

  silent.handleSDKClientEvent();
  await silent.start('', getToken);
  vi.advanceTimersByTime(5000);
  expect(warn).toHaveBeenCalledTimes(1);
});
