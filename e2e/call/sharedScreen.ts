/*
 * Turns on screen sharing through the room's own store and finds the picture once it plays. The
 * drawing function replaces getDisplayMedia, so it has to run in the page before a screen is asked
 * for there.
 */
import type { Page } from 'playwright-core';

export async function share(page: Page) {
  await page.evaluate(() => room!.rootStore.participantStore.screenTrackSharing.enable('screen'));
}

/** The shared picture once it moves: where it lies on the page, as it would without magnification. */
export async function sharedPicture(page: Page) {
  const tile = page.locator('[data-is-demo-slot]');
  await tile.locator('video').waitFor({ timeout: 15_000 });
  // The width of a video is 0 until its first data has come, so being in the document is not
  // enough.
  await page.waitForFunction(
    () => document.querySelector<HTMLVideoElement>('[data-is-demo-slot] video')!.videoWidth > 0,
  );
  const body = (await tile.locator('video').boundingBox())!;
  return { tile, body, centre: [body.x + body.width / 2, body.y + body.height / 2] as const };
}

/** Runs in the page. */
export function drawScreen() {
  if (!navigator.mediaDevices) return;
  navigator.mediaDevices.getDisplayMedia = async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1600, height: 900 });
    const context = canvas.getContext('2d')!;
    let frames = 0;
    setInterval(() => {
      // The hue moves one degree per frame, so neighbouring frames differ.
      context.fillStyle = `hsl(${(frames += 1) % 360} 60% 70%)`;
      context.fillRect(0, 0, canvas.width, canvas.height);
    }, 50);
    return canvas.captureStream(20);
  };
}
