// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { RecordBroadcast } from '#modules/Record/RecordBroadcast.ts';
import { RecordState } from '#modules/Record/RecordState.ts';
import { RecordStore } from '#modules/Record/RecordStore.ts';
import { RoomEvent } from '#modules/Realtime/roomEvents.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { ToastNotice } from '#ui-kit/components/Snackbar/ToastNotice.tsx';
import { useRecordingToasts } from './useRecordingToasts.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * The hook only issues toasts; ToastNotice is what puts them on the page, where the tests read
 * them.
 */
const Screen = () => {
  useRecordingToasts();
  return <ToastNotice />;
};

/**
 * Mounts the hook over a real RecordStore and RecordBroadcast. The room is a plain observable, so
 * a test can end the call by changing isInCall.
 */
function openCall({ canModerateRoom = true } = {}) {
  const recordStore = new RecordStore({} as never);
  const recordBroadcast = new RecordBroadcast({} as never, recordStore, {} as never);
  const roomStore = observable({ isInCall: true, isRoomJoined: true, recordBroadcast });
  const page = document.createElement('div');
  document.body.replaceChildren(page);
  const stores = { recordStore, roomStore, participantStore: { canModerateRoom, canUseRecordBroadcasting: true } };
  const root = createRoot(page);
  // A notice that is still fading must find no page that has gone.
  onTestFinished(() => act(() => root.unmount()));
  act(() =>
    root.render(
      <StoresContext value={stores as never}>
        <Screen />
      </StoresContext>,
    ),
  );
  // The callback is async so that act also waits for reactions that settle in microtasks.
  const become = (status: RecordState) => act(async () => recordStore.cloudRoomRecorder.setStatus(status));
  // A broadcast's state arrives over the event bus, whereas the recorder's status is set directly.
  const stream = (recordState: RecordState) => act(async () => eventBus.post(RoomEvent.RoomStreaming, { recordState }));
  /** Lets the notices go that do so by themselves. */
  const waitForEnds = () =>
    act(async () => {
      // A toast with a time limit closes when its progress bar's animation ends. No animation runs
      // here, so the event is sent by hand; toasts with autoClose false stay.
      for (const bar of page.querySelectorAll('.Toastify__progress-bar')) {
        bar.dispatchEvent(new Event('animationend', { bubbles: true }));
      }
    });
  // Leaves out notices that are already on their way out but still in the page.
  const notices = () => [...page.querySelectorAll('[data-in=true]')].map(({ textContent }) => textContent);
  return { notices, become, stream, waitForEnds, roomStore };
}

/** Records a call until that breaks off. */
async function breakOff(person?: Parameters<typeof openCall>[0]) {
  const call = openCall(person);
  await call.become(RecordState.Recording);
  await call.become(RecordState.Aborted);
  await call.waitForEnds();
  // The return to Idle must not take the error away, which is what the tests after this rely on.
  await call.become(RecordState.Idle);
  return call;
}

test('a recording that broke off is told of until the next one begins', async () => {
  const { notices, become } = await breakOff();
  expect(notices()).toEqual(['Error room recording']);
  // A new recording already clears the old error in its first state, before anything is recorded.
  await become(RecordState.New);
  expect(notices()).toEqual([]);
  // That one breaks off too.
  await become(RecordState.Failed);
  expect(notices()).toEqual(['Error room recording']);
});

test('a recording that broke off is told of until the call ends', async () => {
  const { notices, roomStore } = await breakOff();
  expect(notices()).toHaveLength(1);
  // Only the end of the call changes here; the recorder stays Idle.
  await act(async () => runInAction(() => (roomStore.isInCall = false)));
  expect(notices()).toEqual([]);
});

test('guests are not told that a recording broke off', async () => {
  const { notices } = await breakOff({ canModerateRoom: false });
  expect(notices()).toEqual([]);
});

test('a broadcast that broke off is told of until the next one begins, one that was ended for a moment', async () => {
  const { notices, stream, waitForEnds } = openCall();
  // Both ends show the same text at first. Only after the timed notices have gone can the lasting
  // one be told from the short one.
  for (const [end, left] of [
    [RecordState.Stopped, []],
    [RecordState.Failed, ['Broadcast has stopped']],
  ] as const) {
    await stream(RecordState.Recording);
    expect(notices()).toEqual([]);
    await stream(end);
    expect(notices()).toEqual(['Broadcast has stopped']);
    await waitForEnds();
    expect(notices()).toEqual(left);
  }
  // The loop ended with a failure whose notice still stands, so this start has to remove it, and
  // the next failure must show it again.
  await stream(RecordState.Recording);
  expect(notices()).toEqual([]);
  await stream(RecordState.Failed);
  expect(notices()).toEqual(['Broadcast has stopped']);
});
