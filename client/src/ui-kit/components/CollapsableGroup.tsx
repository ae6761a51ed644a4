/*
 * Shows a header with a toggle, a name, a count and optional controls, and below it the children
 * while the group is open. The caller keeps the folded state: a click on the toggle passes the
 * group's id to `toggleCollapseGroup`, and nothing changes until a new `isCollapsed` arrives.
 * `CollapsableGroup` derives the header's state from the count, whereas `CollapsableGroupLayout`
 * draws a header for whatever state it is given.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import ChevronRight from 'lucide-react/icons/chevron-right';
import type { ReactNode } from 'react';
import { Badge, type BadgeProps } from './Badge.tsx';
import styles from './CollapsableGroup.module.css';
import { Divider } from './Divider.tsx';
import { FigmaTypography } from './FigmaTypography.tsx';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';

interface CollapsableGroupProps extends GroupHeaderProps {
  children?: ReactNode;
}

/** People under a common header, which folds them away. */
export const CollapsableGroup = ({ children, isCollapsed = false, ...headerProps }: CollapsableGroupProps) => {
  const { itemsCount } = headerProps;
  // A count of 0 closes the group whatever `isCollapsed` says, and its toggle is disabled. With a
  // count of 3 the group follows `isCollapsed`. Without a count it follows it too, but the toggle
  // is disabled.
  const isClosed = isCollapsed || itemsCount === 0;
  return (
    <>
      <CollapsableGroupLayout {...headerProps} isCollapsed={isClosed} isCollapsable={Boolean(itemsCount)} />
      {!isClosed && children}
    </>
  );
};

interface GroupHeaderProps {
  /**
   * Becomes the DOM id as well, so it must be unique on the page.
   */
  id: string;
  groupName: string;
  /**
   * Zero is shown as a badge; without a number there is none.
   */
  itemsCount?: number;
  isCollapsed?: boolean;
  /** With the group's id. */
  toggleCollapseGroup(id: string): void;
  isTopDividerShown?: boolean;
  isBottomDividerShown?: boolean;
  /** At the right. */
  controls?: ReactNode;
}

/**
 * What a header used by itself can set in addition; `CollapsableGroup` does not offer these to its
 * callers.
 */
interface CollapsableGroupLayoutProps extends GroupHeaderProps {
  isCollapsable?: boolean;
  hasMarginTop?: boolean;
  badgeVariant?: BadgeProps['variant'];
}

/** The header of a group. */
export const CollapsableGroupLayout = ({
  id,
  groupName,
  itemsCount,
  isCollapsable = true,
  isCollapsed = false,
  toggleCollapseGroup,
  hasMarginTop = false,
  isTopDividerShown = true,
  isBottomDividerShown = true,
  badgeVariant = 'primary',
  controls,
}: CollapsableGroupLayoutProps) => (
  <div id={id} data-testid={id} className={hasMarginTop ? styles.apart : ''}>
    {isTopDividerShown && <Divider />}
    <div className={styles.header}>
      <IconButton
        id="toggle-group"
        size="tiny"
        subVariant="clear"
        icon={<Icon of={isCollapsed ? ChevronRight : ChevronDown} size={20} />}
        aria-label={groupName}
        aria-expanded={!isCollapsed}
        disabled={!isCollapsable}
        onClick={() => toggleCollapseGroup(id)}
      />
      <FigmaTypography size="main-text-bold" className={styles.name}>
        {groupName}
      </FigmaTypography>
      {typeof itemsCount === 'number' && <Badge variant={badgeVariant}>{itemsCount}</Badge>}
      {controls && <div className={styles.controls}>{controls}</div>}
    </div>
    {isBottomDividerShown && <Divider />}
  </div>
);
