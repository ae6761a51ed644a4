import Check from 'lucide-react/icons/check';
import ChevronRight from 'lucide-react/icons/chevron-right';
import {
  type ComponentPropsWithRef,
  type CSSProperties,
  type ElementType,
  type ReactElement,
  type ReactNode,
  useState,
} from 'react';
import { DropDownButton, type DropDownButtonProps, type MenuElementProps } from './DropDownButton.tsx';
import { Icon } from './Icon.tsx';
import styles from './MenuItem.module.css';
import { NarrowTooltipButton } from './NarrowTooltipButton.tsx';

export interface MenuItemProps extends ComponentPropsWithRef<'li'> {
  icon?: ReactNode;
  /** Marks a selected row that has no icon. */
  checkMark?: boolean;
  isSelected?: boolean;
  /** Of text and icon. */
  color?: string;
  noWrap?: boolean;
  /** A menu that the row opens. */
  menu?: ReactElement<MenuElementProps>;
  dropDownButtonProps?: Partial<DropDownButtonProps>;
  /** Explains the row, behind a button at its end. */
  toolTipText?: ReactNode;
  /** Drawn after the row. */
  endElement?: ReactNode;
  /** For what destroys or ends something. */
  variant?: 'red';
  disabled?: boolean;
  [data: `data-${string}`]: unknown;
}

/** With `onClick` the keyboard reaches it as well; rows without one may hold a control of their own. */
export const MenuItem = ({
  id,
  children,
  icon,
  checkMark = false,
  isSelected = false,
  color,
  noWrap = true,
  menu,
  dropDownButtonProps,
  toolTipText,
  endElement,
  variant,
  disabled = false,
  onClick,
  className = '',
  style,
  ...rowProps
}: MenuItemProps) => {
  const [isMenuOpen, setMenuOpen] = useState(false);

  const shownIcon = icon ?? (isSelected && checkMark && <Icon of={Check} />);
  const ownProps = {
    onClick: disabled ? undefined : onClick,
    'data-selected': isSelected || isMenuOpen ? 1 : 0,
    'aria-disabled': disabled || undefined,
    className: [styles.row, variant && styles[variant], menu && styles.withMenu, disabled && styles.disabled, className]
      .filter(Boolean)
      .join(' '),
    style: { ...(color && !disabled && { color, '--icon': color }), ...style } as CSSProperties,
  };

  if (menu) {
    return (
      <li {...rowProps} {...ownProps}>
        <DropDownButton
          id={id}
          subVariant="menuItem"
          size="small"
          menu={menu}
          // The row gives the colour, as to the icons of plain rows.
          iconColor="inherit"
          disabled={disabled}
          {...dropDownButtonProps}
          style={{ padding: '0 8px', ...dropDownButtonProps?.style }}
          isVisibleCallback={(isVisible) => {
            setMenuOpen(isVisible);
            dropDownButtonProps?.isVisibleCallback?.(isVisible);
          }}
        >
          {shownIcon && <span className={styles.icon}>{shownIcon}</span>}
          <span className={styles.opener}>
            <span className={`child ${styles.text} ${noWrap ? styles.noWrap : ''}`}>{children}</span>
            <Icon of={ChevronRight} size={16} className={styles.arrow} />
          </span>
        </DropDownButton>
      </li>
    );
  }

  const hasNeighbours = Boolean(toolTipText || endElement);
  const Row = (hasNeighbours ? 'div' : 'li') as ElementType;
  const textClass = `child ${styles.text} ${noWrap ? styles.noWrap : ''}`;
  const row = (
    <Row id={id} data-testid={id && `${id}-menu-item`} {...rowProps} {...ownProps}>
      {shownIcon && <span className={styles.icon}>{shownIcon}</span>}
      {onClick ? (
        // Its clicks are the row's.
        <button
          type="button"
          aria-current={isSelected || undefined}
          className={`${styles.press} ${textClass}`}
          disabled={disabled}
        >
          {children}
        </button>
      ) : (
        <span className={textClass}>{children}</span>
      )}
    </Row>
  );
  if (!hasNeighbours) return row;
  return (
    <li className={styles.line}>
      {row}
      <NarrowTooltipButton id={id} tooltip={toolTipText} />
      {endElement}
    </li>
  );
};
