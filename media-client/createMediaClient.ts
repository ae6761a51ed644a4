/*
 * Joins the parts of a call into one client: signaling talks to the service, the roster holds who
 * is there, the exchange carries the media, and the monitor measures it. Notices from the service
 * go through the roster and the exchange and then come out as events on the observer. Own tracks
 * are first captured, then published under the producer id that the service answers with, and both
 * sets are kept here. A join opens the roster, the exchange and the monitor in this order, and a
 * leave closes them all again; one client holds one channel at a time.
 */
import { CapturedTrack, type CaptureOptions, type Publisher } from './CapturedTrack.ts';
import { detectDevices, listDevices, openDevices } from './devices.ts';
import { findEffectsKit } from './effectsKit.ts';
import { Emitter } from './Emitter.ts';
import { Exchange } from './Exchange.ts';
import { Monitor } from './Monitor.ts';
import { OwnTrack } from './OwnTrack.ts';
import type { ChannelState, Notice } from './protocol.ts';
import { scoresCalculator } from './quality.ts';
import { Roster } from './Roster.ts';
import { Signaling } from './Signaling.ts';
import {
  MediaClientError,
  type AppData,
  type CameraTrackOptions,
  type CustomVideoTrackOptions,
  type JoinOptions,
  type LocalTrack,
  type MediaClient,
  type MediaClientEvents,
  type MediaClientOptions,
  type MediaServerMeta,
  type MicrophoneTrackOptions,
  type ScreenTracksOptions,
  type TrackLabel,
} from './types.ts';

/** The media client over the browsers' own connections, with a service that only says who is there. */
export const createMediaClient = (options: MediaClientOptions): MediaClient => new DirectMediaClient(options);

/** How long a browser looks for paths from its old addresses only, after it has told of another network. */
const addressesUnknownMs = 1000;

/**
 * Also the Publisher of its captured tracks: they get this object when they are made, and it
 * publishes, pauses and refreshes them on the connection.
 */
class DirectMediaClient implements MediaClient, Publisher {
  readonly observer = new Emitter<MediaClientEvents>();
  readonly scoresCalculator = scoresCalculator;
  /**
   * Set by a join and cleared by a leave. Whether it is set tells the other methods if there is a
   * channel at all.
   */
  id = '';
  meta: MediaServerMeta = {};
  private readonly signaling: Signaling;
  private readonly roster: Roster;
  private readonly exchange: Exchange;
  private readonly monitor: Monitor;
  /**
   * Every track made here and not yet given up, published or not, previews too. Publishing looks
   * here after its wait to learn whether the track is still wanted.
   */
  private readonly captured = new Set<CapturedTrack>();
  /** Own published tracks by producer, each with the object that the own peer reports. */
  private readonly published = new Map<string, { source: CapturedTrack; track: OwnTrack }>();
  /**
   * Sent with the next join; a change during a call reaches nobody before that.
   */
  private clientMeta: Record<string, unknown> = {};
  private isRelayPreferred = false;
  /** The answer to a join tells the whole channel: who asks for it right after that need not wait for another. */
  private isStateFresh = false;

