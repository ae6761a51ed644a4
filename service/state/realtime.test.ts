import { Centrifuge, type PublicationContext } from 'centrifuge';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestService } from '../testService.ts';

const service = await startTestService();
const { realtime } = service.hosted;
const clients: Centrifuge[] = [];
afterEach(() => clients.splice(0).forEach((client) => client.disconnect()));
afterAll(() => service.close());

async function connect(user: string, channels: string[] = [], options: object = {}) {
  const endpoint = `${service.origin.replace('http', 'ws')}/connection/websocket?cf_protocol_version=v1`;
  const client = new Centrifuge([{ transport: 'websocket', endpoint }], {
    token: realtime.connectionToken({ user, channels }),
    websocket: WebSocket,
    minReconnectDelay: 1,
    ...options,
  });
  const heard: unknown[] = [];
  client.on('publication', ({ data }: PublicationContext) => heard.push(data));
  clients.push(client);
  client.connect();
  await client.ready();
  return Object.assign(client, { heard });
}

test('a room event reaches the connections that the server subscribed, also what was said while the line was lost', async () => {
  const [inside, outside] = await Promise.all([connect('ann', ['room:1']), connect('bob')]);

  service.hosted.postToRoom('1', 'roomRecord', { id: 7 });
  await vi.waitFor(() => expect(inside.heard).toEqual([{ event: 'roomRecord', payload: { id: 7 } }]));

  // Twice: what was heard after the first break is not told again after the second.
  for (const id of [8, 9]) {
    realtime.lose('ann');
    service.hosted.postReliablyToRoom('1', 'roomRecord', { id });
    await vi.waitFor(() => expect(inside.heard.at(-1)).toEqual({ event: 'roomRecord', payload: { id } }));
  }
  await service.call('POST', '/control/publish', { channel: 'room:1', data: 'last' });
  await vi.waitFor(() => expect(inside.heard).toHaveLength(4));
  expect(outside.heard).toEqual([]);
});

test('a person moves to another room with the same connection', async () => {
  const client = await connect('ann', ['room:1']);
  realtime.unsubscribe('ann', 'room:1');
  realtime.subscribe('ann', 'room:2');
  realtime.publish('room:1', 'left behind');
  realtime.publish('room:2', 'new');
  await vi.waitFor(() => expect(client.heard).toEqual(['new']));
});

test('a watcher sees who is there, who comes and who leaves', async () => {
  const waiting = await connect('waiting', ['waitroom:1']);
  const moderator = await connect('moderator');
  const subscription = moderator.newSubscription('waitroom:1', {
    token: realtime.subscriptionToken('moderator', 'waitroom:1'),
    joinLeave: true,
  });
  const changes: string[] = [];
  subscription.on('join', ({ info }) => changes.push(`${info.user} came`));
  subscription.on('leave', ({ info }) => changes.push(`${info.user} left`));
  subscription.subscribe();
  await subscription.ready();

  const { clients: present } = await subscription.presence();
  expect(Object.values(present).map(({ user }) => user)).toEqual(['waiting', 'moderator']);
  await connect('second', ['waitroom:1']);
  waiting.disconnect();
  await vi.waitFor(() => expect(changes).toEqual(['second came', 'waiting left']));
});

test('two people talk on a channel opened for them, and nobody else gets in', async () => {
  realtime.openChannel('peer:1', ['ann', 'bob']);
  const [ann, bob, eve] = await Promise.all([connect('ann'), connect('bob'), connect('eve')]);
  const heard: unknown[] = [];
  const ofBob = bob.newSubscription('peer:1').on('publication', ({ data }) => heard.push(data));
  ofBob.subscribe();
  await ofBob.ready();

  await ann.publish('peer:1', { x: 1 });
  await vi.waitFor(() => expect(heard).toEqual([{ x: 1 }]));
  await expect(eve.publish('peer:1', {})).rejects.toMatchObject({ code: 103 });
  const ofEve = eve.newSubscription('peer:1');
  ofEve.subscribe();
  await expect(ofEve.ready()).rejects.toBeDefined();
});

test('an expired token is replaced, and a running connection renews its own', async () => {
  const getToken = vi.fn(async () => realtime.connectionToken({ user: 'ann', lifetimeSeconds: 1 }));
  await connect('ann', [], { token: realtime.connectionToken({ user: 'ann', lifetimeSeconds: -1 }), getToken });
  // On a busy machine it may have been renewed by now.
  const tokens = getToken.mock.calls.length;
  expect(tokens).toBeGreaterThan(0);
  await vi.waitFor(() => expect(getToken.mock.calls.length).toBeGreaterThan(tokens), 3000);
});

test.each([
  ['a forged token', () => connect('ann', [], { token: 'a.b.c' })],
  [
    'a token for something else',
    () => connect('ann', [], { token: service.hosted.tokens.open('guest', 'ann').access_token }),
  ],
])('%s does not connect', async (_, attempt) => {
  await expect(attempt()).rejects.toBeDefined();
});

test('a person who is put out does not come back', async () => {
  const client = await connect('ann');
  const gone = new Promise((resolve) => client.once('disconnected', resolve));
  realtime.disconnect('ann');
  expect(await gone).toMatchObject({ code: 3503 });
});

test.each(['null', '{"id":1,"connect":{"token":5}}'])(
  'a broken command ends its connection alone: %s',
  async (frame) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const socket = new WebSocket(`${service.origin.replace('http', 'ws')}/connection/websocket`);
    socket.on('open', () => socket.send(frame));
    expect(await new Promise((resolve) => socket.on('close', resolve))).toBe(3501);
  },
);
