/*
 * Measures how a person spends a call or an event and sends it in periods of 20 seconds. Switches
 * for camera, microphone, tab and demos, together with lists and counters, gather the usage; an
 * interval takes it, adds it to the running sums and sends it as a room or an event report. Ids
 * and user data are read from the stores at the moment of sending, and a record without the needed
 * ids is held back. Joins, onboarding steps and announcement events are sent at once, apart from
 * the interval.
 */
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { RootStore } from '../Root/RootStore.ts';
import type { PaymentCurrency } from '#shared/accounts.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { getClientInfo } from '#shared/clientInfo.ts';
import { getClientBrand } from '#shared/deployment.ts';
import { DemoType } from '#shared/media.ts';
import { getRoomKind } from '#shared/rooms.ts';
import { ReactionType } from '#shared/ui.ts';
import { urlQueryService } from '#shared/urlQueryService.ts';
import {
  AnalyticsEventCategory,
  type AnnouncementAnalyticsEvent,
  eventsOfPayment,
  OnboardingEvent,
  OnboardingTarget,
} from './analyticsEvents.ts';
import { logger } from './logger.ts';
import { Marketing } from './Marketing.ts';
import { getCampaignFields, getReferrer, MetricsBase } from './MetricsBase.ts';
import { MicrophoneActivityTracker } from './MicrophoneActivityTracker.ts';
import { ToggleKind, UsageToggles } from './UsageToggles.ts';

/** Tells the service's analytics every 20 seconds how a person spends a call or the viewing of an event. */
export class Metrics extends MetricsBase {
  readonly marketing = new Marketing();
  readonly microphoneActivityTracker = new MicrophoneActivityTracker(this);
  readonly TIMER_PERIOD_IN_SEC = 20;
  /** Sums of what was reported since the last reset. */
  collectedMetrics: Readonly<Record<string, number | Record<string, number>>> = {};

  private timerHandle: ReturnType<typeof setInterval> | undefined;
  /**
   * Undefined until the first start(), so switches before it are ignored. It stays after stop(),
   * and the next start() replaces it.
   */
  private toggles: UsageToggles | undefined;
  // What is counted between two calls goes into the first report of the next.
  private chatSentMessagesCount = 0;
  private reactions: readonly ReactionType[] = [];

  constructor(rootStore: RootStore) {
    super(rootStore);
    eventBus.register(this);
  }

  /** Begins a new period; a running one is dropped. */
  start() {
    // Clears the old interval and listener first, so two periods cannot run at once and report
    // twice.
    this.stop();
    // Who comes back after a lost connection may well be looking at another tab.
    this.toggles = new UsageToggles(this.TIMER_PERIOD_IN_SEC, !globalThis.document?.hidden);
    this.timerHandle = setInterval(() => this.report(), this.TIMER_PERIOD_IN_SEC * 1000);
    globalThis.document?.addEventListener('visibilitychange', this.onTabSwitch);
  }

  /**
   * The unfinished period is not reported. Reactions and messages counted in it stay for the next
   * start(). Calling this before start() or twice does no harm.
   */
  stop() {
    clearInterval(this.timerHandle);
    globalThis.document?.removeEventListener('visibilitychange', this.onTabSwitch);
  }

  trackJoinRoom() {
    const { roomStore, paymentStore } = this.rootStore;
    const room = {
      roomType: roomStore.type ?? undefined,
      isBreakoutRoom: roomStore.isBreakoutRoom,
      planAlias: paymentStore.currentPlan?.alias,
      referer: getReferrer(),
    };
    this.sendMetrics({ ...getClientInfo(), ...this.inRoom(room) });
  }

  trackJoinEvent() {
    this.sendEventMetrics(this.inEvent({ ...getClientInfo(), referer: getReferrer() }));
  }

