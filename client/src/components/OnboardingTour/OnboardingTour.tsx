/*
 * Runs a tour over a list of steps: the index picks the step, Spotlight places it, and the tooltip
 * or a step's own content calls next. Each change of index is written to session storage, and both
 * ways out meet in end, which clears it.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getSessionStorageItem, removeSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { OnboardingEvent } from '#modules/Telemetry/analyticsEvents.ts';
import { OnboardingTooltip } from './OnboardingTooltip.tsx';
import { Spotlight } from './Spotlight.tsx';
import { startStopwatch } from './startStopwatch.ts';
import { OnboardingTourControlsProvider } from './tourControls.ts';
import type { TourStep } from './TourStep.ts';

interface OnboardingTourProps {
  /**
   * Must hold at least one step, since the current one is read without a check.
   */
  steps: readonly TourStep[];
  /** After the last step, and when somebody closes a step. */
  onComplete(): void;
  /** Where the tab keeps the current step, so that a reload goes on with it. */
  storageKey: string;
}

/** Leads through the page from element to element. */
export const OnboardingTour = ({ steps, onComplete, storageKey }: OnboardingTourProps) => {
  const { metrics } = useStores().rootStore;
  const [index, setIndex] = useState(() => readIndex(storageKey, steps.length));
  // Measures the whole tour and is never restarted, though a reload mounts a new one that begins
  // at zero.
  const [tourClock] = useState(startStopwatch);
  const [stepClock] = useState(startStopwatch);
  const step = steps[index]!;

  // The start is the first event, so the steps count on from 2.
  const stepId = `${step.stepId}_${index + 2}`;
  const report = (type: OnboardingEvent, id: string, durationInSeconds?: number) =>
    void metrics.trackOnboardingEvent({ type, stepId: id, durationInSeconds });

  const reportStart = useEffectEvent(() => report(OnboardingEvent.Start, 'start_1'));
  useEffect(() => reportStart(), []);
  useEffect(() => setSessionStorageItem(storageKey, index), [storageKey, index]);

  // The index stays as it is here, so the effect above doesn't write the key again after its
  // removal.
  const end = (type: OnboardingEvent, goal: 'onboarding_end' | 'onboarding_close') => {
    report(type, stepId, tourClock.getSeconds());
    metrics.marketing.reachGoal(goal);
    removeSessionStorageItem(storageKey);
    onComplete();
  };
  // The last step reports its completion first and then the finish, with the step's and the tour's
  // seconds respectively.
  const next = () => {
    report(OnboardingEvent.StepComplete, stepId, stepClock.getSeconds());
    if (index === 0) metrics.marketing.reachGoal('onboarding_start');
    if (index === steps.length - 1) {
      end(OnboardingEvent.Finish, 'onboarding_end');
      return;
    }
    setIndex(index + 1);
    // Restarted after the report above, which still needs the old start.
    stepClock.restart();
  };
  const close = () => end(OnboardingEvent.Close, 'onboarding_close');

  return (
    <OnboardingTourControlsProvider value={{ next, info: () => ({ index, size: steps.length }) }}>
      <Spotlight step={step} onClose={close}>
        <OnboardingTooltip step={step} isLast={index === steps.length - 1} onNext={next} onClose={close} />
      </Spotlight>
    </OnboardingTourControlsProvider>
  );
};

function readIndex(storageKey: string, size: number): number {
  // A missing or unreadable entry parses to NaN and becomes 0.
  const index = Number.parseInt(String(getSessionStorageItem(storageKey)), 10) || 0;
  // A stored 7 in a tour of 5 steps gives 4, and -3 gives 0.
  return Math.min(Math.max(index, 0), size - 1);
}
