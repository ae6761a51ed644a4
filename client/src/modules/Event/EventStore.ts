/*
 * Holds what the viewer's page knows about one event or preview and takes it from loading through
 * joining to replay. The info fetch fills either `playbackEvent` or `playbackForPreview`, and the
 * computed getters read whichever is set. The timeline fetches need that record, and
 * `startEventLoop` needs record, timeline and join result together. Methods that write an answer
 * into the store remember an object beforehand and drop the answer when a reset or a newer join
 * has replaced it. Failed info loads, and joins refused with a known status, lead to the error
 * page; other failures are mostly thrown to the caller or logged.
 */
import { action, computed, observable, observableRef, runInAction } from 'mobx';
import type { ApiErrorDetails } from '../Api/apiErrors.ts';
import { ErrorCode } from '../Api/errorCodes.ts';
import {
  type PlaybackJoinResult,
  type PlaybackEventExtended,
  PlaybackEventType,
} from '../Api/families/PlaybackEventsApi.ts';
import type { Playback } from '../Api/families/PlaybacksApi.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { EventTimeline } from '../OutsideData/timeline.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { RoomType } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import { autowebinarHolder } from './Autowebinar.ts';
import { EventPictureInPicture } from './EventPictureInPicture.ts';
import { PlaybackEventsModule } from './PlaybackEventsModule.ts';
import { readTimeline } from './readTimeline.ts';

/** A recorded show as those see it who prepare it: its session begins when they open it. */
export type PlaybackForPreview = Playback & { sessionStartDate: Date };

/**
 * The event that a viewer watches: a showing of a recorded webinar, or a preview of the show itself. Without an event the
 * page is another one.
 */
export class EventStore {
  readonly pictureInPicture = new EventPictureInPicture();
  readonly playbackEventsModule = new PlaybackEventsModule();
  readonly autowebinar = autowebinarHolder.getInstance();

  /** Why the event can't be shown; its error page stands then. */
  @observable accessor eventAuthenticationFailReason: ErrorCode | null = null;
  @observable accessor isEventInfoFetched = false;
  /**
   * Stays false after a failed fetch, since only `setTimeline` raises it.
   */
  @observable accessor isTimelineFetched = false;
  @observable accessor isEventJoining = false;
  @observable accessor isEventJoined = false;
  /** The plan of the space leaves the product's name out. */
  @observable accessor isWhiteLabel = false;
  /** Holds the address of the video, which is a secret of the viewer. */
  @observableRef accessor joinResult: PlaybackJoinResult | null = null;
  /**
   * Tracked by reference only, like the other `observableRef` fields: a change inside the object
   * notifies nobody, so replace the whole object.
   */
  @observableRef accessor playbackEvent: PlaybackEventExtended | null = null;
  @observableRef accessor playbackForPreview: PlaybackForPreview | null = null;
  @observableRef accessor timeline: EventTimeline | null = null;
  @observable accessor eventFinished = false;
  @observable accessor isPreview = false;
  @observable accessor isJoinByAlias = false;

  // These outlive the event.
  /** The video fills the page. */
  @observable accessor isSlotFullScreen = false;
  /** What the last failed join said, until the page has shown it. */
  @observable accessor joinError: string | null = null;
  /**
   * Guards `refreshMediaUrl` against overlapping runs. `resetStore` leaves it alone because the
   * run that raised it also lowers it.
   */
  @observable accessor isMediaUrlRefreshing = false;

  /** Another one after each reset: an answer that was asked for before it belongs to a page that has gone. */
  private visit = {};
  /** Milliseconds by which this computer's clock is behind a session that began with its viewer. */
  private clockLag = 0;

  constructor(readonly rootStore: RootStore) {}

