/*
 * Runs new flag holders on a fake clock and a silenced logger. One test covers the time before the
 * service answers, the other how attribute changes lead to a refresh and to listeners.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FeatureFlags } from './featureFlags.ts';
import { logger } from './logger.ts';

const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});

beforeEach(() => {
  // Has to come before a holder is made, because its constructor starts the five-second timer.
  vi.useFakeTimers();
  warn.mockClear();
});
afterEach(() => void vi.useRealTimers());

test('until the service answers readers get the defaults, and one warning comes after five seconds', async () => {
  const flags = new FeatureFlags();
  expect(flags.getFlagValue('logLevel')).toBe('debug');
  expect(flags.getFlagValue('preferredDC')).toBeUndefined();
  // This flag's default is true, yet it counts as off until the service itself switches it on.
  expect(flags.isOn('afterRegistrationOnboarding')).toBe(false);

  await vi.advanceTimersByTimeAsync(4999);
  expect(warn).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(warn.mock.calls).toEqual([['Growthbook: failed to init after 5 seconds']]);
  await flags.waitForInit();
});

test('attributes are added to those that are there, and only changes ask the service again', () => {
  const flags = new FeatureFlags();
  const refresh = vi.spyOn(flags.growthbook, 'refreshFeatures').mockResolvedValue();
  const onChange = vi.fn();
  flags.subscribe(onChange);

  // Every value equals the current one, a missing userId being undefined too, so the call returns
  // early.
  flags.updateAttributes({ ...flags.growthbook.getAttributes(), userId: undefined });
  expect(refresh).not.toHaveBeenCalled();
  flags.updateAttributes({ userId: 'u1' });
  flags.updateAttributes({ userId: 'u1' });
  expect(refresh).toHaveBeenCalledOnce();
  expect(onChange).toHaveBeenCalledOnce();
  expect(flags.growthbook.getAttributes()).toMatchObject({ project: 'vortaxel', userId: 'u1' });
});
