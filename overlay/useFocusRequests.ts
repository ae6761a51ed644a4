import { useEffect, useState } from 'react';
import type { DrawersCanvasState } from '#modules/Sketch/DrawersCanvasState.ts';

/** The keyboard belongs to other windows; this one asks for it while a text is typed. Answers how to ask. */
export function useFocusRequests(state: DrawersCanvasState) {
  const [requestFocus] = useState(() => {
    let last: boolean | undefined;
    return (isWanted: boolean, pressed: EventTarget | null = null) => {
      // The application takes it from an open note when somebody else is let draw.
      const isLost = isTextArea(pressed) && !document.hasFocus();
      if (isWanted === last && !isLost) return;
      last = isWanted;
      globalThis.sketchLayoutApi?.setFocusable(isWanted).catch(() => {
        // The window is being closed.
      });
    };
  });

  useEffect(() => {
    const ending = new AbortController();
    const { signal } = ending;
    const onPress = ({ button, isPrimary, target }: PointerEvent) => {
      if (button === 0 && isPrimary && state.activeTool === 'text') requestFocus(true, target);
    };
    document.addEventListener('pointerdown', onPress, { signal, capture: true });
    document.addEventListener('focusin', ({ target }) => isTextArea(target) && requestFocus(true), { signal });
    // When the whole window loses the keyboard, its text stays the active element.
    document.addEventListener('focusout', () => !isTextArea(document.activeElement) && requestFocus(false), { signal });
    return () => ending.abort();
  }, [state, requestFocus]);

  return requestFocus;
}

const isTextArea = (target: EventTarget | null) => target instanceof HTMLTextAreaElement;