  /**
   * Also clears `isPreview` and `isJoinByAlias`, so these have to be set after a reset and before
   * `fetchInfo`, which picks its request by the first of them.
   */
  @action resetStore() {
    this.visit = {};
    this.eventAuthenticationFailReason = null;
    this.isEventInfoFetched = false;
    this.isTimelineFetched = false;
    this.isEventJoining = false;
    this.isEventJoined = false;
    this.isWhiteLabel = false;
    this.joinResult = null;
    this.playbackEvent = null;
    this.playbackForPreview = null;
    this.timeline = null;
    this.eventFinished = false;
    this.isPreview = false;
    this.isJoinByAlias = false;
  }

  /**
   * Null until the info is fetched. If both records were set, the showing would win over the
   * preview.
   */
  @computed get event(): PlaybackEventExtended | PlaybackForPreview | null {
    return this.playbackEvent ?? this.playbackForPreview;
  }
  /**
   * Without an event this answers Lesson, so it tells nothing reliable before the info is there.
   */
  @computed get roomType() {
    return this.event?.type === PlaybackEventType.Webinar ? RoomType.Webinar : RoomType.Lesson;
  }
  @computed get isWebinar() {
    return this.roomType === RoomType.Webinar;
  }
  @computed get name() {
    return this.event?.name ?? '';
  }
  @computed get id() {
    return this.event?.id ?? '';
  }
  /**
   * Read from the showing alone, so it is empty in a preview.
   */
  @computed get alias() {
    return this.playbackEvent?.alias ?? '';
  }
  @computed get joinSettings() {
    return { fields: this.event?.joinSettings?.fields ?? [] };
  }
  get isIframe() {
    return isIframe();
  }
  @computed get spaceId() {
    return this.event?.spaceId;
  }
  @computed get mediaUrl() {
    return this.joinResult?.mediaUrl ?? '';
  }
  @computed get isKinescopeVideo() {
    return this.joinResult?.source === 'kinescope';
  }

  /**
   * A preview needs both the id and the space; if either is missing, the request goes the way of
   * an ordinary showing.
   */
  async fetchInfo({ id, alias }: EventName, spaceId?: string) {
    if (this.isPreview && id && spaceId) await this.fetchPlaybackInfoForPreview(id, spaceId);
    else await this.fetchPlaybackEventInfo({ id, alias });
  }

  async fetchPlaybackEventInfo({ id, alias }: EventName) {
    // With nothing to look up no request is sent. Undefined details count as status 0, which has
    // no entry in `loadFailReasons`, so the error page gets SOMETHING_WENT_WRONG.
    if (!id && !alias) return this.handlePlaybackEventFetchError(undefined);
    const { visit } = this;
    // The id wins when both are given. The check above guarantees an alias whenever the id is
    // empty, which is what the `!` relies on.
    const { data, errorDetails } = id
      ? await this.playbackEventsModule.fetchPlaybackEventById(id)
      : await this.playbackEventsModule.fetchPlaybackEventByAlias(alias!);
    if (visit !== this.visit) return;
    if (!data) return this.handlePlaybackEventFetchError(errorDetails);
    // One action around both setters, so that no observer sees the event without its flag or the
    // flag without its event.
    runInAction(() => {
      this.setPlaybackEvent(data);
      this.setIsEventInfoFetched(true);
    });
  }

  /** Tells those who wait with the page open that the showing was moved. A failure leaves what is known. */
  async refreshSchedule() {
    const { playbackEvent, visit } = this;
    if (!playbackEvent || this.isJoinByAlias || this.isEventJoined) return;
    const { data } = await this.playbackEventsModule.fetchPlaybackEventById(playbackEvent.id);
    // Joined is checked a second time because the join may finish while this request is under way,
    // and the record of a joined event must not change under the running session.
    if (data && visit === this.visit && !this.isEventJoined) this.setPlaybackEvent(data);
  }

