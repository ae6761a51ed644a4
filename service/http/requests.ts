/*
 * Turns each HTTP request into an answer from a route or from the client's files. The listener
 * works out the address, sets the headers for other origins and looks for a route; without one, a
 * path outside `/v1/` goes to `findFile`. Otherwise the cookies, session and body are gathered
 * into one request, which passes through `intercept`, if there is one, to the route's handler.
 * Readers and handlers refuse by throwing a `Refusal`, and a single catch turns that into an
 * answer. `send` writes what is in memory or streamed, while files go to `sendFile`.
 */
import type { ReadStream } from 'node:fs';
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { setTimeout } from 'node:timers/promises';
import { gunzipSync } from 'node:zlib';
import { pickRange, sendFile } from './files.ts';
import { Refusal, type Answer, type Route, type ServiceRequest } from './module.ts';
import { cookieNames, type Tokens } from '../state/tokens.ts';

interface Place {
  routes: Route[];
  tokens: Tokens;
  /** The file that a page's address stands for, and how it is sent. */
  findFile(path: string, origin: string, accept?: string): Answer & { file?: string };
  /** Sees every request to the service first, and may pass on its own answer; "dropped" cuts the connection. */
  intercept?(
    method: string,
    path: string,
    request: ServiceRequest,
    answer: () => Promise<Answer>,
  ): Promise<Answer | 'dropped'>;
  /** Half of the service's answers take up to so many milliseconds on their way, and overtake each other. */
  lateMs: number;
}

/** Answers requests: routes first, the built client for every other address outside `/v1`. */
export function createRequestListener({ routes, tokens, findFile, intercept, lateMs }: Place): RequestListener {
  // Patterns are built once for all requests and keep the order of the routes, which decides
  // between several that fit.
  const compiled = routes.map((route) => ({ ...route, pattern: compilePath(route.path) }));

  return async (incoming, response) => {
    const method = incoming.method ?? 'GET';
    const url = addressOf(incoming);
    if (!url) return void response.writeHead(400).end();
    allowOrigin(incoming, response);
    // A preflight ends here, after its headers are set and before any route, so it is neither
    // recorded nor refused.
    if (method === 'OPTIONS') return void response.writeHead(204).end();
    // Only addresses below `/v1/` can be late; control calls and the client's files leave at once.
    const mostDelayMs = url.pathname.startsWith('/v1/') ? lateMs : 0;

    try {
      // The first fitting route wins. The search is inside the `try` because decoding the
      // parameters can refuse the request.
      const found = compiled.flatMap((route) => {
        const match = route.method === method && route.pattern.exec(url.pathname);
        return match ? [{ route, params: decodeParams(match.groups) }] : [];
      })[0];

      // An unknown address below `/v1/` goes on instead, so that `intercept` sees it and may
      // answer before the 404. Requests that are answered here never reach `intercept`.
      if (!found && !url.pathname.startsWith('/v1/')) {
        const { file, ...answer } = findFile(url.pathname, url.origin, incoming.headers.accept);
        return file ? await sendFile(incoming, response, file, answer.headers) : await send(incoming, response, answer);
      }

      // The body is read before `intercept` runs, so a request with a broken body is refused
      // without being passed on.
      const request = await readRequest(incoming, url, tokens, found?.params ?? {});
      // Left as a function so that the handler runs only if it is called: a planned answer can
      // replace it without changing any state.
      const answer = async () => {
        if (!found) throw new Refusal(404, { code: 'not_found' });
        return (await found.route.handle(request)) ?? {};
      };
      const given = await (intercept?.(method, url.pathname, request, answer) ?? answer());
      if (given === 'dropped') return void incoming.socket.destroy();
      await send(incoming, response, given, mostDelayMs);
    } catch (error) {
      // The caller hung up, for instance while sending its body, and nobody is left to answer.
      const isCallerGone = (error as NodeJS.ErrnoException).code === 'ECONNRESET';
      if (isCallerGone) return;
      // A refusal is an ordinary outcome and isn't logged; any other error is, and the caller
      // learns only that it was internal.
      if (!(error instanceof Refusal)) console.error(`${method} ${url.pathname}`, error);
      const { status, body } = error instanceof Refusal ? error : new Refusal(500, { code: 'internal_error' });
      await send(incoming, response, { status, body }, mostDelayMs);
    }
  };
}

/** Null for a request whose line or host makes no address. */
export function addressOf({ url, headers }: IncomingMessage): URL | null {
  // Joined as text rather than resolved against a base, which would take the start of
  // `//a%20b.txt` for a host.
  const address = `http://${headers.host ?? 'localhost'}${url}`;
  return URL.canParse(address) ? new URL(address) : null;
}

/** `/rooms/:id` as an expression with the group `id`; a last `*` takes the rest. */
export function compilePath(path: string) {
  // Escaping comes first, since the later steps add brackets of their own that must stay special.
  // `*` is left unescaped for the last step. `/v1/rooms/:id` becomes `^/v1/rooms/(?<id>[^/]+)/?$`,
  // so a slash at the end is accepted too.
  const source = path
    .replace(/[.+?^${}()|[\]\\]/g, '\\$&')
    .replace(/:(\w+)/g, '(?<$1>[^/]+)')
    .replace(/\*$/, '.*');
  return new RegExp(`^${source}/?$`);
}

