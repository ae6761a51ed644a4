/*
 * Draws the page for an address that no route fits: the number 404 and a translated line, on the
 * background that other pages can use too.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Background } from '../../PageLayout/Background.tsx';
import styles from './NotFound.module.css';

export const NotFound = () => {
  const { t } = useTranslation();
  return (
    <main className={styles.page}>
      <Background />
      <FigmaTypography size="h1">404</FigmaTypography>
      <FigmaTypography size="h2">{t('common.nothingFound')}</FigmaTypography>
    </main>
  );
};
