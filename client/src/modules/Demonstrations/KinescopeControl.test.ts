/*
 * Checks how KinescopeControl deals with players that arrive late, are replaced or fail. A fake
 * Kinescope global hands out promises that the tests settle by hand, so each test decides when,
 * and in which order, players arrive. Each request for a player lands in `created`, in the order
 * of asking.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { KinescopeControl } from './KinescopeControl.ts';

const options = { url: 'https://video.example/embed/a', playerId: 'player' };
let created: { destroy: ReturnType<typeof vi.fn>; finish(): void; fail(): void }[];

beforeEach(() => {
  created = [];
  for (const level of ['debug', 'info', 'warn', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  // Stays pending until a test calls finish or fail.
  const create = () =>
    new Promise((resolve, reject) => {
      const destroy = vi.fn();
      const player = { Events: {}, on() {}, destroy };
      created.push({ destroy, finish: () => resolve(player), fail: () => reject(new Error('no player')) });
    });
  vi.stubGlobal('Kinescope', { IframePlayer: { create } });
});
afterEach(() => vi.unstubAllGlobals());

/**
 * Waits until one more player has been asked for, not until it is there. `ready` is wrapped in an
 * object because an async function would wait for a bare promise.
 */
const begin = async (control: KinescopeControl) => {
  const count = created.length;
  const ready = control.init(options);
  await vi.waitFor(() => expect(created).toHaveLength(count + 1));
  return { ready, player: created[count]! };
};

test('the page has one player at a time, and after its end the next', async () => {
  const control = new KinescopeControl();
  const { ready, player } = await begin(control);
  player.finish();
  await ready;
  // A second init while the player lives must not create another.
  await control.init(options);
  expect(created).toHaveLength(1);
  control.destroy('test');
  expect(player.destroy).toHaveBeenCalledOnce();
  await begin(control);
});

test('a player that comes after its end, or after a newer one was asked for, goes at once', async () => {
  const control = new KinescopeControl();
  const ended = await begin(control);
  control.destroy('test');
  const replaced = await begin(control);
  const last = await begin(control);
  // They arrive in reverse, so the two outdated players come when the current one is already
  // there.
  for (const { player } of [last, replaced, ended]) player.finish();
  await Promise.all([last.ready, replaced.ready, ended.ready]);
  // Counts the destroy calls: one for each outdated player, none for the current one.
  expect([ended, replaced, last].map(({ player }) => player.destroy.mock.calls.length)).toEqual([1, 1, 0]);
});

test('who waits for a player learns that there will be none', async () => {
  const { ready, player } = await begin(new KinescopeControl());
  player.fail();
  await expect(ready).rejects.toThrow('no player');
});
