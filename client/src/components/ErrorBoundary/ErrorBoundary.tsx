import type { ReactNode } from 'react';
import { ErrorBoundary as Boundary } from 'react-error-boundary';
import { logger } from '#modules/Telemetry/logger.ts';
import { TelemetryCollector } from '#modules/Telemetry/TelemetryCollector.ts';
import { ToastNotice } from '#ui-kit/components/Snackbar/ToastNotice.tsx';
import { ErrorBoundaryFallback } from './ErrorBoundaryFallback.tsx';

interface ErrorBoundaryProps {
  children: ReactNode;
  /** Goes into the log with the failure. */
  errorMessage?: string;
  /** The page's own notices fail with its children. */
  isAroundPage?: boolean;
  onError?(error: unknown): void;
}

/** When its children can't be drawn, the person sees why and how to go on, and the rest of the page keeps working. */
export const ErrorBoundary = ({ children, errorMessage, isAroundPage = false, onError }: ErrorBoundaryProps) => {
  const report = (error: unknown) => {
    if (error instanceof Error) TelemetryCollector.pushError(error);
    logger.error('UnhandledError: Failed to render component', { error, errorMessage });
    onError?.(error);
  };
  const fallback = (
    <>
      <ErrorBoundaryFallback />
      {isAroundPage && <ToastNotice position="top-left" />}
    </>
  );
  return (
    <Boundary fallback={fallback} onError={report}>
      {children}
    </Boundary>
  );
};
