/*
 * Fills the error card with an optional hint and, if the caller allows buttons, a row of them: one
 * reloads the page, the other is whatever the caller hands over. Showing the card also starts
 * `carrotQuest` from the root store, whichever of these parts are shown.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import { type ReactNode, useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { reloadPage } from '#shared/address.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ErrorPageFrame } from './ErrorPageFrame.tsx';
import styles from './ErrorPageLayout.module.css';

interface ErrorPageLayoutProps {
  title?: string;
  hint?: ReactNode;
  /**
   * Governs the whole row: when false, `secondaryButton` is left out too.
   */
  areButtonsShown: boolean;
  /** Stands behind the one that loads the page again. */
  secondaryButton?: ReactNode;
}

/** What went wrong, and the ways on. */
export const ErrorPageLayout = ({ title, hint, areButtonsShown, secondaryButton }: ErrorPageLayoutProps) => {
  const { t } = useTranslation();
  const { carrotQuest } = useStores().rootStore;
  // `void` drops what `init` returns, because React would take a returned value for the cleanup
  // function of the effect.
  useEffect(() => void carrotQuest.init(), [carrotQuest]);

  return (
    <ErrorPageFrame title={title}>
      {hint && (
        <FigmaTypography as="p" className={styles.hint}>
          {hint}
        </FigmaTypography>
      )}
      {areButtonsShown && (
        <div className={styles.buttons}>
          <IconButton
            id="main"
            variant="primary"
            icon={<Icon of={RefreshCw} />}
            text={t('errors.errorBoundaryPage.mainButton')}
            className={styles.reload}
            onClick={reloadPage}
          />
          {secondaryButton}
        </div>
      )}
    </ErrorPageFrame>
  );
};
