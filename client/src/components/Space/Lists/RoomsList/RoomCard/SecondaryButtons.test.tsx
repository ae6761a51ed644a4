// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { AccessLinksButton } from './SecondaryButtons.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React expects this flag wherever act is used, and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// Each row holds the end of the test's name, the payment store and the expected button; null
// stands for no button at all.
test.each([
  ['keep their place while the plan is on its way', { isCurrentPlanComing: true }, { disabled: true }],
  ['can be opened with a plan', { isAccessLinksAvailable: true }, { disabled: false }],
  [
    'stay so while it is asked for anew',
    { isAccessLinksAvailable: true, isCurrentPlanComing: true },
    { disabled: false },
  ],
  ['are missing without one', {}, null],
])("a room's invites %s", (_, paymentStore, expected) => {
  // Holds just what the button reads. Flags left out of a row are undefined and count as false, so
  // the empty store of the last row means neither a plan nor a request for one.
  const stores = { participantStore: { canModerateSpace: true }, paymentStore };
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <StoresContext value={stores as never}>
        <AccessLinksButton onClick={() => undefined} />
      </StoresContext>,
    ),
  );
  // querySelector gives null when nothing is drawn, and null passes through the && below, so one
  // assertion serves both outcomes.
  const button = page.querySelector('button');
  expect(button && { disabled: button.disabled }).toEqual(expected);
  act(() => root.unmount());
});
