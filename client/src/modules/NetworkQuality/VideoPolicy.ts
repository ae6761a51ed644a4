/*
 * Decides how far received videos are restricted and moves between three levels, partly on timers.
 * handleDownlinkLevel stores the latest grade and evaluate picks the direction: Bad tightens, Poor
 * holds or loosens depending on how the videos were hidden, and other grades loosen. Tightening
 * goes through escalate, loosening through restoreOneStep, which evaluates again to arrange the
 * next step. hideByUser and restoreNow jump straight to an end of the scale. A RestoreBackoff for
 * each restricted level sets how long a loosening step waits.
 */
import { action, computed, observable } from 'mobx';
import { NetworkQualityGrade } from '#media-client/types.ts';
import { VideoRestriction } from '#shared/media.ts';
import { RestoreBackoff } from './RestoreBackoff.ts';

/**
 * Relieves a weak downlink in two steps: received videos shrink, then participants' cameras go. Steps back one at a time
 * once the network is better.
 */
export class VideoPolicy {
  @observable accessor level: VideoPolicyLevel = VideoPolicyLevel.Full;
  /** Since the last reset. From then on the person is offered what the policy did by itself once. */
  @observable accessor hasHiddenAutomatically = false;
  /** Who hid the videos; stays until they are wholly back. */
  @observable accessor hideOrigin: HideOrigin | undefined;

  private downlinkLevel: NetworkQualityGrade = NetworkQualityGrade.Unknown;
  private isDownlinkCritical = false;
  private loweredAt: number | undefined;
  /** When the videos came back from hidden, to see whether the network bears them. */
  private probedLoweredAt: number | undefined;
  private restoreTimer: Timer | undefined;
  private hideTimer: Timer | undefined;
  private readonly restoreDelays = {
    [VideoPolicyLevel.Lowered]: new RestoreBackoff({ baseMs: 15_000, maxMs: 60_000, escalationWindowMs: 180_000 }),
    [VideoPolicyLevel.Hidden]: new RestoreBackoff({ baseMs: 18_000, maxMs: 60_000, escalationWindowMs: 180_000 }),
  };

  @computed get isHiddenByUser() {
    return this.level === VideoPolicyLevel.Hidden && this.hideOrigin === HideOrigin.User;
  }
  @computed get isHideOffered() {
    return this.hasHiddenAutomatically && this.level !== VideoPolicyLevel.Hidden;
  }
  /** Once per call, and again as long as the videos have not been wholly back. */
  get canHideAutomatically() {
    return !this.hasHiddenAutomatically || this.hideOrigin !== undefined;
  }

  /**
   * A Bad grade counts as critical unless the caller says otherwise; no other grade can be
   * critical.
   */
  @action handleDownlinkLevel(level: NetworkQualityGrade, isCritical = true) {
    this.downlinkLevel = level;
    this.isDownlinkCritical = level === NetworkQualityGrade.Bad && isCritical;
    this.evaluate();
  }

  @action hideByUser() {
    this.hideOrigin = HideOrigin.User;
    this.escalate(VideoPolicyLevel.Hidden);
  }

  /**
   * The stored grade and hasHiddenAutomatically survive. A Bad grade handed in later lowers the
   * layers again, but a policy that has already hidden the videos once does not do so by itself
   * again before reset.
   */
  @action restoreNow() {
    this.cancelRestore();
    this.cancelHide();
    this.probedLoweredAt = undefined;
    this.loweredAt = undefined;
    this.hideOrigin = undefined;
    for (const delay of Object.values(this.restoreDelays)) delay.reset();
    this.level = VideoPolicyLevel.Full;
  }

  @action reset() {
    this.restoreNow();
    this.hasHiddenAutomatically = false;
    this.downlinkLevel = NetworkQualityGrade.Unknown;
    this.isDownlinkCritical = false;
  }

  private evaluate() {
    if (this.downlinkLevel === NetworkQualityGrade.Bad) {
      if (this.level === VideoPolicyLevel.Full) this.escalate(VideoPolicyLevel.Lowered);
      this.cancelRestore();
      if (this.mayHideNow) this.hideWhenLoweredLongEnough();
      return;
    }
    this.cancelHide();
    // Unknown loosens as well. Poor keeps Lowered and a hide by the person in place, while videos
    // hidden automatically may come back as far as Lowered.
    if (this.downlinkLevel !== NetworkQualityGrade.Poor) this.scheduleRestoreStep();
    else if (this.level === VideoPolicyLevel.Full) this.escalate(VideoPolicyLevel.Lowered);
    else if (this.level === VideoPolicyLevel.Lowered || this.isHiddenByUser) this.cancelRestore();
    else this.scheduleRestoreStep();
  }

  private get mayHideNow() {
    return this.isDownlinkCritical && this.level === VideoPolicyLevel.Lowered && this.canHideAutomatically;
  }

