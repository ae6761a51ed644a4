/*
 * Turns steps of a call into single records and hands each to the analytics API at once. Some come
 * from MobX reactions and media client listeners that the constructor sets up, others from public
 * methods and the event bus. All go through `report`, which adds the identity of client, person
 * and room. A join also starts a delayed check of the peers' tracks. The shared reporter is built
 * on import, so the root store must already have its participant store, device store and media
 * client by then.
 */
import { reaction } from 'mobx';
import { settings } from '../../settings.ts';
import { addressForLog } from '#shared/logRules.ts';
import { eventBus, subscribe } from '../Bus/eventBus.ts';
import type { Peer } from '../Peers/Peer.ts';
import { type RootStore, rootStore } from '../Root/RootStore.ts';
import { AppState } from '#shared/busEvents.ts';
import { getClientInfo, getUnsupportedOSInfo } from '#shared/clientInfo.ts';
import { getClientUniqueId, getTabId } from '#shared/identifiers.ts';
import { sleep } from '#shared/timing.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from './logger.ts';

/**
 * Tells the service how people get into their calls and how the calls hold. Much of it the reporter sees by itself, for
 * the life of the page. A report that is lost is lost.
 */
export class QosReporter {
  /**
   * These four are read once, when the reporter is built, while the fields from the stores are
   * read anew for each report.
   */
  readonly uaInfo = getClientInfo();
  readonly tabId = getTabId();
  readonly isUnSupportedOS = getUnsupportedOSInfo().isUnSupportedOS;
  readonly clientId = getClientUniqueId();
  private isPeersTracksCheckInProgress = false;
  /** The line may be back before the call that broke off is joined again. */
  private isLossUnmended = false;

  constructor(readonly rootStore: RootStore) {
    this.watchDevices();
    this.watchJoins();
    this.listenToMediaClient();
    eventBus.register(this);
  }

  /**
   * The public reports are arrow functions, so they keep `this` when they are passed on as
   * callbacks.
   */
  reportRoomNavigation = (roomAlias: string) =>
    this.report('navigate_room', { meta: { roomAlias, referer: addressForLog(document.referrer) } });
  reportRoomJoinAttempt = () => this.report('join_attempt');
  reportRoomReJoinAttempt = () => {
    // Either sign is enough. After `connection-lost` and `connection-restored` the mark still
    // stands, so a rejoin is put down to the lost line until `channel-state-synced` clears it.
    const isLost = this.isLossUnmended || this.rootStore.roomStore.isConnectionLost;
    this.report('rejoin_attempt', { state: isLost ? 'connection_lost' : 'room_change' });
  };
  reportPageReloadInCall = () => this.report('room_reload');
  reportParticipantNameInputNavigation = () => this.report('participant_name_input');
  reportDevicesAccessRequest = () => this.report('devices_access_request');
  reportDevicesAccessDenied = () => this.report('devices_access_denied');

  /** What this client holds differs from what the media client reports. */
  reportSPARoomStateInconsistent = (kind: string, meta: object) =>
    this.report('spa_room_state_inconsistent', { meta }, kind);

  reportClientPressureAboveNominal = (state: string) =>
    this.report('client_pressure_above_nominal', { meta: { state } });
  reportClientLongTaskImpact = (thresholdMs: number) =>
    this.report('client_longtask_impact', { meta: { thresholdMs } });
  reportClientLongAnimationFrameImpact = (thresholdMs: number) =>
    this.report('client_longanimationframe_impact', { meta: { thresholdMs } });

  @subscribe(AppState.ChatInitialized)
  handleChatInitialized() {
    this.report('chat_initialized');
  }

  private watchDevices() {
    const { deviceStore } = this.rootStore.participantStore;
    // A reaction does not run for the value it starts with, so devices loaded before the reporter
    // was built give no report. Only `isDevicesLoaded` is tracked: the lists are read in the
    // effect, and their later changes set nothing off.
    reaction(
      () => deviceStore.isDevicesLoaded,
      (isLoaded) => {
        const { availableAudioDevices, availableVideoDevices, hasDeviceError } = deviceStore;
        const isAnyThere = availableAudioDevices.length + availableVideoDevices.length > 0;
        if (!isLoaded || hasDeviceError || !isAnyThere) return;
        const devices = { availableAudioDevices, availableVideoDevices };
        this.report('devices_ready', { meta: { devices } });
      },
    );
  }

  private watchJoins() {
    const { participantStore, roomStore } = this.rootStore;
    // Gives the room's id once all three are set, otherwise false. A move from one joined room
    // straight to another is thus a new value and a new report, while a change of `spaceId` alone
    // under the same id is not.
    reaction(
      () => [roomStore.isRoomJoined, roomStore.spaceId, roomStore.id].every(Boolean) && roomStore.id,
      (joinedRoomId) => {
        if (!joinedRoomId) return;
        this.report(roomStore.isRoomReJoining ? 'rejoin_succeeded' : 'join_succeeded');
        // Not awaited, because the check takes at least five seconds and the state of the devices
        // is to be reported right away.
        void this.reportPeersTracksStatus();
        const isDenied = participantStore.deviceStore.hasDevicePermissionError;
        const state = isDenied ? 'devices_access_denied' : 'devices_access_granted';
        this.report('devices_access_state', { state });
      },
    );
  }