  constructor({ signalingServerUrl, getStatsInterval = 1500 }: MediaClientOptions) {
    this.signaling = new Signaling(signalingServerUrl);
    // The parts need each other, so the callbacks look up this.roster and this.published only when
    // called. The roster does not exist yet at this point.
    this.exchange = new Exchange(this.signaling, {
      findPeer: (peerId) => this.roster.find(peerId),
      findSource: (producerId) => this.published.get(producerId)?.source,
      transportTimedOut: (reason) => this.observer.emit('transport-connection-timeout', { reason }),
      transportRestored: () => {
        // While the signaling is lost too, the call is not whole again. The restore method tells
        // of it once the signaling is back.
        if (!this.signaling.isLost) this.observer.emit('connection-restored');
      },
    });
    this.roster = new Roster(
      {
        subscribe: (peer, producerId, isMuted) => this.exchange.subscribe(peer, producerId, isMuted),
        unsubscribe: (_, producerId) => this.exchange.unsubscribe(producerId),
        setPermission: (peerId, label, isAllowed) =>
          this.signaling.request('setPermission', { peerId, label, isAllowed }),
      },
      {
        peerJoined: (peer) => this.observer.emit('peer-joined', peer),
        peerLeft: (peer) => {
          this.exchange.peerLeft(peer);
          this.observer.emit('peer-left', peer.id);
        },
        producerChanged: (peer, producerId) => this.exchange.producerChanged(peer, producerId),
        // An own track that the service has closed ends with its capture; for one of somebody else
        // only the receiving stops.
        producerGone: (peer, producerId) =>
          peer.isMe ? this.endPublished(producerId) : this.exchange.producerGone(producerId),
        permissionsChanged: (peer) => {
          // A permission won or lost can change what may be sent, so each own source is looked at
          // again.
          if (peer.isMe) for (const { source } of this.published.values()) void this.exchange.refresh(source);
        },
        // A notice about a peer that the roster doesn't know means that the two states have
        // drifted apart. The page is told, and the whole state is fetched anew.
        strangerNoticed: (type, peerId) => {
          this.observer.emit('channel-state-inconsistent', { type: 'unknown-peer', notice: type, peerId });
          this.requestChannelStateSync().catch(() => {});
        },
      },
    );
    this.monitor = new Monitor(
      this.exchange,
      {
        me: () => this.roster.me,
        ownTracks: () => [...this.published.values()],
        qualityMeasured: (report) => {
          this.observer.emit('network-quality-updated', report);
          // Each measurement is also the occasion to notice layers that have changed since they
          // were announced. Nothing is sent while they are the same.
          for (const { source } of this.published.values()) void this.announceLayers(source);
        },
        speakerChanged: (peer) => this.observer.emit('active-speaker-changed', { peer }),
      },
      getStatsInterval,
    );

    this.signaling.observer.on('notice', (notice) => this.take(notice));
    this.signaling.observer.on('lost', () => this.observer.emit('connection-lost'));
    this.signaling.observer.on('restored', (state) => this.restore(state));
    // Here no state comes with the event, unlike "restored", so nothing can be synced and the page
    // has to join again.
    this.signaling.observer.on('expired', () => {
      this.observer.emit('connection-restored');
      this.observer.emit('channel-rejoin-required');
    });
    this.signaling.observer.on('sentOut', () => this.observer.emit('forced-disconnect'));
    // The optional calls let a client be made where there is no window or no media devices; join
    // is what refuses there.
    globalThis.addEventListener?.('online', () => this.followNetwork());
    globalThis.navigator?.mediaDevices?.addEventListener('devicechange', async () =>
      this.observer.emit('devices-list-updated', await listDevices()),
    );
  }

  get peers() {
    return this.roster.all;
  }

  get networkQuality() {
    return this.monitor.quality;
  }

  transportsStats() {
    return this.monitor.transports;
  }

  setMeta(meta: Record<string, unknown>) {
    this.clientMeta = meta;
  }

  setPreferRelay(isPreferred: boolean) {
    this.isRelayPreferred = isPreferred;
  }

  getPreferRelay() {
    return this.isRelayPreferred;
  }

  async join({ token, appData, preferredDC }: JoinOptions) {
    if (!globalThis.RTCPeerConnection || !globalThis.navigator?.mediaDevices) {
      throw new MediaClientError('unsupported_device_error', 'This browser holds no calls');
    }
    // A second join gives up the first channel along with its captures, previews excepted.
    if (this.id) await this.leave();
    try {
      const { peerId, iceServers, server, state } = await this.signaling.join({
        token,
        appData,
        preferredDC,
        meta: this.clientMeta,
      });
      // From here on notices are taken, as take drops them while no id is set. The roster is
      // filled before the exchange opens, because the exchange finds its peers there.
      this.id = peerId;
      this.meta = server;
      this.roster.open(state, peerId);
      // The urls may be one string or a list, and the prefix fits "turn:" and "turns:" alike. With
      // "relay" but no relay server no path could ever be found, so the preference then gives way
      // to "all".
      const hasRelay = iceServers.some(({ urls }) => [urls].flat().some((url) => url.startsWith('turn')));
      const iceTransportPolicy = this.isRelayPreferred && hasRelay ? 'relay' : 'all';
      this.exchange.open(peerId, { iceServers, iceTransportPolicy });
      this.monitor.start();
      this.isStateFresh = true;
      // Without a delay this runs after the current turn and its promise callbacks: a sync asked
      // for directly after the join needs no request, a later one does.
      setTimeout(() => (this.isStateFresh = false));
    } catch (error) {
      // A refused token is told as an event as well; the caller gets every error in any case.
      if ((error as MediaClientError).errorCode === 'unauthorized') this.observer.emit('reject-unauthorized');
      throw error;
    }
  }

