import { observer } from 'mobx-react-lite';
import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './RecordPanel.module.css';

interface PlanHintProps {
  text: 'records.disabledRecordingHint' | 'records.broadcast.disabledByPlanHint';
  /** What led to the plans, for the statistics of clicks. */
  stats: string;
  /** Leaves out the way to the plans, where the pointer can't get to it. */
  hideLink?: boolean;
}

/** Says that the plan does not include something, and leads the space's owner, whose plan counts, to those that do. */
export const PlanHint = observer(({ text, stats, hideLink = false }: PlanHintProps) => {
  const { t } = useTranslation();
  const { isSpaceOwner } = useStores().spaceStore;
  const { redirectToPlansPage } = useRedirectToPlansPage();
  const { planDescriptions, freePlanAlias } = getBrandConfig();
  return (
    <div className={styles.hint}>
      {t(text, { freePlanName: planDescriptions[freePlanAlias]?.name })}
      {isSpaceOwner && !hideLink && (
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
});