/**
 * Decoded only after matching, so an encoded slash stays inside its parameter: `a%2Fb` gives
 * `a/b`. A malformed escape such as `%zz` is answered with 400.
 */
function decodeParams(groups: Record<string, string> = {}) {
  try {
    return Object.fromEntries(Object.entries(groups).map(([name, value]) => [name, decodeURIComponent(value)]));
  } catch {
    throw new Refusal(400, { code: 'bad_request' });
  }
}

async function readRequest(
  incoming: IncomingMessage,
  url: URL,
  tokens: Tokens,
  params: Record<string, string>,
): Promise<ServiceRequest> {
  const cookies = Object.fromEntries(
    (incoming.headers.cookie ?? '').split(/; */).map((pair) => {
      // A value may hold `=` itself: `a=b=c` gives the name `a` and the value `b=c`.
      const [name = '', ...value] = pair.split('=');
      return [name, value.join('=')];
    }),
  );
  // When this header is present, the access cookie is not looked at.
  const bearer = incoming.headers.authorization?.replace(/^Bearer /, '');
  return {
    params,
    query: url.searchParams,
    headers: incoming.headers,
    cookies,
    body: await readBody(incoming),
    session: tokens.session(bearer ?? cookies[cookieNames.access]),
    origin: url.origin,
  };
}

async function readBody(incoming: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = [];
  for await (const chunk of incoming) chunks.push(chunk as Buffer);
  const bytes = unpack(Buffer.concat(chunks), incoming.headers['content-encoding']);

  const type = incoming.headers['content-type'] ?? '';
  if (type.startsWith('application/x-www-form-urlencoded'))
    return Object.fromEntries(new URLSearchParams(String(bytes)));
  // An empty body becomes an empty object, so handlers can read fields without a check; other
  // types stay bytes.
  if (!type.startsWith('application/json')) return bytes.length ? bytes : {};
  try {
    return bytes.length ? JSON.parse(String(bytes)) : {};
  } catch {
    throw new Refusal(400, { code: 'bad_request' });
  }
}

function unpack(bytes: Buffer, encoding?: string): Buffer {
  if (encoding !== 'gzip') return bytes;
  try {
    return gunzipSync(bytes);
  } catch {
    throw new Refusal(400, { code: 'bad_request' });
  }
}

/** Pages of the desktop application and of other local ports call the service across origins, with their cookies. */
function allowOrigin({ headers }: IncomingMessage, response: ServerResponse) {
  if (!headers.origin || !/^(app:|https?:\/\/(localhost|127\.0\.0\.1)(:\d+)?$)/.test(headers.origin)) return;
  // Browsers refuse `*` for requests with cookies, so the origin is named, and `vary` below keeps
  // caches from giving one origin's answer to another.
  response.setHeader('access-control-allow-origin', headers.origin);
  response.setHeader('access-control-allow-credentials', 'true');
  response.setHeader('access-control-allow-methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader('access-control-allow-headers', headers['access-control-request-headers'] ?? '');
  // The name of a report.
  response.setHeader('access-control-expose-headers', 'content-disposition');
  response.setHeader('vary', 'origin');
}

async function send(
  incoming: IncomingMessage,
  response: ServerResponse,
  { status, body, headers }: Answer,
  mostDelayMs = 0,
) {
  const isStream = typeof (body as ReadStream | undefined)?.pipe === 'function';
  // Before the delay: an answer that comes late tells what held when it was worked out.
  const text = isStream || body instanceof Uint8Array ? '' : JSON.stringify(body);
  // With 750 ms at most, a second draw of 0.4 waits 300 ms.
  if (mostDelayMs && Math.random() < 0.5) await setTimeout(Math.random() * mostDelayMs);

  if (isStream) {
    response.writeHead(status ?? 200, headers);
    // The status has already been sent by then, so cutting the connection is the only way to show
    // that the body is incomplete.
    return void (body as ReadStream).on('error', () => response.destroy()).pipe(response);
  }
  if (body === undefined) return void response.writeHead(status ?? 204, headers).end();
  if (!(body instanceof Uint8Array)) {
    response.writeHead(status ?? 200, { 'content-type': 'application/json', ...headers });
    return void response.end(text);
  }
  // The end of a range is included but that of `subarray` isn't: `bytes=2-4` takes `subarray(2,
  // 5)`, three bytes. The range's headers come last, so they win over those for the whole body.
  const range = pickRange(incoming.headers.range, body.length);
  response.writeHead(range ? 206 : (status ?? 200), {
    'accept-ranges': 'bytes',
    'content-type': 'application/octet-stream',
    ...headers,
    'content-length': body.length,
    ...range?.headers,
  });
  response.end(range ? body.subarray(range.start, range.end + 1) : body);
}
