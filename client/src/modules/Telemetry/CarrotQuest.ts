/*
 * Loads the support widget, signs the person in to it and passes on events and properties. A start
 * loads the script, connects, and registers a callback that sets `isReady`. That flag gates the
 * rest: `openChat` waits for it, while tracking and identifying do nothing before it. Two
 * reactions follow the user, one to sign in to the widget once it is ready and a token is there,
 * the other to report a sign-out. Calls that can throw go through `guard`, which logs the failure
 * and lets the client go on.
 */
import Cookies from 'js-cookie';
import { action, observable, reaction, when } from 'mobx';
import { settings } from '../../settings.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { addressForLog } from '#shared/logRules.ts';
import type { PaymentStore } from '../Payment/PaymentStore.ts';
import { getClientInfo, isIframe } from '#shared/clientInfo.ts';
import { getClientUniqueId } from '#shared/identifiers.ts';
import { loadScriptWithRetries } from '../Chunks/loadScript.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import type { UserStore } from '../User/UserStore.ts';
import { logger } from './logger.ts';
import { createWidgetQueue } from './supportWidget.ts';

/** The support chat, a widget of another firm: brings it when it is wanted and tells it whom it talks to. */
export class CarrotQuest {
  @observable accessor isReady = false;
  /** The chat speaks to the person. Kept up to date while the state of its dialog is watched. */
  @observable accessor isDialogOpen = false;

  /**
   * Serves both as the delay of the warning in a start and as the longest wait of openChat.
   */
  private readonly HEALTH_CHECK_TIMEOUT_MS = 5000;
  /**
   * Set after the first sign-in that did not throw, and not cleared on sign-out.
   */
  private isLoggedIn = false;
  /**
   * Present only while a start is running.
   */
  private starting: Promise<void> | undefined;
  private healthCheckTimerId: ReturnType<typeof setTimeout> | undefined;
  private watchBotDialogTimerId: ReturnType<typeof setInterval> | undefined;
  private reactionDisposers: readonly (() => void)[] = [];

  constructor(
    readonly user: UserStore,
    readonly payments: PaymentStore,
  ) {}

  /** The page's address can switch the chat off. */
  get isDisabled() {
    return Boolean(getQueryParam('disableSupport'));
  }

  @action setIsReady(isReady: boolean) {
    this.isReady = isReady;
  }
  @action setIsChatOpen(isOpen: boolean) {
    this.isDialogOpen = isOpen;
  }

  /** Never fails; after a failure the next call tries again. Calls during a start share it. */
  async init() {
    // A disabled chat returns quietly here, and waitForChat then runs into its timeout.
    if (this.isDisabled || this.isReady) return;
    // A start catches its own errors, so this promise does not reject. Clearing the field at the
    // end is what lets a later call try again.
    this.starting ??= this.start().finally(() => (this.starting = undefined));
    await this.starting;
  }

  async openChat(spaceId?: string) {
    if (!(await this.waitForChat())) return;
    // A failed request is only logged: `data` is then missing, its spread adds nothing, and the
    // chat still opens.
    const { data, error } = await pelQuintApiClient.accounts.getPublicMeta(spaceId);
    if (error) logger.warn('CarrotQuest: open chat error', { error, case: 'openChat' });
    const { userAgent: _, ...device } = getClientInfo();
    this.updateUser({ ...data, clientUniqueId: getClientUniqueId(), ...device });
    guard('CarrotQuest: open widget error', { case: 'openChat' }, () => widget().open());
  }

  /** For somebody who has asked for the support: answers whether its chat can be had. */
  async waitForChat(): Promise<boolean> {
    await this.init();
    try {
      // The wait begins after init has settled, so the time spent loading the script does not
      // count towards the 5000 ms. It rejects when the time is up.
      await when(() => this.isReady, { timeout: this.HEALTH_CHECK_TIMEOUT_MS });
      return true;
    } catch {
      logger.warn('CarrotQuest: open chat timed out waiting for ready', { case: 'openChat' });
      return false;
    }
  }

  trackPageView(url: string) {
    // The query is cut off, as it may hold an access link: /room/a?accessLink=x is told as
    // /room/a.
    this.track(CarrotQuestEvent.PageView, 'CarrotQuest: page view error', 'trackPageView', { url: addressForLog(url) });
  }

  trackUserSignUp(details: { isEmailSubscriptionEnabled?: boolean; spaceUrl: string }) {
    this.track(CarrotQuestEvent.SignUp, 'CarrotQuest: sign up error', 'trackUserSignUp');
    this.updateUserInfo(details);
  }

  trackUserSignIn() {
    // Does nothing when the reaction has signed the person in already.
    this.auth();
    this.track(CarrotQuestEvent.SignIn, 'CarrotQuest: auth error', 'trackUserSignIn');
  }

  trackUserSignOut() {
    this.track(CarrotQuestEvent.SignOut, 'CarrotQuest: sign out error', 'trackUserSignOut');
  }

  updateUserInfo(extra: object = {}) {
    const { userInfo } = this.user;
    if (!userInfo) return;
    const { userId, username, email, phone } = userInfo;
    const plan = this.payments.currentPlan?.alias;
    // Phone and plan are left out when unknown. `extra` comes last, so its values win over those
    // above.
    this.updateUser({
      $name: username,
      $email: email,
      ...(phone && { $phone: phone }),
      userId,
      ...(plan && { plan }),
      ...extra,
    });
  }

