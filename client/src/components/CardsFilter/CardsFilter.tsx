/*
 * Combines a search field, which wraps the heading, with a row of tabs and a sort control. Whether
 * the search is open is held here, while its text goes straight to the parent through onSearch;
 * the filtering and the counts are the parent's work. In the compact layout the search stays open,
 * the tabs drop out and the sort control moves in among the buttons of the search.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { SearchInput } from '#ui-kit/components/SearchInput.tsx';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import styles from './CardsFilter.module.css';

export interface FilterTab {
  /**
   * A translation key that also serves as React key and as part of the element's id, so two tabs
   * must not share it.
   */
  title: `admin.classrooms.${'all' | 'conferences' | 'webinars'}`;
  count: number;
  value: string;
}

interface CardsFilterProps {
  id: string;
  tabs?: readonly FilterTab[];
  buttons?: ReactNode;
  /**
   * In the wide layout it stands beside the tabs and is left out when no tabs are given. In the
   * compact one it comes before the other buttons and needs no tabs.
   */
  sortButton?: ReactNode;
  /** For a phone: the search is always open and stands alone, without heading and tabs. */
  isCompact?: boolean;
  onSearch(text: string): void;
  onOpenSearch?(): void;
  onCloseSearch?(): void;
  onTabChange?(index: number, value?: string): void;
  /** The heading. */
  children?: ReactNode;
}

/** What stands above a list of cards: its heading or a search, and tabs. */
export const CardsFilter = ({
  id,
  tabs,
  buttons,
  sortButton,
  isCompact = false,
  onSearch,
  onOpenSearch,
  onCloseSearch,
  onTabChange,
  children,
}: CardsFilterProps) => {
  const { t } = useTranslation();
  /** What is searched for stays in its field when the window gets wider. */
  const [isSearching, setSearching] = useState(false);
  return (
    <div id={id} className={styles.filter}>
      <SearchInput
        id={`${id}-search`}
        variant={isCompact ? 'medium' : 'large'}
        isOpen={isCompact || isSearching}
        canClose={!isCompact}
        onSearch={(text) => {
          // The compact field is open whatever the state says, so here the text decides what a
          // later switch to the wide layout finds. With "abc" typed the field stays open there;
          // with the text cleared it is closed.
          if (isCompact) setSearching(Boolean(text));
          onSearch(text);
        }}
        onOpen={() => {
          setSearching(true);
          onOpenSearch?.();
        }}
        onClose={() => {
          setSearching(false);
          // A closed search must not go on filtering, so the parent gets an empty text first and
          // then hears of the closing.
          onSearch('');
          onCloseSearch?.();
        }}
        buttons={
          <>
            {isCompact && sortButton}
            {buttons}
          </>
        }
      >
        <div className={styles.heading}>{children}</div>
      </SearchInput>
      {!isCompact && tabs && (
        <Tabs
          onTabChange={onTabChange}
          controls={
            <span className={styles.sort}>
              {t('admin.classrooms.sort')}: {sortButton}
            </span>
          }
        >
          {tabs.map(({ title, count, value }) => (
            <Tab
              key={title}
              id={`tab-${title}`}
              data-testid={`tab-${value}`}
              data-value={value}
              header={
                <>
                  {t(title)}
                  <Badge>{count}</Badge>
                </>
              }
            />
          ))}
        </Tabs>
      )}
    </div>
  );
};

interface FilterHeadingProps {
  title: string;
  count: number;
  description: string;
}

export const FilterHeading = ({ title, count, description }: FilterHeadingProps) => (
  <>
    <FigmaTypography size="h2" className={styles.title}>
      {title}
      <Badge>{count}</Badge>
    </FigmaTypography>
    <FigmaTypography color="var(--zk-secondaryBase)">{description}</FigmaTypography>
  </>
);
