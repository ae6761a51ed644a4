import type { RootStore } from '../Root/RootStore.ts';
import type { PaymentCurrency } from '../Shared/accounts.ts';
import type { ReactionType } from '../Shared/ui.ts';
import { urlQueryService } from '../Shared/urlQueryService.ts';
import { Marketing } from './Marketing.ts';

/** Usage metrics of the call and of the marketing goals. */
export class Metrics {
  readonly marketing = new Marketing();

  constructor(readonly rootStore: RootStore) {}

  // Nothing is measured yet: the usage reports of a call take these over.
  start() {}
  stop() {}
  trackJoinRoom() {}
  trackJoinEvent() {}
  trackCameraInUse(_isOn: boolean) {}
  trackMicrophoneInUse(_isOn: boolean) {}
  trackReaction(_reaction: { roomAlias: string; reactionType: ReactionType }) {}
  trackAnnouncementEvent(_event: { event: string; announcementId: string }) {}
  trackProdamusPaymentEvent(_event: {
    type: string;
    amount: number | undefined;
    currency: PaymentCurrency | undefined;
    announcementId: string;
  }) {}
  /** The totals of the call so far. */
  readonly collectedMetrics: Readonly<Record<string, unknown>> = {};
  resetCollectedMetrics() {}

  /** Who is here, as every report says it. Nothing stands for what is not known. */
  getUserInfo(): ReportedPerson {
    const { authStore, eventStore, participantStore, userStore } = this.rootStore;
    const { id, clientUniqueId, name, participantInfo } = participantStore;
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

const toBase64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)));
