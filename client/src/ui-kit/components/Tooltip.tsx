import {
  cloneElement,
  type ComponentPropsWithRef,
  type CSSProperties,
  type HTMLAttributes,
  type ReactElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { type Placement, type PositionRules, positionTooltip } from '../tooltipPosition.ts';
import { FigmaTypography } from './FigmaTypography.tsx';
import { Portal } from './Portal.tsx';
import styles from './Tooltip.module.css';

export interface TooltipProps extends Omit<HTMLAttributes<HTMLElement>, 'title'> {
  /** What the tooltip says; without it there is no tooltip and no wrapper. */
  title?: ReactNode;
  children?: ReactNode;
  /** An element to use as the trigger instead of a wrapper around the children. */
  component?: ReactElement<ComponentPropsWithRef<'div'>>;
  placement?: Placement;
  /** May move to the opposite side when there is no room. */
  flip?: boolean;
  /** Given, the caller decides whether the tooltip is shown. */
  isOpen?: boolean;
  onOpen?(): void;
  onClose?(): void;
  /** The pointer may move onto the tooltip without closing it. */
  isInteractive?: boolean;
  backgroundColor?: string;
  showOnMobile?: boolean;
  disabled?: boolean;
  delayHide?: number;
  closeOnOutsideClick?: boolean;
  constrainVerticalHeight?: boolean;
  viewportPadding?: number;
  keepInsideViewport?: boolean;
  /** More properties of the box. */
  tooltipContainerProps?: ComponentPropsWithRef<'div'>;
}

/** A short text beside an element while the pointer rests on it. */
export const Tooltip = (props: TooltipProps) =>
  props.title ? <TitledTooltip {...props} /> : (props.component ?? props.children);

const DELAY_SHOW = 500;

const TitledTooltip = ({
  title,
  children,
  component,
  placement = 'bottom',
  flip = true,
  isOpen,
  onOpen,
  onClose,
  isInteractive = false,
  backgroundColor,
  showOnMobile = false,
  disabled = false,
  className = '',
  delayHide = 0,
  closeOnOutsideClick = true,
  constrainVerticalHeight = false,
  viewportPadding = 0,
  keepInsideViewport = false,
  tooltipContainerProps,
  ...triggerProps
}: TooltipProps) => {
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  const [box, setBox] = useState<HTMLElement | null>(null);
  const [isOpenByPointer, setOpenByPointer] = useState(false);
  const isVisible = isOpen ?? isOpenByPointer;

  const change = useEffectEvent((next: boolean) => {
    if (next === isVisible) return;
    setOpenByPointer(next);
    if (next) onOpen?.();
    else onClose?.();
  });

  // The pointer comes and goes: over the trigger, and over the box of an interactive tooltip.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const changeLater = useEffectEvent((next: boolean) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => change(next), next ? DELAY_SHOW : delayHide);
  });
  useEffect(() => () => clearTimeout(timer.current), []);
  useEffect(() => (trigger ? watchPointer(trigger, changeLater) : undefined), [trigger]);
  useEffect(() => (box && isInteractive ? watchPointer(box, changeLater) : undefined), [box, isInteractive]);

  useEffect(() => {
    if (!box || !trigger) return;
    const onPress = ({ target }: MouseEvent) => {
      const isOutside = !trigger.contains(target as Node) && !box.contains(target as Node);
      if (closeOnOutsideClick && isOutside) change(false);
    };
    // Scrolled away, hidden or taken out of the page: what the box belongs to is gone.
    const sight = new IntersectionObserver(([entry]) => {
      if (!entry?.isIntersecting) change(false);
    });
    sight.observe(trigger);
    document.addEventListener('mousedown', onPress);
    return () => {
      sight.disconnect();
      document.removeEventListener('mousedown', onPress);
    };
  }, [box, trigger, closeOnOutsideClick]);

  const place = useEffectEvent(() => {
    if (!box || !trigger) return;
    placeBox(box, trigger, { placement, flip, keepInsideViewport, constrainVerticalHeight, viewportPadding });
  });

  // On every drawing: the trigger may have moved with it.
  useLayoutEffect(() => place());
  useEffect(() => {
    if (!box) return;
    window.addEventListener('scroll', place, true);
    window.addEventListener('resize', place);
    return () => {
      window.removeEventListener('scroll', place, true);
      window.removeEventListener('resize', place);
    };
  }, [box]);

  const canShow = !disabled && (showOnMobile || !deviceDetector.isMobileDevice);
  return (
    <>
      {component ? (
        cloneElement(component, { ...triggerProps, ...(className && { className }), ref: setTrigger })
      ) : (
        <div {...triggerProps} ref={setTrigger} className={`${styles.trigger} ${className}`}>
          {children}
        </div>
      )}
      {canShow && isVisible && (
        <Portal>
          <div
            role="tooltip"
            {...tooltipContainerProps}
            ref={setBox}
            className={`${styles.box} ${isInteractive ? styles.interactive : ''} ${className} ${tooltipContainerProps?.className ?? ''}`}
            style={{ '--color': backgroundColor, ...tooltipContainerProps?.style } as CSSProperties}
          >
            <FigmaTypography size="label-text-medium">{title}</FigmaTypography>
            <div className={styles.arrow} />
          </div>
        </Portal>
      )}
    </>
  );
};

/** Writes straight to the element: a tooltip follows its trigger without being drawn again. */
function placeBox(box: HTMLElement, trigger: HTMLElement, rules: PositionRules) {
  box.style.maxHeight = '';
  const viewport = { width: document.documentElement.clientWidth, height: window.innerHeight };
  const position = positionTooltip(trigger.getBoundingClientRect(), box.getBoundingClientRect(), viewport, rules);

  box.dataset.side = position.side;
  box.style.left = `${position.left}px`;
  box.style.top = `${position.top}px`;
  box.style.setProperty('--arrow', `${position.arrow}px`);

  if (!rules.constrainVerticalHeight) return;
  box.style.maxHeight = `${position.availableHeight}px`;
  box.style.setProperty('--tooltip-available-height', `${position.availableHeight}px`);
}

function watchPointer(element: HTMLElement, onChange: (isOver: boolean) => void) {
  const onEnter = () => onChange(true);
  const onLeave = () => onChange(false);
  element.addEventListener('mouseenter', onEnter);
  element.addEventListener('mouseleave', onLeave);
  return () => {
    element.removeEventListener('mouseenter', onEnter);
    element.removeEventListener('mouseleave', onLeave);
  };
}
