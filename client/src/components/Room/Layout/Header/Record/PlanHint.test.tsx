// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { PlanHint } from './PlanHint.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React expects this flag where act is used, and warns about updates without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('everybody reads why nothing can be recorded, and the owner of the space gets to its plans', () => {
  // It has to be observable: the change further down reaches the component through its observer
  // wrapper, with no second render call.
  const spaceStore = observable({ isSpaceOwner: false });
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <StoresContext value={{ spaceStore } as never}>
        <MemoryRouter>
          <PlanHint text="records.disabledRecordingHint" stats="" />
        </MemoryRouter>
      </StoresContext>,
    ),
  );
  // The exact match also proves that somebody who is not the owner gets no button, as its label
  // would be part of the text.
  expect(page.textContent).toBe('Recording is not available for Free plan');
  // The space may load after the join.
  act(() => runInAction(() => (spaceStore.isSpaceOwner = true)));
  // The button appears in the component that is already mounted, so ownership must be read during
  // render and not once at the start.
  expect(page.querySelector('button')?.textContent).toBe('Buy plan and get recording ability');
  act(() => root.unmount());
});
