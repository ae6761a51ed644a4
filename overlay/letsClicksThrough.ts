interface Frame {
  isPinned: boolean;
  isMaximized: boolean;
  isDrawing: boolean;
}

/**
 * A frame that stays where it is lets every click through to what is shared, except on its buttons: there the pointer, if
 * it is known, needs the frame itself.
 */
export function letsClicksThrough(
  { isPinned, isMaximized, isDrawing }: Frame,
  buttons: Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>,
  pointer?: { clientX: number; clientY: number },
) {
  if (!isPinned && !isMaximized && !isDrawing) return false;
  if (!pointer) return true;
  const { clientX: x, clientY: y } = pointer;
  return x < buttons.left || x > buttons.right || y < buttons.top || y > buttons.bottom;
}
