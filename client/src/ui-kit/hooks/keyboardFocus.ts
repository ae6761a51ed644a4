import { type KeyboardEvent, type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';

/**
 * For people who come by keyboard: a popup that their button opened gets the focus, and gives it back when it closes.
 * Answers what is to hear the popup's keys: Tab at either end closes it.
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

  return ({ key, shiftKey, target }: KeyboardEvent) => {
    // Keys of a popup that a row of this one opened arrive here too.
    if (!popup.current?.contains(target as Node) || !isMenuButton(anchor?.current)) return;
    if (key === 'Tab' && target === controlsIn(popup.current).at(shiftKey ? 0 : -1)) close?.();
  };
}

/**
 * A dialog that somebody opened by keyboard gets the focus, and whoever closes one by keyboard is back where it was
 * opened. Answers the dialog's element and what is to be its `ref`.
 */
export function useFocusInDialog<Panel extends HTMLElement>() {
  const dialog = useRef<Panel>(null);
  // A field of the dialog may have the focus before the dialog is known.
  const [focusedBefore] = useState(() => document.activeElement);
  const setDialog = useCallback(
    (panel: Panel) => {
      dialog.current = panel;
      const isInside = panel.contains(document.activeElement);
      const opener = (isInside ? focusedBefore : document.activeElement)?.closest<HTMLElement>('button, a');
      if (opener?.matches(':focus-visible') && !panel.contains(opener)) panel.focus({ preventScroll: true });
      return () => {
        dialog.current = null;
        const focused = document.activeElement;
        if (panel.contains(focused) && focused?.matches(':focus-visible')) opener?.focus({ preventScroll: true });
      };
    },
    [focusedBefore],
  );
  return [dialog, setDialog] as const;
}

/** Browsers take the focus from a button that is disabled, if only for a moment. It comes back, unless it has moved on. */
export function useFocusAfterPause(isDisabled: boolean) {
  const paused = useRef<HTMLElement | null>(null);
  // Many take it at once, before an effect could see it.
  const { activeElement } = document;
  const focused = activeElement?.matches(':focus-visible') ? (activeElement as HTMLElement) : null;
  useLayoutEffect(() => {
    if (isDisabled) {
      if (focused?.matches(':disabled')) paused.current = focused;
      return;
    }
    if (document.activeElement === document.body) paused.current?.focus({ preventScroll: true });
    paused.current = null;
  }, [isDisabled, focused]);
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
