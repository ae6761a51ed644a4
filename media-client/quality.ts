import {
  NetworkQualityGrade,
  NetworkQualityReason,
  type NetworkQualityEntry,
  type NetworkQualityReport,
  type ScoresCalculator,
} from './types.ts';

/** One way of one connection, as measured over the last interval. */
export interface LinkSample {
  /** From 0 to 1. */
  loss?: number;
  roundTripMs?: number;
  jitterMs?: number;
  isRelayed?: boolean;
  isBandwidthLimited?: boolean;
}

export interface DeviceSample {
  isProcessorLimited: boolean;
  /** Share of the received frames that this machine could not draw, from 0 to 1. */
  droppedFrames: number;
}

const { PacketLoss, HighRoundTripTime, Jitter, BandwidthLimited, ProcessorLimited, RelayPath } = NetworkQualityReason;

/** The lowest score, of 100, that still deserves the grade. */
const gradeFloors = [
  [80, NetworkQualityGrade.Good],
  [60, NetworkQualityGrade.Fair],
  [35, NetworkQualityGrade.Poor],
  [0, NetworkQualityGrade.Bad],
] as const;

/** What takes less of the score than this is not worth naming as a reason. */
const namedPenalty = 10;

export function gradeLink({ loss = 0, roundTripMs = 0, jitterMs = 0, ...limits }: LinkSample): NetworkQualityEntry {
  const entry = grade([
    [PacketLoss, between(0, loss * 400, 90)],
    [HighRoundTripTime, between(0, (roundTripMs - 150) / 10, 50)],
    [Jitter, between(0, (jitterMs - 30) / 2, 40)],
    [BandwidthLimited, limits.isBandwidthLimited ? 25 : 0],
  ]);
  // A relay costs nothing by itself, but it explains a bad way.
  if (limits.isRelayed && entry.reasons.length) entry.reasons.push(RelayPath);
  return entry;
}

export function gradeDevice({ isProcessorLimited, droppedFrames }: DeviceSample): NetworkQualityEntry {
  return grade([[ProcessorLimited, (isProcessorLimited ? 45 : 0) + between(0, droppedFrames * 100, 50)]]);
}

function grade(penalties: [NetworkQualityReason, number][]): NetworkQualityEntry {
  const lost = penalties.reduce((sum, [, penalty]) => sum + penalty, 0);
  const score = Math.round(Math.max(0, 100 - lost));
  const level = gradeFloors.find(([floor]) => score >= floor)![1];
  return {
    level,
    reasons: penalties.filter(([, penalty]) => penalty >= namedPenalty).map(([reason]) => reason),
    score,
  };
}

export const unknownQuality = (): NetworkQualityReport => ({
  uplink: { level: 'unknown', reasons: [] },
  downlink: { level: 'unknown', reasons: [] },
  device: { level: 'unknown', reasons: [] },
});

/** The entry in the middle: what most connections show is the own network, what one shows is the other person's. */
export function typicalOf(entries: NetworkQualityEntry[]): NetworkQualityEntry {
  const sorted = entries.toSorted((left, right) => (right.score ?? 0) - (left.score ?? 0));
  return sorted[Math.floor((sorted.length - 1) / 2)] ?? { level: 'unknown', reasons: [] };
}

/** The opinion score, from 1 to 5, that people would give to sound over this way. */
export function audioScore({ loss = 0, roundTripMs = 0, jitterMs = 0 }: LinkSample): number {
  const latency = roundTripMs / 2 + jitterMs * 2 + 10;
  const delayCost = latency < 160 ? latency / 40 : (latency - 120) / 10;
  const rating = between(0, 93.2 - delayCost - loss * 250, 100);
  return round(1 + 0.035 * rating + rating * (rating - 60) * (100 - rating) * 7e-6);
}

/** A picture that stutters is worth less than its connection. */
export function videoScore(link: LinkSample, framesPerSecond = 0): number {
  const fluency = between(0, framesPerSecond / 15, 1);
  return round(1 + (audioScore(link) - 1) * fluency);
}

export const scoresCalculator: ScoresCalculator = {
  /** The geometric mean: when one half is bad, so is the whole. */
  calculateAVCompositeMOS: (audio, video) => round(Math.sqrt(audio * video)),
};

export const between = (low: number, value: number, high: number) => Math.min(high, Math.max(low, value));
const round = (score: number) => Math.round(between(1, score, 5) * 100) / 100;
