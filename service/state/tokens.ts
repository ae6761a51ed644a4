import { randomUUID } from 'node:crypto';
import { signJwt, verifyJwt } from './jwt.ts';
import { Refusal, type Session } from '../http/module.ts';

export interface TokenPair {
  access_token: string;
  refresh_token: string;
  token_type: 'Bearer';
  expires_in: number;
}

/** The cookies that carry a pair for browsers. */
export const cookieNames = { access: 'vortaxel-access', refresh: 'vortaxel-refresh' } as const;

const accessSeconds = 60 * 60;
const refreshSeconds = 30 * 24 * 60 * 60;
const codeSeconds = 60;

/** Access tokens, refresh tokens that work once, and one-time authorization codes. */
export class Tokens {
  /** The one refresh token of each sign-in that still works. */
  private readonly currentRefreshIds = new Map<string, string>();
  private readonly codes = new Map<string, string>();
  /** Those that their owners have not revoked. */
  readonly personalTokenIds = new Set<string>();

  /** Begins a sign-in, a guest's stay, or the making of a record. */
  open(audience: 'user' | 'guest' | 'recorder', subject: string): TokenPair {
    return this.issue({ audience, subject, groupId: randomUUID() });
  }

  refresh(refreshToken: string | undefined): TokenPair {
    const claims = verifyJwt(refreshToken, 'refresh');
    const current = claims && this.currentRefreshIds.get(String(claims.gId));
    if (!claims || !current) throw new Refusal(400, { error: 'invalid_grant' });
    if (claims.jti !== current) throw new Refusal(403, { error: 'token_already_used' });
    return this.issue({ audience: String(claims.aud), subject: claims.sub, groupId: String(claims.gId) });
  }

  /** Ends a sign-in: none of its tokens works any more. */
  close({ groupId }: Session) {
    this.currentRefreshIds.delete(groupId);
  }

  /** The claims of a living access token. */
  read(accessToken: string | null | undefined) {
    const claims = verifyJwt(accessToken, 'access');
    return claims && this.currentRefreshIds.has(String(claims.gId)) ? claims : null;
  }

  session(accessToken: string | null | undefined): Session | null {
    const personal = verifyJwt(accessToken, 'personal');
    if (personal) {
      const id = String(personal.jti);
      return this.personalTokenIds.has(id) ? { audience: 'user', subject: personal.sub, groupId: id } : null;
    }
    const claims = this.read(accessToken);
    return claims && { audience: String(claims.aud), subject: claims.sub, groupId: String(claims.gId) };
  }

  createCode({ subject }: Session): string {
    const code = signJwt({ type: 'code', sub: subject, jti: randomUUID() }, codeSeconds);
    this.codes.set(code, subject);
    return code;
  }

  exchangeCode(code: string): TokenPair {
    const subject = verifyJwt(code, 'code') && this.codes.get(code);
    this.codes.delete(code);
    if (!subject) throw new Refusal(400, { error: 'invalid_grant' });
    return this.open('user', subject);
  }

  private issue({ audience, subject, groupId }: Session): TokenPair {
    const refreshId = randomUUID();
    this.currentRefreshIds.set(groupId, refreshId);
    const claims = { sub: subject, aud: audience, gId: groupId };
    return {
      access_token: signJwt({ type: 'access', ...claims, jti: randomUUID() }, accessSeconds),
      refresh_token: signJwt({ type: 'refresh', ...claims, jti: refreshId }, refreshSeconds),
      token_type: 'Bearer',
      expires_in: accessSeconds,
    };
  }
}
