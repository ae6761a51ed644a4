/*
 * Draws one step inside Spotlight: close button, optional title, content and footer. It keeps no
 * state; both buttons only call back into OnboardingTour, which changes the step.
 */
import X from 'lucide-react/icons/x';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './OnboardingTooltip.module.css';
import { StepFooter } from './StepFooter.tsx';
import type { TourStep } from './TourStep.ts';

interface OnboardingTooltipProps {
  step: TourStep;
  isLast: boolean;
  onNext(): void;
  onClose(): void;
}

/** What a step of the tour says. */
export const OnboardingTooltip = ({ step, isLast, onNext, onClose }: OnboardingTooltipProps) => {
  const { t } = useTranslation();
  // The default applies only when the step leaves lastLabel undefined.
  const { title, content, hideFooter, lastLabel = t('onboarding.controls.last') } = step;
  // One object serves both the footer and content given as a function, so a step with its own
  // button still gets the right label and handler.
  const primaryProps = { text: isLast ? lastLabel : t('onboarding.controls.next'), onClick: onNext };
  return (
    <div className={styles.tooltip}>
      <button
        id="onboarding-custom-tooltip-close-button"
        type="button"
        className={styles.close}
        aria-label={t('onboarding.controls.close')}
        onClick={onClose}
      >
        <Icon of={X} size={16} />
      </button>
      {title && <FigmaTypography size="h2">{title}</FigmaTypography>}
      <div className={styles.content}>{typeof content === 'function' ? content(primaryProps) : content}</div>
      {!hideFooter && <StepFooter primaryProps={primaryProps} />}
    </div>
  );
};
