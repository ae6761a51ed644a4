// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { PlanId } from '#shared/accounts.ts';
import { PlansList } from './PlansList.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React's act warns unless this flag is set on the global object first.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test.each([
  ['not before the own plan is known', 'loading', null, 0],
  ['at once when a plan is known', 'loading', { alias: PlanId.vortaxel_free }, 1],
  ['also when the own plan could not be had', 'loaded', null, 1],
])('plans can be bought %s', (_, state, currentPlan, expected) => {
  const stores = { rootStore: { carrotQuest: {} }, paymentStore: { currentPlan } };
  // One plan is listed, so the expected number counts the buttons of its card. With state
  // 'loading' and no own plan the loader takes the card's place, which gives 0.
  const plans = { state, currentPlan, plansInfo: [{ alias: PlanId.vortaxel_free, planId: 'free', price: 0 }] };
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <StoresContext value={stores as never}>
        <PlansList plans={plans as never} />
      </StoresContext>,
    ),
  );
  // Disabled buttons are left out, so a card that is drawn but blocked would count as 0 too.
  expect(page.querySelectorAll('button:not([disabled])')).toHaveLength(expected);
  act(() => root.unmount());
});
