/*
 * Collects what reports say about a person and a visit: identities and contacts from the root
 * store, campaign marks and the referrer from the page. Nothing is kept here between calls, so
 * each report gets the state of its own moment. Empty values become undefined.
 */
import { addressForLog } from '#shared/logRules.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { getUtmFromUrl } from '#shared/campaign.ts';
import { urlQueryService } from '#shared/urlQueryService.ts';

/** Who reports and where they came from. */
export class MetricsBase {
  constructor(readonly rootStore: RootStore) {}

  /** Who is here, as every report says it. Nothing stands for what is not known. */
  getUserInfo(): ReportedPerson {
    const { authStore, eventStore, participantStore, userStore } = this.rootStore;
    const { id, clientUniqueId, name, participantInfo } = participantStore;
    // The token's `eid` wins over the one in the page's address, which counts only when the token
    // has none.
    const externalUserId = authStore.accessTokenDecoded.eid || urlQueryService.userParams.externalUserId;
    return {
      participantId: eventStore.playbackEvent?.id ? undefined : id || undefined,
      externalUserId: externalUserId && toBase64(externalUserId),
      clientUniqueId: clientUniqueId || undefined,
      tokenGroupId: authStore.tokenGroupId || undefined,
      userId: userStore.id || undefined,
      userName: name || userStore.username || 'Guest participant',
      email: participantInfo.email || undefined,
      phone: participantInfo.phone || undefined,
    };
  }
}

export type ReportedPerson = Partial<
  Record<
    'participantId' | 'externalUserId' | 'clientUniqueId' | 'tokenGroupId' | 'userId' | 'userName' | 'email' | 'phone',
    string
  >
>;

/** The campaign of the page's address: `utmSource`, `utmMedium` and so on. */
export function getCampaignFields(): Record<string, string> {
  const fields = Object.entries(getUtmFromUrl()).map(([name, value]) => {
    // The name needs a non-empty part after its first underscore, or the next line throws.
    // `utm_source` gives `source` and so `utmSource`.
    const word = name.split('_')[1]!;
    return [`utm${word[0]!.toUpperCase()}${word.slice(1)}`, value];
  });
  return Object.fromEntries(fields);
}

export function getReferrer(): string | undefined {
  return addressForLog(globalThis.document?.referrer || urlQueryService.params.referrer || '') || undefined;
}

/**
 * `btoa` throws on characters above 255, so the text is turned into UTF-8 bytes first: `é` becomes
 * two bytes and gives `w6k=`.
 */
const toBase64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)));
