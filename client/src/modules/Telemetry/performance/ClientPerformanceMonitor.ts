/*
 * Feeds three collectors, for processor pressure, long tasks and long animation frames, into the
 * handler of one shared reporter, whose memory of what was sent outlives a stop and a new start.
 */
import { qosReporter } from '../QosReporter.ts';
import { ClientPressureReporter } from './ClientPressureReporter.ts';
import { createLongAnimationFrameCollector, createLongTaskCollector } from './LongEntryCollector.ts';
import { PressureCollector } from './PressureCollector.ts';

/** Watches whether the machine keeps up with the client. */
export class ClientPerformanceMonitor {
  private readonly collectors;

  constructor() {
    const { handleSample } = new ClientPressureReporter(qosReporter);
    this.collectors = [
      new PressureCollector(handleSample),
      createLongTaskCollector(handleSample),
      createLongAnimationFrameCollector(handleSample),
    ];
  }

  start() {
    // The pressure collector's start returns a promise; a refused observation is caught inside it,
    // so nothing waits here.
    for (const collector of this.collectors) void collector.start();
  }

  stop() {
    for (const collector of this.collectors) collector.stop();
  }
}
