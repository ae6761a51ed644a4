/*
 * Lists a plan's features, taken from the text tables under the key that the plan names. Each
 * entry gives a title and details, and the period picks the wording of those details that differ
 * between month and year.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { BillPeriod } from '#modules/Payment/planPrices.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './PlanCard.module.css';

interface PlanCardFeaturesProps {
  /** The key of a list: each entry has a title and what belongs to it. */
  mainFeatures: string | undefined;
  period: BillPeriod;
  className?: string;
}

/**
 * A plain string holds for either period. With { month: 'A', year: 'B' } a yearly card shows B.
 */
type Detail = string | Partial<Record<BillPeriod, string>>;

/** What a plan brings. */
export const PlanCardFeatures = ({ mainFeatures = '', period, className = '' }: PlanCardFeaturesProps) => {
  const { t } = useTranslation();
  // The type of the result is not known, so it is checked before use; anything but an array leaves
  // the list empty.
  const features: unknown = t(mainFeatures, { returnObjects: true });
  return (
    <ul className={`${styles.features} ${className}`}>
      {Array.isArray(features) &&
        (features as [title: string, details: Detail[]][]).map(([title, details]) => (
          <li key={title} className={styles.feature}>
            <span className={styles.bullet}>●</span>
            <span>
              {title}
              {details.map((detail) => {
                // A detail without wording for this period gives undefined, which is drawn as a
                // mere blank.
                const text = typeof detail === 'string' ? detail : detail[period];
                return (
                  <FigmaTypography key={text} size="label-text-bold">
                    {` ${text ?? ''}`}
                  </FigmaTypography>
                );
              })}
            </span>
          </li>
        ))}
    </ul>
  );
};