  async fetchPlaybackInfoForPreview(id: string, spaceId: string) {
    const { visit } = this;
    const { data, errorDetails } = await pelQuintApiClient.playbacks.fetchPlayback({ id, spaceId });
    if (visit !== this.visit) return;
    if (!data) return this.handlePlaybackEventFetchError(errorDetails);
    runInAction(() => {
      // The session starts by this computer's clock at the moment the answer arrives, not when the
      // request was sent.
      this.setPlaybackForPreview({ ...data, sessionStartDate: new Date() });
      this.setIsEventInfoFetched(true);
    });
  }

  @action handlePlaybackEventFetchError(
    details: ApiErrorDetails | undefined,
    fallback: ErrorCode = ErrorCode.SOMETHING_WENT_WRONG,
  ) {
    this.setIsEventInfoFetched(false);
    // A 404 gives ROOM_NOT_FOUND_BY_ROOM_ID, while a 500 is not in the table and gives the
    // fallback. Missing details are looked up as 0 and end in the fallback too.
    this.setEventAuthenticationFailReason(loadFailReasons[details?.status ?? 0] ?? fallback);
  }

  async fetchSpaceInfo() {
    // The space id comes from the event, so the info has to be fetched first.
    if (!this.spaceId) throw new Error('Missing space ID');
    const { visit } = this;
    const { data: space, error } = await pelQuintApiClient.space.getSpaceById(this.spaceId);
    if (visit !== this.visit) return;
    // Thrown only after the visit check, so a failure that belongs to a page already left stays
    // silent.
    if (!space) throw new Error(error);
    this.rootStore.spaceStore.setSpaceInfo({ space });
  }

  async fetchPlaybackEventTimeline() {
    // Returns quietly without a showing, as in a preview, where `fetchPlaybackTimeline` does this
    // work instead.
    if (!this.playbackEvent) return;
    const { visit } = this;
    const { data, error } = await this.playbackEventsModule.fetchPlaybackEventTimeline(this.playbackEvent);
    if (visit !== this.visit) return;
    if (!data) throw new Error(error);
    this.setTimeline(readTimeline(data));
  }

  async fetchPlaybackTimeline() {
    if (!this.playbackForPreview) return;
    const { visit } = this;
    const { data, error } = await pelQuintApiClient.playbacks.fetchPlaybackTimeline(this.playbackForPreview);
    if (visit !== this.visit) return;
    if (!data) throw new Error(error);
    this.setTimeline(readTimeline(data));
  }

  /** Rejects with what the service says, unless the error page already does. */
  async joinParticipant({ clientUniqueId }: { clientUniqueId: string }) {
    this.setIsEventJoining(true);
    const { visit } = this;
    const { data, error, errorDetails } = await this.requestJoin(clientUniqueId);
    // The reset has already lowered `isEventJoining`, and a new visit may have raised it again for
    // its own join, so nothing is touched here.
    if (visit !== this.visit) return;
    runInAction(() => {
      if (data) {
        this.setJoinResult(data);
        // A showing with a planned start uses the computer's clock as it is. Otherwise the
        // difference is kept: if the answer's start is 10:00:05 and the clock here says 10:00:00,
        // the lag is 5000 and `now()` adds those five seconds.
        this.clockLag = this.playbackEvent?.startDate ? 0 : Date.parse(data.startDate) - Date.now();
      }
      this.setIsEventJoining(false);
      this.setIsEventJoined(Boolean(data));
    });
    if (data) return;
    // A preview has no reason of its own, so its failed join is thrown below whatever the status.
    // For a showing, 401 leads to the error page, while 500 has no reason and is thrown.
    const reason = this.isPreview ? undefined : this.getJoinFailReason(errorDetails?.status);
    if (!reason) throw new Error(error);
    this.setEventAuthenticationFailReason(reason);
  }

  getJoinFailReason(status: number | undefined): ErrorCode | undefined {
    // The same status means something else to those who came by alias: the table alone would
    // answer NO_PERMISSION_FOR_ROOM.
    if (status === 403 && this.isJoinByAlias) return ErrorCode.NO_PERMISSION_FOR_RECORD;
    return loadFailReasons[status ?? 0];
  }

