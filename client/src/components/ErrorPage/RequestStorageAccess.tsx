import { type ReactNode, useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { reloadPage } from '#shared/address.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { buildWindowFeatures } from '#shared/page.ts';
import { AppRoute } from '#shared/routes.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { ErrorPageFrame } from './ErrorPageFrame.tsx';

/**
 * In another site's frame Safari keeps a page from its own storage until the person has visited the page itself and then
 * agreed. That is the likely cause of an error there, so these two steps come before it.
 */
export const RequestStorageAccess = ({ children }: { children: ReactNode }) => {
  const { t } = useTranslation();
  const hasAccess = useStorageAccess();
  const [visit, setVisit] = useState<'none' | 'open' | 'closed'>('none');
  const [visitWindow, setVisitWindow] = useState<Window | null>(null);

  useEffect(() => {
    if (visit !== 'open') return;
    // A window that the browser blocked counts as closed: nothing is left to wait for.
    const timer = setInterval(() => (visitWindow?.closed ?? true) && setVisit('closed'), 200);
    return () => clearInterval(timer);
  }, [visit, visitWindow]);

  if (!isSafari() || hasAccess) return children;

  const steps = {
    none: {
      text: t('safariRequestStorageAccess.hint1'),
      action: (
        <IconButton
          id="open-popup"
          variant="primary"
          text={t('safariRequestStorageAccess.button1')}
          onClick={() => {
            setVisitWindow(openVisitWindow());
            setVisit('open');
          }}
        />
      ),
    },
    open: { text: t('safariRequestStorageAccess.waiting'), action: <Loader enabled /> },
    closed: {
      text: t('safariRequestStorageAccess.hint2'),
      action: (
        <IconButton
          id="grant-button"
          variant="primary"
          text={t('safariRequestStorageAccess.button2')}
          onClick={() => void requestAccess().finally(reloadPage)}
        />
      ),
    },
  };
  return (
    <ErrorPageFrame>
      <FigmaTypography center>{steps[visit].text}</FigmaTypography>
      {steps[visit].action}
    </ErrorPageFrame>
  );
};

function useStorageAccess() {
  const [hasAccess, setHasAccess] = useState(false);
  useEffect(() => {
    // Older browsers have no such question.
    void document.hasStorageAccess?.().then(setHasAccess, () => undefined);
  }, []);
  return hasAccess;
}

function openVisitWindow() {
  const left = Math.round(screen.width / 2 - 200);
  const top = Math.round(screen.height / 2 - 150);
  const features = buildWindowFeatures({ popup: 'true', width: 400, height: 300, left, top });
  return window.open(`${location.protocol}//${location.host}${AppRoute.SafariStorageAccess}`, '', features);
}

/** Whatever the answer, the next load of the page finds out. */
async function requestAccess() {
  await document.requestStorageAccess?.().catch(() => undefined);
}
