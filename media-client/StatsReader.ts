/*
 * Turns successive statistics reports of one connection into rates, shares and averages. Each read
 * picks the stats it needs by type, compares their counters with those of the read before, and
 * then keeps the new report for the next comparison. A reader therefore belongs to a single
 * connection, and its interval is simply the time between two reads. The helpers at the end leave
 * unknown values undefined, so that they are not mistaken for zero, and sumSent merges several
 * sent streams into one.
 */
import type { LinkSample } from './quality.ts';
import type { InboundAudioStats, InboundVideoStats, OutboundAudioStats, OutboundVideoStats } from './types.ts';

/** What one connection did over the last interval. Tracks go by their media section. */
export interface PairMeasurement {
  /**
   * Keyed by the mid as a string; a second stat with the same mid would replace the first.
   */
  received: Map<string, InboundAudioStats & InboundVideoStats>;
  sent: Map<string, OutboundAudioStats & OutboundVideoStats>;
  uplink: LinkSample;
  downlink: LinkSample;
  isProcessorLimited: boolean;
  /**
   * A share from 0 to 1, not a count: 3 dropped and 57 decoded frames give 3 / 60 = 0.05.
   */
  droppedFrames: number;
  /**
   * Bits per second over the chosen candidate pair, so all that the pair carries counts; 0 while
   * there is no pair.
   */
  inboundBitrate: number;
  outboundBitrate: number;
  local: { ip?: string; candidateType?: string };
  remote: { ip?: string };
}

/** Platform statistics are counters of different shapes; only the ones read here are named. */
type Stat = Record<string, any> & { id: string; type: string; timestamp: number };

/** Turns the counters of one connection into rates. */
export class StatsReader {
  /**
   * The last report by stat id. A stat with a new id has no entry here, and its counters then grow
   * from 0.
   */
  private previous = new Map<string, Stat>();

  read(report: Iterable<[string, Stat]>): PairMeasurement {
    const stats = new Map(report);
    const ofType = (type: string) => [...stats.values()].filter((stat) => stat.type === type);
    const inbound = ofType('inbound-rtp');
    const outbound = ofType('outbound-rtp');
    const reported = ofType('remote-inbound-rtp');
    // The pair that the transport names wins. Only where it names none does a nominated pair that
    // succeeded count.
    const path = ofType('candidate-pair').find(({ id, nominated, state }) => {
      const selected = ofType('transport')[0]?.selectedCandidatePairId;
      return selected ? id === selected : nominated && state === 'succeeded';
    });
    // Without a path this looks up undefined and finds nothing, which is why the fields below are
    // read with "?.".
    const local = stats.get(path?.localCandidateId);
    const remote = stats.get(path?.remoteCandidateId);

    // Growth since the last read, summed over all inbound streams before dividing, so that a busy
    // stream weighs more than a quiet one. With 5 lost and 95 arrived the loss is 5 / 100 = 0.05.
    // The count of lost packets can also shrink when late ones arrive, and the check for more than
    // 0 then gives no loss.
    const lost = sum(inbound.map((stat) => this.growth(stat, 'packetsLost')));
    const arrived = sum(inbound.map((stat) => this.growth(stat, 'packetsReceived')));
    const dropped = sum(inbound.map((stat) => this.growth(stat, 'framesDropped')));
    const decoded = sum(inbound.map((stat) => this.growth(stat, 'framesDecoded')));
    const roundTripMs = milliseconds(path?.currentRoundTripTime);
    const isRelayed = local?.candidateType === 'relay';
    // Streams switched off are left out, as their last limitation says nothing about now. A
    // browser that doesn't report "active" still counts.
    const limits = outbound.filter(({ active }) => active !== false).map((stat) => stat.qualityLimitationReason);

    const measurement: PairMeasurement = {
      received: new Map(inbound.map((stat) => [String(stat.mid), this.inbound(stat)])),
      sent: new Map(outbound.map((stat) => [String(stat.mid), this.outbound(stat, stats.get(stat.mediaSourceId))])),
      uplink: {
        loss: average(reported.map(({ fractionLost }) => fractionLost)),
        jitterMs: milliseconds(average(reported.map(({ jitter }) => jitter))),
        roundTripMs,
        isRelayed,
        isBandwidthLimited: limits.includes('bandwidth'),
      },
      downlink: {
        loss: lost > 0 ? lost / (lost + arrived) : 0,
        jitterMs: milliseconds(average(inbound.map(({ jitter }) => jitter))),
        roundTripMs,
        isRelayed,
      },
      isProcessorLimited: limits.includes('cpu'),
      droppedFrames: dropped > 0 ? dropped / (dropped + decoded) : 0,
      inboundBitrate: path ? this.rate(path, 'bytesReceived') * 8 : 0,
      outboundBitrate: path ? this.rate(path, 'bytesSent') * 8 : 0,
      local: { ip: local?.address ?? local?.ip, candidateType: local?.candidateType },
      remote: { ip: remote?.address ?? remote?.ip },
    };
    // Only after the measurement is built: growth and rate compare with the old report, and would
    // find no growth at all against the new one.
    this.previous = stats;
    return measurement;
  }

