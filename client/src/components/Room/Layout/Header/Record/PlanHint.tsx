import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './RecordPanel.module.css';

interface PlanHintProps {
  text: 'records.disabledRecordingHint' | 'records.broadcast.disabledByPlanHint';
  /** What led to the plans, for the statistics of clicks. */
  stats: string;
  /** Leaves out the way to the plans, where the pointer can't get to it. */
  hideLink?: boolean;
}

/** Says that the plan does not include something, and leads to those that do. */
export const PlanHint = ({ text, stats, hideLink = false }: PlanHintProps) => {
  const { t } = useTranslation();
  const { redirectToPlansPage } = useRedirectToPlansPage();
  const { planDescriptions, freePlanAlias } = getBrandConfig();
  return (
    <div className={styles.hint}>
      {t(text, { freePlanName: planDescriptions[freePlanAlias]?.name })}
      {!hideLink && (
        <IconButton
          id="open-plans"
          subVariant="link"
          text={t('records.openPlansLink')}
          data-stats="billing_tariff_click"
          data-stats-value={stats}
          onClick={() => redirectToPlansPage(true)}
        />
      )}
    </div>
  );
};
