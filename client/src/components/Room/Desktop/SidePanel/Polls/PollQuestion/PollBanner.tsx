/*
 * Shows a one-line message in the colours of its variant, with a check mark for success. It is
 * announced as an alert unless the caller passes another role, since the remaining props are
 * spread after the default one.
 */
import CircleCheck from 'lucide-react/icons/circle-check';
import type { ComponentPropsWithRef } from 'react';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './PollBanner.module.css';

interface PollBannerProps extends ComponentPropsWithRef<'div'> {
  text: string;
  variant: 'success' | 'error';
}

/** One line that says how things stand with the poll. */
export const PollBanner = ({ text, variant, className = '', ...rootProps }: PollBannerProps) => (
  <div role="alert" {...rootProps} className={`${styles.banner} ${styles[variant]} ${className}`}>
    {variant === 'success' && <Icon of={CircleCheck} size={20} className={styles.icon} />}
    <FigmaTypography size="label-text-bold">{text}</FigmaTypography>
  </div>
);
