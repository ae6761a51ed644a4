// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import i18n from '#locales/i18n.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { WarningMessage } from './WarningMessage.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React looks for this global flag and warns about each use of act in an environment that does not
// set it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * Takes just the part of the stores that the component reads, and the cast lets it pass as the
 * whole. Without an end time the call ends now, which is enough for tests that do not look at the
 * time.
 */
const show = (spaceStore: object, endTime = new Date()) => {
  const page = document.createElement('div');
  const root = createRoot(page);
  // Unmounting runs the clean-up of effects, so nothing of this component ticks on into the next
  // test.
  onTestFinished(() => act(() => root.unmount()));
  // Inside act the render and its effects are finished before the page is returned.
  act(() =>
    root.render(
      <StoresContext value={{ spaceStore } as never}>
        <WarningMessage endTime={endTime} kickOutTimeSec={2700} />
      </StoresContext>,
    ),
  );
  return page;
};

test('people who hear the screen hear once how much time is left', () => {
  // Comes before the component is shown, because the end time and the countdown must read the same
  // faked clock.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const page = show({}, new Date(Date.now() + 300_000));
  for (const shown of ['04:00', '03:00']) {
    // 300 seconds minus 60 gives 04:00, and another 60 gives 03:00, while the spoken text keeps
    // its 5 minutes.
    act(() => vi.advanceTimersByTime(60_000));
    expect(page.querySelector('[role=timer]')!.textContent).toBe(shown);
    expect(page.querySelector('[role=alert]')!.textContent).toMatch(/ 5 minutes$/);
  }
});

test.each([
  [60, 'Сессия завершится через 1 минуту'],
  [21, 'Сессия завершится через 21 секунду'],
])('with %i seconds left they hear a Russian sentence', async (seconds, sentence) => {
  // The sentence is put together on the first render, so the language must be there before it.
  await i18n.changeLanguage('ru');
  vi.useFakeTimers();
  onTestFinished(async () => {
    vi.useRealTimers();
    await i18n.changeLanguage('en');
  });
  // 60 seconds are spoken as one minute, 21 as seconds. Both need the singular ending in Russian.
  const page = show({}, new Date(Date.now() + seconds * 1000));
  expect(page.querySelector('[role=alert]')!.textContent).toBe(sentence);
});

test('the owner can buy a plan as soon as their space is there, also when the warning came before it', () => {
  const spaceStore = observable({ isSpaceOwner: false });
  const page = show(spaceStore);
  expect(page.querySelector('button')).toBeNull();
  // The store is observable, so this change alone renders the component again, and act waits for
  // that before the button is looked for.
  act(() => runInAction(() => (spaceStore.isSpaceOwner = true)));
  expect(page.querySelector('button')).not.toBeNull();
});
