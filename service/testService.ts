/*
 * Starts a real service for tests and wraps its HTTP interface in short helpers, which go through
 * `fetch` except for the owner's token, taken straight from the service's state.
 */
import { tmpdir } from 'node:os';
import { startService } from './main.ts';

/** A steered service on a free port, with calls that name only what matters. */
export async function startTestService() {
  // Port 0 lets the system pick a free port, so the address has to be read from `service.origin`.
  const service = await startService({ port: 0, clientDirectory: tmpdir(), isSteered: true });
  const call = async (method: string, path: string, body?: unknown, headers: Record<string, string> = {}) => {
    const response = await fetch(service.origin + path, {
      method,
      headers: { 'content-type': 'application/json', ...headers },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    const text = await response.text();
    // An empty body stays an empty string, since parsing it would throw.
    return { status: response.status, body: text && JSON.parse(text), cookies: response.headers.getSetCookie() };
  };
  const client = { client_id: process.env.VITE_CLIENT_ID, client_secret: process.env.VITE_CLIENT_SECRET };

  return {
    ...service,
    call,
    // `fields` come last and can replace the client's credentials.
    grant: (grant_type: string, fields: object = {}) =>
      call('POST', '/v1/auth/token', { grant_type, ...client, ...fields }),
    /** The header that makes a call the owner's. */
    ownerHeader() {
      // Each call opens another sign-in without a password, leaving earlier ones valid.
      const { access_token } = service.hosted.tokens.open('user', service.hosted.userByEmail(service.owner.email)!.id);
      return { authorization: `Bearer ${access_token}` };
    },
  };
}
