/*
 * Puts the current plan and its end into one sentence and draws it as a notice, or draws nothing
 * when there is no sentence. The component reads the stores and describePlan picks the text; the
 * order of its checks matters, as a plan may fit several. Free and trial plans look like a warning
 * with a sandglass, the others get a calendar. The texts come from the plain t, which redraws
 * nothing by itself.
 */
import CalendarCheck from 'lucide-react/icons/calendar-check';
import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { t } from '#locales/i18n.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Plan } from '#modules/Api/records.ts';
import { getPlanName } from '#modules/Payment/getPlanName.ts';
import { aliasConfig } from '#modules/Payment/planPrices.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { PlanId } from '#shared/accounts.ts';
import { getWordEnding } from '#shared/language.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { getDaysLeft } from '../../Space/Notices/daysLeft.ts';
import styles from './PlansPageNotification.module.css';
import { SandglassPicture } from './SandglassPicture.tsx';

/** Says which plan the person has, and what becomes of it. */
export const PlansPageNotification = observer(() => {
  // Redrawn when the language changes.
  useTranslation();
  const { authStore, paymentStore, userStore } = useStores();
  const plan = paymentStore.currentPlan;
  // Becomes falsy for somebody who is no user, for a missing plan and for a plan with nothing to
  // say. A text therefore implies a plan, which the lines after the return rely on.
  const text = authStore.isUser && plan && describePlan(plan, userStore.subscriptionEndsAt);
  if (!text) return null;

  const isUnpaid = isFree(plan) || isTrial(plan);
  return (
    <output className={`${styles.notice} ${isUnpaid ? styles.warning : ''}`}>
      {isUnpaid ? (
        <SandglassPicture />
      ) : (
        <span className={styles.icon}>
          <Icon of={CalendarCheck} />
        </span>
      )}
      <span>{text}</span>
    </output>
  );
});

function describePlan(plan: Plan, endsAt: string | undefined): string | null {
  // Answered before the end is looked at, so the free plan needs no date.
  if (isFree(plan)) return t('payment.vortaxelFreeNotification');
  // Nothing once it is over: no text speaks of the past.
  const daysLeft = getDaysLeft(endsAt);
  // The last day still counts: 0 days left has a text, -1 has none. A missing end must leave here
  // too, as dayjs(undefined) would be the present moment.
  if (!endsAt || daysLeft < 0) return null;

  const date = dayjs(endsAt).format('DD.MM.YYYY');
  if (isTrial(plan)) return describeTrial(daysLeft);
  if (plan.isRecurrent && plan.alias.includes('vortaxel_personal'))
    return t('payment.vortaxelPersonalNotification', { date });

  const isEnterprise = plan.alias === PlanId.vortaxel_enterprise;
  // An alias without an entry in aliasConfig is described as one month.
  const period = aliasConfig.find(({ alias }) => alias === plan.alias)?.text ?? 'common.1month';
  const planName = `${getPlanName(plan)} ${t(period)}`;
  // The enterprise plan is told to expire even when it is marked as recurrent.
  const doesRenew = plan.isRecurrent && !isEnterprise;
  return t(doesRenew ? 'payment.vortaxelPersonalPlanAutoRenew' : 'payment.vortaxelPlanExpires', { planName, date });
}

function describeTrial(days: number): string {
  // Only exactly 1 takes the singular verb; 0 and 5 take the plural.
  return t('payment.vortaxelTrialPersonalNotification', {
    daysLeft: `${days} ${getWordEnding('day', days)}`,
    verb: t(days === 1 ? 'payment.subscriptionExpireVerb.singular' : 'payment.subscriptionExpireVerb.plural'),
  });
}

const isFree = ({ alias }: Plan) => alias === PlanId.vortaxel_free;
/**
 * Matches a part of the alias, so trials of different lengths count, while isFree wants the exact
 * alias.
 */
const isTrial = ({ alias }: Plan) => alias.includes('trial');
