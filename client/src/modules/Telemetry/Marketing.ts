/*
 * Passes page views, goals and named metrics on to two outside counters. Input comes from direct
 * calls, from the bus event that brings the profile, and from a click listener on the window. The
 * named track methods end in trackMetric, which gives Yandex the name and value as they are and
 * Google a cleaned name with a payload. Clicks go their own way, since their state, value and text
 * are laid out differently for the two. One flag, raised at construction and lowered by the first
 * loaded profile, decides whether that profile counts as a sign-in.
 */
import { addressForLog } from '#shared/logRules.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { AppEvent } from '#shared/busEvents.ts';
import type { UserInfoRecord } from '../User/UserStore.ts';
import { hasQueryParam } from '#shared/urlQueryService.ts';
import { logger } from './logger.ts';
import type { MetricsGoal } from './MetricsGoal.ts';
import { SignUpGoals } from './SignUpGoals.ts';
import type { UiStatsId } from './UiStatsId.ts';
import { withoutSecrets } from './withoutSecrets.ts';
import { isCounterDebugOn, YaTracker } from './YaTracker.ts';

/**
 * Tells the outside counters, Yandex Metrica and Google Analytics, what people do. Either may be missing on a page.
 * Clicks need no call: an element with `data-stats` is counted by itself. It lives as long as the page.
 */
export class Marketing {
  readonly yaTracker = new YaTracker();
  /**
   * Gets this object while it is still being built: the tracker above exists by now, but the
   * fields below are not set yet.
   */
  readonly signUpGoals = new SignUpGoals({ metrics: this });
  /** The sign-in form leads to a page with a one-time code; who signs in is known once that page has the profile. */
  private isSigningIn = hasQueryParam('code');

  constructor() {
    eventBus.register(this);
    // On the way down, before handlers of the element can stop the event or leave the page.
    globalThis.window?.addEventListener('click', this.mouseClickHandler, true);
  }

  /**
   * Both counters get the same path from addressForLog. An error in either call is logged and
   * stops here, so counting cannot break navigation; when the first call throws, the second is
   * skipped.
   */
  trackPageView(url: string) {
    const path = addressForLog(url);
    try {
      this.yaTracker.trackPageView(path);
      globalThis.gtag?.('event', 'page_view', { page_location: path });
    } catch (error) {
      logger.error('Metrics: Failed to track pageview', { error, url: path });
    }
  }

  /**
   * Unlike a metric's name, a goal's name goes to Google unchanged, so hyphens and underscores
   * must match what is set up there.
   */
  reachGoal(goalName: Goal) {
    logger.info('Reached goal', { goalName });
    this.yaTracker.reachGoal(goalName);
    globalThis.gtag?.('event', goalName, {});
  }

  /**
   * For example, trackLeaveRoom('alias') gives Yandex 'room:leave' with 'alias', and Google
   * 'room_leave' with { value: 'alias' } plus the common fields from prepareMetricPayload.
   */
  trackMetric(name: string, value?: unknown) {
    const isDebug = isCounterDebugOn();
    if (isDebug && !globalThis.gtag) console.warn('Google Analytics tag not loaded');
    if (isDebug && !this.yaTracker.isLoaded()) console.warn('Yandex Metrika tag not loaded');

    if (this.yaTracker.isLoaded()) this.yaTracker.sendEvent(name, value);
    // Names with a colon are not allowed there.
    const googleName = name.replaceAll(':', '_');
    // The payload is looked up by the cleaned name, so the keys of valueKeys must be written with
    // underscores.
    sendToGoogle(googleName, prepareMetricPayload(googleName, value));
  }

  trackStatsEvent(name: UiStatsId, value?: unknown) {
    this.trackMetric(name, value);
  }
  trackAbEvent(name: string, value: object) {
    this.trackMetric(name, value);
  }

