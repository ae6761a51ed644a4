// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { IconButton } from './IconButton.tsx';

// React expects this flag wherever `act` is used and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// Replacing the body drops the hosts of earlier tests, which are never unmounted.
beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="root"></div>';
});
afterEach(() => vi.useRealTimers());

/**
 * Searches the whole document, as the tooltip need not lie inside the host.
 */
const tooltip = () => document.querySelector('[role=tooltip]');

/**
 * Rendering inside `act` flushes effects, so callers can query the result at once.
 */
function show(element: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'));
  const root = createRoot(host);
  act(() => root.render(element));
  return host;
}

// A count of 0 must leave no badge, hence the empty text, and `loading` must not disable the
// button.
test('tours, statistics and screen readers find the button', () => {
  const host = show(<IconButton id="x" data-stats="mic_click" tooltip="Microphone" counterValue={0} loading />);
  const button = host.querySelector('button')!;
  expect(button.id).toBe('x-icon-button');
  expect(button.dataset).toMatchObject({ stats: 'mic_click', testid: 'x' });
  expect(button.getAttribute('aria-label')).toBe('Microphone');
  expect(button.disabled).toBe(false);
  expect(button.textContent).toBe('');
  expect(host.firstElementChild!.id).toBe('x-button-tooltip');
});

// The description exists only beside an `aria-label`. In the last row the visible text names the
// button, so the badge is read as content and the attribute stays null.
test.each([
  ['that hides it', { 'aria-label': 'chat', tooltip: 'Open chat' }, '3'],
  ['of its tooltip', { tooltip: 'Open chat' }, '3'],
  ['with which it is read', { text: 'Requests' }, null],
])('the number is read beside a name %s', (_, props, description) => {
  const button = show(<IconButton {...props} counterValue={3} />).querySelector('button')!;
  expect(button.getAttribute('aria-description')).toBe(description);
});

test('drawn as a link it keeps the address and has no type', () => {
  const link = show(<IconButton as="a" href="/plans" text="Plans" />).querySelector('a')!;
  expect([link.getAttribute('href'), link.hasAttribute('type')]).toEqual(['/plans', false]);
});

// The last column says whether the tooltip is expected once the delay is over.
test.each([
  ['a computer shows the tooltip after half a second of rest', false, {}, true],
  ['a phone does not', true, {}, false],
  ['a phone does when asked to', true, { showOnMobile: true }, true],
])('%s', (_, isPhone, tooltipProps, isShown) => {
  vi.spyOn(deviceDetector, 'isMobileDevice', 'get').mockReturnValue(isPhone);
  const host = show(<IconButton icon="i" tooltip="Chat" tooltipProps={tooltipProps} />);
  // The event does not bubble, so it goes straight to the outermost rendered element.
  const pointer = (type: string) => act(() => host.firstElementChild!.dispatchEvent(new MouseEvent(type)));

  pointer('mouseenter');
  // 499 ms and then 1 more pin the delay to exactly 500.
  act(() => vi.advanceTimersByTime(499));
  expect(tooltip()).toBeNull();
  act(() => vi.advanceTimersByTime(1));
  expect(tooltip()?.textContent).toBe(isShown ? 'Chat' : undefined);

  pointer('mouseleave');
  // Advancing by 0 runs only timers that are already due, so closing may be deferred but not
  // delayed.
  act(() => vi.advanceTimersByTime(0));
  expect(tooltip()).toBeNull();
});
