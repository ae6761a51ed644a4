/*
 * Lays out the cards of spaces under a heading that doubles as a search field. The search text
 * goes straight to the parent through the filter callback, and the cards come back as children, so
 * nothing is filtered here. The one state held is whether the search is open. Closing it also
 * clears the filter, so the parent is not left with a search that nobody can see.
 */
import Plus from 'lucide-react/icons/plus';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { HelpIconWithTooltip } from '#ui-kit/components/HelpIconWithTooltip.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { SearchInput } from '#ui-kit/components/SearchInput.tsx';
import styles from '../Spaces.module.css';

interface GridProps {
  children: ReactNode;
  createTooltip: string;
  onCreate(): void;
  /** An empty text brings everything back. */
  onFilter(text: string): void;
  /**
   * When false, the search and the create button go together with the heading, and the cards
   * remain.
   */
  showHeader?: boolean;
}

/** The cards under their heading, which makes room for a search. */
export const Grid = observer(({ children, createTooltip, onCreate, onFilter, showHeader = true }: GridProps) => {
  const { t } = useTranslation();
  // Read through the store so that opening and closing the search can be reported from the
  // handlers below.
  const { marketing } = useStores().rootStore.metrics;
  const [isSearching, setSearching] = useState(false);
  // Both steps belong together: without the empty filter the cards would stay narrowed after the
  // field is gone.
  const close = () => {
    setSearching(false);
    onFilter('');
  };

  return (
    <>
      {showHeader && (
        <SearchInput
          id="grid-search"
          variant="large"
          spellCheck={false}
          autoComplete="off"
          className={styles.header}
          isOpen={isSearching}
          canClose={isSearching || !deviceDetector.isMobileDevice}
          buttonProps={{ 'data-stats': 'ui_spaces_space_find' }}
          onOpen={() => setSearching(true)}
          onClose={() => {
            // Reported here and not in the shared close step, which Escape uses too.
            marketing.trackSpaceSearchOpen(false);
            close();
          }}
          onSearch={onFilter}
          onKeyDown={(event) => event.key === 'Escape' && close()}
        >
          <div className={styles.heading}>
            <FigmaTypography size="h2" as="h1">
              {t('admin.spaces.mySpaces')}
            </FigmaTypography>
            {!deviceDetector.isMobileDevice && (
              <>
                <HelpIconWithTooltip icon="questionOutline" message={t('admin.spaces.titleHintTooltip')} />
                <IconButton
                  id="grid-add"
                  size="large"
                  variant="primary"
                  icon={<Icon of={Plus} />}
                  tooltip={createTooltip}
                  onClick={onCreate}
                  data-stats="ui_spaces_space_new"
                />
              </>
            )}
          </div>
        </SearchInput>
      )}
      <div className={styles.cards}>{children}</div>
    </>
  );
});
