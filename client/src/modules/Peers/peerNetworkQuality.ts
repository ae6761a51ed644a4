/*
 * Translates the quality of a connection and device between the full state and the short record
 * that peers exchange. Encoding keeps just the poor and bad directions; decoding starts from an
 * all-unknown state and fills in what it can recognize, so malformed input does not throw. Both
 * directions of the translation use the same key and code tables, which keeps them in step. The
 * uplink can also be reduced to a single grade, and decoding accepts such a grade in place of a
 * record.
 */
import { NetworkQualityDirection, NetworkQualityGrade, NetworkQualityReason } from '#media-client/types.ts';
import { getLocalStorageItem } from '#shared/storage.ts';
import { featureFlags } from '../Telemetry/featureFlags.ts';
import { OutboundConnectionQuality, type CompactNetworkQuality } from './peerAppData.ts';

/** How well a participant's connection and device carry the call. */
export type NetworkQualityState = Record<
  NetworkQualityDirection,
  { level: NetworkQualityGrade; reasons: NetworkQualityReason[] }
>;

/** The short form that travels with the participant; nothing when there is nothing to complain of. */
export function encodeNetworkQuality(state: NetworkQualityState): CompactNetworkQuality | undefined {
  const compact: CompactNetworkQuality = {};
  for (const [direction, key] of directionKeys) {
    const { level, reasons } = state[direction];
    // Good and unknown are both left out, so the receiver can't tell them apart.
    if (isWeak(level)) compact[key] = { l: level, r: reasons.map((reason) => reasonCodes[reason]) };
  }
  return Object.keys(compact).length > 0 ? compact : undefined;
}

/** Reads what another client sent. Whatever makes no sense in it counts as unknown. */
export function decodeNetworkQuality(nq: unknown, outboundConnectionQuality?: unknown): NetworkQualityState {
  const state = emptyNetworkQuality();
  // The single grade counts only if `nq` is undefined; null or a broken record does not bring it
  // back. A grade of 'bad' becomes `{ u: { l: 'bad' } }` and takes the same path as a record,
  // ending with no reasons.
  const source = nq === undefined ? { u: { l: outboundConnectionQuality } } : nq;
  if (!isRecord(source)) return state;

  for (const [direction, key] of directionKeys) {
    const entry = source[key];
    // Skipping leaves this direction unknown and still reads the others.
    if (!isRecord(entry) || !isWeak(entry.l)) continue;
    const codes: unknown[] = Array.isArray(entry.r) ? entry.r : [];
    // An unknown code yields an empty list and vanishes: `['loss', 7]` becomes packet loss alone.
    // Repeated codes stay repeated.
    state[direction] = { level: entry.l, reasons: codes.flatMap((code) => reasonsByCode.get(code) ?? []) };
  }
  return state;
}

/**
 * Looks at the uplink alone: an unknown uplink, or a weak device behind a good one, still gives
 * good.
 */
export function toOutboundConnectionQuality(state: NetworkQualityState): OutboundConnectionQuality {
  const { level } = state[NetworkQualityDirection.Uplink];
  return isWeak(level) ? level : OutboundConnectionQuality.Good;
}

/** Whether this client tells the others of its connection. */
export function isNetworkQualityEnabled(): boolean {
  const own = getLocalStorageItem('networkQualityEnabled');
  // A stored boolean wins over the flag, even a stored false over a flag that is on.
  return typeof own === 'boolean' ? own : featureFlags.getFlagValue('networkQualityEnabled');
}

/**
 * Makes a new object for each call, since `decodeNetworkQuality` writes into the one it gets.
 */
export function emptyNetworkQuality(): NetworkQualityState {
  return { uplink: unknownQuality(), downlink: unknownQuality(), device: unknownQuality() };
}

/**
 * A function, so that the three directions do not share one list of reasons.
 */
const unknownQuality = () => ({ level: NetworkQualityGrade.Unknown, reasons: [] });

const directionKeys = [
  [NetworkQualityDirection.Uplink, 'u'],
  [NetworkQualityDirection.Downlink, 'd'],
  [NetworkQualityDirection.Device, 'v'],
] as const;

/**
 * The type demands a code for every reason. Codes must differ from each other, or the reverse map
 * would keep just the last reason of a shared code.
 */
const reasonCodes: Record<NetworkQualityReason, string> = {
  [NetworkQualityReason.PacketLoss]: 'loss',
  [NetworkQualityReason.HighRoundTripTime]: 'rtt',
  [NetworkQualityReason.Jitter]: 'jit',
  [NetworkQualityReason.BandwidthLimited]: 'band',
  [NetworkQualityReason.ProcessorLimited]: 'cpu',
  [NetworkQualityReason.RelayPath]: 'relay',
};
/**
 * Filled while the module loads, so it has to stand below `reasonCodes`. Keys of type unknown
 * allow a lookup with whatever was received.
 */
const reasonsByCode = new Map<unknown, NetworkQualityReason>(
  Object.values(NetworkQualityReason).map((reason) => [reasonCodes[reason], reason]),
);

const isWeak = (level: unknown): level is 'poor' | 'bad' =>
  level === NetworkQualityGrade.Poor || level === NetworkQualityGrade.Bad;

/**
 * `typeof` gives 'object' for null and arrays too, so both are ruled out separately.
 */
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
