import { Logger } from '../../client/src/modules/Telemetry/logger.ts';
import type { Figure } from '../bench.ts';
import { medianTime } from '../medianTime.ts';

export async function measure(): Promise<Figure[]> {
  const logger = new Logger();
  // What is queued for the service must not leave this machine.
  logger.setLevel('error');
  const time = await medianTime(() => {
    for (let number = 0; number < 1000; number += 1) {
      logger.info('Bench: Peer published a track', { case: 'bench', peerId: 'p1', track: { number, label: 'camera' } });
    }
  });
  return [{ what: '1,000 info lines with closed console channels', value: `${time.toFixed(2)} ms` }];
}
