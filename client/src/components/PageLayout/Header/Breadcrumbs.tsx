import { Children, Fragment, type ReactNode } from 'react';
import { TruncatedText } from '#ui-kit/components/TruncatedText.tsx';
import styles from './Breadcrumbs.module.css';

interface BreadcrumbsProps {
  separator?: ReactNode;
  children: ReactNode;
}

/** Puts its children in a line. The last one is cut first when there is no room, and a tooltip then shows it in full. */
export const Breadcrumbs = ({ separator = '/', children }: BreadcrumbsProps) => {
  const items = Children.toArray(children);
  const last = items.pop();
  return (
    <div className={styles.trail}>
      {items.map((item, index) => (
        // oxlint-disable-next-line react/no-array-index-key -- a place in the trail is what identifies an item
        <Fragment key={index}>
          <span className={styles.item}>{item}</span>
          <span className={styles.separator} aria-hidden>
            {separator}
          </span>
        </Fragment>
      ))}
      <div className={styles.last}>
        <TruncatedText tooltipPlacement="bottom">{last}</TruncatedText>
      </div>
    </div>
  );
};
