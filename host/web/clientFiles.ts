import { readFile } from 'node:fs/promises';
import { extname, join, resolve, sep } from 'node:path';
import type { ServedFile } from '../runtime/runtime.ts';

/** Serves the files of a folder, and nothing else. */
export function folderFiles(folder: string) {
  const root = resolve(folder);
  return async (path: string): Promise<ServedFile> => (await served(fileInside(root, path))) ?? missing;
}

/** Scripts, styles and media lie here, and no route of the client does. */
const fileFolders = ['/asdk/', '/assets/', '/desktop/', '/esdk/', '/static/'];

/**
 * Serves the web client's built files. Every path that names no file is a route of the client: the index page, in which
 * the given script runs before all others.
 */
export function clientFiles(folder: string, pageSettings: Record<string, unknown>, firstScript = '') {
  const root = resolve(folder);

  return async function answer(path: string): Promise<ServedFile> {
    const file = fileInside(root, path);
    const answer = file === join(root, 'index.html') ? undefined : await served(file);
    if (answer) return answer;

    // A file that is missing must fail as such, not arrive as a page.
    if (fileFolders.some((start) => path.startsWith(start))) return missing;
    const body = Buffer.from(withFirstScript(await indexPage(root, pageSettings), firstScript));
    return { status: 200, contentType: 'text/html; charset=utf-8', body };
  };
}

async function served(file: string | undefined): Promise<ServedFile | undefined> {
  const body = file && (await readFile(file).catch(() => undefined));
  return body ? { status: 200, contentType: contentTypeOf(file), body } : undefined;
}

const missing: ServedFile = { status: 404, contentType: 'text/plain', body: new Uint8Array() };

/** None for a path that would leave the folder, however it is written. */
function fileInside(root: string, path: string) {
  try {
    const file = resolve(root, `.${sep}${decodeURIComponent(path)}`);
    return file.startsWith(root + sep) ? file : undefined;
  } catch {
    return undefined;
  }
}

async function indexPage(root: string, pageSettings: Record<string, unknown>) {
  const page = await readFile(join(root, 'index.html'), 'utf8');
  if (!Object.keys(pageSettings).length) return page;
  // "<" would let a value end the element.
  const json = JSON.stringify(pageSettings).replaceAll('<', '\\u003c');
  return page.replace(/(<script[^>]*id="settings"[^>]*>)[^<]*/, (_, start: string) => start + json);
}

const withFirstScript = (page: string, script: string) =>
  script ? page.replace(/<head[^>]*>/, (head) => `${head}<script>${script}</script>`) : page;

const contentTypeOf = (file: string) => contentTypes[extname(file).toLowerCase()] ?? 'application/octet-stream';

/** By which the system knows such a file, or nothing. */
export function extensionOf(contentType: string) {
  const isSame = ([, known]: [string, string]) => known.split(';')[0] === contentType.split(';')[0]?.trim();
  return Object.entries(contentTypes).find(isSame)?.[0] ?? '';
}

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.map': 'application/json',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.wasm': 'application/wasm',
};
