/*
 * Times how long a new logger takes for 1,000 info lines, with the client's sending replaced for
 * the rest of the process.
 */
import { Logger } from '#modules/Telemetry/logger.ts';
import { pelQuintAnalyticsApiClient } from '#modules/Telemetry/PelQuintAnalyticsApiClient.ts';
import type { Figure } from '../bench.ts';
import { medianTime } from '../medianTime.ts';

export async function measure(): Promise<Figure[]> {
  // Batches are written out as for the service, but must not leave this machine.
  pelQuintAnalyticsApiClient.log.batch = async (batch) => void JSON.stringify(batch);
  const time = await medianTime(() => {
    // A new one for each run, so that it does not start with lines another has kept.
    const logger = new Logger();
    for (let number = 0; number < 1000; number += 1) {
      logger.info('Bench: Peer published a track', { case: 'bench', peerId: 'p1', track: { number, label: 'camera' } });
    }
  });
  return [{ what: '1,000 info lines with closed console channels', value: `${time.toFixed(2)} ms` }];
}
