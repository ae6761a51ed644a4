/*
 * Checks how the main page's bridge treats repeated subscriptions, using a transport held in
 * memory. Calls on the bridge register listeners in a shared list, send() plays the host by
 * running those on a channel, and the mocks show who heard what.
 */
import { expect, test, vi } from 'vitest';
import { desktopApi } from './mainPage.ts';
import type { Listener, Transport } from './transport.ts';

/** A host that answers nothing and can send messages. */
function createTransport() {
  const listeners: [string, Listener][] = [];
  const off = (isGone: (entry: [string, Listener]) => boolean) => {
    // filter() makes a copy to walk through, so removing entries from the real list does not make
    // the loop skip any.
    for (const entry of listeners.filter(isGone)) listeners.splice(listeners.indexOf(entry), 1);
  };
  const transport: Transport = {
    pageOrigin: '',
    request: vi.fn(async () => Promise.reject(new Error('No handler'))),
    post: vi.fn(),
    on: (channel, listener) => void listeners.push([channel, listener]),
    once: (channel, listener) => {
      const first: Listener = (...values) => {
        // The listener goes before it is called, so a message sent from inside the callback cannot
        // reach it a second time.
        off(([, other]) => other === first);
        listener(...values);
      };
      listeners.push([channel, first]);
    },
    off: (channel, listener) => off(([name, other]) => name === channel && other === listener),
    offAll: (channel) => off(([name]) => name === channel),
    expose: vi.fn(),
  };
  const send = (channel: string, ...values: unknown[]) => {
    // The hearers are fixed before the first one runs. With two once listeners, the first removes
    // itself while running, and the second must still get the same message.
    const hearing = listeners.filter(([name]) => name === channel);
    for (const [, listener] of hearing) listener(...values);
  };
  return { transport, send };
}

// The last column counts calls per callback after both messages. With replace the second callback
// displaces the first, giving 0 and 2; with add both hear both; with once each hears only 'a'.
test.each([
  ['replace', 'onFullScreenChanged', 'app:toggleFullScreen', [0, 2]],
  ['add', 'timeLimitWarningPaymentRequest', 'app:timeLimitWarning:paymentRequest', [2, 2]],
  ['once', 'onDownloadComplete', 'app:downloadComplete', [1, 1]],
] as const)('%s: two callbacks and two messages', (_, operation, channel, calls) => {
  const { transport, send } = createTransport();
  const api = desktopApi(transport);
  const callbacks = [vi.fn(), vi.fn()];
  for (const callback of callbacks) api[operation](callback);
  send(channel, 'a');
  send(channel, 'b');
  expect(callbacks.map((callback) => callback.mock.calls.length)).toEqual(calls);
});

const updateCheck = () => ({
  shouldAskToUpdate: true,
  onDownloadProgress: vi.fn(),
  onError: vi.fn(),
  onUpdateNotAvailable: vi.fn(),
});

test('a check for updates hears the newest callbacks, and sends only what the host may know', async () => {
  const { transport, send } = createTransport();
  const api = desktopApi(transport);
  const [older, newer] = [updateCheck(), updateCheck()];
  api.checkForUpdates(older);
  api.checkForUpdates(newer);
  send('app:updateDownloadProgress', 12.5);
  expect(older.onDownloadProgress).not.toHaveBeenCalled();
  expect(newer.onDownloadProgress).toHaveBeenCalledWith(12.5);
  // The callbacks must not be in the payload. The mocked request rejects, and the bridge has to
  // absorb that, or Vitest would report an unhandled rejection.
  expect(transport.request).toHaveBeenLastCalledWith('app:checkForUpdates', { shouldAskToUpdate: true });
});
