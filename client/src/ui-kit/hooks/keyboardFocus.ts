import { type KeyboardEvent, type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';

/**
 * For people who come by keyboard: a popup that their button opened gets the focus, and gives it back when it closes.
 * Answers what is to hear the popup's keys: Escape closes it, and so does Tab at either end.
 */
export function useFocusInPopup(
  popup: RefObject<HTMLElement | null>,
  anchor: RefObject<Element | null> | undefined,
  isVisible: boolean,
  close: (() => void) | undefined,
) {
  useLayoutEffect(() => {
    const opener = anchor?.current;
    const panel = popup.current;
    if (!panel || !(opener instanceof HTMLElement)) return;
    if (isVisible && isMenuButton(opener) && opener.matches(':focus-visible')) {
      controlsIn(panel)[0]?.focus({ preventScroll: true });
    }
    const giveBack = () => {
      if (panel.contains(document.activeElement)) opener.focus({ preventScroll: true });
    };
    // While it fades away, or when it goes at once.
    if (isVisible) return giveBack;
    giveBack();
  }, [popup, anchor, isVisible]);

  // After a click the focus is still on the button, and it is nowhere once the control that had it is disabled.
  const closeFromOutside = useEffectEvent(({ key, target }: globalThis.KeyboardEvent) => {
    const opener = anchor?.current;
    if (key === 'Escape' && isMenuButton(opener) && (target === opener || target === document.body)) close?.();
  });
  useEffect(() => {
    if (!isVisible) return;
    const closing = new AbortController();
    document.addEventListener('keydown', (event) => closeFromOutside(event), { signal: closing.signal });
    return () => closing.abort();
  }, [isVisible]);

  return ({ key, shiftKey, target }: KeyboardEvent) => {
    // Keys of a popup that a row of this one opened arrive here too.
    if (!popup.current?.contains(target as Node) || !isMenuButton(anchor?.current)) return;
    const isAtEnd = key === 'Tab' && target === controlsIn(popup.current).at(shiftKey ? 0 : -1);
    if (isAtEnd || key === 'Escape') close?.();
  };
}

/** A dialog that somebody opened by keyboard gets the focus. Answers how to give it back when the dialog closes. */
export function focusDialog(dialog: HTMLElement) {
  const before = document.activeElement;
  const isByKeyboard = before instanceof HTMLElement && before.matches('button:focus-visible, a:focus-visible');
  if (!isByKeyboard || dialog.contains(before)) return undefined;
  dialog.focus({ preventScroll: true });
  return () => {
    if (dialog.contains(document.activeElement)) before.focus({ preventScroll: true });
  };
}

/** Fields that open a list of options keep the focus to themselves. */
const isMenuButton = (element: Element | null | undefined) =>
  Boolean(element?.matches('button[aria-expanded="true"]:not([role])'));

const controlsIn = (element: HTMLElement) =>
  [
    ...element.querySelectorAll<HTMLElement>(
      ':is(a[href], button, input, select, textarea, [tabindex="0"]):not(:disabled, [tabindex="-1"])',
    ),
  ].filter((control) => control.getClientRects().length > 0);
