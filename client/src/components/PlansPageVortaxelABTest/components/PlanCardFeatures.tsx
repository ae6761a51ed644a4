/*
 * Lists what a plan brings: the main features, drawn by the ordinary page's component, and below
 * them the extra ones as bullets from the translations. If the plan holds the free one, the first
 * bullet names that plan as a button. The callback is the switch for this: without
 * openFreePlanDialog there is no such bullet, which is how the free plan's own dialog uses the
 * component.
 */
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { MarkedText } from '#locales/MarkedText.tsx';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import type { BillPeriod } from '#modules/Payment/planPrices.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { PlanCardFeatures as MainFeatures } from '../../PlansPage/components/PlanCardFeatures.tsx';
import styles from './PlanCard.module.css';

interface PlanCardFeaturesProps {
  plan: PlanCardInfo;
  period: BillPeriod;
  /** For a plan that holds all of the free one. */
  openFreePlanDialog?(): void;
}

export const PlanCardFeatures = ({ plan, period, openFreePlanDialog }: PlanCardFeaturesProps) => {
  const { t } = useTranslation();
  // A mobile device counts as narrow whatever the width of its window.
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_640) || deviceDetector.isMobileDevice;
  const { planDescriptions, freePlanAlias } = getBrandConfig();
  // The brand may have no description or title for its free plan; the bullet is then left out,
  // callback or not.
  const freePlanTitle = planDescriptions[freePlanAlias]?.title;
  // With returnObjects the key can yield a whole list instead of one text. What comes back depends
  // on the translation, hence the unknown type and the Array.isArray check before the bullets are
  // drawn.
  const extraFeatures: unknown = t(plan.extraFeatures ?? '', { returnObjects: true });
  // MarkedText takes this as its slot, so the plan's name becomes a button within the sentence.
  const drawFreePlan = (name: string) => (
    <IconButton
      id="free-plan-info"
      subVariant="link"
      textSize="label-text-bold"
      text={name}
      onClick={openFreePlanDialog}
    />
  );
  // Each extra text is its own key, so the texts of one plan must differ.
  return (
    <div className={styles.features}>
      {isNarrow && plan.mainFeaturesTitle && (
        <FigmaTypography size="main-text-bold">{t(plan.mainFeaturesTitle)}</FigmaTypography>
      )}
      <MainFeatures mainFeatures={plan.mainFeatures} period={period} className={styles.main} />
      <FigmaTypography size="main-text-bold">{t(plan.extraFeaturesTitle ?? '')}</FigmaTypography>
      <ul className={styles.extra}>
        {openFreePlanDialog && freePlanTitle && (
          <li>
            <span>
              <MarkedText text="payment.freeFeatures" values={{ freePlanName: t(freePlanTitle) }} slot={drawFreePlan} />
            </span>
          </li>
        )}
        {Array.isArray(extraFeatures) && (extraFeatures as string[]).map((text) => <li key={text}>{text}</li>)}
      </ul>
    </div>
  );
};
