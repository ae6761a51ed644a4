import { useEffect } from 'react';

export function useKeyboardClosedBySwipe() {
  useEffect(() => {
    // A swipe on the document passes the window first.
    window.addEventListener('touchmove', leaveTextField, { capture: true });
    return () => window.removeEventListener('touchmove', leaveTextField, { capture: true });
  }, []);
}

/** A touch that began in the field marks its words or scrolls them, and one beside it may pull at what is marked. */
function leaveTextField({ target }: TouchEvent) {
  const { activeElement: focused } = document;
  const isTextField =
    focused instanceof HTMLTextAreaElement || (focused instanceof HTMLInputElement && focused.type === 'text');
  if (!isTextField || target === focused || focused.selectionStart !== focused.selectionEnd) return;
  focused.blur();
}
