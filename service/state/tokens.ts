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
  /** Whose each sign-in is, and its one refresh token that still works. */
  private readonly signIns = new Map<string, { subject: string; refreshId: string }>();
  private readonly codes = new Map<string, string>();
  /** Those that their owners have not revoked. */
  readonly personalTokenIds = new Set<string>();

  /** Begins a sign-in, a guest's stay, or the making of a record. */
  open(audience: 'user' | 'guest' | 'recorder', subject: string): TokenPair {
    return this.issue({ audience, subject, groupId: randomUUID() });
  }

  refresh(refreshToken: string | undefined): TokenPair {
    const claims = verifyJwt(refreshToken, 'refresh');
    const current = claims && this.signIns.get(String(claims.gId));
    if (!claims || !current) throw new Refusal(400, { error: 'invalid_grant' });
    if (claims.jti !== current.refreshId) throw new Refusal(403, { error: 'token_already_used' });
    return this.issue({ audience: String(claims.aud), subject: claims.sub, groupId: String(claims.gId) });
  }

  /** Ends a sign-in: none of its tokens works any more. */
  close({ groupId }: Session) {
    this.signIns.delete(groupId);
  }

  /** Ends every sign-in of a person, also those that have only a code yet. */
  closeAllOf(person: string) {
    for (const [groupId, { subject }] of this.signIns) if (subject === person) this.signIns.delete(groupId);
    for (const [code, subject] of this.codes) if (subject === person) this.codes.delete(code);
  }

  /** The claims of a living access token. */
  read(accessToken: string | null | undefined) {
    const claims = verifyJwt(accessToken, 'access');
    return claims && this.signIns.has(String(claims.gId)) ? claims : null;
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
    this.signIns.set(groupId, { subject, refreshId });
    const claims = { sub: subject, aud: audience, gId: groupId };
    return {
      access_token: signJwt({ type: 'access', ...claims, jti: randomUUID() }, accessSeconds),
      refresh_token: signJwt({ type: 'refresh', ...claims, jti: refreshId }, refreshSeconds),
      token_type: 'Bearer',
      expires_in: accessSeconds,
    };
  }
}