  /** The address of the video holds for a limited time; joining once more gives a new one. Whether it did. */
  async refreshMediaUrl(): Promise<boolean> {
    // An empty address means that nothing has been joined yet, so there is nothing to renew.
    if (this.isMediaUrlRefreshing || !this.mediaUrl) return false;
    runInAction(() => (this.isMediaUrlRefreshing = true));
    // Kept for comparison by identity after the wait: a reset or another join puts a different
    // object, or null, in its place.
    const { joinResult } = this;
    try {
      const mediaUrl = await this.requestMediaUrl();
      // Meanwhile the page may show another event.
      if (!mediaUrl || mediaUrl === this.mediaUrl || this.joinResult !== joinResult) return false;
      // Only the address is taken from the new join. The start date stays that of the first one,
      // against which `clockLag` was measured, so the replay keeps its position.
      this.setJoinResult({ ...joinResult!, mediaUrl });
      return true;
    } catch (error) {
      logger.error('Event: failed to refresh media url', { error });
      return false;
    } finally {
      // Runs after the early returns and failures as well; otherwise one failed refresh would
      // block the later ones.
      runInAction(() => (this.isMediaUrlRefreshing = false));
    }
  }

  /** The present, as the dates of the joined session count it. */
  now(): number {
    return Date.now() + this.clockLag;
  }

  /** Needs the timeline: a replay does not start by itself when it comes later. */
  startEventLoop() {
    const { timeline, joinResult, event } = this;
    // Does nothing while one of the three is missing and does not try again, so call it once all
    // are there.
    if (!timeline || !joinResult || !event) return;
    this.autowebinar.startEventLoop({
      timeline,
      startDate: new Date(joinResult.startDate),
      endDate: joinResult.endDate ? new Date(joinResult.endDate) : null,
      eventType: event.type,
      store: this,
    });
  }
  stopEventLoop() {
    this.autowebinar.stop();
  }

  leave() {
    // Must run before `resetStore`, which clears both the join result and the preview flag that
    // are read here.
    if (this.joinResult?.id && !this.isPreview) this.rootStore.metrics.marketing.trackLeaveEvent(this.joinResult.id);
  }

  /** A token for the chat of the event, which is a secret. Rejects when there is none. */
  async getChatUserToken({ username, chatJoinAttemptId }: { username?: string; chatJoinAttemptId?: string } = {}) {
    const { userStore, participantStore } = this.rootStore;
    const { clientUniqueId } = participantStore;
    const { id, spaceId } = this.event ?? {};
    const failure = `Failed to get playback ${this.isPreview ? 'preview' : 'event'} chat token`;
    if (!id || !spaceId || !clientUniqueId) {
      // Missing values become null because JSON drops undefined ones, and the message would then
      // not name what is absent.
      const record = { id: id || null, clientUniqueId: clientUniqueId || null, spaceId: spaceId || null };
      throw new Error(`${failure}: one of ${JSON.stringify(record)} is missing`);
    }
    // Empty strings are passed over as well as missing ones, so a blank username falls through to
    // the next source and finally to "Guest".
    const name = username || userStore.username || participantStore.name || 'Guest';
    const viewer = { id, username: name, clientUniqueId, chatJoinAttemptId };
    const token = this.isPreview
      ? await this.getPlaybackEventPreviewChatToken({ ...viewer, spaceId })
      : await this.getPlaybackEventChatToken(viewer);
    if (!token) throw new Error(failure);
    return token;
  }

  async getPlaybackEventChatToken(viewer: EventChatViewer) {
    const answer = await pelQuintApiClient.user.getOrCreateEventChatToken(viewer);
    // An answer without the field becomes undefined, which `getChatUserToken` turns into a
    // rejection.
    return 'userToken' in answer ? answer.userToken : undefined;
  }
  async getPlaybackEventPreviewChatToken(viewer: EventChatViewer & { spaceId: string }) {
    const answer = await pelQuintApiClient.user.getOrCreateEventPreviewChatToken(viewer);
    return 'userToken' in answer ? answer.userToken : undefined;
  }

