import type { Page } from 'playwright-core';
import { check, expect, join, waitForCall } from '../support/visitor.ts';

/** A browser that says nothing of being a test's. */
const hideTest = (page: Page) =>
  page.addInitScript(() => {
    const userAgent = navigator.userAgent.replace('Headless', '');
    Object.defineProperty(navigator, 'userAgent', { value: userAgent });
  });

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

check('a chosen background is seen in the preview, and by the others once it is applied', async ({ enter, visit }) => {
  const anna = await visit({ prepare: hideTest });
  const boris = await enter('Boris', { prepare: hideTest });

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

  await join(anna, 'Anna');
  await waitForCall(anna);
  await expect.poll(async () => isNear((await lookAt(boris, '#grid-desktop'))[0], orange)).toBe(true);
});