  private listenToMediaClient() {
    const { observer } = this.rootStore.participantStore.client;
    observer.on('connection-lost', () => {
      this.isLossUnmended = true;
      this.report('connection_lost');
    });
    observer.on('channel-state-synced', () => (this.isLossUnmended = false));
    observer.on('connection-restored', () => this.report('connection_restored'));
    // The kind of trouble becomes the tag and the rest the meta: `{ type: 'peer-unknown', peerId:
    // 'x' }` gives the tag `peer-unknown` and the meta `{ peerId: 'x' }`.
    observer.on('channel-state-inconsistent', ({ type, ...meta }) => {
      this.report('room_state_inconsistent', { meta }, type);
      logger.warn('Channel state inconsistent', { case: 'ParticipantStore.listenChannelEvents', type, meta });
    });
  }

  /** Whether the pictures and voices of the others arrived; those that did not get a second chance. */
  private async reportPeersTracksStatus() {
    // A join during a running check starts no second one. The running check reads the peers only
    // after its first wait, so it takes those present then.
    if (this.isPeersTracksCheckInProgress) return;
    this.isPeersTracksCheckInProgress = true;
    await sleep(TRACKS_CHECK_DELAY_MS);

    const { roomStore } = this.rootStore;
    const peers = [...roomStore.allPeers];
    const tracksCount = peers.reduce((sum, { allMediaTracks }) => sum + allMediaTracks.length, 0);
    // Counted once, at the first check; a report of the second attempt carries the same numbers.
    const counts = { peersCount: peers.length, tracksCount };
    const doubtful = peers.filter((peer) => deadTracksOf(peer).length > 0);
    if (doubtful.length === 0) {
      const type = tracksCount > 0 ? 'got_all_tracks' : 'got_none_tracks';
      this.report(type, { meta: { attempt: 'first', ...counts } });
    } else {
      await sleep(TRACKS_CHECK_DELAY_MS);
      // Those who left meanwhile are passed over, and the tracks of the others are looked at
      // afresh. If the only doubtful peer has left, nothing dead remains and the report is
      // `got_all_tracks`. Peers who came after the first check are not examined.
      const deadTracks = doubtful.filter(({ peerId }) => roomStore.peers.has(peerId)).flatMap(deadTracksOf);
      const hasDead = deadTracks.length > 0;
      const meta = { attempt: 'second', ...counts, ...(hasDead && { deadTracks }) };
      this.report(hasDead ? 'got_some_tracks' : 'got_all_tracks', { meta });
    }
    this.isPeersTracksCheckInProgress = false;
  }

  /**
   * The default tag is worked out for each call that gives none. The common fields follow
   * `ownFields` in the record, so they win where names are the same; only `type` and `category`
   * could be overwritten.
   */
  private report(type: QosEventType, ownFields: object = {}, tag = this.getEventTag()) {
    const { pelQuintAnalyticsApiClient, participantStore, roomStore, userStore } = this.rootStore;
    const item = {
      type,
      category: qosEventCategories[type],
      ...ownFields,
      timestamp: new Date().toISOString(),
      clientId: this.clientId,
      tabId: this.tabId,
      participantId: participantStore.id,
      roomId: roomStore.id ?? undefined,
      spaceId: roomStore.spaceId ?? undefined,
      tag,
      roomType: roomStore.type ?? undefined,
      userId: userStore.id,
      callId: roomStore.calls.callId,
      ua: this.uaInfo,
      version: globalThis.qmr?.version,
    };
    void pelQuintAnalyticsApiClient.analytics.sendQoSEvents([item]);
  }

  /**
   * The first that applies wins: an unsupported system hides the `sessionTag` of the address, and
   * that one hides the tag of the organisation's spaces.
   */
  private getEventTag(): string | undefined {
    if (this.isUnSupportedOS) return 'unsupported_os';
    const { spaceId } = this.rootStore.roomStore;
    const isOfOrganisation = spaceId !== null && settings.organisationSpaces.includes(spaceId);
    return getQueryParam('sessionTag') || (isOfOrganisation ? 'gumbrathok' : undefined);
  }
}

/**
 * A track can be `live` and still `muted`, which means that its source gives no media at present.
 * Such a track counts as dead here, just like an ended one.
 */
const deadTracksOf = ({ peerId, allMediaTracks }: Peer) =>
  allMediaTracks
    .filter(({ track }) => track.readyState !== 'live' || track.muted)
    .map(({ track }) => ({ peerId, trackId: track.id, trackLabel: track.label }));

/**
 * The keys make up `QosEventType`, so a new event needs its category here before `report` accepts
 * its name.
 */
const qosEventCategories = {
  navigate_room: 'room',
  join_attempt: 'room',
  rejoin_attempt: 'room',
  room_reload: 'room',
  participant_name_input: 'room',
  spa_room_state_inconsistent: 'room',
  room_state_inconsistent: 'room',
  join_succeeded: 'room',
  rejoin_succeeded: 'room',
  devices_access_request: 'device',
  devices_access_denied: 'device',
  client_pressure_above_nominal: 'device',
  client_longtask_impact: 'device',
  client_longanimationframe_impact: 'device',
  devices_ready: 'device',
  devices_access_state: 'device',
  got_all_tracks: 'media',
  got_none_tracks: 'media',
  got_some_tracks: 'media',
  chat_initialized: 'chat',
  connection_lost: 'connection',
  connection_restored: 'connection',
} as const;
type QosEventType = keyof typeof qosEventCategories;

/**
 * Used for both waits: the verdict comes about 5 s after the join when no track is in doubt, and
 * about 10 s after it otherwise.
 */
const TRACKS_CHECK_DELAY_MS = 5000;

export const qosReporter = new QosReporter(rootStore);
