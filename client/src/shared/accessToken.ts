import { jwtDecode, type JwtPayload } from 'jwt-decode';

/** What an access token says of its holder. */
export interface AccessTokenInfo {
  type?: string;
  subType?: string;
  aud?: string;
  /** The user or guest who holds the token. */
  ownerId?: string;
  /** In seconds. */
  expiredAt?: number;
  /** In seconds. */
  issuedAt?: number;
  issuer?: string;
  jti?: string;
  coId?: string;
  cId?: string;
  /** The group that stands for the person where there is no user id. */
  gId?: string;
  /** Marks a temporary user. */
  tmp?: boolean;
  /** The person's id in an outside system. */
  eid?: string;
}

/**
 * Reads a token that the service has just issued, without checking its signature, which only the service can. It is valid
 * whatever this computer's clock says. A broken one, or one without a life, says nothing.
 */
export function decodeAccessToken(token: string): AccessTokenInfo {
  try {
    const { type, subType, aud, sub, exp, iat, iss, jti, coId, cId, gId, tmp, eid } = jwtDecode<TokenPayload>(token);
    if ((exp ?? 0) <= (iat ?? 0)) return {};
    return {
      type,
      subType,
      aud: aud === undefined ? undefined : String(aud),
      ownerId: sub,
      expiredAt: exp,
      issuedAt: iat,
      issuer: iss,
      jti,
      coId,
      cId,
      gId,
      tmp,
      eid,
    };
  } catch {
    return {};
  }
}

type TokenPayload = JwtPayload & Pick<AccessTokenInfo, 'type' | 'subType' | 'coId' | 'cId' | 'gId' | 'tmp' | 'eid'>;
