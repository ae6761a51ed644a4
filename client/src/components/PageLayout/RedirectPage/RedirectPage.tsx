/*
 * Shows a message with a countdown and opens the main page when it runs out. The counter drives
 * itself: each change runs the effect again, which sets the next one-second timer or redirects.
 * While waiting, a full-page loader stands in for the message.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { getWordEnding } from '#shared/language.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Frame } from '#ui-kit/components/Frame.tsx';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { CustomHeader } from '../Header/CustomHeader.tsx';
import { PageLayout } from '../PageLayout.tsx';

interface RedirectPageProps {
  /** What the page tells is not known yet; the countdown stands still. */
  waiting: boolean;
  title: ReactNode;
  message?: ReactNode;
  /** In seconds. */
  redirectTime?: number;
}

/** Tells the person something and then opens the main page. */
export const RedirectPage = ({ waiting, title, message, redirectTime = 5 }: RedirectPageProps) => {
  const { t } = useTranslation();
  // The prop gives just the starting value; a later change of it doesn't move a running countdown.
  const [counter, setCounter] = useState(redirectTime);

  useEffect(() => {
    // With 5 the person sees 5, 4, 3, 2, 1 and then leaves as the counter reaches 0, after about
    // five seconds.
    if (counter < 1) return redirectTo('/');
    if (waiting) return;
    // One timer per tick, cleared on unmount, so a person who has left the page isn't redirected
    // later.
    const timer = setTimeout(() => setCounter(counter - 1), 1000);
    return () => clearTimeout(timer);
  }, [counter, waiting]);

  if (waiting) return <FullPageLoader />;
  return (
    <PageLayout withBackground customHeader={<CustomHeader />}>
      <Frame title={title}>
        {message && (
          <FigmaTypography center color="var(--zk-secondaryBase)">
            {message}
          </FigmaTypography>
        )}
        <FigmaTypography center color="var(--zk-secondaryBase)">
          {t('common.redirectHint', { counter, plural: getWordEnding('secondAccusative', counter) })}
        </FigmaTypography>
      </Frame>
    </PageLayout>
  );
};
