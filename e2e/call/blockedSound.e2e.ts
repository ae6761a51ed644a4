/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { setTimeout } from 'node:timers/promises';
import { fakeDevices, launchBrowser } from '../support/launchBrowser.ts';
import { check as base, expect } from '../support/check.ts';
import { admit } from '../media/person.ts';

/** A browser as people have it: no sound before a click. */
const check = base.extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
  const browser = await launchBrowser([...fakeDevices, '--autoplay-policy=document-user-activation-required']);
  onCleanup(() => browser.close());
  return browser;
});

check('one click starts every voice that the browser held back', async ({ open, service }) => {
  const addressOf = (name: string, publish = '') =>
    `/bench/Peers?token=${service.hosted.media.createJoinToken(admit(name))}&name=${name}&publish=${publish}`;
  await Promise.all(['anna', 'boris'].map((name) => open(addressOf(name, 'microphone'))));

  const clara = await open('/v1/health');
  await clara.addInitScript(() => localStorage.setItem('debug', '*'));
  await clara.goto(addressOf('clara'));

  // Whatever a check runs inside the page counts as a click there: only the console is read until both have arrived.
  const arrived = () => clara.log.filter((line) => line.includes('Peer: track-start event')).length;
  await expect.poll(arrived).toBe(2);
  await setTimeout(300);
  const playing = () =>
    clara.evaluate(() => [...document.querySelectorAll('audio')].map(({ paused }) => !paused).join());
  expect(await playing()).toBe('false,false');
  await clara.getByRole('button', { name: 'Turn on the sound' }).click();
  await expect.poll(playing).toBe('true,true');
  await expect.poll(() => clara.getByRole('button', { name: 'Turn on the sound' }).count()).toBe(0);
});
