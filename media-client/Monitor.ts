/*
 * Runs three timers over the tracks and connections of a call. A fast one reads how loud each
 * voice is and keeps the peaks, a slower one turns the peaks into volume events and picks the
 * speaker, and the slowest reads the connections' statistics. Those statistics are first written
 * onto the tracks, then summed up as transports and a quality report, and last turned into a
 * rating for each peer. A report given from outside takes the place of the measured one until it
 * is withdrawn. Stopping resets what is published and makes a measurement still under way drop its
 * result.
 */
import type { CapturedTrack } from './CapturedTrack.ts';
import type { ChannelPeer } from './ChannelPeer.ts';
import type { Exchange } from './Exchange.ts';
import { audibleLevel, DominantSpeaker, levelIntervalMs, LevelMeter, readingsPerLevel } from './levels.ts';
import type { OwnTrack } from './OwnTrack.ts';
import type { PairConnection } from './PairConnection.ts';
import {
  audioScore,
  gradeDevice,
  gradeLink,
  scoresCalculator,
  typicalOf,
  unknownQuality,
  videoScore,
} from './quality.ts';
import type { RemoteTrack } from './RemoteTrack.ts';
import { average, StatsReader, sumSent, type PairMeasurement } from './StatsReader.ts';
import type { NetworkQualityEntry, NetworkQualityReport, TransportDirection, TransportStats } from './types.ts';

/**
 * What the monitor asks of its owner and tells it. While me() gives nothing, the own microphone
 * still has its volume told, but it doesn't compete for the speaker and gets no rating.
 */
export interface MonitorListener {
  me(): ChannelPeer | undefined;
  ownTracks(): { source: CapturedTrack; track: OwnTrack }[];
  qualityMeasured(report: NetworkQualityReport): void;
  speakerChanged(peer: ChannelPeer): void;
}

/** Something that is heard. All are read alike: with fewer readings a voice would seldom be the loudest. */
interface Sound {
  peer: ChannelPeer | undefined;
  track: OwnTrack | RemoteTrack;
  readLevel(): number;
}

/** How much longer than a reading of the levels the pause after it is. */
const restPerReading = 10;

/** Listens to the call: who speaks, and how well sound and pictures travel. */
export class Monitor {
  quality = unknownQuality();
  transports: Partial<Record<TransportDirection, TransportStats>> = {};
  /**
   * Also the sign that the monitor runs: an empty list tells a late measurement that it was
   * stopped.
   */
  private timers: ReturnType<typeof setInterval>[] = [];
  /**
   * The same reader serves a connection from one measurement to the next. Held weakly, it goes
   * when the connection does.
   */
  private readers = new WeakMap<PairConnection, StatsReader>();
  private meter?: LevelMeter;
  private speaker = new DominantSpeaker<ChannelPeer>();
  /**
   * The volume told last for each track. A track without an entry counts as silent.
   */
  private levels = new WeakMap<object, number>();
  /** The loudest reading of each voice since levels were told. */
  private peaks = new Map<OwnTrack | RemoteTrack, number>();
  private nextReadingAt = 0;
  /** When the latest sound of a received voice came, by the browser's clock for them. */
  private arrivals = new WeakMap<OwnTrack | RemoteTrack, number>();
  /**
   * The rating told last for each peer. A peer without an entry counts as 3, the best.
   */
  private connectionQualities = new WeakMap<ChannelPeer, number>();
  private givenReport: NetworkQualityReport | null = null;

  constructor(
    private readonly exchange: Exchange,
    private readonly listener: MonitorListener,
    private readonly statsIntervalMs: number,
  ) {}

  /**
   * Stops first, so that a second call leaves one set of timers and not two.
   */
  start() {
    this.stop();
    this.timers = [
      setInterval(() => this.notePeaks(), levelIntervalMs / readingsPerLevel),
      setInterval(() => this.tellLevels(), levelIntervalMs),
      setInterval(() => void this.measure().catch(reportError), this.statsIntervalMs),
    ];
  }

  stop() {
    for (const timer of this.timers) clearInterval(timer);
    this.timers = [];
    this.meter?.close();
    this.meter = undefined;
    this.speaker = new DominantSpeaker<ChannelPeer>();
    this.quality = unknownQuality();
    this.transports = {};
    this.givenReport = null;
  }

  /** The service may say how the network is; null leaves it to the measurements again. */
  giveReport(report: NetworkQualityReport | null) {
    // Kept as well as told, because each later measurement tells it again in place of its own
    // result. With null nothing is told now; the last quality stands until the next measurement.
    this.givenReport = report;
    if (report) this.report(report);
  }

  /** What is received, and the own voice. */
  private get sounds(): Sound[] {
    // Put together anew for each use, so tracks that come or go need no registration. The level is
    // a function because telling the levels needs the list but must not read again.
    const sounds: Sound[] = this.exchange.receivedTracks
      .filter(({ track }) => track.kind === 'audio')
      .map(({ peer, track }) => ({ peer, track, readLevel: () => this.receivedLevel(track) }));
    const own = this.listener.ownTracks().find(({ source }) => source.label === 'microphone');
    if (own) {
      const readLevel = () => this.ownLevel(own.source.mediaStreamTrack);
      sounds.push({ peer: this.listener.me(), track: own.track, readLevel });
    }
    return sounds;
  }

