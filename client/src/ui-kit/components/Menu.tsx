import { type ComponentPropsWithRef, type MouseEvent, type ReactNode, useImperativeHandle, useRef } from 'react';
import { FigmaTypography } from './FigmaTypography.tsx';
import styles from './Menu.module.css';
import { type MenuChoice, MenuSelection } from './MenuSelection.ts';

export interface MenuProps extends Omit<ComponentPropsWithRef<'ul'>, 'onSelect'> {
  select?: 'none' | 'single';
  /** With `select` "single": hears the choice after every click in the menu. */
  onSelect?(selected: MenuChoice[]): void;
  /** A menu that opens from a row of another: clicks in it leave that one open. */
  isChildMenu?: boolean;
  /** Inside a sheet: without a frame, at full width. */
  isCompact?: boolean;
  /** A group inside another menu: without a frame, at full width. */
  subMenu?: boolean;
}

/** A column of rows. */
export const Menu = ({
  ref,
  children,
  select = 'none',
  onSelect,
  onClick,
  isChildMenu = false,
  isCompact = false,
  subMenu = false,
  className = '',
  ...listProps
}: MenuProps) => {
  const list = useRef<HTMLUListElement>(null);
  useImperativeHandle(ref, () => list.current!);

  const choose = (event: MouseEvent<HTMLUListElement>) => {
    onClick?.(event);
    if (select !== 'single') return;
    const selection = new MenuSelection(event.currentTarget);
    selection.select(event.target as Element);
    onSelect?.(selection.getSelected());
  };

  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-noninteractive-element-interactions -- the rows are what is clicked; keys belong to the call's shortcuts
    <ul
      {...listProps}
      ref={list}
      className={`${styles.menu} ${isCompact || subMenu ? '' : styles.framed} ${isChildMenu ? 'child-menu' : ''} ${className}`}
      onClick={choose}
    >
      {children}
    </ul>
  );
};

interface MenuHeaderProps extends Omit<ComponentPropsWithRef<'li'>, 'title'> {
  title?: ReactNode;
  subtitle?: ReactNode;
}

/** What the rows below it have in common. */
export const MenuHeader = ({ title, subtitle, className = '', ...itemProps }: MenuHeaderProps) => (
  <li {...itemProps} className={`${styles.header} ${className}`}>
    {title && <FigmaTypography size="main-text-bold">{title}</FigmaTypography>}
    {subtitle && <FigmaTypography size="main-text-medium">{subtitle}</FigmaTypography>}
  </li>
);

export const MenuSection = ({ children, ...headerProps }: MenuHeaderProps) => (
  <>
    <MenuHeader {...headerProps} />
    {children}
  </>
);

export const MenuDivider = () => <li aria-hidden className={styles.divider} />;
