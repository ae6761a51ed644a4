import { useTranslation } from '#locales/useTranslation.ts';
import styles from './TrialPlanHint.module.css';

/** A discount for those who buy before their trial is over. */
export const TrialPlanHint = () => {
  const { t } = useTranslation();
  return <p className={styles.hint}>{t('payment.closeToEndInfoTrialVortaxelHint')}</p>;
};
