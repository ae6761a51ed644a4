// @vitest-environment happy-dom
import { observable } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { DrawingAnswer, DrawingRequest } from '#bridge/types.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { RemoteDrawingStore } from '#modules/RemoteDrawing/RemoteDrawingStore.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { useRemoteDrawingToasts } from './useRemoteDrawingToasts.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React warns about updates wrapped in act unless this flag is set on the global object.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('who was answered is not asked about again while the service takes its time', () => {
  const asked: string[] = [];
  // Does nothing until the hook hands its listener to requestCallback. From then on, calling it
  // plays the part of the desktop application sending back the host's answer.
  let answer: (reply: DrawingAnswer) => void = () => {};
  vi.stubGlobal('desktopRemoteDrawingApi', {
    request: ({ name }: DrawingRequest) => asked.push(name),
    requestCallback: (listener: typeof answer) => (answer = listener),
    closeRequest: () => {},
  });
  // With deep set to false only the room's own properties are observed. The peers and their fields
  // stay plain objects.
  const room = observable(
    {
      id: 'room',
      spaceId: 'space',
      isRemoteDrawingAllowed: true,
      roomScreenAndCustomVideoTracks: [],
      roomEventBroker: {},
      myPeer: { peerId: 'host', activePublishers: [{ producerId: 'pdf' }], appDataStore: { latest: {} } },
      participantPeers: ['Anna', 'Boris', 'Clara'].map((name) => ({ peerId: name, name })),
    },
    {},
    { deep: false },
  );
  const participant = { screenTrackSharing: {}, pdfTrackSharing: { addListener: () => () => {} } };
  // Accepting and rejecting never settle, so the store is held for the whole test in the state
  // between an answer and its outcome.
  const never = () => new Promise(() => {});
  const remoteDrawing = new RemoteDrawingStore(
    { room, participant } as never,
    { accept: never, reject: never } as never,
  );
  const Screen = () => {
    useRemoteDrawingToasts();
    return null;
  };
  act(() =>
    createRoot(document.createElement('div')).render(
      <StoresContext value={{ roomStore: Object.assign(room, { remoteDrawing }) } as never}>
        <Screen />
      </StoresContext>,
    ),
  );
  const ask = (drawerId: string) =>
    eventBus.post('remoteDrawingRequested', { hostId: 'host', drawerId, demonstrationId: 'pdf' });

  ask('Anna');
  // Anna's acceptance stays pending. The hook must pass over her as already granted and put the
  // next request to the host, so Boris follows her in the list.
  answer({ isAccepted: true, hostId: 'host', drawerId: 'Anna', demoId: 'pdf' });
  ask('Boris');
  expect(asked).toEqual(['Anna', 'Boris']);
  // This refusal goes straight to the store and not through the desktop listener. It hangs as
  // well, and yet Clara's request must bring up Clara alone: a repeated Anna or Boris would
  // lengthen the list.
  void remoteDrawing.rejectDrawingRequest({ hostId: 'host', drawerId: 'Boris', demoId: 'pdf' }, 'user_reject');
  ask('Clara');
  expect(asked).toEqual(['Anna', 'Boris', 'Clara']);
});
