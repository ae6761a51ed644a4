/*
 * Checks that an activity entry keeps the blur value as it is, while a background held as a data
 * address is replaced by a short label.
 */
import { expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { RoomCallMetrics } from './RoomCallMetrics.ts';

test('the log hears which effects are on, but gets no picture that the person uploaded', async () => {
  const info = vi.spyOn(logger, 'info').mockImplementation(() => {});
  const effects = { blur: 0.5, background: 'data:image/jpeg;base64,/9j/4AAQ' };
  // Without a `roomCall` the media figures are simply undefined.
  const metrics = new RoomCallMetrics(
    { demoBoard: {}, grid: { pictureInPicture: {} }, effectsSDK: {} } as never,
    { resetCollectedMetrics() {} } as never,
    { userSettings: { hasEffects: true, effects } } as never,
  );
  await metrics.logUserActivitiesInfo();
  expect(info.mock.lastCall![1]).toMatchObject({ effects: '{"blur":0.5,"background":"own picture"}' });
});
