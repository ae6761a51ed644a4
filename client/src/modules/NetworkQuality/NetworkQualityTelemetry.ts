/*
 * Keeps a running account of call quality in each direction and of the policy's measures, and
 * pushes it as telemetry events. track feeds a report into one Tally per direction, while the
 * record methods raise counters on the same run. report closes an interval: it books the time up
 * to now, sends the figures that are not zero and starts fresh sums. A timer, the page being
 * hidden and finish trigger it, and discard drops the run together with its timer and listener.
 */
import {
  NetworkQualityDirection,
  NetworkQualityGrade,
  type NetworkQualityEntry,
  type NetworkQualityReport,
} from '#media-client/types.ts';
import { TelemetryCollector, TelemetryEvent } from '../Telemetry/TelemetryCollector.ts';
import { isWeak } from './networkNotices.ts';
import { VideoPolicyLevel } from './VideoPolicy.ts';

/**
 * Adds up how well the call travelled and what was done about it, and sends the sums: every few minutes, when the page is
 * hidden, and when the call is left. A run begins with the first tracked report; outside a run nothing is counted.
 */
export class NetworkQualityTelemetry {
  private run: Run | undefined;

  track(report: NetworkQualityReport) {
    const now = Date.now();
    this.run ??= this.begin(now);
    for (const [direction, tally] of this.run.directions) tally.apply(report[direction], now);
  }

  recordPolicyLevel(previous: VideoPolicyLevel, level: VideoPolicyLevel, isHiddenByUser: boolean) {
    if (!this.run) return;
    // A step back from Hidden also arrives at Lowered and must not count as a new lowering.
    if (previous === VideoPolicyLevel.Full && level === VideoPolicyLevel.Lowered) this.run.measures.lowered += 1;
    if (level !== VideoPolicyLevel.Hidden) return;
    if (isHiddenByUser) {
      this.run.measures.userHidden += 1;
      return;
    }
    this.run.measures.autoHidden += 1;
    this.run.lastAutoHiddenAt = Date.now();
  }

  recordUserRestore() {
    if (!this.run) return;
    const { measures, lastAutoHiddenAt } = this.run;
    measures.userRestored += 1;
    // A restore 12 seconds after an automatic hide counts in both figures, one after 45 seconds in
    // userRestored alone.
    const isQuick = lastAutoHiddenAt !== undefined && Date.now() - lastAutoHiddenAt < QUICK_RESTORE_MS;
    if (isQuick) measures.quickRestored += 1;
  }

  recordPopupOpen() {
    if (this.run) this.run.measures.popupOpens += 1;
  }

  recordPopupAction() {
    if (this.run) this.run.measures.popupActions += 1;
  }

  /** Sends what there is and ends the run. */
  finish() {
    this.report('leave');
    this.discard();
  }

  /** Ends the run without a word. */
  discard() {
    if (!this.run) return;
    clearInterval(this.run.reportTimer);
    globalThis.document?.removeEventListener('visibilitychange', this.handleVisibilityChange);
    this.run = undefined;
  }

  private begin(now: number): Run {
    globalThis.document?.addEventListener('visibilitychange', this.handleVisibilityChange);
    return {
      seq: 0,
      lastReportAt: now,
      directions: new Map(Object.keys(prefixes).map((key) => [key as NetworkQualityDirection, new Tally(now)])),
      measures: noMeasures(),
      reportTimer: setInterval(() => this.report('periodic'), REPORT_INTERVAL_MS),
    };
  }

  /**
   * An arrow property, so that begin and discard pass the same function and the listener can be
   * removed.
   */
  private readonly handleVisibilityChange = () => {
    if (!this.run || document.visibilityState !== 'hidden') return;
    // Hiding the page 45 seconds after the last report sends nothing; that time goes into the next
    // report.
    if (Date.now() - this.run.lastReportAt >= HIDDEN_REPORT_PAUSE_MS) this.report('hidden');
  };

  private report(trigger: 'periodic' | 'hidden' | 'leave') {
    const { run } = this;
    if (!run) return;
    const now = Date.now();
    const tallies = [...run.directions.values()];
    for (const tally of tallies) tally.account(now);

    // Without known time in any direction nothing is sent and seq stays, but the interval still
    // starts anew below.
    if (tallies.some(({ totals }) => totals.knownMs > 0)) {
      run.seq += 1;
      const figures = [
        ...[...run.directions].flatMap(([direction, tally]) => tally.describe(prefixes[direction])),
        ...Object.entries(run.measures),
      ].filter(([, value]) => value !== 0 && value !== NetworkQualityGrade.Unknown);
      TelemetryCollector.pushEvent(TelemetryEvent.NetworkQualityReport, {
        trigger,
        seq: String(run.seq),
        intervalS: String(toSeconds(now - run.lastReportAt)),
        ...Object.fromEntries(figures.map(([key, value]) => [key, String(value)])),
      });
    }
    // Other reports do not move the periodic timer: after one sent on hiding at 200 seconds, the
    // periodic one at 300 covers only 100.
    run.lastReportAt = now;
    run.measures = noMeasures();
    for (const tally of tallies) tally.startInterval();
  }
}

