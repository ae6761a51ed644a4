import type { CSSProperties } from 'react';
import { colors } from '../palettes.ts';
import { ellipsisStyle } from '../textStyles.ts';
import styles from './Badge.module.css';
import { FigmaTypography, type FigmaTypographyProps } from './FigmaTypography.tsx';

const variants = {
  primary: [colors.accent05, colors.accent01],
  secondary: [colors.secondaryBase, colors.secondary02],
  secondaryGreen: [colors.success03, colors.success01],
  accent: [colors.contrast, colors.accentBase],
  red: [colors.contrast, colors.error02],
  yellow: [colors.contrast, colors.warningBase],
  green: [colors.contrast, colors.successBase],
  purple: [colors.contrast, colors.purpleBase],
} as const;

export interface BadgeProps extends Omit<FigmaTypographyProps, 'size' | 'as'> {
  variant?: keyof typeof variants;
  /** Of the text; the variant's when absent, like the background. */
  color?: string;
  bgColor?: string;
}

/** A short mark such as a count or a state. What lies around it may restyle it by `data-variant`. */
export const Badge = ({ variant = 'primary', color, bgColor, className = '', style, ...textProps }: BadgeProps) => {
  const [text, ground] = variants[variant];
  return (
    <FigmaTypography
      {...textProps}
      size="label-text-bold"
      data-variant={variant}
      className={`${styles.badge} ${className}`}
      style={{ '--text': color ?? text, '--ground': bgColor ?? ground, ...ellipsisStyle, ...style } as CSSProperties}
    />
  );
};
