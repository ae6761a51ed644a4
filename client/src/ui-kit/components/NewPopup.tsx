import type { ReactNode } from 'react';
import { DialogFromBottom, type DialogFromBottomCloseReason, type DialogFromBottomProps } from './DialogFromBottom.tsx';
import { Popup, type PopupProps } from './Popup.tsx';

export interface NewPopupProps extends Omit<PopupProps, 'onClose' | 'title'> {
  /** Draws a sheet from the bottom instead of a popup. */
  isCompact?: boolean;
  /** Without a reason when the popup asks. */
  onClose?(reason?: DialogFromBottomCloseReason): void;

  // Of the sheet alone:
  title?: ReactNode;
  showSwipeIndicator?: boolean;
  canClose?: boolean;
  topOffset?: number;
  fixedPosition?: boolean;
}

/** A popup where there is room for one, and a sheet from the bottom on small screens. */
export const NewPopup = ({
  isCompact = false,
  title,
  showSwipeIndicator,
  canClose,
  topOffset,
  fixedPosition: _fixedPosition,
  onClose,
  ...popupProps
}: NewPopupProps) => {
  if (!isCompact) return <Popup {...popupProps} onClose={() => onClose?.()} />;

  const { anchor, children, isVisible, closeOnClick, className } = popupProps;
  const sheetProps: DialogFromBottomProps = {
    title,
    showSwipeIndicator,
    canClose,
    topOffset,
    onClose,
    isMenu: true,
    // What no button of its own opens stays open for long, or says what went wrong in it.
    isUnderToasts: !anchor,
  };
  return (
    <DialogFromBottom {...sheetProps} isVisible={isVisible} closeOnClick={closeOnClick} className={className}>
      {children}
    </DialogFromBottom>
  );
};
