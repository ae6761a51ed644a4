// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { CommonSnackbar } from './components/Snackbar/CommonSnackbar.tsx';
import { TopCenterSnackbar } from './components/Snackbar/TopCenterSnackbar.tsx';
import { showInfoToast, showTopCenterError } from './toasts.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const texts = (container: string) =>
  [...document.querySelectorAll(`#${container} .Toastify__toast`)].map((shown) => shown.textContent);

test('each container shows its own toasts, one at a time', () => {
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  act(() =>
    root.render(
      <>
        <CommonSnackbar />
        <TopCenterSnackbar />
      </>,
    ),
  );
  act(() => {
    showInfoToast('First', { toastId: 'once', withWidth: { width: 280 }, buttonProps: { text: '!' } });
    showInfoToast('Again', { toastId: 'once' });
    showInfoToast('Second');
    showTopCenterError('Error');
  });
  expect(texts('common')).toEqual(['First!']);
  expect(document.getElementById('once')!.style.width).toBe('280px');
  expect(texts('topCenter')).toEqual(['Error']);
  expect(document.querySelector('.Toastify__close-button')).toBeNull();
  act(() => root.unmount());
});