  /**
   * Recording the reason and showing the page go together, so a call replaces what the viewer
   * sees.
   */
  @action setEventAuthenticationFailReason(reason: ErrorCode) {
    this.eventAuthenticationFailReason = reason;
    this.rootStore.uiStore.showErrorPage(reason);
  }
  @action setTimeline(timeline: EventTimeline) {
    this.timeline = timeline;
    this.isTimelineFetched = true;
  }
  /**
   * The room's controls are hidden exactly while the video fills the page.
   */
  @action setIsSlotFullScreen(isFullScreen: boolean) {
    this.isSlotFullScreen = isFullScreen;
    this.rootStore.uiStore.setIsRoomFullScreenControlsVisible(!isFullScreen);
  }
  @action setIsEventInfoFetched(value: boolean) {
    this.isEventInfoFetched = value;
  }
  @action setIsEventJoined(value: boolean) {
    this.isEventJoined = value;
  }
  @action setIsEventJoining(value: boolean) {
    this.isEventJoining = value;
  }
  @action setIsWhiteLabel(value: boolean) {
    this.isWhiteLabel = value;
  }
  @action setJoinResult(result: PlaybackJoinResult) {
    this.joinResult = result;
  }
  @action setPlaybackEvent(event: PlaybackEventExtended) {
    this.playbackEvent = event;
  }
  @action setPlaybackForPreview(playback: PlaybackForPreview) {
    this.playbackForPreview = playback;
  }
  @action setJoinError(message: string) {
    this.joinError = message;
  }
  @action resetJoinError() {
    this.joinError = null;
  }
  @action setIsPreview(value: boolean) {
    this.isPreview = value;
  }
  @action setEventFinished(value: boolean) {
    this.eventFinished = value;
  }
  @action setIsJoinByAlias(value: boolean) {
    this.isJoinByAlias = value;
  }

  /**
   * Shared by the first join and the address refresh, so both go the same way: preview, alias or
   * id.
   */
  private requestJoin(clientUniqueId: string) {
    const { id, alias, spaceId } = this;
    if (this.isPreview && spaceId) return pelQuintApiClient.playbacks.previewPlayback({ id, spaceId });
    return this.isJoinByAlias
      ? this.playbackEventsModule.joinPlaybackEventByAlias({ alias, clientUniqueId })
      : this.playbackEventsModule.joinPlaybackEvent({ id, clientUniqueId });
  }

  private async requestMediaUrl(): Promise<string | undefined> {
    const { clientUniqueId } = this.rootStore.participantStore;
    const isPreview = this.isPreview && Boolean(this.spaceId);
    // A preview is requested without the viewer's id, so only a real join has to give up when that
    // id is missing.
    if (!isPreview && !clientUniqueId) return undefined;
    const { data, error, errorDetails } = await this.requestJoin(clientUniqueId);
    if (data) return data.mediaUrl;
    if (isPreview) logger.warn('Event: refresh media url preview join failed', { error });
    else logger.warn('Event: refresh media url join failed', { error, errorDetails });
    return undefined;
  }
}

/**
 * Partial, so that a lookup may give undefined and each caller decides what an unlisted status
 * means.
 */
const loadFailReasons: Partial<Record<number, ErrorCode>> = {
  401: ErrorCode.AUTH_ERROR,
  403: ErrorCode.NO_PERMISSION_FOR_ROOM,
  404: ErrorCode.ROOM_NOT_FOUND_BY_ROOM_ID,
};

interface EventName {
  id?: string;
  alias?: string;
}

interface EventChatViewer {
  id: string;
  username: string;
  clientUniqueId: string;
  chatJoinAttemptId?: string;
}
