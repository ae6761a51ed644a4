import { useEffect } from 'react';
import { logger } from '#modules/Telemetry/logger.ts';
import { ClientPerformanceMonitor } from '#modules/Telemetry/performance/ClientPerformanceMonitor.ts';

/** Watches as long as the page lives whether the machine keeps up. */
export function useClientPerformanceMonitor() {
  useEffect(() => {
    logger.debug('Starting client performance monitor');
    const monitor = new ClientPerformanceMonitor();
    monitor.start();
    return () => {
      logger.debug('Stopping client performance monitor');
      monitor.stop();
    };
  }, []);
}
