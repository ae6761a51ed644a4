// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { WarningMessage } from './WarningMessage.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('the owner can buy a plan as soon as their space is there, also when the warning came before it', () => {
  const spaceStore = observable({ isSpaceOwner: false });
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <StoresContext value={{ spaceStore } as never}>
        <WarningMessage endTime={new Date()} kickOutTimeSec={2700} />
      </StoresContext>,
    ),
  );
  expect(page.querySelector('button')).toBeNull();
  act(() => runInAction(() => (spaceStore.isSpaceOwner = true)));
  expect(page.querySelector('button')).not.toBeNull();
  act(() => root.unmount());
});