  trackCameraInUse(isOn: boolean) {
    // Repeating the present state is fine, and callers need not know whether a period is running.
    this.toggles?.set(ToggleKind.Camera, isOn);
  }
  trackMicrophoneInUse(isOn: boolean) {
    this.toggles?.set(ToggleKind.Microphone, isOn);
  }
  trackTabSwitch(isVisible: boolean) {
    this.toggles?.set(ToggleKind.ActiveTab, isVisible);
  }

  @subscribe(CallEvent.StartDemo)
  handleDemoStart({ payload }: BusEvent<typeof CallEvent.StartDemo>) {
    // The kind of demo is itself the name of the switch, so kinds are timed apart from one
    // another. Demos of other people are skipped.
    if (payload.isMyDemo) this.toggles?.set(payload.demoType, true);
  }
  @subscribe(CallEvent.StopDemo)
  handleDemoStop({ payload }: BusEvent<typeof CallEvent.StopDemo>) {
    if (payload.isMyDemo) this.toggles?.set(payload.demoType, false);
  }

  trackReaction({ reactionType }: { roomAlias: string; reactionType: ReactionType }) {
    this.reactions = [...this.reactions, reactionType];
  }

  /**
   * The one call for a sent message: it feeds the outside counters and the next report, so calling
   * the marketing method as well would count the message twice there.
   */
  trackSentChatMessage(roomAlias: string) {
    this.marketing.trackSentChatMessage(roomAlias);
    this.chatSentMessagesCount += 1;
  }

  /**
   * Clears the sums alone; what waits for the next report is still sent.
   */
  resetCollectedMetrics() {
    this.collectedMetrics = {};
  }

  /** Answers whether the event arrived; nothing for an event that does not exist. */
  async trackOnboardingEvent(step: OnboardingStep) {
    const { type, stepId, durationInSeconds = 0, target = OnboardingTarget.VortaxelOnboardingV1 } = step;
    // The type does not hold at run time, so the value itself is compared with the known events.
    if (!Object.values(OnboardingEvent).includes(type)) {
      logger.warn('Onboarding unknown event', { eventType: type });
      return undefined;
    }
    const { roomStore, spaceStore } = this.rootStore;
    // A duration of 0 or less is left out, and a positive one wins over a field of the same name
    // in step.meta. If nothing remains, meta is sent as undefined.
    const meta = { ...step.meta, ...(durationInSeconds > 0 && { durationInSeconds }) };
    // The promise is handed back, unlike in the other senders here, so the caller sees the answer
    // and also a rejection.
    return this.analytics.sendEvent({
      event: type,
      meetingId: 'onboarding',
      meetingType: getRoomKind(roomStore.type),
      category: AnalyticsEventCategory.Onboarding,
      target,
      valueStr: stepId,
      project: getClientBrand(),
      ...this.getUserInfo(),
      ua: getClientInfo(),
      spaceId: spaceStore.space?.id,
      timestamp: Date.now(),
      meta: Object.keys(meta).length > 0 ? meta : undefined,
      version: globalThis.qmr?.version,
    });
  }

  /** `type` is the state that the payment form reports. */
  trackProdamusPaymentEvent({ type, amount, currency, announcementId }: PaymentOfAnnouncement) {
    // Looks at own keys, so inherited names such as 'toString' are refused too. The cast below
    // relies on this check.
    if (!Object.hasOwn(eventsOfPayment, type)) {
      logger.warn('Prodamus unknown event', { eventType: type });
      return;
    }
    const { eventStore, roomStore } = this.rootStore;
    // The joined event comes before the room here, while trackAnnouncementEvent asks for the room
    // first. With ||, an empty id also falls through to the second choice.
    this.sendAnnouncementEvent(eventStore.joinResult?.id || roomStore.id, {
      event: eventsOfPayment[type as keyof typeof eventsOfPayment],
      target: announcementId,
      valueNum: amount,
      valueStr: currency,
    });
  }

