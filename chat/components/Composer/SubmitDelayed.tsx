/*
 * Works out the remaining seconds from the clock ten times a second, so late ticks add up to no
 * error. At zero it calls `onTimeout`, on which the parent is expected to unmount it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import styles from './SubmitDelayed.module.css';

interface SubmitDelayedProps {
  /** In ms since the epoch; 0 when nothing was sent yet. */
  submitAttemptTime: number;
  onTimeout(): void;
}

/** Counts down until slow mode lets the next message through. */
export const SubmitDelayed = observer(({ submitAttemptTime, onTimeout }: SubmitDelayedProps) => {
  const { currentChannel } = useChatRoot();
  const { t } = useChatTexts();
  const period = currentChannel?.settings?.slowModeInSecs ?? 0;
  const [countDown, setCountDown] = useState(period);

  // An effect event reads the latest props, so the interval can start once and never needs
  // restarting.
  const tick = useEffectEvent(() => {
    // Sent at 50000 with a period of 10 s, 7.7 s remain at 52300 and 8 is shown.
    const left = submitAttemptTime ? Math.ceil((submitAttemptTime + period * 1000 - Date.now()) / 1000) : 0;
    setCountDown(left);
    if (left <= 0) onTimeout();
  });
  useEffect(() => {
    const timer = setInterval(tick, 100);
    return () => clearInterval(timer);
  }, []);

  return (
    <div className={styles.notice}>
      <span role="alert">{t('settings.timeLimit1')}</span>
      <span role="timer">{t('settings.timeLimit2', { countDown })}</span>
    </div>
  );
});
