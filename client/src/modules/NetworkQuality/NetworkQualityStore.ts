/*
 * Turns the media client's reports into one verdict on the incoming connection and feeds it to the
 * video policy and the peers. setOwn takes a report in, settles whether others explain the
 * trouble, waits out short trouble and hands the level to VideoPolicy. Reactions cover what
 * changes between reports: the senders' uplinks, the two timers and the policy's own level. The
 * derived levels build on each other, from attributedIncomingLevel through incomingLevel to
 * policyIncomingLevel, so a change to one moves those after it. reset empties the state, while the
 * reactions stay.
 */
import { action, compareStructural, computed, computedStruct, observable, observableRef, reaction } from 'mobx';
import { NetworkQualityGrade, type NetworkQualityReport } from '#media-client/types.ts';
import { emptyNetworkQuality, isNetworkQualityEnabled } from '../Peers/peerNetworkQuality.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { isRecordPage } from '#shared/address.ts';
import { isDeviceOverloaded, isWeak } from './networkNotices.ts';
import { NetworkQualityTelemetry } from './NetworkQualityTelemetry.ts';
import { restrictionsOf, VideoPolicy, VideoPolicyLevel } from './VideoPolicy.ts';

/**
 * How well the call travels, and what is done about it. A weak downlink counts only once it lasts, and not when the
 * senders are the cause.
 */
