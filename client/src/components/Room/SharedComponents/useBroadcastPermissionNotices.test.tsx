// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';
import { hasToast } from '#ui-kit/toasts.tsx';
import { useBroadcastPermissionNotices } from './useBroadcastPermissionNotices.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// Tells React that act is in use; without this flag it warns about updates wrapped in act.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('what a moderator has changed since is not told any more, however long it waited', async () => {
  // Observable, since the hook's reactions must notice the changes below. Screen sharing is left
  // out and so counts as forbidden on arrival, but told doesn't ask about it.
  const myPeer = observable({ hasCameraPermission: false, hasMicrophonePermission: false });
  const Room = () => {
    useBroadcastPermissionNotices();
    return <CommonSnackbar />;
  };
  // The hook remembers the last room in a module variable, so another test in this file would need
  // another id to get the notices on arrival.
  const stores = { roomStore: { id: 'R', parentRoomId: null, myPeer }, uiStore: {} };
  await act(async () =>
    createRoot(document.body).render(
      <StoresContext value={stores as never}>
        <Room />
      </StoresContext>,
    ),
  );
  // The hook uses the names of the notices as toast ids, which is why they can be looked up here.
  const told = () => ['Video', 'Audio'].filter((kind) => hasToast(`forbiddenBroadcast${kind}`));
  expect(told()).toEqual(['Video', 'Audio']);
  await act(async () => runInAction(() => (myPeer.hasMicrophonePermission = true)));
  expect(told()).toEqual(['Video']);
  await act(async () => runInAction(() => (myPeer.hasCameraPermission = true)));
  expect(hasToast('allowedBroadcastVideo')).toBe(true);
  // Taking the permission back must remove the notice that allowed the camera as well as bring the
  // warning again.
  await act(async () => runInAction(() => (myPeer.hasCameraPermission = false)));
  expect([told(), hasToast('allowedBroadcastVideo')]).toEqual([['Video'], false]);
});
