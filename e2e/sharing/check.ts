/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import type { Page } from 'playwright-core';
import { launchBrowser } from '../support/launchBrowser.ts';
import { check as base } from '../support/visitor.ts';
import { startDisplay } from '../desktop/application.ts';

export { expect } from '../support/check.ts';

/** A browser with a real screen to share, which chooses it without asking. */
export const check = base
  .extend('display', { scope: 'file' }, async ({}, { onCleanup }) => {
    const display = await startDisplay();
    onCleanup(() => display.close());
    return display.name;
  })
  .extend('browser', { scope: 'file' }, async ({ display }, { onCleanup }) => {
    const browser = await launchBrowser(
      [
        '--use-fake-device-for-media-stream',
        '--auto-select-desktop-capture-source=Entire screen',
        '--autoplay-policy=no-user-gesture-required',
      ],
      { headless: false, env: { ...process.env, DISPLAY: display } },
    );
    onCleanup(() => browser.close());
    return browser;
  });

/** The shared picture as somebody sees it: its place on the page and whether it moves. */
export const sharedPicture = (page: Page, name: string) =>
  page.evaluate((name) => {
    const tiles = [...document.querySelectorAll(`[data-testid="peer-slot"][data-qa-username="${name}"]`)];
    const widths = tiles
      .filter((tile) => [...tile.querySelectorAll('video')].some(({ videoWidth }) => videoWidth > 0))
      .map((tile) => tile.getBoundingClientRect().width / innerWidth);
    return Math.max(0, ...widths);
  }, name);

/** What stands in the middle of the shared picture, as somebody sees it: "red", "green" or "blue". */
export const sharedColor = (page: Page, name: string) =>
  page.evaluate((name) => {
    const tiles = `[data-testid="peer-slot"][data-qa-username="${name}"] video`;
    const video = [...document.querySelectorAll<HTMLVideoElement>(tiles)].find(({ videoWidth }) => videoWidth > 0);
    if (!video) return null;
    const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')!;
    context.drawImage(video, video.videoWidth / 2, video.videoHeight / 2, 1, 1, 0, 0, 1, 1);
    const levels = context.getImageData(0, 0, 1, 1).data;
    return ['red', 'green', 'blue'].find((_, index) => levels[index]! > 100) ?? null;
  }, name);

/** Width by height of what is shared, as somebody receives it. */
export const sharedShape = (page: Page) =>
  page.evaluate(() => {
    const { width = 0, height = 1 } = room!.roomScreenVideoTracks[0]?.track.getSettings() ?? {};
    return Math.round((width / height) * 10) / 10;
  });
