import {
  type ComponentPropsWithoutRef,
  type CSSProperties,
  type RefObject,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import animations from '../animations.module.css';
import { ZIndex } from '../constants.ts';
import { useFocusInPopup } from '../hooks/keyboardFocus.ts';
import { useClickOutside } from '../hooks/useClickOutside.ts';
import { useLayer } from '../hooks/useLayer.ts';
import { usePresence } from '../hooks/usePresence.ts';
import {
  type AlignmentOptions,
  computePopupPosition,
  type PopupAlignment,
  type PopupPosition,
} from '../popupPosition.ts';
import styles from './Popup.module.css';
import { Portal } from './Portal.tsx';

export interface PopupProps extends PanelProps {
  /** The id of the element that the popup is drawn into. */
  hostElementId?: string;
  /** Lays a clear cover over the window; a click on it asks to close. */
  withBackdrop?: boolean;
  zIndexCover?: number;
}

/** A panel beside an element or at an edge of its host. It only asks to be closed: its owner hides it. */
export const Popup = ({
  isVisible = false,
  hostElementId,
  withBackdrop = true,
  zIndexCover = ZIndex.POPUP_COVER,
  animationDurationMs = 100,
  ...panelProps
}: PopupProps) => {
  const { anchor, onClose } = panelProps;
  // One that nothing opened, and that asks for nothing, is a notice.
  useLayer(isVisible && Boolean(anchor || onClose), { close: onClose, menuZIndex: zIndexCover });
  const presence = usePresence(isVisible, animationDurationMs);
  if (!presence) return null;
  return (
    <Portal hostElementId={hostElementId}>
      {isVisible && withBackdrop && (
        <div role="presentation" className={styles.cover} style={{ zIndex: zIndexCover }} onClick={() => onClose?.()} />
      )}
      <Panel {...panelProps} isVisible={isVisible} animationDurationMs={animationDurationMs} />
    </Portal>
  );
};

interface PanelProps extends Omit<ComponentPropsWithoutRef<'div'>, 'className'> {
  isVisible?: boolean;
  onClose?(): void;
  anchor?: RefObject<Element | null>;
  /** Doesn't follow its anchor: in a list that moves, what one points at stays under the pointer. */
  staysPut?: boolean;
  alignment?: PopupAlignment;
  alignmentOptions?: AlignmentOptions;
  /** Distance from the host's edges where there is no anchor. */
  snackbarOffset?: number;
  /** Used as it is; nothing is measured then. */
  position?: PopupPosition | null;
  /** A click inside asks to close, unless an `onClick` takes its place. */
  closeOnClick?: boolean;
  className?: string;
  animationDurationMs?: number;
  inAnimationName?: string;
  outAnimationName?: string;
  zIndex?: number;
  /** Receives the popup's element, and null when it goes. */
  setPortalDivRef?(element: HTMLDivElement | null): void;
}

/** It follows its anchor by looking: scrolling, resizing and changes of the layout all move it. */
const FOLLOW_INTERVAL = 100;

const Panel = ({
  isVisible = false,
  onClose,
  anchor,
  staysPut = false,
  alignment = 'right',
  alignmentOptions,
  snackbarOffset,
  position: fixedPosition = null,
  closeOnClick = true,
  className = '',
  animationDurationMs = 0,
  inAnimationName = animations.fadeIn,
  outAnimationName = animations.fadeOut,
  zIndex,
  setPortalDivRef,
  style,
  ...divProps
}: PanelProps) => {
  const panel = useRef<HTMLDivElement>(null);
  const [computedPosition, setComputedPosition] = useState<PopupPosition | null>(null);
  const [instanceClass] = useState(() => `popup-${Date.now().toString(36)}`);

  const openedAt = useRef<DOMRect>(undefined);
  useLayoutEffect(() => {
    if (isVisible) openedAt.current = anchor?.current?.getBoundingClientRect();
  }, [isVisible, anchor]);

  const place = useEffectEvent(() => {
    if (fixedPosition) return;
    const rect = staysPut && openedAt.current;
    const next = computePopupPosition({
      popup: panel.current,
      anchor: rect ? { getBoundingClientRect: () => rect } : (anchor?.current ?? null),
      alignment,
      alignmentOptions,
      snackbarOffset,
    });
    setComputedPosition((current) => (isSamePlace(current, next) ? current : next));
  });

  // On every drawing: the popup, its anchor or the wanted place may have changed with it.
  useLayoutEffect(() => place());
  useEffect(() => {
    if (!isVisible) return;
    place();
    const timer = setInterval(place, FOLLOW_INTERVAL);
    return () => clearInterval(timer);
  }, [isVisible]);

  useEffect(() => {
    if (isVisible) anchor?.current?.setAttribute('popup-open', '1');
  }, [isVisible, anchor]);
  const unmarkAnchor = useCallback(() => anchor?.current?.removeAttribute('popup-open'), [anchor]);
  useClickOutside(panel, unmarkAnchor, !isVisible, instanceClass, anchor);

  const onKeyDown = useFocusInPopup(panel, anchor, isVisible, onClose);

  useLayoutEffect(() => {
    setPortalDivRef?.(panel.current);
    return () => setPortalDivRef?.(null);
  }, [setPortalDivRef]);

  return (
    <div
      role="presentation"
      ref={panel}
      className={`popup ${instanceClass} ${styles.popup} ${animations.animated} ${isVisible ? inAnimationName : outAnimationName} ${className}`}
      style={
        {
          '--animation-duration': `${animationDurationMs}ms`,
          zIndex: zIndex || ZIndex.POPUP,
          ...(fixedPosition ?? computedPosition),
          ...style,
        } as CSSProperties
      }
      onClick={closeOnClick ? () => onClose?.() : undefined}
      onKeyDown={onKeyDown}
      // The second half of a double click is not meant for a row that fades away.
      onClickCapture={isVisible ? undefined : (event) => event.stopPropagation()}
      {...divProps}
    />
  );
};

const sides = ['left', 'top', 'right', 'bottom', 'width', 'height'] as const;
const isSamePlace = (a: PopupPosition | null, b: PopupPosition | null) =>
  sides.every((side) => a?.[side] === b?.[side]);
