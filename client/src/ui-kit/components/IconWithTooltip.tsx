import type { ReactNode } from 'react';
import styles from './IconsWithTooltip.module.css';
import { Tooltip, type TooltipProps } from './Tooltip.tsx';

export interface IconWithTooltipProps extends Omit<TooltipProps, 'title' | 'component' | 'children'> {
  message: ReactNode;
}

/** An icon in a line of text whose tooltip explains it. A click on it does nothing, even inside a label or a link. */
export const IconWithTooltip = ({
  message,
  children,
  ...tooltipProps
}: IconWithTooltipProps & { children: ReactNode }) => (
  <Tooltip
    {...tooltipProps}
    title={<div className={styles.message}>{message}</div>}
    component={
      // The tooltip adds what opens it.
      <span
        style={{ display: 'inline-flex', verticalAlign: 'middle' }}
        onClickCapture={(event) => event.preventDefault()}
      >
        {children}
      </span>
    }
  />
);
