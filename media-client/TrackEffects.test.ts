/*
 * Checks that a failure which the kit reports after its session began reaches effectsFailed, and
 * that the session goes on nevertheless.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Kits } from './CapturedTrack.ts';
import type { EffectsKit } from './effectsKit.ts';
import { TrackEffects } from './TrackEffects.ts';

afterEach(() => vi.unstubAllGlobals());

test('a kit that can not find people tells so, and what it shows instead goes on', async () => {
  const shown = {} as MediaStreamTrack;
  let fail: Parameters<EffectsKit['process']>[1];
  const kit: EffectsKit = {
    isSupported: async () => true,
    async process(_, tell) {
      fail = tell;
      return { track: shown, loadProgress: 1, apply: async () => {}, stop: () => {} };
    },
  };
  vi.stubGlobal('tsvb', kit);
  const kits = { effectsChanged: vi.fn(), effectsFailed: vi.fn() };
  const effects = new TrackEffects(kits as unknown as Kits);
  // With no session yet this only remembers the effects. Without them follow would return the
  // capture itself.
  void effects.apply({ blur: 1 });
  expect(await effects.follow({} as MediaStreamTrack)).toBe(shown);
  // Told through the callback that process received, long after follow has settled.
  fail!('No model');
  expect(kits.effectsFailed.mock.calls).toEqual([['enable', 'No model']]);
  expect(effects.isProcessing).toBe(true);
});