  trackUserRegistrationAttempt(email: string) {
    this.trackMetric('user:register:attempt', email);
  }
  trackUserRegistration(email: string) {
    this.trackMetric('user:register:success', email);
  }
  trackUserLogin(email: string) {
    this.trackMetric('user:login:success', email);
  }
  /** Not the invite's id: it gives a role to whoever has it. */
  trackInviteActivation(spaceId: string) {
    this.trackMetric('user:invite:success', spaceId);
  }

  trackSpaceCreation(spaceId: string) {
    this.trackMetric('user:createSpace:success', spaceId);
  }
  trackEnterSpaceAttempt(spaceId: string) {
    this.trackMetric('user:enterSpace:attempt', spaceId);
  }
  trackEnterSpace(spaceId: string) {
    this.trackMetric('user:enterSpace:success', spaceId);
  }
  /**
   * Opening and closing are two metrics without a value, so Google gets just the common fields
   * with them.
   */
  trackSpaceSearchOpen(isOpen: boolean) {
    this.trackMetric(isOpen ? 'ui_spaces_space_find' : 'ui_spaces_space_find_close');
  }

  trackRoomCreation(roomAlias: string) {
    this.trackMetric('user:createRoom:success', roomAlias);
  }
  trackEnterRoomAttempt(roomAlias: string) {
    this.trackMetric('user:enterRoom:attempt', roomAlias);
  }
  trackEnterRoom(roomAlias: string) {
    this.trackMetric('user:enterRoom:success', roomAlias);
  }
  trackLeaveRoom(roomAlias: string) {
    this.trackMetric('room:leave', roomAlias);
  }
  trackModeratorLeavesRoom(roomAlias: string) {
    this.trackMetric('room:moderatorLeave', roomAlias);
  }
  trackRoomPresence(roomAlias: string, tag = '') {
    // An empty tag adds nothing: '' gives 'room:sessionPresence', while 'host' gives
    // 'room:host_sessionPresence'.
    this.trackMetric(`room:${tag && `${tag}_`}sessionPresence`, roomAlias);
  }
  trackRoomUnstableConnection(roomAlias: string) {
    this.trackMetric('room:unstableConnection', roomAlias);
  }
  /** Called by `Metrics`, which counts the message as well. */
  trackSentChatMessage(roomAlias: string) {
    this.trackMetric('room:chatMessage', roomAlias);
  }
  trackRoomSearchOpen(isOpen: boolean) {
    this.trackMetric(isOpen ? 'ui_rooms_room_find' : 'ui_rooms_room_find_close');
  }

  trackLeaveEvent(eventId: string) {
    this.trackMetric('event:leave', eventId);
  }
  trackRoomRecordDownload(recordName: string) {
    this.trackMetric('room:downloadRecord', recordName);
  }
  trackRoomReportDownload(roomAlias: string) {
    this.trackMetric('room:downloadReport', roomAlias);
  }
  trackRoomStatsDateSelect() {
    this.trackMetric('ui_stats_change_date');
  }
  trackRecordingPlayback(userStatus: string, userRole?: string, userTariff?: string) {
    const viewer = { user_status: userStatus, user_role: userRole, user_tariff: userTariff };
    this.trackMetric('ui_recording_playback_view', viewer);
  }

  @subscribe(AppEvent.UserInfoLoaded)
  handleUserInfoLoaded({ payload }: BusEvent<typeof AppEvent.UserInfoLoaded>) {
    // Set on each load of the profile, before the sign-in check, so a changed subscription is
    // passed on too.
    this.yaTracker.setUserParams({ payment_status: getPaymentStatus(payload) });
    if (!this.isSigningIn) return;
    // Lowered before the tracking calls, so that a later reload of the profile is not counted as
    // another sign-in.
    this.isSigningIn = false;
    this.trackUserLogin(payload.email ?? '');
    this.reachGoal('signin_button');
  }

