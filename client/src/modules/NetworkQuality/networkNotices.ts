/*
 * Turns measured grades and the restrictions on video into what a person is told: first a
 * scenario, then its tone, glyph, texts and reasons. The scenario is the hinge, for it selects the
 * directions that count and forms part of the translation key. No state is kept here, so a caller
 * has to pass the same quality state to each function to get parts that agree.
 */
import { NetworkQualityDirection, NetworkQualityGrade, NetworkQualityReason } from '#media-client/types.ts';
import type { t as translate } from '#locales/i18n.ts';
import type { NetworkQualityState } from '../Peers/peerNetworkQuality.ts';
import { NetworkNoticeScenario, VideoRestriction } from '#shared/media.ts';

// What people are told of a connection, their own or another's.

export function getNetworkNoticeScenario(
  state: NetworkQualityState,
  restrictions: readonly VideoRestriction[] = [],
  { canAct = true, isHideOffered = false } = {},
): NetworkNoticeScenario | undefined {
  const { level } = state.downlink;
  // An unknown grade is no good news: with videos hidden it keeps the severe notice, while fair or
  // good gives the recovered one.
  const isIncomingBack = level !== NetworkQualityGrade.Unknown && !isWeak(level);

  // The checks stand in order of precedence. Hidden videos outrank lowered layers, so restrictions
  // that include both give the notice about hiding.
  if (restrictions.includes(VideoRestriction.PeersVideoHidden)) {
    return isIncomingBack ? NetworkNoticeScenario.Recovered : NetworkNoticeScenario.SeverelyDegraded;
  }
  if (restrictions.includes(VideoRestriction.LayersLowered)) {
    if (isIncomingBack) return NetworkNoticeScenario.QualityRestoring;
    return isHideOffered ? NetworkNoticeScenario.QualityReducedHideOffered : NetworkNoticeScenario.QualityReduced;
  }
  // Comes before the network check: a poor uplink together with an overloaded device is reported
  // as the device's trouble.
  if (isDeviceOverloaded(state)) {
    return canAct ? NetworkNoticeScenario.DeviceOverload : NetworkNoticeScenario.DeviceOverloadUnactionable;
  }
  if (isWeak(state.uplink.level) || isWeak(level)) {
    return canAct ? NetworkNoticeScenario.NetworkIssue : NetworkNoticeScenario.NetworkIssueUnactionable;
  }
  return undefined;
}

export function getNetworkIndicatorSeverity(
  state: NetworkQualityState,
  scenario?: NetworkNoticeScenario,
  { isIncomingCritical = false } = {},
): 'warn' | 'bad' | 'recovering' {
  // The scenarios listed here settle the tone without a look at the grades. The others go on to
  // the directions below.
  switch (scenario) {
    case NetworkNoticeScenario.Recovered:
    case NetworkNoticeScenario.QualityRestoring:
      return 'recovering';
    case NetworkNoticeScenario.SeverelyDegraded:
      return 'bad';
    case NetworkNoticeScenario.QualityReducedHideOffered:
      return isIncomingCritical ? 'bad' : 'warn';
    case NetworkNoticeScenario.QualityReduced:
      return 'warn';
  }
  // Without a scenario every direction counts. For a network issue uplink and downlink do: poor up
  // and bad down gives bad, poor both ways gives warn, and the device's grade changes nothing.
  const directions = scenario ? getNetworkScenarioDirections(scenario) : Object.values(NetworkQualityDirection);
  return directions.some((direction) => state[direction].level === NetworkQualityGrade.Bad) ? 'bad' : 'warn';
}

/** What has the problem, for the picture that shows it. */
export const getNetworkIndicatorGlyph = (state: NetworkQualityState) =>
  isDeviceOverloaded(state) ? 'device' : 'network';

export const isDeviceOverloaded = ({ device }: NetworkQualityState) => isWeak(device.level);

/** Where the problems lie that the notice is about. */
export function getNetworkScenarioDirections(scenario: NetworkNoticeScenario): NetworkQualityDirection[] {
  const { Uplink, Downlink, Device } = NetworkQualityDirection;
  switch (scenario) {
    case NetworkNoticeScenario.NetworkIssue:
    case NetworkNoticeScenario.NetworkIssueUnactionable:
      return [Uplink, Downlink];
    case NetworkNoticeScenario.DeviceOverload:
    case NetworkNoticeScenario.DeviceOverloadUnactionable:
      return [Device];
    default:
      return [Downlink];
  }
}

/** Undefined where there is nothing to say, as for most of what concerns others. */
export function getNetworkScenarioTexts(t: typeof translate, scenario: NetworkNoticeScenario, { isSelf = true } = {}) {
  const group = isSelf ? 'scenario' : 'peerScenario';
  const textOf = (part: string) => {
    const key = `room.networkQuality.${group}.${scenario}.${part}`;
    // A text equal to its key means that there is no translation; it is dropped so that nobody
    // sees the raw key. The cast is needed because the key is put together at run time.
    const text = (t as (key: string) => string)(key);
    return text === key ? undefined : text;
  };
  const title = textOf('title');
  return title ? { title, description: textOf('description'), action: textOf('action') } : undefined;
}

/** One sentence that names the reasons. */
export function getNetworkReasonsText(
  t: typeof translate,
  state: NetworkQualityState,
  directions: readonly NetworkQualityDirection[],
): string | undefined {
  const { Uplink, Downlink } = NetworkQualityDirection;
  // The device is not among the candidates, so a device overload yields no sentence. Uplink comes
  // first, whatever order the caller gives.
  const problems = [Uplink, Downlink].filter(
    (direction) =>
      directions.includes(direction) && isDegraded(state[direction].level) && state[direction].reasons.length,
  );
  const names = problems.flatMap((direction) =>
    state[direction].reasons
      .filter((reason) => reason !== NetworkQualityReason.ProcessorLimited)
      .map((reason) => t(`room.networkQuality.reason.${reasonKeys[reason]}`)),
  );
  if (!names.length) return undefined;

  // A single troubled direction is named itself, while two are called the network. Packet loss and
  // jitter up with packet loss down makes three names, which the set below cuts to two in the
  // order they first came.
  const scope = problems.length === 1 ? problems[0]! : 'network';
  const text = t(`room.networkQuality.reasonScope.${scope as 'uplink'}`, { reasons: [...new Set(names)].join(', ') });
  return text.charAt(0).toUpperCase() + text.slice(1);
}

const reasonKeys = {
  [NetworkQualityReason.PacketLoss]: 'packetLoss',
  [NetworkQualityReason.HighRoundTripTime]: 'highRtt',
  [NetworkQualityReason.Jitter]: 'jitter',
  [NetworkQualityReason.BandwidthLimited]: 'bandwidthLimited',
  [NetworkQualityReason.ProcessorLimited]: 'cpuLimited',
  [NetworkQualityReason.RelayPath]: 'relayPath',
} as const;

export const isWeak = (level: NetworkQualityGrade) =>
  level === NetworkQualityGrade.Poor || level === NetworkQualityGrade.Bad;
/**
 * Fair is enough for a direction's reasons to be named, though it raises no notice by itself.
 */
const isDegraded = (level: NetworkQualityGrade) => level === NetworkQualityGrade.Fair || isWeak(level);