  private inbound(stat: Stat): InboundAudioStats & InboundVideoStats {
    const { jitter, packetsLost, packetsReceived, audioLevel, totalAudioEnergy, frameWidth, frameHeight } = stat;
    const { framesPerSecond, freezeCount, framesDropped, nackCount, pliCount, firCount } = stat;
    return {
      jitter,
      packetsLost,
      packetsReceived,
      audioLevel,
      totalAudioEnergy,
      frameWidth,
      frameHeight,
      framesPerSecond,
      freezeCount,
      framesDropped,
      nackCount,
      pliCount,
      firCount,
      bitrate: this.rate(stat, 'bytesReceived') * 8,
      packetRate: this.rate(stat, 'packetsReceived'),
    };
  }

  private outbound(stat: Stat, source?: Stat): OutboundAudioStats & OutboundVideoStats {
    const { bytesSent, packetsSent, retransmittedPacketsSent, targetBitrate, frameWidth, frameHeight } = stat;
    const { framesPerSecond, nackCount, pliCount, firCount } = stat;
    const { qualityLimitationReason, qualityLimitationDurations, keyFramesEncoded } = stat;
    // Bytes per second times 8. The headers are counted apart by the browser and are added for
    // wireBitrate.
    const bitrate = this.rate(stat, 'bytesSent') * 8;
    return {
      bytesSent,
      packetsSent,
      retransmittedPacketsSent,
      targetBitrate,
      frameWidth,
      frameHeight,
      framesPerSecond,
      nackCount,
      pliCount,
      firCount,
      qualityLimitationReason,
      qualityLimitationDurations,
      keyFramesEncoded,
      sourceFramesPerSecond: source?.framesPerSecond,
      bitrate,
      wireBitrate: bitrate + this.rate(stat, 'headerBytesSent') * 8,
      packetRate: this.rate(stat, 'packetsSent'),
    };
  }

  private growth(stat: Stat, counter: string): number {
    // A counter missing on either side counts as 0, so the first read yields the whole total so
    // far.
    return (stat[counter] ?? 0) - (this.previous.get(stat.id)?.[counter] ?? 0);
  }

  /** Per second. The first reading has nothing to compare with. */
  private rate(stat: Stat, counter: string): number {
    // An unknown stat is compared with its own timestamp, which makes the elapsed time 0 and the
    // rate 0. Otherwise 30,000 bytes more after 1500 ms give 20,000 per second.
    const elapsedMs = stat.timestamp - (this.previous.get(stat.id)?.timestamp ?? stat.timestamp);
    return elapsedMs > 0 ? (this.growth(stat, counter) * 1000) / elapsedMs : 0;
  }
}

/** What all receivers together cost, with the size and frames of the largest picture among them. */
export function sumSent(all: (OutboundAudioStats & OutboundVideoStats)[]): OutboundAudioStats & OutboundVideoStats {
  // Sorts a copy, so the caller's order stays. Streams without a width count as 0, and an empty
  // list leaves only the sums, all 0.
  const largest = all.toSorted((left, right) => (right.frameWidth ?? 0) - (left.frameWidth ?? 0))[0];
  return {
    ...largest,
    bitrate: sum(all.map(({ bitrate }) => bitrate)),
    wireBitrate: sum(all.map(({ wireBitrate = 0 }) => wireBitrate)),
    packetRate: sum(all.map(({ packetRate }) => packetRate)),
    bytesSent: sum(all.map(({ bytesSent = 0 }) => bytesSent)),
    packetsSent: sum(all.map(({ packetsSent = 0 }) => packetsSent)),
    retransmittedPacketsSent: sum(all.map(({ retransmittedPacketsSent = 0 }) => retransmittedPacketsSent)),
  };
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

/**
 * Undefined when nothing is known, and unknown values don't pull the average down: 2, undefined
 * and 4 give 3.
 */
export function average(values: (number | undefined)[]): number | undefined {
  const known = values.filter((value) => value !== undefined);
  return known.length ? sum(known) / known.length : undefined;
}

const milliseconds = (seconds?: number) => (seconds === undefined ? undefined : seconds * 1000);
