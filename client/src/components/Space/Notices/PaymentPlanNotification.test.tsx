// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { PlanId } from '#shared/accounts.ts';
import { PaymentPlanNotification } from './PaymentPlanNotification.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// Just the Date is frozen, at noon on 1 March 2026, since months count from zero. Timers stay
// real, so React's own scheduling is not held up.
vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 1, 12) });

/**
 * The name differs on purpose from the expected text: the third case shows that the notice does
 * not print this field.
 */
const enterprise = { alias: PlanId.vortaxel_enterprise, name: 'Enterprise' };

// An empty expectation means that nothing at all is drawn.
test.each([
  ['nothing while the plan is on its way', { currentPlan: null, isCurrentPlanFetching: true }, ''],
  ['the end of a plan that could not be had', { currentPlan: null }, 'will expire today'],
  ['the end of a plan by its usual name', { currentPlan: enterprise }, '«Business» Plan will expire today'],
  ['nothing to subscribers', { currentPlan: { ...enterprise, isRecurrent: true } }, ''],
])('on the last day the space tells %s', (_, paymentStore, expected) => {
  // Ends at 18:00 on the frozen day, six hours ahead. It is not yet past and both dates start on
  // the same day, so the days left come to 0 and the notice for today is chosen.
  const space = { isSubscriptionActive: true, subscriptionEndsAt: new Date(2026, 2, 1, 18).toISOString() };
  // With an empty uiStore the layout is neither landscape nor compact, so the notice is not hidden
  // and uses its full texts.
  const stores = { authStore: { isUser: true }, spaceStore: { space }, paymentStore, uiStore: {}, rootStore: {} };
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <StoresContext value={stores as never}>
        <MemoryRouter>
          <PaymentPlanNotification />
        </MemoryRouter>
      </StoresContext>,
    ),
  );
  // Every string contains the empty one, so toContain would pass whatever was drawn; emptiness
  // needs the exact check below.
  if (expected) expect(page.textContent).toContain(expected);
  else expect(page.textContent).toBe('');
  act(() => root.unmount());
});
