import ArrowLeft from 'lucide-react/icons/arrow-left';
import X from 'lucide-react/icons/x';
import {
  createContext,
  type Dispatch,
  type MouseEvent,
  type ReactNode,
  type SetStateAction,
  type TouchEvent,
  useContext,
  useEffect,
  useEffectEvent,
  useId,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import animations from '../animations.module.css';
import { ZIndex } from '../constants.ts';
import { useFocusInDialog } from '../hooks/keyboardFocus.ts';
import { useLayer } from '../hooks/useLayer.ts';
import { usePresence } from '../hooks/usePresence.ts';
import styles from './DialogFromBottom.module.css';
import { FigmaTypography } from './FigmaTypography.tsx';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import { Portal } from './Portal.tsx';

export const DialogFromBottomCloseReason = {
  CloseButton: 'close button',
  ClickOutside: 'click outside',
  ClickInside: 'click inside',
} as const;
export type DialogFromBottomCloseReason =
  (typeof DialogFromBottomCloseReason)[keyof typeof DialogFromBottomCloseReason];

export interface DialogFromBottomProps {
  children?: ReactNode;
  /** Without it there is no header, and so no button to close or to go back. */
  title?: ReactNode;
  isVisible?: boolean;
  onClose?(reason: DialogFromBottomCloseReason): void;
  canClose?: boolean;
  /** A click on the sheet asks to close. */
  closeOnClick?: boolean;
  /** Escape closes it, or goes back, and no toast covers it. */
  isMenu?: boolean;
  /** Of a menu: toasts are seen over it all the same, until it has another one in its place. */
  isUnderToasts?: boolean;
  /** Draws the strip by which the sheet is swiped down. */
  showSwipeIndicator?: boolean;
  /** The sheet is as high as the window less so many pixels. */
  topOffset?: number;
  /** Accepted for panels that are dialogs elsewhere; a sheet always stands at the bottom. */
  fixedPosition?: boolean;
  className?: string;
}

/**
 * A sheet that slides up from the bottom edge. One that lies in another's content is shown in that one's place, with an
 * arrow back. The owner hides it; when the person closes it, the owner hears so after the sheet has left.
 */
export const DialogFromBottom = (props: DialogFromBottomProps) =>
  useContext(DialogFromBottomContext) ? <NestedSheet {...props} /> : <OutermostSheet {...props} />;

interface NestedContent {
  id: string;
  content: ReactNode;
  title: ReactNode;
  onClose?(reason: DialogFromBottomCloseReason): void;
}

export const DialogFromBottomContext = createContext<{
  setRootDialogContent: Dispatch<SetStateAction<NestedContent[]>>;
} | null>(null);

const EXIT_MS = 500;

const OutermostSheet = ({
  children,
  title,
  isVisible = false,
  onClose,
  canClose = true,
  closeOnClick = false,
  isMenu = false,
  isUnderToasts = false,
  showSwipeIndicator = false,
  topOffset,
  className = '',
}: DialogFromBottomProps) => {
  const { t } = useTranslation();
  const backdropPresence = usePresence(isVisible, EXIT_MS);
  const [isLeaving, setLeaving] = useState(false);
  const [nested, setNested] = useState<NestedContent[]>([]);
  const context = useMemo(() => ({ setRootDialogContent: setNested }), []);
  const top = nested.at(-1);

  const [sheet, setSheet] = useFocusInDialog<HTMLDivElement>();
  const titleId = useId();
  const leave = () => isVisible && canClose && setLeaving(true);
  const reportLeft = useEffectEvent(() => {
    setLeaving(false);
    setNested([]);
    // An owner may keep it: then it comes back to the edge, not to where the finger left it.
    sheet.current?.style.removeProperty('translate');
    onClose?.(DialogFromBottomCloseReason.ClickOutside);
  });
  // A key may come just before it is gone; the next time it must stay.
  if (isLeaving && !isVisible) setLeaving(false);
  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => reportLeft(), EXIT_MS);
    return () => clearTimeout(timer);
  }, [isLeaving]);

  const goBack = () => {
    top?.onClose?.(DialogFromBottomCloseReason.CloseButton);
    setTimeout(() => setNested((entries) => entries.filter(({ id }) => id !== top?.id)));
  };

  const onClick = (event: MouseEvent) => {
    event.stopPropagation();
    if (closeOnClick) onClose?.(DialogFromBottomCloseReason.ClickInside);
  };

  const swipe = useSwipeDown(sheet, canClose, leave);
  const menuZIndex = isUnderToasts && !top ? undefined : ZIndex.DIALOG;
  useLayer(isVisible, isMenu ? { close: () => (top ? goBack() : leave()), menuZIndex } : {});

  if (!backdropPresence) return null;
  return (
    <Portal>
      <div
        role="presentation"
        className={`${styles.backdrop} ${animations.animated} ${isVisible ? animations.fadeIn : animations.fadeOut}`}
        onClick={(event) => isFirstClick(event) && leave()}
      />
      {isVisible && (
        // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- what lies in it is clicked
        <div
          role={title ? 'dialog' : 'presentation'}
          aria-labelledby={title ? titleId : undefined}
          tabIndex={-1}
          ref={setSheet}
          className={`${styles.sheet} ${animations.animated} ${isLeaving ? animations.fadeOutDown : animations.fadeInUp} ${className}`}
          style={topOffset === undefined ? undefined : { height: `calc(100% - ${topOffset}px)` }}
          onClick={onClick}
        >
          {showSwipeIndicator && <div className={styles.strip} {...swipe} />}
          {title && (
            <div className={`${styles.header} ${top ? styles.withBack : ''}`}>
              {top && (
                <IconButton
                  id="back-dialog"
                  size="small"
                  subVariant="clear"
                  icon={<Icon of={ArrowLeft} />}
                  aria-label={t('common.back')}
                  onClick={goBack}
                />
              )}
              <FigmaTypography size="h3" id={titleId} className={styles.title}>
                {top ? top.title : title}
              </FigmaTypography>
              <IconButton
                id="close-dialog"
                size="small"
                subVariant="clear"
                icon={<Icon of={X} />}
                aria-label={t('common.close')}
                disabled={!canClose}
                onClick={leave}
              />
            </div>
          )}
          <DialogFromBottomContext value={context}>
            <div className={styles.content} hidden={Boolean(top)}>
              {children}
            </div>
            {nested.map(({ id, content }) => (
              <div key={id} className={styles.content} hidden={id !== top?.id}>
                {content}
              </div>
            ))}
          </DialogFromBottomContext>
        </div>
      )}
    </Portal>
  );
};

