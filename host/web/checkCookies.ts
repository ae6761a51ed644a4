/*
 * Builds a list of report lines, first about the cookie file on disk and then about the session's
 * token cookies. A missing file ends the report before the session is asked. Otherwise each
 * matching cookie adds a heading and then its claims or the decoding error.
 */
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { jwtDecode, type JwtPayload } from 'jwt-decode';
import type { CookieCheckLine } from '../bridge/types.ts';
import type { Runtime } from '../runtime/runtime.ts';

/** Tells what the stored sign-in cookies hold, never their values: the first question when someone is signed out. */
export async function checkCookies({ userDataFolder, session }: Pick<Runtime, 'userDataFolder' | 'session'>) {
  const path = join(userDataFolder, 'Cookies');
  const result: CookieCheckLine[] = [`Checking Cookies file at ${path}...`, `Local timestamp: ${Date.now()}`];

  // With this option a missing file gives undefined instead of throwing.
  const file = statSync(path, { throwIfNoEntry: false });
  if (!file) return [...result, 'No Cookies file found.'];
  result.push(`Cookies file found, size: ${file.size} bytes, modified: ${file.mtime.toLocaleString()}. `);

  const cookies = await session.cookies();
  result.push(`Found ${cookies.length} (all) cookies in the session. Below list of our cookies:`);
  for (const { name, value, domain } of cookies) {
    const isOurs = domain.includes('skarnovetic') || domain.includes('vortaxel');
    if (!isOurs || !name.toLowerCase().includes('token')) continue;
    result.push(`Decoded JWT token for cookie '${name}':`, describeToken(name, value));
  }
  return result;
}

/**
 * Decodes without checking the signature. A value that is no JWT becomes a text line, so one bad
 * cookie does not end the loop.
 */
function describeToken(name: string, value: string): CookieCheckLine {
  try {
    const { type, sub, iat, exp, aud } = jwtDecode<JwtPayload & { type?: unknown }>(value);
    return { type, sub, iat, exp, aud };
  } catch (error) {
    return `Failed to decode JWT token for cookie '${name}': ${(error as Error).message}`;
  }
}
