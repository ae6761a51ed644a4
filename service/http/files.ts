import { createReadStream, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from 'node:http';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';

/** Sends a file of the client, packed where that makes it smaller, unless the browser has it already. */
export async function sendFile(
  { headers: asked }: IncomingMessage,
  response: ServerResponse,
  file: string,
  headers: OutgoingHttpHeaders = {},
) {
  const { mtimeMs, size } = statSync(file);
  const etag = `W/"${mtimeMs.toString(36)}-${size.toString(36)}"`;
  const isPackable = /^(text|image\/svg|application\/(json|manifest|wasm))/.test(String(headers['content-type']));
  if (isPackable) response.appendHeader('vary', 'accept-encoding');
  if (asked['if-none-match'] === etag) return void response.writeHead(304, { ...headers, etag }).end();

  if (!isPackable || !/\bgzip\b/.test(asked['accept-encoding'] ?? '')) {
    const range = pickRange(asked.range, size);
    const whole = { 'accept-ranges': 'bytes', 'content-length': size };
    response.writeHead(range ? 206 : 200, { ...headers, etag, ...whole, ...range?.headers });
    return void createReadStream(file, range)
      .on('error', () => response.destroy())
      .pipe(response);
  }
  const body = await pack(file, etag);
  response.writeHead(200, { ...headers, etag, 'content-encoding': 'gzip', 'content-length': body.length }).end(body);
}

/** The first and the last byte that a player asks for, if it does: some play nothing without. */
export function pickRange(asked = '', size: number) {
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(asked) ?? [];
  const [start, end] = [Number(from), Math.min(Number(to || size), size - 1)];
  if (!(start <= end)) return undefined;
  return {
    start,
    end,
    headers: { 'content-length': end - start + 1, 'content-range': `bytes ${start}-${end}/${size}` },
  };
}

/** Every visitor gets the same files: they are packed once, and as small as they get. */
const packed = new Map<string, { etag: string; bytes: Promise<Buffer> }>();

function pack(file: string, etag: string): Promise<Buffer> {
  const known = packed.get(file);
  if (known?.etag === etag) return known.bytes;
  const bytes = readFile(file).then((content) => promisify<Buffer, object, Buffer>(gzip)(content, { level: 9 }));
  packed.set(file, { etag, bytes });
  return bytes;
}
