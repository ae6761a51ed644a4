import type { MouseEventHandler } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { colors } from '#ui-kit/palettes.ts';
import styles from './StepFooter.module.css';
import { useOnboardingTourControls } from './tourControls.ts';

interface StepFooterProps {
  /** Of the button: what the tour wants it to say and to do. */
  primaryProps?: IconButtonProps;
  /** Takes the place of what the tour would do. */
  onNextClick?: MouseEventHandler<HTMLButtonElement>;
  nextIsDisabled?: boolean;
  nextIsLoading?: boolean;
}

/** Leads on to the next step and tells how many there are. */
export const StepFooter = ({
  primaryProps,
  onNextClick = primaryProps?.onClick,
  nextIsDisabled = false,
  nextIsLoading = false,
}: StepFooterProps) => {
  const { t } = useTranslation();
  const info = useOnboardingTourControls()?.info();
  if (!info) return null;
  return (
    <div className={styles.footer}>
      <IconButton
        variant="primary"
        size="large"
        fullWidth
        {...primaryProps}
        id="onboarding-tooltip-primary-button"
        type="button"
        disabled={nextIsDisabled || primaryProps?.disabled}
        loading={nextIsLoading}
        onClick={onNextClick}
      />
      <FigmaTypography size="label-text-medium" color={colors.secondaryBase}>
        {t('onboarding.footer.steps', { current: info.index + 1, total: info.size })}
      </FigmaTypography>
    </div>
  );
};
