import { useEffect } from 'react';
import { rootStore } from '#modules/Root/RootStore.ts';
import { isPageReload } from '#shared/clientInfo.ts';
import { getSessionStorage, getSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { logger, type LogContext } from '#modules/Telemetry/logger.ts';
import { qosReporter } from '#modules/Telemetry/QosReporter.ts';

/** The screens on which reloads are counted: many of them tell that people are stuck there. */
export type ReloadScenario = 'selectDevices' | 'fillUserName' | 'onCall';

export function useReloadTracker(scenario: ReloadScenario) {
  useEffect(() => trackReload(scenario), [scenario]);
}

/** For the grid of a call: the log also tells how long the call went before the reload. */
export function useCallReloadTracker() {
  useEffect(() => {
    if (!getSessionStorage()) return;
    const timeOnLastCall = getSessionStorageItem<number>(CALL_TIME_KEY) ?? 0;
    const { newDevicesSelected } = rootStore.participantStore.deviceStore;
    trackReload('onCall', { timeOnLastCall, newDevicesSelected });

    let time = 0;
    setSessionStorageItem(CALL_TIME_KEY, time);
    const timer = setInterval(
      () => setSessionStorageItem(CALL_TIME_KEY, (time += CALL_TIME_STEP_MS)),
      CALL_TIME_STEP_MS,
    );
    return () => clearInterval(timer);
  }, []);
}

/** Counts the reload of a page that comes back to the screen on which it was. */
function trackReload(scenario: ReloadScenario, details: LogContext = {}) {
  const { roomStore } = rootStore;
  const lastScenario = getSessionStorageItem(SCENARIO_KEY);
  if (roomStore.reloadTracked || !isPageReload() || !lastScenario) {
    setSessionStorageItem(SCENARIO_KEY, scenario);
    setSessionStorageItem(COUNT_KEY, 0);
    return;
  }
  // It is counted when the page gets to where it was.
  if (lastScenario !== scenario) return;

  const reloadNumber = (getSessionStorageItem<number>(COUNT_KEY) ?? 0) + 1;
  logger.info('Room reloaded', { scenario, reloadNumber, ...details });
  if (scenario === 'onCall') qosReporter.reportPageReloadInCall();
  setSessionStorageItem(COUNT_KEY, reloadNumber);
  roomStore.setReloadTracked(true);
}

const SCENARIO_KEY = 'reload-tracker.last-scenario';
const COUNT_KEY = 'reload-tracker.reloads-count';
const CALL_TIME_KEY = 'reload-tracker.time-on-last-call';
const CALL_TIME_STEP_MS = 5000;
