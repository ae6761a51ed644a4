// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { SIGNED_UP_STORAGE_KEY } from '#shared/constants.ts';
import { AppRoute } from '#shared/routes.ts';
import { setSessionStorageItem } from '#shared/storage.ts';
import { RoutePattern } from '../../App/Routes/RoutePattern.ts';
import { AfterRegistrationOnboarding } from './AfterRegistrationOnboarding.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React warns about updates inside `act` unless this global is set.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('the tour waits until the rooms are there to be seen', () => {
  vi.useFakeTimers();
  // Without this item the component takes nobody for a newcomer, and the last expectation would
  // fail.
  setSessionStorageItem(SIGNED_UP_STORAGE_KEY, '1');
  document.body.innerHTML = '<div id="root"></div>';
  // This element stays outside the document, so the query below finds only a dialog that is drawn
  // elsewhere, through a portal.
  const root = createRoot(document.createElement('div'));
  // Renders into the same root at each call, with new store objects, so the component keeps its
  // state between calls and draws again.
  const isShownOn = (route: AppRoute, isSpaceRecordsDialogOpen = false) => {
    const stores = {
      authStore: { isUser: true },
      userStore: { email: 'nina@mail.example' },
      uiStore: { isMobileDeviceOrCompactView: false, isSpaceRecordsDialogOpen },
      rootStore: { metrics: { trackOnboardingEvent: () => {} } },
    };
    act(() =>
      root.render(
        <StoresContext value={stores as never}>
          <RoutePattern value={route}>
            <AfterRegistrationOnboarding />
          </RoutePattern>
        </StoresContext>,
      ),
    );
    // The component waits 1000 ms before it shows the tour. At 1500 that timer has fired, so a
    // missing dialog means that the tour was withheld, not that it is late.
    act(() => vi.advanceTimersByTime(1500));
    return document.querySelector('dialog') !== null;
  };

  // The hidden cases come first, while nothing has started the tour yet. The last two differ just
  // in the recordings dialog, which shows that closing it is enough.
  expect(isShownOn(AppRoute.RoomRecords)).toBe(false);
  expect(isShownOn(AppRoute.Playbacks)).toBe(false);
  expect(isShownOn(AppRoute.Space, true)).toBe(false);
  expect(isShownOn(AppRoute.Space)).toBe(true);
});
