// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { RecordState } from '#modules/Record/RecordState.ts';
import { RecordStore } from '#modules/Record/RecordStore.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { ToastNotice } from '#ui-kit/components/Snackbar/ToastNotice.tsx';
import { useRecordingToasts } from './useRecordingToasts.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const Screen = () => {
  useRecordingToasts();
  return <ToastNotice />;
};

/** Records a call until that breaks off, and lets the notices go that do so by themselves. */
async function breakOff({ canModerateRoom = true } = {}) {
  const recordStore = new RecordStore({} as never);
  const roomStore = observable({ isInCall: true, isRoomJoined: true, recordBroadcast: {} });
  const page = document.createElement('div');
  document.body.replaceChildren(page);
  const stores = { recordStore, roomStore, participantStore: { canModerateRoom } };
  const root = createRoot(page);
  act(() =>
    root.render(
      <StoresContext value={stores as never}>
        <Screen />
      </StoresContext>,
    ),
  );
  const become = (status: RecordState) => act(async () => recordStore.cloudRoomRecorder.setStatus(status));
  const waitForEnds = () =>
    act(async () => {
      for (const bar of page.querySelectorAll('.Toastify__progress-bar')) {
        bar.dispatchEvent(new Event('animationend', { bubbles: true }));
      }
    });
  await become(RecordState.Recording);
  await become(RecordState.Aborted);
  await waitForEnds();
  await become(RecordState.Idle);
  const notices = () => [...page.querySelectorAll('[data-in=true]')].map(({ textContent }) => textContent);
  return { notices, become, roomStore };
}

test('a recording that broke off is told of until the next one begins', async () => {
  const { notices, become } = await breakOff();
  expect(notices()).toEqual(['Error room recording']);
  await become(RecordState.New);
  expect(notices()).toEqual([]);
  // That one breaks off too.
  await become(RecordState.Failed);
  expect(notices()).toEqual(['Error room recording']);
});

test('a recording that broke off is told of until the call ends', async () => {
  const { notices, roomStore } = await breakOff();
  expect(notices()).toHaveLength(1);
  await act(async () => runInAction(() => (roomStore.isInCall = false)));
  expect(notices()).toEqual([]);
});

test('guests are not told that a recording broke off', async () => {
  const { notices } = await breakOff({ canModerateRoom: false });
  expect(notices()).toEqual([]);
});
