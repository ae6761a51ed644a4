// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { FeatureStore } from './FeatureStore.ts';

beforeEach(() => {
  // A store reads both flags while it is built, so storage has to be empty before the page opens.
  localStorage.clear();
  openPage('');
});

function openPage(query: string) {
  // The address changes without a reload; each new store stands for another visit, and local
  // storage carries the state between them.
  history.replaceState(null, '', `/${query}`);
  return new FeatureStore();
}

function pressF() {
  for (const type of ['keydown', 'keyup']) dispatchEvent(new KeyboardEvent(type, { code: 'KeyF', key: 'f' }));
}

test('the address activates the panel, and F hides it during a call only', () => {
  expect(openPage('').isFeaturesToggleActivated).toBe(false);
  const store = openPage('?FT=1');
  expect(store.isFeaturesToggleActivated).toBe(true);

  // The hotkey is registered for a joined room, so this press changes nothing. Stores opened with
  // an empty address registered none, which leaves one toggle per press.
  pressF();
  expect(store.isFeatureToggleHidden).toBe(false);
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);
  pressF();
  expect(store.isFeatureToggleHidden).toBe(true);
});

test('switched off, the features stay off on later visits', () => {
  openPage('?ft=1').setIsFeaturesToggleActivated(true);
  expect(openPage('').isFeaturesToggleActivated).toBe(true);
  openPage('?ft=0').setIsFeaturesToggleActivated(false);
  const store = openPage('');
  expect([store.isFeaturesToggleActivated, store.isFeatureToggleHidden]).toEqual([false, true]);
});

test('a switch keeps its state when its screen opens again, also on the next visit', () => {
  const store = openPage('');
  // An id that has not been added is skipped and nothing is stored, so Video starts off.
  store.toggleFeatureStatus('video');
  store.addFeature('Video', 'video');
  expect(store.isFeatureOn('video')).toBe(false);
  store.toggleFeatureStatus('video');
  // Adding it again sets the switch to off and then reads storage, where the toggle has just
  // written 1.
  store.addFeature('Video', 'video');
  expect(store.isFeatureOn('video')).toBe(true);

  const next = openPage('');
  next.addFeature('Video', 'video');
  expect([next.featureList, next.isFeatureOn('video')]).toEqual([['video'], true]);
});
