/*
 * Serves the built client from a small HTTP server of its own while the service runs at another
 * origin, and holds a call across the two. The `client` fixture starts that server, hands its
 * address to the check and closes it on cleanup. Two people then join from there, see each other,
 * and exchange a chat message. A reload at the end must not ask for another token, and neither log
 * may hold a cross-origin or uncaught error.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { inject } from 'vitest';
import { sendFile } from '../../service/http/files.ts';
import { createPages, localOrigins } from '../../service/http/pages.ts';
import { check as base, expect, framesOf, join, namesOn, waitForCall } from '../support/visitor.ts';

/** The client's files alone, at an origin of their own, as a deployment serves them. */
const check = base.extend('client', async ({ service }, { onCleanup }) => {
  // `webAppDomains` is taken out here, so `createPages` works without that setting and with all
  // the others as they are.
  const { webAppDomains: _, ...settings } = localOrigins(service.origin);
  const find = createPages(inject('clientDirectory'), settings);
  const server = createServer((request, response) => {
    const { pathname, origin } = new URL(request.url!, `http://${request.headers.host}`);
    const { status = 200, headers, file, body } = find(pathname, origin, request.headers.accept);
    if (file) void sendFile(request, response, file, headers);
    else response.writeHead(status, headers).end(body);
  });
  // Port 0 lets the system choose a free port. The number is known only once the server listens,
  // so this has to be awaited before `address()` is read.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onCleanup(() => void server.close());
  return `http://localhost:${(server.address() as AddressInfo).port}`;
});

check(
  'the client at one origin holds a call through a service at another',
  { timeout: 300_000 },
  async ({ client, open, service }) => {
    const enter = async (name: string) => {
      const page = await open(`${client}/room/demo`);
      await join(page, name, { hasDevices: true });
      await waitForCall(page);
      return page;
    };
    // The two entries are awaited in turn, so Anna is already in the call when Boris opens the
    // page.
    const [anna, boris] = [await enter('Anna'), await enter('Boris')];
    await expect.poll(() => namesOn(anna)).toEqual(['Anna', 'Boris']);
    await expect.poll(() => framesOf(boris, 'Anna')).toBeGreaterThan(5);

    await anna.getByPlaceholder('Enter your message').fill('Across');
    await anna.keyboard.press('Enter');
    await boris.getByText('Across').waitFor();

    // Who comes back is still the same guest.
    const guest = (await service.requests('POST /v1/auth/token')).length;
    await anna.reload();
    await anna.getByTestId('join').waitFor();
    // Compared with the count from before the reload: one more POST would mean that the page had
    // asked for a new token.
    expect((await service.requests('POST /v1/auth/token')).length).toBe(guest);
    for (const { log } of [anna, boris]) expect(log.filter((line) => /CORS|uncaught/.test(line))).toEqual([]);
  },
);
