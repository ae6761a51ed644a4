/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { fakeDevices, launchBrowser } from '../support/launchBrowser.ts';
import { check as base, expect, join, tileOf, waitForCall } from '../support/visitor.ts';

const inBrowserWith = (policy: string) =>
  base.extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
    const browser = await launchBrowser([...fakeDevices, `--autoplay-policy=${policy}`]);
    onCleanup(() => browser.close());
    return browser;
  });

/** A browser as people have it: no sound before a click. */
const check = inBrowserWith('document-user-activation-required');
/** A browser inside another application: each sound needs a press of its own. */
const checkInside = inBrowserWith('user-gesture-required');

check('who starts a conference hears every voice that was held back', async ({ enter, service, visit }) => {
  for (const name of ['Anna', 'Boris']) await enter(name, { hasDevices: true });
  const clara = await visit({ prepare: (page) => page.addInitScript(() => localStorage.setItem('debug', '*')) });
  await join(clara, 'Clara');
  await waitForCall(clara);
  const arrived = () => clara.log.filter((line) => line.includes('Peer: track-start event')).length;
  await expect.poll(arrived).toBe(4);

  // Who was here before comes in without a click.
  await service.control('flags', { autoJoinWithoutJoinForm: true });
  clara.log.length = 0;
  await clara.reload();
  // Whatever a check runs inside the page counts as a click there: only the console is read until both have arrived.
  await expect.poll(arrived, { timeout: 60_000 }).toBe(4);
  await setTimeout(300);
  const playing = () =>
    clara.evaluate(() =>
      [...document.querySelectorAll('audio')]
        .filter(({ srcObject }) => srcObject)
        .map(({ paused }) => !paused)
        .join(),
    );
  expect(await playing()).toBe('false,false');
  await clara.getByRole('button', { name: 'Start conference' }).click();
  await expect.poll(playing).toBe('true,true');
  await clara.getByRole('button', { name: 'Turn on the sound' }).waitFor({ state: 'detached' });
});

/** Runs in the page. An iPhone that saves power plays nothing but what a touch starts, silent pictures included. */
function savePower() {
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    const isTouched = ['touchend', 'click'].includes(globalThis.event?.type ?? '');
    return isTouched ? play.call(this) : Promise.reject(new DOMException('Not by a touch', 'NotAllowedError'));
  };
  Object.defineProperty(HTMLMediaElement.prototype, 'autoplay', { set() {} });
  const { setAttribute } = Element.prototype;
  HTMLMediaElement.prototype.setAttribute = function (name, value) {
    if (name !== 'autoplay') setAttribute.call(this, name, value);
  };
}

check('the touch that turns on the sound on a phone starts the pictures too', async ({ enter }) => {
  const boris = await enter('Boris', { isPhone: true, prepare: (page) => page.addInitScript(savePower) });
  await enter('Anna', { hasDevices: true });
  const play = boris.getByRole('button', { name: 'Turn on the sound' });
  const spinner = tileOf(boris, 'Anna').locator('[data-qa=video-loader]');
  await play.waitFor();
  await spinner.waitFor();
  await play.tap();
  await spinner.waitFor({ state: 'detached' });
});

checkInside('who joins inside another application hears later voices without a press', async ({ enter, visit }) => {
  const prepare = (page: Page) => page.addInitScript(() => localStorage.setItem('debug', '*'));
  const boris = await visit({ device: 'phone', prepare });
  await join(boris, 'Boris');
  await waitForCall(boris);
  // A press, and whatever a check runs inside the page, counts for five seconds.
  await setTimeout(5000);
  await enter('Anna', { hasDevices: true });
  await expect.poll(() => boris.log.filter((line) => line.includes('Peer: track-start event')).length).toBe(2);
  await setTimeout(300);
  const voices = boris.locator('.peer-view-audio');
  expect(await voices.evaluateAll((all) => all.map((voice) => (voice as HTMLAudioElement).paused))).toEqual([false]);
  expect(await boris.getByRole('button', { name: 'Turn on the sound' }).count()).toBe(0);
});
