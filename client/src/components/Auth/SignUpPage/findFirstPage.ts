import { getAddressWithoutTokens, getRedirectTarget } from '#shared/address.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { getInviteOfTarget } from './inviteOfTarget.ts';

interface NewPerson {
  /** Where the person can work; nothing when no space could be made. */
  spaceId?: string;
  userId?: string;
  accountId?: string;
  isInviteActivated: boolean;
}

/** Where a person goes on who has just signed up: a path of this site, or a whole address of another of ours. */
export async function findFirstPage({ spaceId, userId, accountId, isInviteActivated }: NewPerson): Promise<string> {
  const target = getRedirectTarget();
  const query = getAddressWithoutTokens('trf').searchParams;
  // The invite has done its work.
  const isInviteUsed = isInviteActivated && Boolean(getInviteOfTarget().inviteId);

  if (target !== '/' && !isInviteUsed) {
    query.delete('to');
    return addQuery(target, query);
  }
  if (query.get('to') !== '/') query.delete('to');
  return addQuery(spaceId ? await chooseStart(spaceId, { userId, accountId }) : '/', query);
}

/** The way to the first call, where the service offers it, else the space. */
async function chooseStart(spaceId: string, attributes: object): Promise<string> {
  try {
    featureFlags.updateAttributes({ ...attributes });
    await featureFlags.growthbook.refreshFeatures({ timeout: 5000 });
    return featureFlags.getFlagValue('vqFirstVisitNewPath') ? '/' : `/space/${spaceId}`;
  } catch (error) {
    logger.error('Auth: Failed to refresh feature flags after signup', { error, case: 'findFirstPage' });
    const { roomId } = getInviteOfTarget();
    return roomId ? `/room/${roomId}` : `/space/${spaceId}`;
  }
}

function addQuery(address: string, query: URLSearchParams): string {
  const url = new URL(address, location.href);
  for (const [name, value] of query) url.searchParams.set(name, value);
  return url.origin === location.origin ? `${url.pathname}${url.search}${url.hash}` : url.href;
}