  trackAnnouncementEvent({ event, announcementId }: { event: AnnouncementAnalyticsEvent; announcementId: string }) {
    const { eventStore, roomStore } = this.rootStore;
    this.sendAnnouncementEvent(roomStore.id || eventStore.playbackEvent?.id, { event, target: announcementId });
  }

  /**
   * One function kept in a field, because removing the listener needs the very same function that
   * was added.
   */
  private readonly onTabSwitch = () => this.trackTabSwitch(!document.hidden);

  private get analytics() {
    return this.rootStore.pelQuintAnalyticsApiClient.analytics;
  }

  /**
   * Closes a period. The usage must be taken before the reactions are cleared, since the counts by
   * kind are made from that list.
   */
  private report() {
    const { eventStore } = this.rootStore;
    const usage = this.takeUsage();
    // Done before sending, so the sums grow even when the record is held back. They hold the
    // usage, but not the two totals in `counts`.
    this.collectedMetrics = sumUp(this.collectedMetrics, usage);
    const counts = { reactionsCount: this.reactions.length, chatMessagesCount: this.chatSentMessagesCount };
    if (eventStore.isEventInfoFetched) this.sendEventMetrics(this.inEvent({ ...usage, ...counts }));
    else this.sendMetrics({ ...this.inRoom(usage), ...counts });
    // The next period begins from zero, whether or not the record was sent.
    this.reactions = [];
    this.chatSentMessagesCount = 0;
  }

  private takeUsage(): Usage {
    // The toggles exist here, because this runs from the interval that start() sets after making
    // them.
    const seconds = this.toggles!.takeSeconds();
    // Kinds without any time are left out, so a period with 8 seconds of the board alone gives {
    // board: 8 }.
    const demos = Object.values(DemoType).filter((type) => seconds[type] > 0);
    const countOf = (type: ReactionType) => this.reactions.filter((reaction) => reaction === type).length;
    // Who watches a recorded event has neither camera nor microphone there.
    const isInCall = !this.rootStore.eventStore.playbackEvent?.id;
    // The online time is the length of the period, not a measurement. For the viewer of a recorded
    // event, camera and microphone appear just if they were in use after all; in a call they are
    // sent even as 0.
    return {
      onlineDuration: this.TIMER_PERIOD_IN_SEC,
      onlineDurationWithActiveTab: seconds.activeTab,
      ...(demos.length > 0 && { demoDurations: Object.fromEntries(demos.map((type) => [type, seconds[type]])) }),
      thumbUpCount: countOf(ReactionType.ThumbUp),
      thumbDownCount: countOf(ReactionType.ThumbDown),
      heartCount: countOf(ReactionType.Heart),
      fireCount: countOf(ReactionType.Fire),
      ...((isInCall || seconds.microphone > 0) && { activeMicrophoneDuration: seconds.microphone }),
      ...((isInCall || seconds.camera > 0) && { activeCameraDuration: seconds.camera }),
    };
  }

  private inRoom(record: object) {
    const { externalMeetingId } = urlQueryService;
    // User and campaign fields win over the record here, whereas in inEvent the record wins over
    // the user fields.
    return { ...record, ...this.getUserInfo(), ...getCampaignFields(), externalMeetingId };
  }

  private inEvent(record: object) {
    const { playbackEvent, joinResult } = this.rootStore.eventStore;
    // The fields of the event come last and are undefined where there is no recorded event or
    // join.
    return {
      ...this.getUserInfo(),
      ...record,
      ...getCampaignFields(),
      playbackId: playbackEvent?.playbackId,
      playbackEventId: playbackEvent?.id,
      playbackEventSessionId: joinResult?.id,
      playbackType: playbackEvent?.type,
    };
  }

