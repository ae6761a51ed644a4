import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import type { Logger } from '#modules/Telemetry/logger.ts';
import { getAddressWithoutTokens } from '#shared/address.ts';
import { settings } from '../../../settings.ts';

/**
 * Makes the link with which a phone goes on in the mobile application. It signs the person in there, and in this browser
 * again when they come back. Rejects when the service gives no code for that.
 */
export async function buildMobileAppAuthorizeLink(
  roomAlias: string,
  authStore: Pick<AuthStore, 'isUser' | 'authorize'>,
  logger: Pick<Logger, 'info' | 'error'>,
  setLink: (link: string) => void,
) {
  const getCode = async () => {
    if (!authStore.isUser) return undefined;
    const { data, error } = await authStore.authorize();
    if (data) return data.code;
    const message = 'MobileAppLauncher: Failed to authorize';
    logger.error(message, { error, case: 'authorize' });
    throw new Error(message);
  };
  // A code works a single time.
  const code = await getCode();
  const browserCode = await getCode();

  const back = getAddressWithoutTokens('fromAppPage');
  if (browserCode) back.searchParams.set('code', browserCode);
  back.searchParams.set('fromAppPage', '1');

  const link = buildMobileAppRoomLink(roomAlias, 'https:', settings.mobileAppsHost, code, back.href);
  const has = { hasCode: Boolean(code), hasBrowserCode: Boolean(browserCode) };
  logger.info('MobileAppLauncher: authorize link', has);
  setLink(link);
}

export function buildMobileAppRoomLink(
  roomAlias: string,
  protocol: string,
  host = location.host,
  code?: string,
  returnAddress?: string,
): string {
  const query = getAddressWithoutTokens().searchParams;
  if (code) query.set('code', code);
  if (returnAddress) query.set('to', returnAddress);
  const search = query.toString();
  return `${protocol}//${host}/room/${encodeURIComponent(roomAlias)}${search && `?${search}`}`;
}
