import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

/**
 * Opens an address of this machine to which a browser can come back, for as long as the application runs. Answers its
 * origin; `onReturn` gets the path of every visit, with its query.
 */
export function openLoopbackReturn(onReturn: (path: string) => void): Promise<string> {
  const server = createServer((request, response) => {
    // The browser stays on the page from which it came.
    response.writeHead(204, { connection: 'close' }).end();
    onReturn(request.url ?? '/');
  });
  // It does not keep the application from ending.
  server.unref();
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(0, '127.0.0.1', () => resolve(`http://127.0.0.1:${(server.address() as AddressInfo).port}`));
  });
}
