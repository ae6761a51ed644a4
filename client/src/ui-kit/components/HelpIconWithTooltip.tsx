/*
 * Puts one of two question mark glyphs into the shared icon tooltip, which receives every property
 * except `icon`.
 */
import CircleHelp from 'lucide-react/icons/circle-question-mark';
import MessageCircleQuestion from 'lucide-react/icons/message-circle-question-mark';
import type { ReactNode } from 'react';
import { Icon } from './Icon.tsx';
import { IconWithTooltip, type IconWithTooltipProps } from './IconWithTooltip.tsx';
import styles from './IconsWithTooltip.module.css';

/**
 * Keyed by plain string, so the compiler does not notice a name that the `icon` union has and this
 * table lacks; the tooltip would then surround nothing.
 */
const icons: Record<string, ReactNode> = {
  faq: <Icon of={MessageCircleQuestion} size={19} className={styles.muted} />,
  questionOutline: <Icon of={CircleHelp} size={16} className={styles.outline} />,
};

/** A question mark that explains the text beside it. */
export const HelpIconWithTooltip = ({
  icon = 'faq',
  ...props
}: IconWithTooltipProps & { icon?: 'faq' | 'questionOutline' }) => (
  <IconWithTooltip {...props}>{icons[icon]}</IconWithTooltip>
);
