import type { PaymentStore } from '../Payment/PaymentStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** The support-chat widget. It is not loaded yet: whoever builds the support chat takes these methods over. */
export class CarrotQuest {
  readonly isReady: boolean = false;
  /** The chat speaks to the person. Kept up to date while the state of its dialog is watched. */
  readonly isDialogOpen: boolean = false;

  constructor(
    readonly userStore: UserStore,
    readonly paymentStore: PaymentStore,
  ) {}

  async init() {}
  async openChat(_spaceId?: string) {}
  trackPageView(_url: string) {}
  trackUserSignIn() {}
  trackUserSignUp(_details: { isEmailSubscriptionEnabled?: boolean; spaceUrl: string }) {}
  updateUserInfo() {}
  updateUserSpaceRole(_role: string) {}
  startWatchBotDialogState() {}
  stopWatchBotDialogState() {}
  dispose() {}
}
