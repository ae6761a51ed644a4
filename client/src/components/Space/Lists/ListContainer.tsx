/*
 * Draws items of any type as a virtualized list, with a loader or a message in its place when
 * there is nothing to show. The states are tested in order: loading, then failure or emptiness,
 * then the items. The caller supplies the card for an item and the handlers for retrying and for
 * reaching the end.
 */
import type { PointerEventHandler, ReactElement, Ref } from 'react';
import { type CustomItemComponentProps, Virtualizer } from 'virtua';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { ListEnd } from '../../Common/ListEnd/ListEnd.tsx';
import styles from './ListContainer.module.css';

interface ListContainerProps<Item> {
  ref?: Ref<HTMLDivElement>;
  id: string;
  items: readonly Item[];
  isLoading: boolean;
  /** Why the items did not come. */
  failure: string | null;
  children(item: Item): ReactElement;
  onRetry(): void;
  onEndReached(): Promise<unknown>;
  onPointerMove?: PointerEventHandler;
}

/** The cards of a space under each other. Only those near the view are there. */
export const ListContainer = <Item,>(props: ListContainerProps<Item>) => {
  const { ref, id, items, isLoading, failure, children, onRetry, onEndReached, onPointerMove } = props;
  const { t } = useTranslation();
  // Comes before everything else and takes the list off the page, so a caller that loads further
  // pages should not raise isLoading for them.
  if (isLoading) {
    return (
      <div className={styles.message}>
        <Loader size={48} />
      </div>
    );
  }
  // A failure hides items that are already there. Only a failure offers the retry button; an empty
  // list just says that nothing was found.
  if (failure || !items.length) {
    return (
      <div className={styles.message}>
        <FigmaTypography center>{failure ?? t('common.nothingFound')}</FigmaTypography>
        {failure && <IconButton id={`${id}-retry`} text={t('common.refresh')} onClick={onRetry} />}
      </div>
    );
  }
  return (
    <div ref={ref} id={id} className={styles.list} data-testid={id} onPointerMove={onPointerMove}>
      <Virtualizer data={items} bufferSize={300} item={ListItem}>
        {children}
      </Virtualizer>
      <ListEnd count={items.length} onReached={onEndReached} />
    </div>
  );
};

/**
 * The outer element belongs to the virtualizer, which measures it through ref and places it
 * through style.
 */
const ListItem = ({ ref, index, style, children }: CustomItemComponentProps) => (
  <div ref={ref} style={style} data-item-index={index}>
    {/* The list measures the content of its items: their own padding would not count. */}
    <div className={styles.item}>{children}</div>
  </div>
);
