import type { ReactNode } from 'react';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import type { Placement } from '#ui-kit/tooltipPosition.ts';

/** A stop of the tour: what it says, and what it points at. */
export interface TourStep {
  /** For analytics. */
  stepId: string;
  title?: string;
  /** As a function it gets what the step's main button is to say and do, and draws that button itself. */
  content: ReactNode | ((primaryProps: IconButtonProps) => ReactNode);
  /** Selects one element, or several that the light takes together. Without it the step stands in the middle. */
  target?: string;
  placement?: Placement;
  /** Lights up that much around the target too. */
  margin?: number;
  /** Of the light. */
  isRound?: boolean;
  hideFooter?: boolean;
  /** In place of the usual text of the last button. */
  lastLabel?: string;
}
