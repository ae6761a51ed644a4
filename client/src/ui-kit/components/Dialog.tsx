import ArrowLeft from 'lucide-react/icons/arrow-left';
import X from 'lucide-react/icons/x';
import {
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  useCallback,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import animations from '../animations.module.css';
import { ZIndex } from '../constants.ts';
import { useFocusInDialog } from '../hooks/keyboardFocus.ts';
import { useClickOutside } from '../hooks/useClickOutside.ts';
import { useLayer } from '../hooks/useLayer.ts';
import styles from './Dialog.module.css';
import { Divider } from './Divider.tsx';
import { FigmaTypography } from './FigmaTypography.tsx';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import { Portal } from './Portal.tsx';

export const DialogCloseReason = {
  CloseButton: 'close button',
  ClickOutside: 'click outside',
} as const;
export type DialogCloseReason = (typeof DialogCloseReason)[keyof typeof DialogCloseReason];

export interface DialogProps {
  children?: ReactNode;
  /** A text becomes a heading. */
  title?: ReactNode;
  /** Asks the owner to close. One click on the backdrop asks twice: when pressed and when let go. */
  onClose?(reason: DialogCloseReason): void;
  /** False: no close button, presses outside don't count, and the dialog stands above ordinary ones. */
  canClose?: boolean;
  hideCloseButton?: boolean;
  isHidden?: boolean;
  /** Fills the screen of a phone. */
  isCompact?: boolean;
  /** With `isCompact`: the title and the close button in a row of their own. */
  withNewHeader?: boolean;
  hasBackButton?: boolean;
  backButtonId?: string;
  backButtonHandler?(): void;
  /** For a dialog that must outlive clicks beside it. */
  isUseClickOutsideDisabled?: boolean;
  noBackCover?: boolean;
  /** Keeps the height at which the panel first stood while its content grows or shrinks. */
  fixedPosition?: boolean;
  isRightBottomAlign?: boolean;
  /** Of the backdrop, or of the whole page of a compact dialog. */
  className?: string;
  /** Of the panel. */
  contentClassName?: string;
  /** Of the panel. */
  style?: CSSProperties;
}

/** A panel over the dimmed page, or a page of its own on a phone. The owner alone hides it. */
export const Dialog = (props: DialogProps) => {
  if (props.isHidden) return null;
  return <Portal>{props.isCompact ? <CompactDialog {...props} /> : <DesktopDialog {...props} />}</Portal>;
};

const DesktopDialog = ({
  children,
  title,
  onClose,
  canClose = true,
  hideCloseButton = false,
  hasBackButton = false,
  backButtonId = 'dialog-back-button',
  backButtonHandler,
  isUseClickOutsideDisabled = false,
  noBackCover = false,
  fixedPosition = false,
  isRightBottomAlign = false,
  className = '',
  contentClassName = '',
  style,
}: DialogProps) => {
  const { t } = useTranslation();
  const titleId = useId();
  const [panel, setPanel] = useDialogElement(onClose, canClose && !isUseClickOutsideDisabled);
  const fixedTop = useFirstTop(panel, fixedPosition);

  // A text selected from the panel out over its edge ends in a click on the backdrop; nobody means to close by that.
  const isPressedInPanel = useRef(false);
  const onMouseDown = (event: MouseEvent) => {
    isPressedInPanel.current = event.target !== event.currentTarget;
    if (!canClose) event.stopPropagation();
  };
  const onBackdropClick = (event: MouseEvent) => {
    const isMeant = isFirstClick(event) && event.target === event.currentTarget && !isPressedInPanel.current;
    isPressedInPanel.current = false;
    if (isMeant && !noBackCover && !isUseClickOutsideDisabled) onClose?.(DialogCloseReason.CloseButton);
  };

  const closeButton = canClose && !hideCloseButton && <CloseButton onClose={onClose} />;
  return (
    <div
      role="presentation"
      className={[
        styles.backdrop,
        noBackCover && styles.clear,
        isRightBottomAlign && styles.rightBottom,
        animations.animated,
        animations.fadeIn,
        className,
      ]
        .filter(Boolean)
        .join(' ')}
      style={{ zIndex: canClose ? ZIndex.DIALOG : ZIndex.POPUP }}
      onMouseDown={onMouseDown}
      onClick={onBackdropClick}
    >
      <dialog
        open
        ref={setPanel}
        tabIndex={-1}
        aria-labelledby={title ? titleId : undefined}
        className={`${styles.panel} ${contentClassName}`}
        style={{ ...(fixedTop !== null && pinnedAt(fixedTop)), ...style }}
      >
        {title ? (
          <div className={styles.titleHolder}>
            {hasBackButton && backButtonId && (
              <IconButton
                id={backButtonId}
                size="small"
                icon={<Icon of={ArrowLeft} />}
                aria-label={t('common.back')}
                onClick={backButtonHandler ?? (() => onClose?.(DialogCloseReason.CloseButton))}
              />
            )}
            {typeof title === 'string' ? (
              <FigmaTypography size="h2" id={titleId} className={styles.title}>
                {title}
              </FigmaTypography>
            ) : (
              <div id={titleId} className={styles.customTitle}>
                {title}
              </div>
            )}
            {closeButton}
          </div>
        ) : (
          closeButton && <div className={styles.cornerButton}>{closeButton}</div>
        )}
        {children}
      </dialog>
    </div>
  );
};

const CompactDialog = ({
  children,
  title,
  onClose,
  canClose = true,
  hideCloseButton = false,
  withNewHeader = false,
  hasBackButton = true,
  backButtonId = 'dialog-back-button',
  backButtonHandler,
  isUseClickOutsideDisabled = false,
  className = '',
}: DialogProps) => {
  const { t } = useTranslation();
  const titleId = useId();
  const [, setPage] = useDialogElement(onClose, canClose && !isUseClickOutsideDisabled);
  const goBack = backButtonHandler ?? (onClose && (() => onClose(DialogCloseReason.CloseButton)));
  return (
    <dialog
      open
      ref={setPage}
      tabIndex={-1}
      aria-labelledby={title ? titleId : undefined}
      className={`${styles.page} ${animations.animated} ${animations.fadeInUp} ${className}`}
      style={{ zIndex: ZIndex.DIALOG }}
    >
      {withNewHeader ? (
        title && (
          <>
            <div className={styles.pageHeader}>
              <FigmaTypography size="main-text-bold" id={titleId}>
                {title}
              </FigmaTypography>
              {!hideCloseButton && <CloseButton onClose={onClose} />}
            </div>
            <Divider margin="0 0 16px" />
          </>
        )
      ) : (
        <>
          {hasBackButton && goBack && (
            <button
              type="button"
              id={backButtonId}
              className={styles.back}
              aria-label={t('common.back')}
              onClick={() => goBack()}
            >
              <Icon of={ArrowLeft} />
            </button>
          )}
          {typeof title === 'string' ? (
            <FigmaTypography size="h2" id={titleId} className={styles.pageTitle}>
              {title}
            </FigmaTypography>
          ) : (
            <div id={titleId} className={styles.customTitle}>
              {title}
            </div>
          )}
        </>
      )}
      {children}
    </dialog>
  );
};

const CloseButton = ({ onClose }: Pick<DialogProps, 'onClose'>) => {
  const { t } = useTranslation();
  return (
    <IconButton
      id="dialog-close"
      size="small"
      variant="secondary"
      subVariant="clear"
      icon={<Icon of={X} />}
      aria-label={t('common.close')}
      onClick={() => onClose?.(DialogCloseReason.CloseButton)}
    />
  );
};

/** The dialog's element, and its `ref`. Keys close neither the dialog nor a menu under it. */
function useDialogElement(onClose: DialogProps['onClose'], isEnabled: boolean) {
  const dialog = useFocusInDialog<HTMLDialogElement>();
  const onPress = useCallback(
    (event: Pick<MouseEvent, 'detail'>) => isFirstClick(event) && onClose?.(DialogCloseReason.ClickOutside),
    [onClose],
  );
  useClickOutside(dialog[0], onPress, !isEnabled);
  useLayer(true);
  return dialog;
}

/** What grows beyond the window's lower edge is reached by scrolling the panel. */
const pinnedAt = (top: number): CSSProperties => ({
  position: 'absolute',
  top,
  maxHeight: `calc(100% - ${top + 8}px)`,
});

/** How far from the top the element stood when it was first drawn. */
function useFirstTop(element: { current: HTMLElement | null }, isEnabled: boolean) {
  const [top, setTop] = useState<number | null>(null);
  useLayoutEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- only the drawn element knows its place
    if (isEnabled && element.current) setTop((first) => first ?? element.current!.getBoundingClientRect().top);
  }, [element, isEnabled]);
  return top;
}
