/*
 * Turns samples into telemetry events and matching calls of the QoS reporter, and lets each
 * pressure state and each duration threshold through once per instance. A pressure state is its
 * own key, while a duration is held against every threshold, so one long sample can give several
 * reports.
 */
import type { QosReporter } from '../QosReporter.ts';
import { TelemetryCollector, TelemetryEvent } from '../TelemetryCollector.ts';

/** One sign of how busy the machine is. */
export type PerformanceSample =
  | { kind: 'pressure'; state: string; source: string; time: number }
  | { kind: 'longtask' | 'longanimationframe'; duration: number; startTime: number; name: string };

type Reporter = Pick<
  QosReporter,
  'reportClientPressureAboveNominal' | 'reportClientLongTaskImpact' | 'reportClientLongAnimationFrameImpact'
>;

/** Reports each kind of trouble once in the life of the page, however often it comes back. */
export class ClientPressureReporter {
  private readonly sent = new Set<string>();

  constructor(private readonly qosReporter: Reporter) {}

  /**
   * An arrow function in a field keeps its `this` when it is taken off the instance, as the
   * monitor does.
   */
  readonly handleSample = (sample: PerformanceSample) => {
    if (sample.kind === 'pressure') {
      const state = sample.state.toLowerCase();
      if (!reportedStates.includes(state) || !this.isNew(state)) return;
      TelemetryCollector.pushEvent(TelemetryEvent.ClientPressureAboveNominal, { state });
      this.qosReporter.reportClientPressureAboveNominal(state);
      return;
    }
    const { event, report } = reportsOfDuration[sample.kind];
    for (const thresholdMs of thresholdsMs) {
      // The duration is tested first because `isNew` also marks the key as sent. A long task of
      // 600 ms reports 300 and 500; a later one of 1200 ms adds just 1000.
      if (sample.duration < thresholdMs || !this.isNew(`${sample.kind} ${thresholdMs}`)) continue;
      TelemetryCollector.pushEvent(event, { thresholdMs: String(thresholdMs) });
      this.qosReporter[report](thresholdMs);
    }
  };

  private isNew(what: string) {
    if (this.sent.has(what)) return false;
    this.sent.add(what);
    return true;
  }
}

const reportedStates = ['fair', 'serious', 'critical'];
const thresholdsMs = [300, 500, 1000];
const reportsOfDuration = {
  longtask: { event: TelemetryEvent.ClientLongTaskImpact, report: 'reportClientLongTaskImpact' },
  longanimationframe: {
    event: TelemetryEvent.ClientLongAnimationFrameImpact,
    report: 'reportClientLongAnimationFrameImpact',
  },
} as const;