/** Draws nothing itself: it hands its content to the sheet around it. */
const NestedSheet = ({ children, title, isVisible = false, onClose }: DialogFromBottomProps) => {
  const id = useId();
  const { setRootDialogContent } = useContext(DialogFromBottomContext)!;

  useEffect(() => {
    const entry = { id, content: children, title, onClose };
    setRootDialogContent((entries) => {
      if (!isVisible) return without(entries, id);
      return entries.some((other) => other.id === id)
        ? entries.map((other) => (other.id === id ? entry : other))
        : [...entries, entry];
    });
  }, [id, children, isVisible, title, onClose, setRootDialogContent]);
  useEffect(() => () => setRootDialogContent((entries) => without(entries, id)), [id, setRootDialogContent]);

  return null;
};

/** The same list when there is nothing to remove, so that nothing is drawn again. */
const without = (entries: NestedContent[], id: string) =>
  entries.some((entry) => entry.id === id) ? entries.filter((entry) => entry.id !== id) : entries;

/** A shorter way is a slip of the finger. */
const SWIPE_MIN = 24;

/** The element follows the finger down; let go far enough, it is swiped away. */
function useSwipeDown(element: { current: HTMLElement | null }, isEnabled: boolean, onSwipe: () => void) {
  const startY = useRef(0);
  const distance = (event: TouchEvent) => Math.max((event.changedTouches[0]?.clientY ?? 0) - startY.current, 0);
  const moveTo = (offset: number) => element.current?.style.setProperty('translate', offset ? `0 ${offset}px` : '');

  return {
    onTouchStart: (event: TouchEvent) => void (startY.current = event.changedTouches[0]?.clientY ?? 0),
    onTouchMove: (event: TouchEvent) => isEnabled && moveTo(distance(event)),
    onTouchEnd: (event: TouchEvent) => {
      if (isEnabled && distance(event) >= SWIPE_MIN) onSwipe();
      else moveTo(0);
    },
    onTouchCancel: () => moveTo(0),
  };
}
