// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { AnchoredList } from './AnchoredList.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * Keeps a function for each observer that reports with no entries, so the test itself decides when
 * a size counts as changed.
 */
const observers = new Set<() => void>();
vi.stubGlobal(
  'ResizeObserver',
  class {
    constructor(notice: (entries: []) => void) {
      observers.add(() => notice([]));
    }
    observe() {}
    unobserve() {}
    disconnect() {}
  },
);

test('who reads at the end stays there', () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  const show = (keys: string) => {
    const list = <AnchoredList keys={[...keys]} onStartReached={() => {}} renderRow={() => null} />;
    act(() => root.render(list));
    // Set after the drawing but before the timers run: 50 pixels a row, so five rows are 250 high.
    // During the first call there is no frame yet.
    if (frame) Object.defineProperty(frame, 'scrollHeight', { value: keys.length * 50, configurable: true });
    act(() => vi.advanceTimersByTime(500));
  };
  let frame: HTMLElement | undefined;
  show('abcd');
  frame = document.querySelector<HTMLElement>('#root > div')!;
  const setHeight = (value: number) => {
    Object.defineProperty(frame, 'clientHeight', { value, configurable: true });
    for (const notice of observers) notice();
  };
  setHeight(100);
  show('abcde');
  // 250 of content less 100 of view: the list has followed the new row to its end.
  expect(frame.scrollTop).toBe(150);

  // Firefox shows what was hidden at its beginning again.
  const scrollTo = (top: number) => {
    frame!.scrollTop = top;
    act(() => void frame!.dispatchEvent(new Event('scroll')));
  };
  scrollTo(150);
  // A height of 0 counts as hidden, which the list remembers until it next looks at itself in
  // view.
  setHeight(0);
  setHeight(100);
  scrollTo(0);
  expect(frame.scrollTop).toBe(250);
  act(() => root.unmount());
  vi.useRealTimers();
});
