import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import { askOpenerForAccessToken, isRoomChatPopup } from '#modules/Chat/chatWindows.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { getQueryParam, urlQueryService } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { settings } from '../../settings.ts';
import { getBrowserAuthSuccessPath } from './getBrowserAuthSuccessPath.ts';

let session: Promise<void> | undefined;

/** Once per page: a sign-in code works a single time. */
export function startSession(authStore: AuthStore): Promise<void> {
  return (session ??= start(authStore));
}

async function start(authStore: AuthStore) {
  const code = getQueryParam('code');
  if (code && location.hostname !== settings.inMobileAppHost) {
    // Nobody may find it in the address any more, neither a bookmark nor a log.
    urlQueryService.removeParamsFromUrl('code');
    return signInWithCode(authStore, code);
  }

  const successPath = getBrowserAuthSuccessPath();
  if (successPath && authStore.isUser) return redirectTo(successPath);
  await authStore.init((isRoomChatPopup() && (await askOpenerForAccessToken())) || undefined);
}

async function signInWithCode(authStore: AuthStore, code: string) {
  try {
    if (authStore.isUser) await authStore.logout();
  } catch (error) {
    logger.warn('Auth: Failed to sign out before a new sign-in', { case: 'signInWithCode', error });
    return;
  }
  await authStore.exchangeAuthCode(code);
}