  /**
   * The room report goes out just when all four ids are known; userId may be missing.
   */
  private sendMetrics(record: object) {
    const { authStore, participantStore, roomStore, userStore } = this.rootStore;
    const ids = {
      spaceId: roomStore.spaceId,
      roomId: roomStore.id,
      callId: roomStore.calls.callId,
      clientUniqueId: participantStore.clientUniqueId,
    };
    const userId = userStore.id;
    // Collects the names of empty ids for the log: a call not yet known gives ['callId'].
    const missingFields = Object.entries(ids).flatMap(([name, id]) => (id ? [] : [name]));
    if (missingFields.length > 0) {
      logger.error('Metrics: Cant send metrics, missing required fields', { userId, missingFields, ...ids });
      return;
    }
    // The role on the person's own peer wins; the store's role serves until there is one.
    const role = roomStore.myPeer?.appData.roleInRoom ?? roomStore.roleInRoom;
    // The ids are spread after the record, so a field of the same name cannot replace them. The
    // answer is not waited for.
    void this.analytics.sendMetrics({ ...record, ...ids, userId, tokenGroupId: authStore.tokenGroupId, role });
  }

  private sendEventMetrics(record: object) {
    const { eventStore, participantStore, userStore } = this.rootStore;
    const userId = userStore.id;
    // The space is that of the recorded event, not of the room, so without such an event nothing
    // is sent and an error is logged.
    const spaceId = eventStore.playbackEvent?.spaceId;
    const { clientUniqueId } = participantStore;
    if (!spaceId || !clientUniqueId) {
      const ids = { userId, spaceId, clientUniqueId };
      logger.error('Metrics: Cant send event metrics, no spaceId or clientUniqueId', ids);
      return;
    }
    void this.analytics.sendEventMetrics({ ...record, userId, spaceId, clientUniqueId });
  }

  /** Only from a known person in a known call or event. */
  private sendAnnouncementEvent(meetingId: string | null | undefined, event: object) {
    const { eventStore, roomStore } = this.rootStore;
    const { joinResult, playbackEvent } = eventStore;
    // The call serves as the session; where there is none, the joined event's session does.
    const sessionId = roomStore.calls.callId || joinResult?.id;
    const person = this.getUserInfo();
    // Returns without a log entry, unlike the reports above.
    if (!sessionId || !person.clientUniqueId || !meetingId) return;
    void this.analytics.sendEvent({
      ...event,
      meetingId,
      sessionId,
      meetingType: getRoomKind(roomStore.type, playbackEvent?.id),
      category: AnalyticsEventCategory.Announcement,
      ...person,
      ua: getClientInfo(),
      spaceId: roomStore.spaceId || playbackEvent?.spaceId,
      playbackId: playbackEvent?.playbackId,
      version: globalThis.qmr?.version,
    });
  }
}

/**
 * Only the type is required: a missing duration counts as 0, and a missing target gets the default
 * in trackOnboardingEvent.
 */
interface OnboardingStep {
  type: OnboardingEvent;
  stepId?: string;
  durationInSeconds?: number;
  target?: OnboardingTarget;
  meta?: Record<string, unknown>;
}

/**
 * The type is a plain string because it comes from the payment form; trackProdamusPaymentEvent
 * checks it against the known states.
 */
interface PaymentOfAnnouncement {
  type: string;
  amount: number | undefined;
  currency: PaymentCurrency | undefined;
  announcementId: string;
}

/** Seconds and counts, some by kind. */
type Usage = Record<string, number | Record<string, number>>;

/**
 * Adds by name and goes into nested records: { onlineDuration: 20, demoDurations: { board: 8 } }
 * plus { onlineDuration: 20, demoDurations: { board: 4 } } gives 40 and { board: 12 }. Names found
 * on one side are kept as they are, and neither argument is changed.
 */
function sumUp(total: Usage, added: Usage): Usage {
  const sum = { ...total };
  for (const [name, value] of Object.entries(added)) {
    const known = sum[name];
    // A name that is new, or was of the other shape before, starts from 0 or from an empty record.
    if (typeof value === 'number') sum[name] = value + (typeof known === 'number' ? known : 0);
    else sum[name] = sumUp(typeof known === 'object' ? known : {}, value) as Record<string, number>;
  }
  return sum;
}