  private hideWhenLoweredLongEnough() {
    const now = Date.now();
    // Trouble 12 seconds after the videos came back hides them at once. Otherwise Lowered must
    // have lasted 10 seconds: when the downlink turns critical after 7.5, there are 2.5 left to
    // wait.
    const isProbeFailing = this.probedLoweredAt !== undefined && now - this.probedLoweredAt < PROBE_WINDOW_MS;
    const missingMs = (this.loweredAt ?? now) + LOWERED_BEFORE_HIDE_MS - now;
    if (isProbeFailing || missingMs <= 0) {
      this.hideAutomatically();
      return;
    }
    this.hideTimer ??= setTimeout(
      action(() => {
        this.hideTimer = undefined;
        // A grade that stays Bad but is no longer critical does not cancel this timer, so the
        // condition is asked again.
        if (this.mayHideNow) this.hideAutomatically();
      }),
      missingMs,
    );
  }

  private hideAutomatically() {
    this.hasHiddenAutomatically = true;
    // A hide by the person keeps its origin until the videos are wholly back, even if the policy
    // hides them anew in between.
    this.hideOrigin ??= HideOrigin.Auto;
    this.escalate(VideoPolicyLevel.Hidden);
  }

  private escalate(target: Restricted) {
    this.cancelRestore();
    if (target === VideoPolicyLevel.Hidden) {
      this.cancelHide();
      this.probedLoweredAt = undefined;
    }
    // The restore is cancelled before this return, so hiding by hand what is already hidden still
    // stops the way back.
    if (this.level === target) return;

    const now = Date.now();
    // Full to Hidden passes two levels and escalates both delays; Lowered to Hidden escalates only
    // that of Hidden.
    for (const passed of steps.slice(steps.indexOf(this.level) + 1, steps.indexOf(target) + 1)) {
      this.restoreDelays[passed as Restricted].onEscalated(now);
    }
    if (target === VideoPolicyLevel.Lowered) this.loweredAt = now;
    this.level = target;
  }

  private scheduleRestoreStep() {
    // A wait under way is kept, or steady good reports would put the step off for ever.
    if (this.restoreTimer || this.level === VideoPolicyLevel.Full) return;
    const restore = action(() => {
      // Has to be empty before the step, or evaluate could not schedule the next one.
      this.restoreTimer = undefined;
      this.restoreOneStep();
    });
    this.restoreTimer = setTimeout(restore, this.restoreDelays[this.level].currentMs);
  }

  private restoreOneStep() {
    const { level } = this;
    if (level === VideoPolicyLevel.Full) return;
    const now = Date.now();
    // Notes when the level was left, so that trouble within 180 seconds doubles its next wait: for
    // Hidden 18, then 36, then 60 seconds, as 72 is over the maximum.
    this.restoreDelays[level].onRestored(now);

    if (level === VideoPolicyLevel.Hidden) {
      this.level = VideoPolicyLevel.Lowered;
      this.probedLoweredAt = now;
      this.loweredAt = now;
    } else {
      this.level = VideoPolicyLevel.Full;
      this.probedLoweredAt = undefined;
      this.loweredAt = undefined;
      this.hideOrigin = undefined;
    }
    this.evaluate();
  }

  private cancelRestore() {
    clearTimeout(this.restoreTimer);
    this.restoreTimer = undefined;
  }

  private cancelHide() {
    clearTimeout(this.hideTimer);
    this.hideTimer = undefined;
  }
}

/**
 * steps takes its order from here, so the levels have to stay sorted from least to most
 * restricted.
 */
export const VideoPolicyLevel = { Full: 'full', Lowered: 'lowered', Hidden: 'hidden' } as const;
export type VideoPolicyLevel = (typeof VideoPolicyLevel)[keyof typeof VideoPolicyLevel];

export const HideOrigin = { Auto: 'auto', User: 'user' } as const;
export type HideOrigin = (typeof HideOrigin)[keyof typeof HideOrigin];

/**
 * Hidden keeps the layers lowered too, so they stay locked when the videos come back at Lowered.
 */
export const restrictionsOf: Readonly<Record<VideoPolicyLevel, readonly VideoRestriction[]>> = {
  [VideoPolicyLevel.Full]: [],
  [VideoPolicyLevel.Lowered]: [VideoRestriction.LayersLowered],
  [VideoPolicyLevel.Hidden]: [VideoRestriction.PeersVideoHidden, VideoRestriction.LayersLowered],
};

type Restricted = Exclude<VideoPolicyLevel, 'full'>;
type Timer = ReturnType<typeof setTimeout>;

/** From the least to the most restricted. */
const steps: readonly VideoPolicyLevel[] = Object.values(VideoPolicyLevel);

const LOWERED_BEFORE_HIDE_MS = 10_000;
/** Trouble within this time shows that the network does not bear the videos yet. */
const PROBE_WINDOW_MS = 30_000;
