/*
 * Draws a red badge with the days a trial has left, from the plan and the end date in the stores.
 * The last day has a text of its own, and after it the badge is gone.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getWordEnding } from '#shared/language.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { getDaysLeft } from '../../Space/Notices/daysLeft.ts';

/** How long somebody's trial still runs. */
export const TrialEndInDays = observer(() => {
  const { t } = useTranslation();
  const { paymentStore, userStore } = useStores();
  const daysLeft = getDaysLeft(userStore.subscriptionEndsAt);
  // A missing plan counts as no trial.
  if (!paymentStore.currentPlan?.alias.includes('trial') || daysLeft < 0) return null;
  if (daysLeft === 0) return <Badge variant="red">{t('payment.closeToEndTodayLong')}</Badge>;

  // Both words are bent by the same number.
  const [day, verb] = [getWordEnding('day', daysLeft), getWordEnding('left', daysLeft)];
  const text = t('payment.planExpireInDays', { daysLeft, day, verb });
  // Only the first letter is raised; the rest stays as translated.
  return <Badge variant="red">{text.charAt(0).toUpperCase() + text.slice(1)}</Badge>;
});