  updateUserSpaceRole(spaceRole: string) {
    this.updateUser({ spaceRole });
  }

  /** Plans that only the support sells wait for its answer. */
  startWatchBotDialogState() {
    // Without this a second start would overwrite the timer's id, and the first interval could no
    // longer be stopped.
    this.stopWatchBotDialogState();
    // What was seen last time may be over: a dialog that opens now must show as a change.
    this.setIsChatOpen(false);
    // The state is polled, so a change can show up to a second late.
    this.watchBotDialogTimerId = setInterval(() => {
      const isNoticeShown = document.querySelector('.carrot-notification-container') !== null;
      this.setIsChatOpen(isNoticeShown || globalThis.carrotquest?.messenger?.state === 'notification');
    }, 1000);
  }

  stopWatchBotDialogState() {
    // Leaves `isDialogOpen` as it was last seen.
    clearInterval(this.watchBotDialogTimerId);
  }

  /** The widget itself stays on the page. */
  dispose() {
    this.stopFollowing();
    this.stopWatchBotDialogState();
  }

  private async start() {
    try {
      // Inside a frame of another site, browsers accept a cookie only with SameSite=None and
      // Secure. It lasts 100 days.
      if (isIframe()) {
        Cookies.set('carrotquest_testcookie', '1', { expires: 100, sameSite: 'None', secure: true });
      }
      // When the global is there, the script has been loaded and connected before, so a repeated
      // start only renews the timer and the reactions.
      if (!globalThis.carrotquest) {
        await loadScriptWithRetries(settings.supportWidgetScript);
        // Keeps the object if the script has set one itself; otherwise a queue holds the calls
        // until the script takes over.
        globalThis.carrotquest ??= createWidgetQueue();
        globalThis.carrotquest.connect(settings.supportWidgetKey);
      }
      // An earlier start may have left its timer and reactions, and a second set would report each
      // sign-out twice.
      this.stopFollowing();
      // Only warns. A widget that comes later still becomes ready.
      this.healthCheckTimerId = setTimeout(() => {
        if (!this.isReady) logger.warn('CarrotQuest: failed to load, init timed out', { case: 'init' });
      }, this.HEALTH_CHECK_TIMEOUT_MS);
      // The reactions are set up before the callback is registered, so they see the chat become
      // ready even if it is called at once.
      this.reactionDisposers = this.followUser();
      globalThis.carrotquest.onReady(() => this.setIsReady(true));
    } catch (error) {
      logger.warn('CarrotQuest: failed to init carrot quest', { message: (error as Error).message });
    }
  }

  private stopFollowing() {
    clearTimeout(this.healthCheckTimerId);
    for (const dispose of this.reactionDisposers) dispose();
    this.reactionDisposers = [];
  }

  /**
   * The first reaction also runs at once, for a person who is known already. It watches a boolean,
   * so replacing one token with another does not trigger it. The second reacts to changes only: a
   * page opened without a sign-in reports no sign-out.
   */
  private followUser() {
    return [
      reaction(
        () => this.isReady && Boolean(this.user.carrotQuestToken),
        (isKnown) => isKnown && this.auth(),
        { name: 'CarrotQuest auth', fireImmediately: true },
      ),
      reaction(
        () => this.user.auth.isTokenFetched,
        (isSignedIn) => !isSignedIn && this.trackUserSignOut(),
        { name: 'CarrotQuest sign out' },
      ),
    ];
  }

  /** Once in the life of the page. */
  private auth() {
    const { id, carrotQuestToken } = this.user;
    if (!this.isReady || this.isLoggedIn || !id || !carrotQuestToken) return;
    guard('CarrotQuest: Cant update user info', { case: 'auth' }, () => {
      widget().auth(id, carrotQuestToken);
      // Stands after the call, so a sign-in that throws can be tried again.
      this.isLoggedIn = true;
      this.updateUserInfo();
    });
  }

  private updateUser(properties: object) {
    // Properties given before the widget is ready are dropped, not kept for later; the sign-in
    // sends the person's own data itself.
    if (this.isReady) guard('CarrotQuest: identify error', properties, () => widget().identify(properties));
  }

  private track(event: CarrotQuestEvent, failure: string, method: string, properties?: object) {
    if (this.isReady) guard(failure, { case: method }, () => widget().track(event, properties));
  }
}

export const CarrotQuestEvent = {
  SignUp: '$registered',
  SignIn: '$authorized',
  SignOut: 'User Logout',
  PageView: '$page_view',
} as const;
export type CarrotQuestEvent = (typeof CarrotQuestEvent)[keyof typeof CarrotQuestEvent];

/**
 * Looked up at each call, because the script replaces the queue with the real widget. Callers must
 * have seen `isReady` first.
 */
const widget = () => globalThis.carrotquest!;

/** A failure of the widget is no failure of the client. */
function guard(failure: string, context: object, run: () => void) {
  // Catches what is thrown during the call, not a promise that rejects later.
  try {
    run();
  } catch (error) {
    logger.warn(failure, { error, ...context });
  }
}
