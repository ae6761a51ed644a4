import type { ReactNode } from 'react';
import { ErrorBoundary as Boundary } from 'react-error-boundary';
import { logger } from '#modules/Telemetry/logger.ts';
import { TelemetryCollector } from '#modules/Telemetry/TelemetryCollector.ts';
import { ErrorBoundaryFallback } from './ErrorBoundaryFallback.tsx';

interface ErrorBoundaryProps {
  children: ReactNode;
  /** Goes into the log with the failure. */
  errorMessage?: string;
  onError?(error: unknown): void;
}

/** When its children can't be drawn, the person sees why and how to go on, and the rest of the page keeps working. */
export const ErrorBoundary = ({ children, errorMessage, onError }: ErrorBoundaryProps) => {
  const report = (error: unknown) => {
    if (error instanceof Error) TelemetryCollector.pushError(error);
    logger.error('UnhandledError: Failed to render component', { error, errorMessage });
    onError?.(error);
  };
  return (
    <Boundary fallback={<ErrorBoundaryFallback />} onError={report}>
      {children}
    </Boundary>
  );
};
