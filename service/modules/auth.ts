/*
 * Issues, reads and ends the tokens of people and guests. A POST to the token path checks the
 * client, lets the grant type decide how the pair comes about, and returns that pair both as body
 * and as cookies. The authorize route turns an existing session into a code, which another browser
 * brings back to the same POST. The tokens themselves are kept by `hosted.tokens`, and nothing is
 * remembered here.
 */
import { randomUUID } from 'node:crypto';
import type { Hosted } from '../state/hosted.ts';
import { Refusal, userSessionOf, type Answer, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { cookieNames, type TokenPair } from '../state/tokens.ts';

/**
 * The OAuth2 endpoint. Whoever keeps no tokens is carried by two cookies, which all tabs of a browser share; whoever
 * can't use cookies reads the same pair from the answer.
 */
export const auth: CreateModule = (hosted) => ({
  routes: [
    { method: 'GET', path: '/v1/auth/token', handle: (request) => ({ body: readTokenInfo(hosted, request) }) },
    {
      method: 'POST',
      path: '/v1/auth/token',
      handle(request) {
        // Comes before the grant, so a wrong client neither opens a session nor uses up a refresh
        // token or code.
        checkClient(request.body);
        return withCookies(grantTokens(hosted, request));
      },
    },
    {
      method: 'DELETE',
      path: '/v1/auth/token',
      handle({ session }) {
        if (!session) throw new Refusal(401, { error: 'invalid_token' });
        hosted.tokens.close(session);
        // A `Max-Age` of 0 makes the browser drop both cookies at once. Name and path have to
        // match those set at sign-in.
        return { headers: { 'set-cookie': [cookie('access', '', 0), cookie('refresh', '', 0)] } };
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/authorize',
      handle: (request) => ({ body: { code: hosted.tokens.createCode(userSessionOf(request)) } }),
    },
  ],
});

function grantTokens(hosted: Hosted, { body, cookies }: ServiceRequest): TokenPair {
  switch (body.grant_type) {
    case 'client_credentials':
      // Each such grant makes a new guest with a random id. To remain the same guest, a client has
      // to renew its tokens instead.
      return hosted.tokens.open('guest', randomUUID());
    case 'password': {
      const user = hosted.userByEmail(String(body.username));
      // Both cases share one refusal, so the answer doesn't reveal whether the address is known.
      if (!user || !hosted.isPasswordOf(user, String(body.password)))
        throw new Refusal(400, { error: 'invalid_grant' });
      return hosted.tokens.open('user', user.id);
    }
    case 'refresh_token':
      // A token in the body goes before the cookie, which is read only if the body has none.
      return hosted.tokens.refresh(body.refresh_token ?? cookies[cookieNames.refresh]);
    case 'authorization_code':
      return hosted.tokens.exchangeCode(String(body.code));
    default:
      throw new Refusal(400, { error: 'unsupported_grant_type' });
  }
}

function checkClient({ client_id, client_secret }: { client_id?: string; client_secret?: string }) {
  if (client_id === process.env.VITE_CLIENT_ID && client_secret === process.env.VITE_CLIENT_SECRET) return;
  throw new Refusal(401, { error: 'invalid_client' });
}

/** The access token's claims under the names that the client reads. */
function readTokenInfo({ tokens }: Hosted, { query, headers, cookies }: ServiceRequest) {
  // The first source that is present decides, in the order address, header, cookie. If its token
  // is invalid, the others are not tried.
  const given =
    query.get('accessToken') ?? headers.authorization?.replace(/^Bearer /, '') ?? cookies[cookieNames.access];
  const claims = tokens.read(given);
  if (!claims) throw new Refusal(401, { error: 'invalid_token' });
  // Claims not renamed here pass through under their own names, `aud` among them.
  const { sub: ownerId, exp: expiredAt, iat: issuedAt, iss: issuer, ...others } = claims;
  return { ...others, ownerId, expiredAt, issuedAt, issuer };
}

/**
 * Both cookies last 30 days, which is 2,592,000 seconds. That limits only how long the browser
 * keeps them; whether a token still counts is decided when it is read.
 */
function withCookies(pair: TokenPair): Answer {
  const month = 30 * 24 * 60 * 60;
  return {
    body: pair,
    headers: {
      'set-cookie': [cookie('access', pair.access_token, month), cookie('refresh', pair.refresh_token, month)],
    },
  };
}

/** Without SameSite: browsers take that as Lax, and the desktop application opens only such cookies to its page. */
const cookie = (name: keyof typeof cookieNames, value: string, seconds: number) =>
  `${cookieNames[name]}=${value}; Path=/; Max-Age=${seconds}; HttpOnly`;
