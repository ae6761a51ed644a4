/*
 * Posts batches of log records, gzipped where the browser can compress.
 */
import type { AxiosInstance } from 'axios';
import type { ClientMeta, LogRecord } from './logger.ts';

export interface LogBatch {
  logs: LogRecord[];
  clientMeta: ClientMeta;
}

export class LogApi {
  constructor(private readonly api: AxiosInstance) {}

  /** Sent once: nobody tries a lost batch again. */
  async batch(batch: LogBatch): Promise<void> {
    // Without compression the batch goes out as plain JSON.
    if (typeof CompressionStream === 'undefined') {
      await this.api.post('/log/batch', batch);
      return;
    }
    // The body is bare bytes, so the headers must say that it is JSON inside gzip.
    const headers = { 'Content-Encoding': 'gzip', 'Content-Type': 'application/json' };
    await this.api.post('/log/batch', await gzip(JSON.stringify(batch)), { headers });
  }
}

function gzip(text: string): Promise<ArrayBuffer> {
  const compressed = new Blob([text]).stream().pipeThrough(new CompressionStream('gzip'));
  return new Response(compressed).arrayBuffer();
}
