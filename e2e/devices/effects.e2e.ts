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
const black = [0, 0, 0];

/** Before the call, with the camera on. */
async function chooseOrangeBackground(page: Page) {
  await page.getByTestId('camera').click();
  await page.getByTestId('effects').click();
  const dialog = page.locator('dialog');
  await dialog.getByText('Background', { exact: true }).click();
  await dialog.getByText('Color', { exact: true }).click();
  await dialog.getByLabel('#F2623E').click();
  await expect.poll(async () => isNear((await lookAt(page, 'dialog'))[0], orange)).toBe(true);
  expect(isNear((await lookAt(page, 'dialog'))[1], orange)).toBe(false);
  await dialog.getByTestId('apply-video-effects').click();
  await dialog.waitFor({ state: 'detached' });
}

check('a chosen background is seen by the others, also while another camera opens', async ({ enter, visit }) => {
  const anna = await visit({
    prepare: async (page) => {
      await hideTest(page);
      await page.addInitScript(addCameras);
    },
  });
  const boris = await enter('Boris', { prepare: hideTest });
  const seen = async () => (await lookAt(boris, '#grid-desktop'))[0];
  await chooseOrangeBackground(anna);
  await join(anna, 'Anna');
  await waitForCall(anna);
  await expect.poll(async () => isNear(await seen(), orange)).toBe(true);

  await anna.locator('#camera-button-container').getByLabel('Device menu').click();
  for (const name of ['Busy camera', 'Slow camera']) {
    await anna.getByTestId('change-input-video').click();
    await anna.getByText(name).click();
    for (let look = 0; look < 20; look += 1) {
      const colour = await seen();
      // From one camera to the next the browser may send a single black picture.
      expect(isNear(colour, orange) || isNear(colour, black), `${name}: ${colour}`).toBe(true);
      await boris.waitForTimeout(100);
    }
    await expect.poll(async () => isNear(await seen(), orange)).toBe(true);
  }
});

/** Runs in the page. Both are the real one; one of them takes its time, and another program has the other. */
function addCameras() {
  const { mediaDevices } = navigator;
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  const added = ['Busy camera', 'Slow camera'];
  mediaDevices.enumerateDevices = async () => {
    const kind = 'videoinput';
    const cameras = added.map((label) => ({ deviceId: label, groupId: '', kind, label }));
    return [...(await list()), ...(cameras as unknown as MediaDeviceInfo[])];
  };
  mediaDevices.getUserMedia = async (constraints = {}) => {
    const video = constraints.video as MediaTrackConstraints | undefined;
    const name = (video?.deviceId as ConstrainDOMStringParameters | undefined)?.exact as string;
    if (!added.includes(name)) return capture(constraints);
    await new Promise((resolve) => setTimeout(resolve, 1000));
    if (name === 'Busy camera') throw new DOMException('Could not start video source', 'NotReadableError');
    return capture({ video: { ...video, deviceId: undefined } });
  };
}
