// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useKeyboardClosedBySwipe } from './useKeyboardClosedBySwipe.ts';

// React expects this global to be true wherever act() is used, and warns otherwise.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const Call = () => {
  useKeyboardClosedBySwipe();
  return (
    <>
      <div id="tiles" />
      <textarea defaultValue="See you" />
      <button type="button">Send</button>
    </>
  );
};

// The columns are the focused element, the touched one, how many characters are marked, and
// whether focus stays. Only the first row blurs: a text field has focus, the touch is outside it
// and nothing is marked.
test.each([
  ['over the tiles', 'textarea', '#tiles', 0, false],
  ['in the field, which scrolls or marks its words', 'textarea', 'textarea', 0, true],
  ['beside the field at the end of what is marked', 'textarea', '#tiles', 3, true],
  ['over the tiles with a button pressed last', 'button', '#tiles', 0, true],
])('a swipe %s', (_, focused, touched, marked, isKept) => {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  act(() => root.render(<Call />));
  const find = (selector: string) => container.querySelector<HTMLElement>(selector)!;
  // With 3 the word "See" is marked, so the selection runs from 0 to 3 and the hook leaves the
  // focus alone; with 0 there is only a caret.
  (find('textarea') as HTMLTextAreaElement).setSelectionRange(0, marked);
  find(focused).focus();
  find(touched).dispatchEvent(new Event('touchmove', { bubbles: true }));
  expect(document.activeElement === find(focused)).toBe(isKept);
  act(() => root.unmount());
});
