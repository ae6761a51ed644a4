import { useParams } from 'react-router';
import { FigmaTypography } from '../../ui-kit/components/FigmaTypography.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import styles from './PlaceholderPage.module.css';

/**
 * Stands where a page is still to come and says which. It goes when the last page has come, so its words stay out of the
 * text tables.
 */
export const PlaceholderPage = ({ name }: { name: string }) => (
  <PageLayout spaceId={useParams().spaceId}>
    <div className={styles.message}>
      <FigmaTypography size="h2" as="h1">
        {name}
      </FigmaTypography>
      <FigmaTypography color="var(--zk-secondaryBase)">This page is not built yet.</FigmaTypography>
    </div>
  </PageLayout>
);
