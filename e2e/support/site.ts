/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Visit } from './check.ts';
import { check as base } from './visitor.ts';

interface Embedding extends Visit {
  /** The client obeys and tells only the site at "localhost". */
  host?: 'localhost' | '127.0.0.1';
}

/**
 * `embed` opens a page of another site that shows an address of the client in a frame, and keeps in `heard` what the
 * client tells it. What works on the page of somebody in a call works on the `frame`.
 */
export const check = base
  .extend('sitePort', async ({}, { onCleanup }) => {
    const site = createServer((request, response) => {
      const shown = new URL(request.url!, 'http://site').searchParams.get('shown');
      response.setHeader('content-type', 'text/html').end(
        `<meta name="viewport" content="width=device-width"><style>body { margin: 0 }</style>
        <script>heard = []; onmessage = ({ data }) => heard.push(data)</script>
        <iframe allow="camera; microphone" style="width: 100vw; height: 100vh; border: 0" src="${shown}"></iframe>`,
      );
    });
    await new Promise<void>((resolve) => site.listen(0, resolve));
    onCleanup(() => void site.close());
    return (site.address() as AddressInfo).port;
  })
  .extend('settings', ({ sitePort }) => ({ embeddingOrigins: [`http://localhost:${sitePort}`] }))
  .extend('embed', async ({ open, service, sitePort }) => {
    return async (address = '/room/demo?participantName=Anna', { host = 'localhost', ...visit }: Embedding = {}) => {
      const shown = encodeURIComponent(`${service.origin}${address}`);
      const page = await open(`http://${host}:${sitePort}/?shown=${shown}`, visit);
      return { page, frame: page.frames()[1]! };
    };
  });
