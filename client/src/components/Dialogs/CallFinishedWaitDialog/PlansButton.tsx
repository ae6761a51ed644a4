import { useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { MetricsGoal } from '#modules/Telemetry/MetricsGoal.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';

/** Leads to the plans once. The goal is counted by a script that needs a moment before the page goes. */
export const PlansButton = ({ plansUrl, text, goal }: { plansUrl: string; text: string; goal: MetricsGoal }) => {
  const { marketing } = useStores().rootStore.metrics;
  const [isPressed, setPressed] = useState(false);
  const [leaveSoon] = useTimeout(() => location.assign(plansUrl), 100);

  const press = () => {
    setPressed(true);
    marketing.reachGoal(goal);
    leaveSoon();
  };
  return <IconButton id="to-plans-page" variant="primary" fullWidth text={text} disabled={isPressed} onClick={press} />;
};