  /**
   * Previews outlive every leave. When it isn't final, custom video tracks stay captured too, and
   * can be published again after the next join.
   */
  async leave(isFinal = true) {
    this.monitor.stop();
    this.exchange.close();
    // Uses withdraw and not endPublished, since the capture of a track may have to live on. Taking
    // entries out of a Map while walking its keys is allowed.
    for (const producerId of this.published.keys()) this.withdraw(producerId);
    for (const track of this.captured) {
      if (!track.isPreview && (isFinal || track.label !== 'custom-video')) this.forget(track);
    }
    this.roster.clear();
    // Cleared before the wait for the goodbye, so that notices arriving meanwhile are ignored.
    this.id = '';
    this.meta = {};
    await this.signaling.leave();
  }

  async requestChannelStateSync() {
    if (!this.isStateFresh) {
      const state = await this.signaling.request('sync', {});
      // The channel may have been left during the request. Its state must not fill the emptied
      // roster again.
      if (!this.id) return;
      this.roster.sync(state);
    }
    this.observer.emit('channel-state-synced');
  }

  confirmActivity() {
    return this.signaling.request('confirmActivity', {});
  }

  async restartIce() {
    this.exchange.restartIce();
  }

  async changeIceTransportPolicy(policy: RTCIceTransportPolicy) {
    this.exchange.setPolicy(policy);
  }

  updateAppData(appData: AppData) {
    return this.signaling.request('updateAppData', { appData });
  }

  async createCameraVideoTrack({ video, isPreview, ...options }: CameraTrackOptions) {
    const label = isPreview ? 'camera-preview' : 'camera';
    return this.capture({ video }, { ...options, label, isPreview, constraints: video });
  }

  async createMicrophoneAudioTrack({ audio, isPreview, encoderConfig, noiseSuppression }: MicrophoneTrackOptions) {
    const label = isPreview ? 'microphone-preview' : 'microphone';
    const track = await this.capture({ audio }, { label, isPreview, encoderConfig, constraints: audio });
    // Awaited, so the caller gets the microphone only once the suppression has been dealt with,
    // and a failure of it fails the whole call.
    if (noiseSuppression) await track.enableNoiseSuppression();
    return track;
  }

  async createScreenMediaTracks(options: ScreenTracksOptions) {
    // What plays on the screen is no voice: nothing of it may be taken for noise or echo.
    const plainSound = { echoCancellation: false, noiseSuppression: false, autoGainControl: false };
    // With a whole screen goes all that the computer plays: the others would hear themselves in it.
    const sound = { ...plainSound, restrictOwnAudio: true };
    const stream = await navigator.mediaDevices.getDisplayMedia({
      video: options.video,
      audio: options.audio && sound,
    });
    // One track for the picture and perhaps one for the sound. Each becomes a track of its own, to
    // be published and ended separately.
    return stream.getTracks().map((mediaStreamTrack) => {
      if (mediaStreamTrack.kind === 'audio') {
        return this.keep({ label: 'screen-audio', mediaStreamTrack, encoderConfig: options.audioEncoderConfig });
      }
      const { videoEncoderConfig: encoderConfig, constantQuality } = options;
      return this.keep({ label: 'screen-video', mediaStreamTrack, encoderConfig, constantQuality });
    });
  }

  async createCustomVideoTrack({ videoTrack, videoEncoderConfig, constantQuality }: CustomVideoTrackOptions) {
    const common = { mediaStreamTrack: videoTrack, encoderConfig: videoEncoderConfig, constantQuality };
    // Marked as borrowed because the page made this track itself; nothing was captured for it
    // here.
    return this.keep({ label: 'custom-video', ...common, isBorrowed: true });
  }

