import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

export interface Claims {
  /** What the token is for; a token is never accepted for anything else. */
  type: string;
  sub: string;
  /** End of its life, in seconds. */
  exp: number;
  [claim: string]: unknown;
}

/** Tokens end with the process, like everything else that the local service holds. */
const secret = randomBytes(32);

export function signJwt(claims: Omit<Claims, 'exp'> & { type: string; sub: string }, lifetimeSeconds: number): string {
  const now = Math.floor(Date.now() / 1000);
  const content = [
    { alg: 'HS256', typ: 'JWT' },
    { ...claims, iss: 'vortaxel-local', iat: now, exp: now + lifetimeSeconds },
  ]
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.');
  return `${content}.${signatureOf(content)}`;
}

/** The claims of a token that this service signed for this use, expired ones included; else null. */
export function readJwt(token: string | null | undefined, type: string): Claims | null {
  const [header, payload, signature] = token?.split('.') ?? [];
  if (!header || !payload || !signature) return null;

  const expected = Buffer.from(signatureOf(`${header}.${payload}`));
  const given = Buffer.from(signature);
  if (expected.length !== given.length || !timingSafeEqual(expected, given)) return null;

  const claims = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Claims;
  return claims.type === type ? claims : null;
}

/** The same for a token that must still be alive. */
export function verifyJwt(token: string | null | undefined, type: string): Claims | null {
  const claims = readJwt(token, type);
  return claims && !isExpired(claims) ? claims : null;
}

export const isExpired = ({ exp }: Claims) => exp <= Date.now() / 1000;

function signatureOf(content: string) {
  return createHmac('sha256', secret).update(content).digest('base64url');
}
