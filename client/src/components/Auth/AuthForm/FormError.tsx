/*
 * Draws the box for a failed form, with an optional title above the explanation. The alert role
 * lets screen readers announce it when it appears. The second component fills the same box with
 * general texts, so callers without a reason to show need not choose any.
 */
import Info from 'lucide-react/icons/info';
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './FormError.module.css';

/** Why a form could not be sent. */
export const FormError = ({ title, children }: { title?: ReactNode; children: ReactNode }) => (
  <div role="alert" className={styles.box}>
    <Icon of={Info} className={styles.icon} />
    <div className={styles.text}>
      {title && (
        <FigmaTypography size="h3" as="strong">
          {title}
        </FigmaTypography>
      )}
      <FigmaTypography>{children}</FigmaTypography>
    </div>
  </div>
);

/** For a failure that the service did not explain. */
export const UnknownFormError = () => {
  const { t } = useTranslation();
  return <FormError title={t('errors.somethingWentWrong')}>{t('errors.somethingWentWrongBody')}</FormError>;
};
