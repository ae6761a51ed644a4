import { createWriteStream } from 'node:fs';
import { copyFile, mkdtemp, rename, rm } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import type { DownloadResult } from '../bridge/types.ts';
import type { Runtime, RuntimeWindow } from '../runtime/runtime.ts';
import { extensionOf } from './clientFiles.ts';

/** The person has closed the box that asks where to save the file. */
export class DownloadCancelled extends Error {}

/**
 * Saves what an address holds where the person wants it. The file comes in while they choose, and appears in its place
 * only when it is whole. Rejects when it can't be had, or when they don't want it.
 */
export async function downloadFile(
  runtime: Runtime,
  parent: RuntimeWindow,
  address: string,
  hasStarted: (path: string) => void,
): Promise<DownloadResult> {
  const end = new AbortController();
  const folder = await mkdtemp(join(runtime.userDataFolder, 'download-'));
  try {
    const response = await runtime.session.fetch(address, end.signal);
    if (!response.ok || !response.body) throw new Error(`The server answered with ${response.status}`);

    const received = join(folder, 'file');
    const body = Readable.fromWeb(response.body as ReadableStream);
    const receiving = pipeline(body, createWriteStream(received), { signal: end.signal });
    // A failure while the person still chooses is told afterwards.
    receiving.catch(() => {});

    const fileName = fileNameOf(address, response.headers);
    const path = await runtime.showSaveBox({ fileName, parent });
    if (!path) throw new DownloadCancelled('The download was cancelled');
    hasStarted(path);
    await receiving;
    // The place may be on another disk.
    await rename(received, path).catch(() => copyFile(received, path));
    return { path, filename: basename(path) };
  } finally {
    end.abort();
    await rm(folder, { recursive: true, force: true });
  }
}

/** The name that the server gives the file, else the last part of its address, as every system can store it. */
export function fileNameOf(address: string, headers: Headers) {
  const disposition = headers.get('content-disposition') ?? '';
  const encoded = /filename\*=UTF-8''([^;\s]+)/i.exec(disposition)?.[1];
  const plain = /filename="([^"]*)"/i.exec(disposition)?.[1] ?? /filename=([^;\s]+)/i.exec(disposition)?.[1];
  const given = encoded ? decoded(encoded) : (plain ?? decoded(new URL(address).pathname.split('/').at(-1)!));
  // oxlint-disable-next-line no-control-regex
  const name = given.replaceAll(/[/\\:*?"<>|\u0000-\u001f]/g, '_').replace(/^\.+/, '') || 'download';
  return extname(name) ? name : name + extensionOf(headers.get('content-type') ?? '');
}

function decoded(text: string) {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