  /** The page waits for each level until the browser's media has time to tell it: a busy one is asked less often. */
  private notePeaks() {
    const startedAt = performance.now();
    // A timer tick that falls into the rest is skipped. If a round begins at 100 ms and ends at
    // 104, the next may begin at 144 at the earliest.
    if (startedAt < this.nextReadingAt) return;
    for (const { track, readLevel } of this.sounds) {
      if (track.isPaused) this.arrivals.delete(track);
      else this.peaks.set(track, Math.max(this.peaks.get(track) ?? 0, readLevel()));
    }
    const now = performance.now();
    this.nextReadingAt = now + (now - startedAt) * restPerReading;
  }

  /**
   * Tells the loudest reading of the interval, not the latest: after readings of 0, 0.5 and 0 the
   * level is 0.5.
   */
  private tellLevels() {
    const voices = new Map<ChannelPeer, number>();
    for (const { peer, track } of this.sounds) {
      // Without a new reading the last one holds.
      const level = this.peaks.get(track) ?? this.levels.get(track) ?? 0;
      const volume = track.isPaused ? 0 : audibleLevel(level);
      // Only microphones compete for the speaker. Other sound, such as that of a shared screen,
      // still has its volume told below.
      if (track.label === 'microphone' && peer) voices.set(peer, volume);
      // Only changes are told. A track that is silent from the start therefore causes no event.
      if ((this.levels.get(track) ?? 0) === volume) continue;
      this.levels.set(track, volume);
      track.observer.emit('volume-changed', { volume });
    }
    this.peaks.clear();

    const speaker = this.speaker.take(voices);
    if (speaker) this.listener.speakerChanged(speaker);
  }

  /** The browser keeps the level of what it played last, also after the packets stopped. */
  private receivedLevel(track: RemoteTrack): number {
    // The page's own clock, which parts from the date when the machine sleeps or its time is set.
    const now = performance.timeOrigin + performance.now();
    const sources = track.receiver.getSynchronizationSources();
    // Without an earlier reading nothing can count as newer than Infinity, so on the machine's
    // clock the first reading after a start or a pause is silent. With 60000 noted, a packet at
    // 60020 is heard and the same 60000 again is not.
    const lastArrival = this.arrivals.get(track) ?? Infinity;
    // Has to come after the old value was read. Without sources this is -Infinity, and whatever
    // comes next counts as new.
    this.arrivals.set(track, Math.max(...sources.map(({ timestamp }) => timestamp)));
    // Safari counts from the machine's start until 26.4: there only what has come since the reading before is heard.
    const latest = sources.find(({ timestamp }) =>
      timestamp < performance.timeOrigin ? timestamp > lastArrival : now - timestamp < 500,
    );
    return latest?.audioLevel ?? 0;
  }

  private ownLevel(track: MediaStreamTrack): number {
    // A meter is bound to one platform track. When the microphone's track is replaced, the old
    // meter is closed before another is opened.
    if (this.meter?.track !== track) {
      this.meter?.close();
      this.meter = new LevelMeter(track);
    }
    return this.meter.read();
  }

  private async measure() {
    // A copy, since pairs may come and go while the statistics are awaited.
    const connected = [...this.exchange.pairs].filter(
      ([, pair]) => pair.connection.connection.connectionState === 'connected',
    );
    const measured = await Promise.all(
      connected.map(async ([peerId, { connection }]) => {
        const reader = this.readers.get(connection) ?? new StatsReader();
        this.readers.set(connection, reader);
        const stats = (await connection.connection.getStats()) as unknown as Iterable<[string, never]>;
        return { peerId, connection, measurement: reader.read(stats) };
      }),
    );
    // The monitor may have been stopped during the wait; going on would fill again what stop() has
    // reset.
    if (!this.timers.length) return;

    // The scores have to be on the tracks and sources before the transports are described, which
    // averages them from there.
    for (const { connection, measurement } of measured) this.noteReceived(connection.connection, measurement);
    for (const { source } of this.listener.ownTracks()) {
      // One source can go out over several connections, and in several sections of each. Sections
      // without statistics are left out.
      const all = measured.flatMap(({ connection, measurement }) =>
        connection.midsOf(source).flatMap((mid) => {
          const sent = measurement.sent.get(mid);
          return sent ? [{ sent, link: measurement.uplink }] : [];
        }),
      );
      // A source that was found in no section keeps the statistics it had.
      if (all.length) noteSent(source, all);
    }

    const measurements = measured.map(({ measurement }) => measurement);
    this.transports = measurements.length ? this.describeTransports(measurements) : {};
    // With a given report neither the measured quality nor the ratings of the other peers are
    // worked out.
    if (this.givenReport) return this.report(this.givenReport);
    this.report(measurements.length ? qualityOf(measurements) : unknownQuality());
    for (const { peerId, measurement } of measured) {
      // The peer is found by what is received from it. One that sends nothing is not rated.
      const peer = this.exchange.receivedTracks.find((received) => received.peer.id === peerId)?.peer;
      if (peer) this.rate(peer, gradeLink(measurement.downlink));
    }
  }

