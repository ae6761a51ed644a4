import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ellipsisStyle } from '../textStyles.ts';
import type { Placement } from '../tooltipPosition.ts';
import { Tooltip } from './Tooltip.tsx';

interface TruncatedTextProps {
  children: ReactNode;
  tooltipPlacement?: Placement;
}

/** One line; a tooltip shows the whole text when it was cut. */
export const TruncatedText = ({ children, tooltipPlacement = 'top' }: TruncatedTextProps) => {
  const line = useRef<HTMLDivElement>(null);
  const [isCut, setCut] = useState(false);

  useEffect(() => {
    const measure = () => setCut(line.current!.scrollWidth > line.current!.clientWidth);
    // oxlint-disable-next-line react/set-state-in-effect -- only the page knows the width
    measure();
    window.addEventListener('resize', measure);
    return () => window.removeEventListener('resize', measure);
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- another text has another width
  }, [children]);

  return (
    <Tooltip
      title={children}
      disabled={!isCut}
      placement={tooltipPlacement}
      style={{ minWidth: 0, maxWidth: '100%' }}
      tooltipContainerProps={{ style: { maxWidth: '100%' } }}
    >
      <div ref={line} style={ellipsisStyle}>
        {children}
      </div>
    </Tooltip>
  );
};
