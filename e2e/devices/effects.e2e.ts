import type { Page } from 'playwright-core';
import { check as base, expect } from '../support/check.ts';

/** `come` brings somebody to the door of the room, in a browser that says nothing of being a test's. */
const check = base.extend('come', async ({ open }) => {
  return async (name: string) => {
    const page = await open('/v1/health');
    await page.addInitScript(() => {
      const userAgent = navigator.userAgent.replace('Headless', '');
      Object.defineProperty(navigator, 'userAgent', { value: userAgent });
    });
    await page.goto(`/room/demo?participantName=${name}`);
    await page.locator('#join-icon-button').waitFor();
    return page;
  };
});

const enter = async (page: Page) => {
  await page.locator('#join-icon-button').click();
  await page.locator('#grid-desktop').waitFor();
};

/** The corner and the middle of the first picture within an element: red, green and blue of each. */
const lookAt = (page: Page, place: string) =>
  page
    .locator(`${place} video`)
    .first()
    .evaluate((video: HTMLVideoElement) => {
      const context = new OffscreenCanvas(100, 100).getContext('2d')!;
      context.drawImage(video, 0, 0, 100, 100);
      return [context.getImageData(4, 4, 1, 1), context.getImageData(50, 60, 1, 1)].map(({ data }) =>
        [...data].slice(0, 3),
      );
    });

/** Encoders change colours a little. */
const isNear = (color: number[] = [], wanted: number[]) =>
  color.length === 3 && color.every((part, index) => Math.abs(part - wanted[index]!) < 30);
const orange = [0xf2, 0x62, 0x3e];

check('a chosen background is seen in the preview, and by the others once it is applied', async ({ come }) => {
  const [anna, boris] = [await come('Anna'), await come('Boris')];
  await enter(boris);

  await anna.getByTestId('camera').click();
  await anna.getByTestId('effects').click();
  const dialog = anna.locator('dialog');
  await dialog.getByText('Background', { exact: true }).click();
  await dialog.getByText('Color', { exact: true }).click();
  await dialog.getByLabel('#F2623E').click();
  await expect.poll(async () => isNear((await lookAt(anna, 'dialog'))[0], orange)).toBe(true);
  expect(isNear((await lookAt(anna, 'dialog'))[1], orange)).toBe(false);
  await dialog.getByTestId('apply-video-effects').click();
  await dialog.waitFor({ state: 'detached' });

  await enter(anna);
  await expect.poll(async () => isNear((await lookAt(boris, '#grid-desktop'))[0], orange)).toBe(true);
});