  private report(quality: NetworkQualityReport) {
    this.quality = quality;
    const me = this.listener.me();
    // An unknown uplink leaves the own rating as it was.
    if (me && quality.uplink.level !== 'unknown') this.rate(me, quality.uplink);
    this.listener.qualityMeasured(quality);
  }

  private rate(peer: ChannelPeer, { score = 100 }: NetworkQualityEntry) {
    // 70 gives 3, 69 and 40 give 2, 39 gives 1. An entry without a score counts as 100 and so as
    // 3.
    const connectionQuality = score >= 70 ? 3 : score >= 40 ? 2 : 1;
    if ((this.connectionQualities.get(peer) ?? 3) === connectionQuality) return;
    this.connectionQualities.set(peer, connectionQuality);
    peer.observer.emit('connection-quality-changed', { connectionQuality });
  }

  private noteReceived(connection: RTCPeerConnection, { received, downlink }: PairMeasurement) {
    // Statistics are found by mid, tracks by their receiver object. A section has no mid until it
    // is negotiated, and is passed over until then.
    for (const { mid, receiver } of connection.getTransceivers()) {
      const track = this.exchange.receivedTracks.find((candidate) => candidate.track.receiver === receiver)?.track;
      const stats = mid && received.get(mid);
      if (!track || !stats) continue;
      if (track.kind === 'audio') {
        track.audioWebRTCStats = stats;
        track.connectionScores = { Qa: audioScore(downlink) };
      } else {
        track.videoWebRTCStats = stats;
        // A picture that brings no bits at the moment gets no score at all.
        track.connectionScores = stats.bitrate ? { Qv: videoScore(downlink, stats.framesPerSecond) } : {};
      }
    }
  }

  private describeTransports(measurements: PairMeasurement[]): Record<TransportDirection, TransportStats> {
    // The addresses are those of the first pair alone, while bitrates are added up and scores
    // averaged. The caller makes sure that there is at least one pair.
    const [{ local, remote }] = measurements as [PairMeasurement];
    const own = this.listener.ownTracks().map(({ source }) => source.connectionScores);
    const received = this.exchange.receivedTracks.map(({ track }) => track.connectionScores);
    const describe = (bitrates: number[], scores: { Qa?: number; Qv?: number }[]): TransportStats => {
      const Qa = average(scores.map((score) => score.Qa));
      const Qv = average(scores.map((score) => score.Qv));
      const Qav = Qa && Qv && scoresCalculator.calculateAVCompositeMOS(Qa, Qv);
      const roundTrip = average(measurements.map(({ uplink }) => uplink.roundTripMs));
      return {
        local,
        remote,
        state: 'connected',
        Qa,
        Qv,
        Qav: Qav || undefined,
        currentRoundTripTime: roundTrip === undefined ? undefined : roundTrip / 1000,
        bitrate: bitrates.reduce((sum, bitrate) => sum + bitrate, 0),
      };
    };
    return {
      inbound: describe(
        measurements.map(({ inboundBitrate }) => inboundBitrate),
        received,
      ),
      outbound: describe(
        measurements.map(({ outboundBitrate }) => outboundBitrate),
        own,
      ),
    };
  }
}

/**
 * Each pair is graded by itself before the typical grade is taken. For the device one pair that is
 * held back by the processor is enough.
 */
function qualityOf(measurements: PairMeasurement[]): NetworkQualityReport {
  return {
    uplink: typicalOf(measurements.map(({ uplink }) => gradeLink(uplink))),
    downlink: typicalOf(measurements.map(({ downlink }) => gradeLink(downlink))),
    device: gradeDevice({
      isProcessorLimited: measurements.some(({ isProcessorLimited }) => isProcessorLimited),
      droppedFrames: average(measurements.map(({ droppedFrames }) => droppedFrames)) ?? 0,
    }),
  };
}

function noteSent(source: CapturedTrack, all: { sent: ReturnType<typeof sumSent>; link: PairMeasurement['uplink'] }[]) {
  const stats = sumSent(all.map(({ sent }) => sent));
  if (source.kind === 'audio') {
    source.audioWebRTCStats = stats;
    source.connectionScores = { Qa: average(all.map(({ link }) => audioScore(link))) };
  } else {
    source.videoWebRTCStats = stats;
    // Only connections that get some of the picture count. If two of three receive it, the score
    // is the average of those two.
    const scores = all
      .filter(({ sent }) => sent.bitrate)
      .map(({ sent, link }) => videoScore(link, sent.framesPerSecond));
    source.connectionScores = { Qv: average(scores) };
  }
}
