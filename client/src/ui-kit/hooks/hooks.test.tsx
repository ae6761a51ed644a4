// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useClickOutside } from './useClickOutside.ts';
import { useDelayedLoader } from './useDelayedLoader.ts';
import { useTimer } from './useTimer.ts';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Timers that set state have to fire inside `act`, or the new answer may not be rendered when it
 * is read.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
/**
 * The event must bubble, because `useClickOutside` listens on the document.
 */
const press = (selector: string) =>
  document.querySelector(selector)!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));

/** Runs a hook in a component; `latest` is its last answer. */
function run<Answer>(hook: () => Answer) {
  const shown = { latest: undefined as Answer, unmount: () => act(() => root.unmount()) };
  const Component = () => {
    // Replaced at each render, so tests read `latest` anew every time; a copy taken earlier would
    // keep the old answer.
    shown.latest = hook();
    return null;
  };
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Component />));
  return shown;
}

test('a timer started twice runs once, and ends with its component', () => {
  const tick = vi.fn();
  const timer = run(() => useTimer(tick, 100));
  timer.latest[0]();
  timer.latest[0]();
  // Two ticks fit into 200 ms at an interval of 100; a second interval left running would make
  // four.
  vi.advanceTimersByTime(200);
  expect(tick).toHaveBeenCalledTimes(2);
  timer.unmount();
  expect(vi.getTimerCount()).toBe(0);
});

test('a loader shows for long waits only', () => {
  const loader = run(() => useDelayedLoader(200, false));
  const state = () => [loader.latest.isDelayActive, loader.latest.isLoaderVisible];

  act(() => loader.latest.resetLoader());
  // One millisecond short of the delay the loader is still hidden. Cancelling must also stop the
  // timer, or the long wait that follows would show it.
  wait(199);
  expect(state()).toEqual([true, false]);
  act(() => loader.latest.cancelLoader());
  wait(1000);
  expect(state()).toEqual([false, false]);

  act(() => loader.latest.resetLoader());
  // The delay starts from zero again after a cancel, and the loader shows at exactly 200 ms.
  wait(200);
  expect(state()).toEqual([false, true]);
});

test('a press outside calls back, one inside, in a popup or in a toast does not', () => {
  // The inner elements check that a press counts as inside at any depth. The toast is pressed
  // directly, which works because `closest` starts with the element itself.
  document.body.innerHTML =
    '<p id="dialog"><b></b></p><p class="popup"><b></b></p><p class="Toastify__toast"></p><p id="page"></p>';
  const onOutside = vi.fn();
  // Made once, outside the hook, since the effect subscribes anew whenever it gets a different ref
  // object.
  const dialog = { current: document.querySelector('#dialog') };
  run(() => useClickOutside(dialog, onOutside));

  press('#dialog b');
  press('.popup b');
  press('.Toastify__toast');
  expect(onOutside).not.toHaveBeenCalled();
  press('#page');
  expect(onOutside).toHaveBeenCalledOnce();
});
