/*
 * Starts the local service in this process on port 0, times a request to its health address
 * including the reading of the body, and closes it.
 */
import { tmpdir } from 'node:os';
import { startService } from '../../service/main.ts';
import type { Figure } from '../bench.ts';
import { medianTime } from '../medianTime.ts';

export async function measure(): Promise<Figure[]> {
  const service = await startService({ port: 0, clientDirectory: tmpdir() });
  const request = await medianTime(async () => (await fetch(`${service.origin}/v1/health`)).text());
  await service.close();
  return [{ what: 'a request to the local service and its answer', value: `${request.toFixed(2)} ms` }];
}
