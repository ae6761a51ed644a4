/*
 * Checks what becomes of pressed keys and buttons when the line between two computers drops, once
 * from the controller's side and once from the controlled one. `start` builds a session on a fake
 * subscription, and `change` plays the line going down and coming back.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { RemoteControlSession, type RemoteControlSessionParams } from './RemoteControlSession.ts';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** A session on a line that the test cuts and mends. */
function start(isController: boolean) {
  vi.spyOn(logger, 'warn').mockReturnValue(undefined);
  const listeners: Record<string, () => void> = {};
  const sent: string[] = [];
  const line = {
    state: 'subscribed',
    on: (event: string, listener: () => void) => void (listeners[event] = listener),
    publish: async ({ type }: { type: string }) => void sent.push(type),
    removeAllListeners() {},
    unsubscribe() {},
  };
  const centrifuge = { getSubscription: () => line, removeSubscription() {} };
  const session = new RemoteControlSession({
    channel: 'p2p',
    isController,
    centrifuge,
  } as unknown as RemoteControlSessionParams);
  // The state changes before the listener runs, because the controller's listener sends the missed
  // releases at once and the line must already count as subscribed.
  const change = (state: string) => {
    line.state = state;
    listeners[state]?.();
  };
  return { session, sent, change };
}

test('of what a lost line has held back only the releases are sent', () => {
  const { session, sent, change } = start(true);
  change('subscribing');
  session.postEvent({ type: 'mouseup', payload: { button: 'left' } });
  session.postEvent({ type: 'keydown', payload: { key: 'enter' } });
  session.postEvent({ type: 'keyup', payload: { key: 'shift' } });
  expect(sent).toEqual([]);
  change('subscribed');
  // Sends nothing more: the first `subscribed` emptied the list, so the two releases arrive once
  // and not twice.
  change('subscribed');
  expect(sent).toEqual(['mouseup', 'keyup']);
});

test('the controlled computer lets everything go when the line is lost and when control ends', () => {
  const closeRequest = vi.fn<() => Promise<void>>(() => Promise.resolve());
  vi.stubGlobal('desktopRemoteControlApi', { closeRequest });
  const { session, change } = start(false);
  change('subscribing');
  expect(closeRequest).toHaveBeenCalledTimes(1);
  // `dispose` releases again even though the lost line already did, hence the second request.
  session.dispose();
  expect(closeRequest).toHaveBeenCalledTimes(2);
});