  async deleteTrack(track: LocalTrack) {
    // The device is let go even when the service can't be reached; the error still goes to the
    // caller.
    try {
      await track.unpublish();
    } finally {
      this.forget(track as CapturedTrack);
      track.mediaStreamTrack.stop();
    }
  }

  detectDevices(isForced = false) {
    return detectDevices(isForced);
  }

  get canUseNoiseSuppression() {
    // Only a quick look for the interface. Whether the worklet can run compiled code is found out
    // in SoundCleaner.start.
    return 'AudioWorkletNode' in globalThis;
  }

  /** The page loads the kit's script before. */
  async initEffectsSDK() {
    // False also where the page has not loaded the kit.
    return (await findEffectsKit()?.isSupported()) ?? false;
  }

  readonly kits: Publisher['kits'] = {
    effectsChanged: (isOn) => this.observer.emit(isOn ? 'effects-enabled' : 'effects-disabled'),
    effectsFailed: (operation, error) => this.observer.emit('effects-failed', { operation, error }),
  };

  isPermitted(label: TrackLabel) {
    // Outside a channel there is no own peer, and nothing is permitted.
    return this.roster.me?.producePermissions.includes(label) ?? false;
  }

  async publish(source: CapturedTrack) {
    const { kind, label, layers } = source;
    // Added again because a leave may have forgotten the track. This must come before the request,
    // as the check after it relies on it.
    this.captured.add(source);
    const { producerId } = await this.signaling.request('publish', { kind, label, layers, paused: false });
    // A deleteTrack or leave during the request took the track out. The service already has a
    // producer for it by now, which is taken back without waiting.
    if (!this.captured.has(source)) {
      this.signaling.request('unpublish', { producerId }).catch(() => {});
      throw new MediaClientError('not_found', 'The track was given up while it was being published');
    }
    source.producerId = producerId;
    this.reportOwn(source, producerId);
  }

  async unpublish({ producerId }: CapturedTrack) {
    // No producer id means not published, or already withdrawn, so a second call does nothing.
    if (!producerId) return;
    // Nothing more is captured or sent, however long the service takes.
    this.endPublished(producerId);
    await this.signaling.request('unpublish', { producerId });
  }

  async announcePaused({ producerId }: CapturedTrack, paused: boolean) {
    if (!producerId) return;
    try {
      // A pause that fails while the signaling is lost counts as done, since restore compares the
      // pause states later. Any other failure reaches the caller.
      await this.signaling.request('changeProducer', { producerId, paused });
    } catch (error) {
      // That nothing comes any more is told when the line is back. To be heard and seen again takes an answer.
      if (!paused || !this.signaling.isLost) throw error;
    }
  }

  async sourceChanged(source: CapturedTrack) {
    const { producerId } = source;
    const reported = producerId && this.published.get(producerId)?.track;
    if (!reported) return;
    // The producer stays the same when the picture or sound behind it changes, for example with
    // effects. Listeners get the end of the old track object and the start of a new one under the
    // same id.
    if (reported.mediaStreamTrack !== source.mediaStreamTrack) {
      reported.observer.emit('track-end');
      this.reportOwn(source, producerId);
    }
    // What is sent is changed first, then the layers that describe it are announced.
    await this.refresh(source);
    await this.announceLayers(source);
  }

  private async refresh(source: CapturedTrack) {
    const { mediaStreamTrack } = source;
    // A failure becomes an event and is not thrown, so sourceChanged still goes on to announce the
    // layers.
    try {
      await this.exchange.refresh(source);
    } catch {
      this.observer.emit('track-failed', { label: source.label });
    }
    // Changed back meanwhile: who was still on the way to the other one did not notice.
    if (source.mediaStreamTrack !== mediaStreamTrack) await this.refresh(source);
  }

  /** A shared window changes its size whenever its owner likes. */
  private async announceLayers({ producerId, layers, isPaused }: CapturedTrack) {
    // Compared by content with what the roster knows of this producer. A paused track is left
    // alone, as is one that the roster does not have yet; a request that fails is made up for at a
    // later measurement, as the difference remains.
    const known = producerId && this.roster.me?.producer(producerId)?.layers;
    if (!known || isPaused || JSON.stringify(known) === JSON.stringify(layers)) return;
    await this.signaling.request('changeProducer', { producerId, layers }).catch(() => {});
  }

