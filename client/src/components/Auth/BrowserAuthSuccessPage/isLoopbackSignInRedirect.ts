import { parseUrl } from '#shared/urlQueryService.ts';
import { settings } from '../../../settings.ts';

/** Whether the address hands a finished sign-in to an application on this machine that has no links of its own. */
export function isLoopbackSignInRedirect(address: string): boolean {
  const url = settings.isLoopbackSignInAllowed ? parseUrl(address) : null;
  if (url?.protocol !== 'http:' || url.username || url.password) return false;
  return url.hostname === '127.0.0.1' && url.pathname === '/auth/signin';
}