interface Run {
  /** How many reports were sent. */
  seq: number;
  /** A report without anything to say counts too: each begins a new interval. */
  lastReportAt: number;
  /**
   * Kept on the run and not among the measures, so a quick restore is still recognised after a
   * report has begun a new interval.
   */
  lastAutoHiddenAt?: number;
  directions: Map<NetworkQualityDirection, Tally>;
  measures: ReturnType<typeof noMeasures>;
  reportTimer: ReturnType<typeof setInterval>;
}

/** One direction: its present state, and the sums of the interval. */
class Tally {
  totals = noTotals();
  private level: NetworkQualityGrade = NetworkQualityGrade.Unknown;
  private score: number | undefined;
  /**
   * Start of the weak spell under way. It outlives startInterval, so a spell that spans two
   * reports counts as one episode, and so does one that moves between Poor and Bad.
   */
  private weakSince: number | undefined;

  constructor(private since: number) {}

  apply({ level, score }: NetworkQualityEntry, now: number) {
    this.account(now);
    if (isWeak(level) && this.weakSince === undefined) {
      this.totals.episodes += 1;
      this.weakSince = now;
    }
    if (!isWeak(level) && this.weakSince !== undefined) {
      if (now - this.weakSince < SHORT_EPISODE_MS) this.totals.shortEpisodes += 1;
      this.weakSince = undefined;
    }
    this.level = level;
    this.score = score;
    this.totals.worst = worseOf(this.totals.worst, level);
  }

  /** The time until now belongs to the state that held meanwhile. */
  account(now: number) {
    const { totals, level, score } = this;
    const elapsed = now - this.since;
    this.since = now;
    // The start of the stretch has already moved on, so time at Unknown is dropped and not charged
    // to the next level.
    if (level === NetworkQualityGrade.Unknown) return;
    totals.knownMs += elapsed;
    if (level === NetworkQualityGrade.Poor) totals.poorMs += elapsed;
    if (level === NetworkQualityGrade.Bad) totals.badMs += elapsed;
    if (score === undefined) return;
    // A score of 87 goes to bucket 80; a score of 100 joins the nineties in bucket 90.
    const bucket = Math.min(Math.floor(score / 10) * 10, 90);
    totals.scoreMs.set(bucket, (totals.scoreMs.get(bucket) ?? 0) + elapsed);
  }

  startInterval() {
    // A level that holds into the new interval must count towards its worst even if no report
    // follows.
    this.totals = { ...noTotals(), worst: this.level };
  }

  describe(prefix: string): [string, string | number][] {
    const { knownMs, poorMs, badMs, episodes, shortEpisodes, worst, scoreMs } = this.totals;
    return [
      [`${prefix}KnownS`, toSeconds(knownMs)],
      [`${prefix}PoorS`, toSeconds(poorMs)],
      [`${prefix}BadS`, toSeconds(badMs)],
      [`${prefix}Episodes`, episodes],
      [`${prefix}ShortEpisodes`, shortEpisodes],
      [`${prefix}Worst`, worst],
      ...[...scoreMs].map(([bucket, ms]): [string, number] => [`${prefix}Score${bucket}`, toSeconds(ms)]),
    ];
  }
}

/**
 * The keys decide which directions a run tallies, and the values open the names of the sent
 * figures, as in downPoorS.
 */
const prefixes: Readonly<Record<NetworkQualityDirection, string>> = {
  [NetworkQualityDirection.Uplink]: 'up',
  [NetworkQualityDirection.Downlink]: 'down',
  [NetworkQualityDirection.Device]: 'device',
};

const noTotals = () => ({
  knownMs: 0,
  poorMs: 0,
  badMs: 0,
  episodes: 0,
  shortEpisodes: 0,
  worst: NetworkQualityGrade.Unknown as NetworkQualityGrade,
  /** By the lower end of each ten points. */
  scoreMs: new Map<number, number>(),
});

/**
 * These keys are sent as they stand, so renaming one renames a telemetry figure.
 */
const noMeasures = () => ({
  lowered: 0,
  autoHidden: 0,
  userHidden: 0,
  userRestored: 0,
  quickRestored: 0,
  popupOpens: 0,
  popupActions: 0,
});

/**
 * Badness is the order in which the grades are declared, so moving one changes what counts as
 * worst.
 */
const grades = Object.values(NetworkQualityGrade);
const worseOf = (one: NetworkQualityGrade, other: NetworkQualityGrade) =>
  grades.indexOf(one) > grades.indexOf(other) ? one : other;

/**
 * Each figure is rounded alone: 1400 ms Poor and 1400 ms Bad give 1 and 1, while the 2800 ms known
 * give 3. Less than half a second becomes 0 and is left out of the report.
 */
const toSeconds = (milliseconds: number) => Math.round(milliseconds / 1000);

const REPORT_INTERVAL_MS = 300_000;
const HIDDEN_REPORT_PAUSE_MS = 60_000;
const SHORT_EPISODE_MS = 10_000;
const QUICK_RESTORE_MS = 30_000;
