import type { ComponentProps } from 'react';
import { OverlayBoundary } from '#ui-kit/components/OverlayBoundary.tsx';

/** A dialog over the call, which may fail alone. */
export const CallDialog = ({ children, ...overlay }: ComponentProps<typeof OverlayBoundary>) => (
  <OverlayBoundary {...overlay}>{overlay.isOpen && children}</OverlayBoundary>
);
