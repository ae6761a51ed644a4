/*
 * Sets a title row with a back button above the content, inside the common page frame. The frame
 * gets spaceId and shows its loader in place of the row and the children until the space is there.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { PageLayout } from '../PageLayout.tsx';
import styles from './PageWithTitle.module.css';

interface PageWithTitleProps {
  title: string;
  /** The button gets it with "-back" behind it. */
  backButtonId: string;
  backButtonStatsId: StatsId;
  spaceId?: string;
  children: ReactNode;
}

/** A page that people come to from another one and leave by going back. */
export const PageWithTitle = ({ title, backButtonId, backButtonStatsId, spaceId, children }: PageWithTitleProps) => {
  const { t } = useTranslation();
  // A step of -1 goes back one entry in the history, wherever the person came from, so the page
  // needs no address to return to.
  const navigate = useNavigate();
  // A page opened in a fresh tab has a history of length 1 and nothing to go back to, so the
  // button is left out.
  return (
    <PageLayout spaceId={spaceId}>
      <div className={styles.titleRow}>
        {history.length > 1 && (
          <IconButton
            id={`${backButtonId}-back`}
            size="small"
            icon={<Icon of={ArrowLeft} />}
            aria-label={t('common.back')}
            onClick={() => void navigate(-1)}
            data-stats={backButtonStatsId}
          />
        )}
        <FigmaTypography size="h2" as="h1" className={styles.title}>
          {title}
        </FigmaTypography>
      </div>
      {children}
    </PageLayout>
  );
};