export class NetworkQualityStore {
  /** What the media client measured last. */
  @observableRef accessor own: NetworkQualityReport = emptyNetworkQuality();
  @observable accessor isIncomingProblemExplainedBySenders = false;
  /** New trouble is pending until it has lasted. */
  @observable accessor incomingProblemState: 'none' | 'pending' | 'confirmed' = 'none';
  @observable accessor isDownlinkCriticalSustained = false;
  readonly videoPolicy = new VideoPolicy();
  readonly telemetry = new NetworkQualityTelemetry();
  private incomingProblemGraceTimer: ReturnType<typeof setTimeout> | undefined;
  private criticalDownlinkTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly rootStore: RootStore) {
    // It lives as long as the page, and so do these.
    const structural = { equals: compareStructural };
    reaction(
      () => this.senderUplinkLevels,
      () => this.refreshIncomingProblem(),
      structural,
    );
    // The score can turn critical without a new report, when the grace timer confirms a Bad level,
    // so the wait has to start from here too.
    reaction(
      () => this.isDownlinkScoreCritical,
      () => this.refreshCriticalDownlink(),
    );
    // Timers and other peers change the level between two reports. The array is new each time, so
    // only the structural comparison keeps equal values from being applied again.
    reaction(
      () => [this.policyIncomingLevel, this.isIncomingCritical],
      () => this.applyIncomingLevel(),
      structural,
    );
    reaction(
      () => this.videoPolicy.level,
      (level, previous) => this.telemetry.recordPolicyLevel(previous, level, this.videoPolicy.isHiddenByUser),
    );
    // A new peer object has to be told even when the quality is unchanged. The peer is compared by
    // identity and the report by content, since withDownlink builds a new object each time.
    reaction(
      () => ({ myPeer: this.myPeer, quality: this.published }),
      ({ myPeer, quality }) => void myPeer?.setNetworkQuality(quality),
      { equals: (a, b) => a.myPeer === b.myPeer && compareStructural(a.quality, b.quality) },
    );
  }

  @action setOwn(report: NetworkQualityReport) {
    if (isNetworkQualityEnabled() && !isRecordPage()) this.telemetry.track(report);
    else this.telemetry.discard();
    this.own = report;
    this.refreshIncomingProblem();
    this.applyIncomingLevel();
  }

  hidePeersVideoByUser() {
    this.videoPolicy.hideByUser();
  }

  restorePeersVideoByUser() {
    this.telemetry.recordUserRestore();
    this.videoPolicy.restoreNow();
  }

  /** The call is over. */
  @action reset() {
    this.telemetry.finish();
    this.own = emptyNetworkQuality();
    this.isIncomingProblemExplainedBySenders = false;
    this.clearIncomingProblem();
    this.clearCriticalDownlink();
    this.videoPolicy.reset();
  }

  /** What the person is shown of the own connection. */
  @computed get indicated(): NetworkQualityReport {
    return this.withDownlink(this.incomingLevel);
  }

  /** What the others are told: a restricted downlink is a weak one, however well the little that is left arrives. */
  @computed get published(): NetworkQualityReport {
    // While the level is weak, the restriction decides the grade: a Poor downlink with videos
    // hidden goes out as Bad. A level that is no longer weak goes out as it is, even if a
    // restriction is still in force.
    const { incomingLevel, visiblePolicyLevel } = this;
    if (!isWeak(incomingLevel) || visiblePolicyLevel === VideoPolicyLevel.Full) return this.withDownlink(incomingLevel);
    const isHidden = visiblePolicyLevel === VideoPolicyLevel.Hidden;
    return this.withDownlink(isHidden ? NetworkQualityGrade.Bad : NetworkQualityGrade.Poor);
  }

  get restrictions() {
    return restrictionsOf[this.videoPolicy.level];
  }
  /** Nobody has to hear of restrictions while there is nothing to restrict. */
  get visibleRestrictions() {
    return restrictionsOf[this.visiblePolicyLevel];
  }

  /** Whether there is something that the person could do about the trouble. */
  get canAct(): boolean {
    const { isVideoDisabled, userSettings } = this.rootStore.participantStore;
    if (isVideoDisabled) return false;
    // With an overloaded device only the effects count; a weak uplink offers nothing to do then.
    return isDeviceOverloaded(this.own) ? userSettings.hasEffects : isWeak(this.own.uplink.level);
  }

  /** So bad for so long that the videos of others are too much. */
  @computed get isIncomingCritical() {
    return this.isDownlinkScoreCritical && this.isDownlinkCriticalSustained;
  }

  @computed get incomingLevel(): NetworkQualityGrade {
    // Pending trouble passes as Fair, so neither the person, the other peers nor the policy reacts
    // before the grace time is over.
    return this.incomingProblemState === 'pending' ? NetworkQualityGrade.Fair : this.attributedIncomingLevel;
  }

  @computed private get attributedIncomingLevel(): NetworkQualityGrade {
    const { uplink, downlink } = this.own;
    // A weak uplink excuses a Poor downlink, which then passes as Fair, but it does not excuse a
    // Bad one.
    const isUplinkToBlame = isWeak(uplink.level) && downlink.level === NetworkQualityGrade.Poor;
    const isExplained = this.isIncomingProblemExplainedBySenders || isUplinkToBlame;
    return isWeak(downlink.level) && isExplained ? NetworkQualityGrade.Fair : downlink.level;
  }

  /** A poor downlink keeps a restriction but begins none. */
  @computed private get policyIncomingLevel(): NetworkQualityGrade {
    // VideoPolicy answers Poor at Full by lowering the layers, so Poor is softened to Fair here
    // until a restriction is in force.
    const isUnrestricted = this.videoPolicy.level === VideoPolicyLevel.Full;
    const isPoor = this.incomingLevel === NetworkQualityGrade.Poor;
    return isPoor && isUnrestricted ? NetworkQualityGrade.Fair : this.incomingLevel;
  }

  @computed private get isDownlinkScoreCritical() {
    // A Bad level without a score counts as critical, as 0 is below the limit. A score of 19 is
    // critical, 20 is not.
    return this.incomingLevel === NetworkQualityGrade.Bad && (this.own.downlink.score ?? 0) < CRITICAL_DOWNLINK_SCORE;
  }

  private get visiblePolicyLevel(): VideoPolicyLevel {
    return this.hasIncomingCameraVideo ? this.videoPolicy.level : VideoPolicyLevel.Full;
  }

  private get myPeer() {
    return this.rootStore.roomStore.myPeer;
  }
  private get otherPeers() {
    return this.rootStore.roomStore.participantPeers.filter(({ isMe }) => !isMe);
  }
  @computed private get hasIncomingCameraVideo() {
    return this.otherPeers.some(({ hasActiveCameraPublishers }) => hasActiveCameraPublishers);
  }
  /** How those who send something reach the service. */
  @computedStruct private get senderUplinkLevels(): NetworkQualityGrade[] {
    return this.otherPeers
      .filter(({ activePublishers }) => activePublishers.length > 0)
      .map(({ networkQuality }) => networkQuality.uplink.level);
  }

  private withDownlink(level: NetworkQualityGrade): NetworkQualityReport {
    return { ...this.own, downlink: { ...this.own.downlink, level } };
  }

  /**
   * The order matters: the problem state reads the attribution flag, and the critical check reads
   * the level that both produce.
   */
  @action private refreshIncomingProblem() {
    this.refreshAttribution();
    this.refreshIncomingProblemState();
    this.refreshCriticalDownlink();
  }

  private refreshAttribution() {
    // The excuse starts only when every sender is weak and lasts until none is. With two senders,
    // both weak sets it, one recovering keeps it, and one weak alone does not start it. The length
    // check is needed because every holds for an empty list.
    const { senderUplinkLevels: senders, isIncomingProblemExplainedBySenders: wasExplained } = this;
    const isExplained =
      isWeak(this.own.downlink.level) &&
      ((senders.length > 0 && senders.every(isWeak)) || (wasExplained && senders.some(isWeak)));
    this.isIncomingProblemExplainedBySenders = isExplained;
    // Fewer videos would not help.
    if (isExplained && !wasExplained) this.videoPolicy.restoreNow();
  }

  private refreshIncomingProblemState() {
    if (!isWeak(this.attributedIncomingLevel)) {
      this.clearIncomingProblem();
      return;
    }
    if (this.incomingProblemState !== 'none') return;
    // With a restriction in force there is no grace time: pending would read as Fair and make the
    // policy schedule a step back.
    if (this.videoPolicy.level !== VideoPolicyLevel.Full) {
      this.incomingProblemState = 'confirmed';
      return;
    }
    this.incomingProblemState = 'pending';
    this.incomingProblemGraceTimer = setTimeout(
      action(() => {
        if (this.incomingProblemState === 'pending') this.incomingProblemState = 'confirmed';
      }),
      INCOMING_PROBLEM_GRACE_MS,
    );
  }

  private clearIncomingProblem() {
    clearTimeout(this.incomingProblemGraceTimer);
    this.incomingProblemState = 'none';
  }

  @action private refreshCriticalDownlink() {
    if (!this.isDownlinkScoreCritical) {
      this.clearCriticalDownlink();
      return;
    }
    // This runs on each report and from a reaction, so a wait under way is left alone; restarting
    // it would keep it from ending.
    if (this.criticalDownlinkTimer || this.isDownlinkCriticalSustained) return;
    this.criticalDownlinkTimer = setTimeout(
      action(() => {
        this.criticalDownlinkTimer = undefined;
        this.isDownlinkCriticalSustained = this.isDownlinkScoreCritical;
      }),
      CRITICAL_DOWNLINK_MS,
    );
  }

  private clearCriticalDownlink() {
    clearTimeout(this.criticalDownlinkTimer);
    this.criticalDownlinkTimer = undefined;
    this.isDownlinkCriticalSustained = false;
  }

  private applyIncomingLevel() {
    if (isNetworkQualityEnabled()) {
      this.videoPolicy.handleDownlinkLevel(this.policyIncomingLevel, this.isIncomingCritical);
    } else this.videoPolicy.reset();
  }
}

/**
 * Take a first lasting Bad level in a call, with a score of 10 and nothing to explain it: layers
 * are lowered after 5 seconds, the downlink is critical after 12.5, and videos are hidden at 15,
 * when VideoPolicy's 10 seconds at Lowered are over.
 */
const INCOMING_PROBLEM_GRACE_MS = 5000;
const CRITICAL_DOWNLINK_SCORE = 20;
/** Five reports of the media client. */
const CRITICAL_DOWNLINK_MS = 7500;
