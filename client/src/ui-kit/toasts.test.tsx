// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CommonSnackbar } from './components/Snackbar/CommonSnackbar.tsx';
import { ToastNotice } from './components/Snackbar/ToastNotice.tsx';
import { TopCenterSnackbar } from './components/Snackbar/TopCenterSnackbar.tsx';
import {
  dismissToast,
  hasToast,
  showErrorToast,
  showInfoToast,
  showLoadingNotice,
  showTopCenterError,
} from './toasts.tsx';

// React expects this flag wherever updates are wrapped in act, and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let root: Root;
// The list of toasts belongs to the module and outlives a test. Fresh containers are mounted
// before each one and unmounted after it, which also empties that list.
beforeEach(() => {
  vi.useFakeTimers();
  root = createRoot(document.body.appendChild(document.createElement('div')));
  act(() =>
    root.render(
      <>
        <CommonSnackbar />
        <TopCenterSnackbar />
      </>,
    ),
  );
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
});

const shownIn = (container: string) => [...document.querySelectorAll<HTMLElement>(`#${container} .Toastify__toast`)];
const textsIn = (container: string) => shownIn(container).map((shown) => shown.textContent);
/** Lets the toast that was closed fade away. */
const fade = () => {
  // The package removes a closed toast when its animation ends. No stylesheet animation runs here,
  // so the event is sent by hand, to the first toast in the container.
  act(() => void shownIn('common')[0]!.dispatchEvent(new Event('animationend')));
  act(() => void vi.advanceTimersByTime(1000));
};

test('each container shows its own toasts, one at a time', () => {
  // "Again" has the id of a toast that is already shown and is ignored, while "Second" waits
  // behind "First". The "!" in the expected text comes from the button.
  act(() => {
    showInfoToast('First', { toastId: 'once', withWidth: { width: 280 }, buttonProps: { text: '!' } });
    showInfoToast('Again', { toastId: 'once' });
    showInfoToast('Second');
    showTopCenterError('Error');
  });
  expect(textsIn('common')).toEqual(['First!']);
  expect(shownIn('common')[0]!.style.width).toBe('280px');
  expect(textsIn('topCenter')).toEqual(['Error']);
  // Screen readers would read each alert once more for a live list around it.
  expect(document.querySelector('[aria-live]')).toBeNull();
  expect(document.querySelector('.Toastify__close-button')).toBeNull();
});

test('a toast that waits can be withdrawn, is there once, and keeps its place', () => {
  const onClose = vi.fn();
  act(() => {
    showErrorToast('Failed', { autoClose: false });
    showInfoToast('Withdrawn', { toastId: 'withdrawn', onClose });
    showInfoToast('Second', { toastId: 'second' });
    showInfoToast('Second again', { toastId: 'second' });
    showInfoToast('Third');
    // "Withdrawn" still waits, so its onClose is called directly, the container's queue is
    // cleared, and the others that wait are queued again in their old order. The unknown id is
    // skipped.
    dismissToast('withdrawn', 'unknown');
  });
  expect(onClose).toHaveBeenCalledTimes(1);
  expect([hasToast('withdrawn'), hasToast('second')]).toEqual([false, true]);

  // autoClose is off for "Failed", but it still closes on a click and makes room for the next in
  // the queue.
  act(() => shownIn('common')[0]!.click());
  fade();
  expect(textsIn('common')).toEqual(['Second']);

  // The same toast may come again while its last showing fades away.
  act(() => {
    // Dismissing frees the id at once, though the old toast is still on the screen. The new
    // showing gets an id of its own in the package and queues behind "Third".
    dismissToast('second');
    showInfoToast('Second anew', { toastId: 'second' });
  });
  fade();
  expect(textsIn('common')).toEqual(['Third']);
  act(() => shownIn('common')[0]!.click());
  fade();
  expect(textsIn('common')).toEqual(['Second anew']);
});

test('whoever has no pointer closes the toast that has the focus', () => {
  act(() => {
    showErrorToast('Failed', { autoClose: false });
    // Without closeOnClick the toast lacks the class that the key handler looks for, so the second
    // Enter leaves it open.
    showInfoToast('Answer me', { autoClose: false, closeOnClick: false });
  });
  const press = (key: string) =>
    act(() => void shownIn('common')[0]!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true })));
  press('Enter');
  fade();
  expect(textsIn('common')).toEqual(['Answer me']);
  press('Enter');
  fade();
  expect(textsIn('common')).toEqual(['Answer me']);
});

test('a loading notice turns', () => {
  // Replaces both snackbars with the container for notices, since showLoadingNotice names no
  // container id.
  act(() => root.render(<ToastNotice />));
  act(() => void showLoadingNotice('Soon'));
  expect(document.querySelector('.Toastify__toast-icon svg')).not.toBeNull();
});

test('toasts are gone with their container', () => {
  act(() => void showInfoToast('Old', { toastId: 'old' }));
  // Drawing without CommonSnackbar unmounts it, and its cleanup deletes the toasts it held.
  act(() => root.render(<TopCenterSnackbar />));
  expect(hasToast('old')).toBe(false);
  // With no container of that id left, the package drops the toast and show() doesn't record it,
  // so the id stays free.
  act(() => void showInfoToast('Nowhere', { toastId: 'old' }));
  expect(hasToast('old')).toBe(false);
});
