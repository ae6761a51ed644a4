/*
 * Plays the widget's side of the support chat without loading its script. Each test builds a chat
 * with createChat, lets it start, and calls takeOver at the moment when the real script would
 * begin to run. From then on the calls to the widget are collected in a list, whose order is what
 * the tests look at.
 */
import { autorun, observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import * as scripts from '../Chunks/loadScript.ts';
import { CarrotQuest } from './CarrotQuest.ts';
import { logger } from './logger.ts';

vi.mock('../Chunks/loadScript.ts', () => ({ loadScriptWithRetries: vi.fn() }));
const load = vi.mocked(scripts.loadScriptWithRetries);
const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
const getPublicMeta = vi.spyOn(pelQuintApiClient.accounts, 'getPublicMeta');

beforeEach(() => {
  vi.useFakeTimers();
  // The reset also drops a rejection that an earlier test queued but did not use up.
  load.mockReset().mockResolvedValue();
  getPublicMeta.mockResolvedValue({ data: { account: 'A' } } as never);
  warn.mockClear();
});
afterEach(() => {
  chat.dispose();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // A start skips the loading when this global is there, so one left behind would change the next
  // test.
  globalThis.carrotquest = undefined;
});

let chat: CarrotQuest;
let user: { id: string; carrotQuestToken: string; userInfo: object; auth: { isTokenFetched: boolean } };
/**
 * The person is observable because the chat follows the token and the sign-in state by reactions.
 */
function createChat() {
  const userInfo = { userId: 'U', username: 'Anna', email: 'a@a.example' };
  user = observable({ id: 'U', carrotQuestToken: 'token', userInfo, auth: { isTokenFetched: true } });
  chat = new CarrotQuest(user as never, { currentPlan: { alias: 'free' } } as never);
}

/** What the widget's script does once it runs. */
function takeOver() {
  const said: unknown[][] = [];
  const hear =
    (name: string) =>
    (...values: unknown[]) =>
      void said.push([name, ...values]);
  // Calls made before the script runs wait in one flat list, each name followed by its arguments:
  // connect, [key], onReady, [callback].
  const [connect, [key], onReady, [tell]] = globalThis.carrotquestasync as [string, [string], string, [() => void]];
  expect([connect, onReady, key]).toEqual(['connect', 'onReady', expect.stringMatching(/^\d{5}-[\da-f]{26}$/)]);
  const names = ['track', 'identify', 'auth', 'open'] as const;
  // The recording widget must be in place before the callback runs, since becoming ready signs the
  // person in at once.
  globalThis.carrotquest = Object.fromEntries(names.map((name) => [name, hear(name)])) as never;
  tell();
  return said;
}

test('a click before the widget is there opens the chat once it is, for a known person', async () => {
  createChat();
  const opened = chat.openChat('S');
  // openChat has already begun a start, and both of these calls join it, so the script is loaded
  // once.
  await Promise.all([chat.init(), chat.init()]);
  expect(load).toHaveBeenCalledOnce();
  const said = takeOver();
  await opened;
  expect(said[0]).toEqual(['auth', 'U', 'token']);
  expect(said[1]).toEqual(['identify', { $name: 'Anna', $email: 'a@a.example', userId: 'U', plan: 'free' }]);
  // The account and the device are told just before the chat opens.
  expect(said.at(-2)![1]).toMatchObject({ account: 'A', clientUniqueId: expect.any(String), deviceType: 'desktop' });
  expect(said.at(-1)).toEqual(['open']);

  chat.trackPageView('/room/a?accessLink=secret');
  expect(said.at(-1)).toEqual(['track', '$page_view', { url: '/room/a' }]);
  runInAction(() => (user.auth.isTokenFetched = false));
  expect(said.at(-1)![1]).toBe('User Logout');
  runInAction(() => (user.auth.isTokenFetched = true));
  // Signing in again still tracks the event, but the widget is not given the token a second time.
  chat.trackUserSignIn();
  expect(said.filter(([name]) => name === 'auth')).toHaveLength(1);
});

test('a script that does not come is asked for again at the next start', async () => {
  createChat();
  load.mockRejectedValueOnce(new Error('offline'));
  await chat.init();
  // The global is set only after the script has loaded, so a failed start leaves nothing that
  // would make the next one skip the loading.
  expect([chat.isReady, globalThis.carrotquest]).toEqual([false, undefined]);
  await chat.init();
  takeOver();
  expect(chat.isReady).toBe(true);
});

test('the address switches the chat off', async () => {
  vi.stubGlobal('location', { search: '?disableSupport=1' });
  createChat();
  const opened = chat.openChat();
  // A disabled chat never becomes ready, so openChat gives up after its whole wait of 5000 ms.
  await vi.advanceTimersByTimeAsync(5000);
  await opened;
  expect(load).not.toHaveBeenCalled();
  expect(warn.mock.lastCall![0]).toBe('CarrotQuest: open chat timed out waiting for ready');
  // The parameter without a value does not switch the chat off.
  vi.stubGlobal('location', { search: '?disableSupport=' });
  expect(chat.isDisabled).toBe(false);
});

test('a dialog that opens at once shows as a change, though the last one was seen open too', () => {
  createChat();
  const seen: boolean[] = [];
  const stop = autorun(() => seen.push(chat.isDialogOpen));
  vi.stubGlobal('document', { querySelector: () => 'the notice' });
  // The first round goes from false to true. Stopping leaves true, the second start sets false,
  // and its first look a second later gives true again.
  for (let purchase = 0; purchase < 2; purchase += 1) {
    chat.startWatchBotDialogState();
    vi.advanceTimersByTime(1000);
    chat.stopWatchBotDialogState();
  }
  stop();
  expect(seen).toEqual([false, true, false, true]);
});
