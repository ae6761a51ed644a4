import EllipsisVertical from 'lucide-react/icons/ellipsis-vertical';
import {
  cloneElement,
  type ComponentType,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { useFocusAfterPause } from '../hooks/keyboardFocus.ts';
import { useMediaQuery } from '../hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { MediaQuery } from '../constants.ts';
import styles from './DropDownButton.module.css';
import { Icon } from './Icon.tsx';
import { IconButton, type IconButtonProps } from './IconButton.tsx';
import { OverlayBoundary } from './OverlayBoundary.tsx';

/** What the button gives the menu that it opens; popups and sheets take it. */
export interface MenuElementProps {
  isVisible?: boolean;
  anchor?: RefObject<Element | null>;
  onClick?(event: MouseEvent<HTMLDivElement>): void;
  /** With the click or the reason that is to close it, if there is one. */
  onClose?(cause?: unknown): void;
  withBackdrop?: boolean;
  closeOnClick?: boolean;
  setPortalDivRef?(element: HTMLDivElement | null): void;
}

export interface DropDownButtonProps extends Omit<IconButtonProps, 'onClick'> {
  menu?: ReactElement<MenuElementProps>;
  /** On every click, before the menu opens or closes. */
  onClick?(event: MouseEvent<HTMLButtonElement>): void;
  /** When a press in the menu or beside it closes it. */
  onClose?(): void;
  /** Selected also while the menu is closed. */
  isSelected?: boolean;
  /** The presses that leave the menu open; "click-outside" means both kinds. */
  keepMenuOpen?: 'click-outside' | 'click-inside';
  menuInitVisibility?: boolean;
  withBackdrop?: boolean;
  closeMenuOnClickOnly?: boolean;
  /** Hears whether the menu is open: at once and after every change. */
  isVisibleCallback?(isVisible: boolean): void;
  /** Milliseconds until the menu opens by itself, and from then on until it closes again. */
  autoOpenDelay?: number;
  autoCloseDelay?: number;
  button?: ComponentType<IconButtonProps>;
  /** A small arrow before the text of a link. */
  showIndicator?: boolean;
  /** A second menu, on a narrow button at the right edge. */
  indicatorMenu?: ReactElement<MenuElementProps>;
  indicatorMenuIcon?: ReactNode;
  menuTooltip?: ReactNode;
  disabledIndicator?: boolean;
  indicatorButtonProps?: Partial<DropDownButtonProps>;
  wrapperId?: string;
}

/** A button that opens a menu. It owns whether the menu is open; the menu only asks to be closed. */
export const DropDownButton = ({
  ref,
  menu,
  onClick,
  onClose,
  disabled = false,
  isSelected = false,
  keepMenuOpen,
  menuInitVisibility = false,
  withBackdrop = true,
  closeMenuOnClickOnly = false,
  isVisibleCallback,
  autoOpenDelay,
  autoCloseDelay,
  button: Button = IconButton as ComponentType<IconButtonProps>,
  subVariant,
  tooltipDisabled = false,
  showIndicator = false,
  indicatorMenu,
  indicatorMenuIcon = <Icon of={EllipsisVertical} size={16} />,
  menuTooltip,
  disabledIndicator = disabled,
  indicatorButtonProps,
  wrapperId,
  style,
  ...buttonProps
}: DropDownButtonProps) => {
  const { t } = useTranslation();
  const buttonRef = useRef<HTMLButtonElement>(null);
  useImperativeHandle(ref, () => buttonRef.current!);
  useFocusAfterPause(disabled);
  const menuRoot = useRef<HTMLDivElement>(null);
  const setPortalDivRef = useCallback((element: HTMLDivElement | null) => void (menuRoot.current = element), []);

  const [isOpen, setOpen] = useState(menuInitVisibility);
  const [isMenuTooltipOpen, setMenuTooltipOpen] = useState(false);
  const isNarrow = useMediaQuery(buttonProps.autoSmallBreakPoint ?? never);
  if (isOpen && !menu) setOpen(false);

  const reportVisibility = useEffectEvent((isVisible: boolean) => isVisibleCallback?.(isVisible));
  useEffect(() => reportVisibility(isOpen), [isOpen]);

  useEffect(() => {
    if (!isOpen) return;
    const close = () => setOpen(false);
    window.addEventListener('resize', close);
    return () => window.removeEventListener('resize', close);
  }, [isOpen]);

  const autoTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    if (autoOpenDelay === undefined) return;
    autoTimer.current = setTimeout(() => {
      setOpen(true);
      if (autoCloseDelay !== undefined) autoTimer.current = setTimeout(() => setOpen(false), autoCloseDelay);
    }, autoOpenDelay);
    return () => clearTimeout(autoTimer.current);
  }, [autoOpenDelay, autoCloseDelay]);

  const toggle = (event: MouseEvent<HTMLButtonElement>) => {
    // What lies in the menu is not in the button, yet its clicks arrive here as well.
    if (disabled || !buttonRef.current?.contains(event.target as Node)) return;
    onClick?.(event);
    event.stopPropagation();
    if (menu) setOpen(!isOpen);
    clearTimeout(autoTimer.current);
  };

  const close = (cause?: unknown) => {
    if (keepMenuOpen === 'click-outside' || !isOpen) return;
    if (isClick(cause) && isForControl(cause.target, menuRoot.current)) return;
    onClose?.();
    setOpen(false);
  };

  const isSplit = Boolean(indicatorMenu) && subVariant !== 'link';
  const mainButton = (
    <Button
      {...(showIndicator && subVariant === 'link' && { icon: <SmallArrow /> })}
      aria-expanded={menu && isOpen}
      {...buttonProps}
      ref={buttonRef}
      onClick={toggle}
      disabled={disabled}
      isSelected={isSelected || isOpen}
      subVariant={subVariant === 'clear' && (isSelected || isOpen) ? undefined : subVariant}
      tooltipDisabled={isOpen || tooltipDisabled || isMenuTooltipOpen}
      style={isSplit ? { paddingRight: isNarrow ? 32 : 36, ...style } : style}
    />
  );

  return (
    <>
      {isSplit ? (
        <div id={wrapperId} className={styles.split}>
          {mainButton}
          <div id="indicator-wrapper" className={styles.indicator}>
            <DropDownButton
              id="indicator"
              subVariant="indicator"
              icon={indicatorMenuIcon}
              menu={indicatorMenu}
              disabled={disabledIndicator}
              tooltip={menuTooltip}
              aria-label={typeof menuTooltip === 'string' ? menuTooltip : t('common.settings')}
              onTooltipOpen={() => setMenuTooltipOpen(true)}
              onTooltipClosed={() => setMenuTooltipOpen(false)}
              {...indicatorButtonProps}
            />
          </div>
        </div>
      ) : (
        mainButton
      )}
      {menu && (
        <OverlayBoundary isOpen={isOpen} close={() => setOpen(false)}>
          {/* oxlint-disable-next-line react/refs -- the menu reads them when it is shown, not here */}
          {cloneElement(menu, {
            isVisible: isOpen,
            anchor: buttonRef,
            onClick: (event) => keepMenuOpen !== 'click-inside' && close(event),
            onClose: close,
            withBackdrop,
            closeOnClick: !closeMenuOnClickOnly,
            setPortalDivRef,
          })}
        </OverlayBoundary>
      )}
    </>
  );
};

const isClick = (cause: unknown): cause is { target: Element } =>
  (cause as Partial<MouseEvent> | undefined)?.target instanceof Element;

/** The button that makes a row reachable is the row itself. */
const CONTROLS = 'input, button:not(.child), label';

/** Tick boxes, buttons and menus that open from a row do their own work: the menu around them stays. */
function isForControl(target: Element, menuRoot: Element | null): boolean {
  const nestedMenu = target.closest('.child-menu');
  return Boolean(
    target.closest(CONTROLS) || target.querySelector(CONTROLS) || (nestedMenu && nestedMenu.parentElement !== menuRoot),
  );
}

const SmallArrow = () => (
  <svg width="8" height="4" viewBox="0 0 8 4" fill="currentColor" aria-hidden>
    <path d="M0 0h8L4 4z" />
  </svg>
);

const never = '@media not all' as MediaQuery;
