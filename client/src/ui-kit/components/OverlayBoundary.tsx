import type { ReactNode } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { useTranslation } from '#locales/useTranslation.ts';
import { showErrorToast } from '../toasts.tsx';

interface OverlayBoundaryProps {
  children: ReactNode;
  isOpen: boolean;
  /** Closes it after a failure, so that it can be opened anew. */
  close(): void;
}

/** Lets a menu or a dialog fail alone: a notice says so, and the page under it keeps working. */
export const OverlayBoundary = ({ children, isOpen, close }: OverlayBoundaryProps) => {
  const { t } = useTranslation();
  const onError = (error: unknown) => {
    reportError(error);
    showErrorToast(t('errors.somethingWentWrong'));
    close();
  };
  return (
    <ErrorBoundary fallback={null} resetKeys={[isOpen]} onError={onError}>
      {children}
    </ErrorBoundary>
  );
};
