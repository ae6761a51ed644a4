import type { ReactNode } from 'react';
import { Tooltip, type TooltipProps } from '#ui-kit/components/Tooltip.tsx';
import { ChatColor } from './colors.ts';

/** Says what a control does, also while that is disabled. */
export const ChatTooltip = ({ title, children, ...tooltipProps }: { title: ReactNode } & TooltipProps) => (
  <Tooltip placement="top" backgroundColor={ChatColor.PRIMARY} {...tooltipProps} title={title}>
    {children}
  </Tooltip>
);
