/*
 * Runs the client's file server against a real temporary folder that holds only an index page, and
 * the cookie script in two simulated windows over one store.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { clientFiles } from './clientFiles.ts';
import cookieJar from './cookieJar.js?raw';

const folder = mkdtempSync(join(tmpdir(), 'vortaxel-client-'));
afterAll(() => rmSync(folder, { recursive: true }));
writeFileSync(join(folder, 'index.html'), '<head><script id="settings"></script></head>');

// The second path decodes to '/../../etc/passwd', which leaves the folder, so it names no file and
// gets the index page like a route. The last three begin with a file folder, so they end in 404.
test.each([
  ['/room/abc', 200],
  ['/%2e%2e%2f%2e%2e%2fetc/passwd', 200],
  ['/assets/gone.js', 404],
  ['/esdk/images/gone.png', 404],
  ['/desktop/carrotquest/gone.js', 404],
])('%s is answered with %d, and never with more than the index page', async (path, status) => {
  const { status: answered, body } = await clientFiles(folder, { a: '</script>' }, 'first()')(path);
  expect(answered).toBe(status);
  const page = '<head><script>first()</script><script id="settings">{"a":"\\u003c/script>"}</script></head>';
  expect(Buffer.from(body).toString()).toBe(status === 200 ? page : '');
});

test('two windows of one site share their cookies', () => {
  const stored = new Map<string, string>();
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  };
  // The script takes its globals as parameters: each window has its own document, and both have
  // the same storage.
  const openWindow = () => {
    const document = { cookie: '' };
    // oxlint-disable-next-line no-new-func -- the script runs in a page of its own
    new Function('document', 'localStorage', cookieJar)(document, storage);
    return document;
  };
  const [main, chat] = [openWindow(), openWindow()];
  main.cookie = 'lang=ru; Path=/; Max-Age=60';
  chat.cookie = 'tool=pencil';
  expect(main.cookie).toBe('lang=ru; tool=pencil');
  // An expiry in the past removes the cookie, and the other window no longer reads it.
  chat.cookie = 'lang=; Expires=Thu, 01 Jan 1970 00:00:00 GMT';
  expect(main.cookie).toBe('tool=pencil');
});
