import type { ReactNode } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { useTranslation } from '#locales/useTranslation.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import styles from './PieceBoundary.module.css';

interface PieceBoundaryProps {
  /** What the log calls the piece. */
  piece: string;
  children: ReactNode;
  /** The piece is drawn anew when one of these changes. */
  resetKeys?: unknown[];
  /** Nothing stands in for it. */
  isSilent?: boolean;
  onFailure?(error: unknown): void;
}

/** Lets one piece of a call fail alone: everything around it, and the way out of the call, keeps working. */
export const PieceBoundary = ({ piece, children, resetKeys, isSilent, onFailure }: PieceBoundaryProps) => (
  <ErrorBoundary
    fallback={isSilent ? null : <FailedPiece />}
    resetKeys={resetKeys}
    onError={(error) => {
      logger.error('UnhandledError: Failed to render component', { error, piece });
      onFailure?.(error);
    }}
  >
    {children}
  </ErrorBoundary>
);

const FailedPiece = () => {
  const { t } = useTranslation();
  return <output className={styles.failure}>{t('errors.somethingWentWrong')}</output>;
};