  private reportOwn(source: CapturedTrack, producerId: string) {
    const track = new OwnTrack(source, producerId);
    // Replaces an earlier entry for the same producer, so the monitor sees the new track object.
    this.published.set(producerId, { source, track });
    this.roster.me?.observer.emit('track-start', track);
  }

  /** The capture ends last, so that whoever hears of the end still finds it alive. */
  private endPublished(producerId: string) {
    this.withdraw(producerId)?.end();
  }

  /** Nobody gets the track any more. Answers its source, which goes on. */
  private withdraw(producerId: string): CapturedTrack | undefined {
    // Finding nothing is normal: after an unpublish the service may tell of the same producer
    // again. The entry and the producer id go first, so a listener of "track-end" that calls back
    // in finds the track already unpublished.
    const own = this.published.get(producerId);
    if (!own) return undefined;
    this.published.delete(producerId);
    own.source.producerId = undefined;
    this.exchange.stopSource(own.source);
    own.track.observer.emit('track-end');
    this.roster.me?.observer.emit('track-end', own.track);
    return own.source;
  }

  private take(notice: Notice) {
    // The service goes on telling until it has taken the goodbye.
    if (!this.id) return;
    this.observer.emit('channel-event', { type: notice.type });
    // The roster comes first, so that the exchange looks up peers in the state after the notice.
    // The switch then adds events for some types; the others are settled by these two calls.
    this.roster.apply(notice);
    this.exchange.apply(notice);
    switch (notice.type) {
      case 'track-closed':
        return this.observer.emit('track-force-closed', { label: notice.label });
      case 'disconnected':
        return this.observer.emit('forced-disconnect');
      case 'rejoin-required':
        return this.observer.emit('channel-rejoin-required');
      case 'transport-timeout':
        return this.observer.emit('transport-connection-timeout', { reason: notice.reason });
      case 'activity-required':
        return this.observer.emit('channel-activity-confirmation-required', { time: notice.time });
      case 'activity-acquired':
        return this.observer.emit('channel-activity-confirmation-acquired');
      case 'activity-expired':
        return this.observer.emit('channel-activity-confirmation-expired');
      case 'quality':
        return this.monitor.giveReport(notice.report);
    }
  }

  private followNetwork() {
    // The signaling can follow at once. The restart of the media paths waits for
    // addressesUnknownMs, or it would be tried with the old addresses.
    this.signaling.followNetwork();
    setTimeout(() => this.exchange.restartIce(), addressesUnknownMs);
  }

  private restore(state: ChannelState) {
    // Must come first: the loops below compare the own tracks with what the service holds now, not
    // with what was known before the loss.
    this.roster.sync(state);
    this.exchange.repair();
    this.observer.emit('connection-restored');
    this.observer.emit('channel-state-synced');
    const { me } = this.roster;
    for (const [producerId, { source }] of this.published) {
      // Makes up for pauses that could not be told. If the service still has a track as playing
      // and its source is paused, the pause is announced now; where both agree nothing is sent.
      if (me?.producer(producerId)?.paused === source.isPaused) continue;
      this.announcePaused(source, source.isPaused).catch(() => {});
    }
    // The answer to their publication was lost with the connection: nobody would ever receive them.
    for (const { id: producerId } of me?.producers ?? []) {
      // A producer known to the service but not here has no source, so it is taken back.
      if (!this.published.has(producerId)) this.signaling.request('unpublish', { producerId }).catch(() => {});
    }
  }

  private async capture(wanted: MediaStreamConstraints, options: Omit<CaptureOptions, 'mediaStreamTrack'>) {
    const stream = await openDevices(wanted);
    // One kind of device is asked for at a time, so the first track is the one wanted.
    return this.keep({ ...options, mediaStreamTrack: stream.getTracks()[0]! });
  }

  private keep(options: CaptureOptions) {
    const track = new CapturedTrack(options, this);
    this.captured.add(track);
    return track;
  }

  forget(track: CapturedTrack) {
    // Does not unpublish: leave and deleteTrack see to that before. Being out of the set is also
    // what a publish still under way notices.
    this.captured.delete(track);
    track.end();
  }
}
