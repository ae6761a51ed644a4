// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { useEditedName } from './useEditedName.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React expects this flag wherever act is used and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('the name follows the profile until somebody types', async () => {
  const participantStore = observable({ name: 'Guest' });
  // Field assigns it on every render, so after each act it holds the newest name and functions.
  // The mark tells TypeScript that it is set before the first read.
  let edited!: ReturnType<typeof useEditedName>;
  const Field = () => {
    edited = useEditedName();
    return null;
  };
  const root = createRoot(document.createElement('div'));
  act(() =>
    root.render(
      <StoresContext value={{ participantStore } as never}>
        <Field />
      </StoresContext>,
    ),
  );
  // The action changes the store, and act waits until the resulting render is done, so that the
  // expectations see it.
  const hear = (name: string) => act(() => runInAction(() => (participantStore.name = name)));
  hear('Ann Smit');
  expect(edited.userName).toBe('Ann Smit');
  act(() => edited.change('Ann Smith'));
  // The edit above has set isChanged, so this name from the store must not replace the typed one.
  hear('Ann');
  expect(edited.userName).toBe('Ann Smith');
  act(() => root.unmount());
});