  /**
   * An arrow function, because the window calls it without this object as `this`. As a field it is
   * already set when the constructor hands it over.
   */
  private readonly mouseClickHandler = ({ target: clicked }: MouseEvent) => {
    // The click often lands on a child, such as an icon in a button, so the mark is looked for on
    // the element itself and then upwards. A target that is no element finds nothing.
    const marked = clicked instanceof Element ? clicked.closest<HTMLElement>('[data-stats]') : null;
    const { stats: name, statsValue: value, qaEnable, goal } = marked?.dataset ?? {};
    // Past this line the target is known to be an Element, which the casts below rely on.
    if (!name) return;
    if (goal) this.reachGoal(goal as Goal);

    // `data-qa-enable` tells how it was before the click, a box how it is now.
    const isOn = qaEnable === undefined ? checkedStateOf(clicked as Element) : qaEnable === 'false';
    // With data-qa-enable="true" it was on before the click, so the state is 'off'; "false" gives
    // 'on'. Without the attribute, a clicked checkbox or radio gives its own state, and other
    // elements give none.
    const state = isOn === undefined ? undefined : onOrOff(isOn);
    // The text is that of the clicked element, not of the marked one, so an icon without text is
    // reported to Yandex as 'click'.
    const text = (clicked as Element).textContent?.trim();
    if (this.yaTracker.isLoaded()) this.yaTracker.sendUIEvent(name, [state, value, text || 'click']);

    // The state is spread last, so it wins where valueKeys has already put the value under
    // 'state'.
    const payload = { ...prepareMetricPayload(name, value), ...(state && { state }) };
    // The text stands in for the value just when there is no value, no state and no common field.
    sendToGoogle(name, Object.keys(payload).length === 0 && text ? { value: text } : payload);
  };
}

/**
 * Checks calls made from code. A goal out of `data-goal` is cast to this type, so the markup must
 * spell it right.
 */
type Goal =
  | MetricsGoal
  | 'success_registration'
  | 'signin_button'
  | 'signup_button'
  | 'pay_personal'
  | 'pay_business'
  | 'pay_enterprise'
  | 'room_visit'
  | 'room_list'
  | 'room_5m'
  | 'onboarding_start'
  | 'onboarding_end'
  | 'onboarding_close'
  | 'temp-call-get-link-icon-button'
  | 'free-call-header-signup-button';

function sendToGoogle(name: string, payload: object) {
  // Printed in debug mode even if the Google tag is absent, so metrics can be watched without it.
  if (isCounterDebugOn()) console.log('Metric', name, payload);
  globalThis.gtag?.('event', name, payload);
}

/**
 * Joins the page's common fields, stripped by withoutSecrets because they leave for an outside
 * service, with the value under its own key. 'ui_room_reaction' with 'heart' gives { reaction:
 * 'heart' }; a name not listed with true gives { value: 'on' }. An undefined value adds no key,
 * but null, 0 and '' are kept.
 */
function prepareMetricPayload(name: string, value: unknown): Record<string, unknown> {
  const who = withoutSecrets(globalThis.qmr ?? {});
  if (value === undefined) return who;
  return { ...who, [valueKeys.get(name) ?? 'value']: typeof value === 'boolean' ? onOrOff(value) : value };
}

/** What Google Analytics knows a metric's value as, where it is not `value`. */
const valueKeys = new Map([
  ['ui_room_reaction', 'reaction'],
  ['ui_profile_change_language', 'language'],
  ['ui_effects_background_kind', 'background'],
  ['ui_room_pip_state', 'state'],
]);

/**
 * Undefined means that the element has no such state, which differs from false, an unticked box.
 */
function checkedStateOf(element: Element): boolean | undefined {
  const isBox = element instanceof HTMLInputElement && ['checkbox', 'radio'].includes(element.type);
  return isBox ? element.checked : undefined;
}

const onOrOff = (isOn: boolean) => (isOn ? 'on' : 'off');

/**
 * A past payment is looked at first: whoever once paid and has no active subscription is
 * 'churned', even on a trial plan now. A missing plan counts as 'free_only'.
 */
function getPaymentStatus({ lastPaidPlanAlias, isSubscriptionActive, planAlias }: UserInfoRecord) {
  if (lastPaidPlanAlias) return isSubscriptionActive ? 'paid' : 'churned';
  return planAlias?.includes('trial') ? 'trial' : 'free_only';
}
