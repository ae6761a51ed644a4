import type { Page } from 'playwright-core';
import { check as base, expect, type Visit } from './check.ts';

export { describe, expect } from './check.ts';

interface RoomVisit extends Visit {
  /** What follows "/room/" in the address. */
  room?: string;
  /** The person signs in as the owner of the space. */
  isOwner?: boolean;
  /** Runs before any page of the client opens. */
  prepare?: (page: Page) => unknown;
}

interface Devices {
  /** Camera and microphone are on. */
  hasDevices?: boolean;
}

/**
 * `visit` brings somebody to the page of a room, `enter` through its form into the call. A check that acts between the
 * two calls `visit`, `join` and `waitForCall` itself.
 */
export const check = base
  .extend('visit', async ({ open, service }) => {
    return async ({ room = 'demo', isOwner, prepare, ...visit }: RoomVisit = {}) => {
      // Any address of the service will do to have a page of the right origin.
      const page = await open('/v1/health', visit);
      if (visit.isPhone) await page.addInitScript(forgetScreenCapture);
      await prepare?.(page);
      if (isOwner) await signIn(page, service.owner, `/room/${room}`);
      else await page.goto(`/room/${room}`);
      return page;
    };
  })
  .extend('enter', async ({ visit, service }) => {
    return async (name: string, { hasDevices, ...options }: RoomVisit & Devices = {}) => {
      const { isOwner } = options;
      // Who is signed in goes by the name of the account, and is not asked for another.
      if (isOwner) service.hosted.userByEmail(service.owner.email)!.username = name;
      const page = await visit(options);
      await join(page, isOwner ? undefined : name, { hasDevices });
      await waitForCall(page);
      return page;
    };
  });

/** Signs in with the service's own form, which leads back to an address of the client. */
async function signIn(page: Page, { email, password }: { email: string; password: string }, address: string) {
  const clientPage = new URL(`/auth/signin?to=${encodeURIComponent(address)}`, page.url());
  await page.goto(`/sign-in?return=${encodeURIComponent(clientPage.href)}`);
  await page.getByLabel('E-mail').fill(email);
  await page.getByLabel('Password').fill(password);
  await page.getByRole('button').click();
  // The page may have used up some of the rest of its address already.
  await page.waitForURL(({ pathname }) => pathname === address.replace(/[?].*/, ''));
}

/** Fills in the form before the call and sends it. */
export async function join(page: Page, name?: string, { hasDevices }: Devices = {}) {
  if (name) await page.getByTestId('username').fill(name);
  if (hasDevices) {
    // A press is lost while the devices are still being looked for.
    await page.waitForFunction(() => room!.rootStore.participantStore.deviceStore.isDevicesLoaded);
    for (const device of ['camera', 'microphone']) {
      const button = page.getByTestId(device);
      await button.click();
      await expect.poll(() => button.getAttribute('aria-pressed')).toBe('true');
    }
  }
  await page.getByTestId('join').click();
}

/** Waits until the person is in the call. */
export async function waitForCall(page: Page) {
  await page.locator('#grid-desktop, #grid-mobile').waitFor();
  // The audience of a webinar has no place of its own among the others.
  await page.waitForFunction(() => room!.isRoomJoined && (room!.isWebinar || room!.myPeer));
}

export async function leave(page: Page) {
  await page.getByTestId('leave-room').click();
  // Who may end the call for everybody chooses first.
  const choice = page.locator('#leave-call');
  const confirm = page.getByTestId('apply-dialog-button');
  await choice.or(confirm).waitFor();
  if (await choice.isVisible()) await choice.click();
  await confirm.click();
}

export const tileOf = (page: Page, name: string) => page.locator(`[data-slot-id]:has([data-qa-username="${name}"])`);
/** Whose tiles are shown. */
export const namesOn = (page: Page) =>
  page
    .getByTestId('peer-slot')
    .evaluateAll((tiles) => tiles.map((tile) => (tile as HTMLElement).dataset.qaUsername).toSorted());
/** How many pictures of somebody's camera the page has shown. */
export const framesOf = (page: Page, name: string) =>
  tileOf(page, name)
    .locator('video')
    .evaluateAll((videos) =>
      Math.max(0, ...videos.map((video) => (video as HTMLVideoElement).getVideoPlaybackQuality().totalVideoFrames)),
    );
/** Whether the person is in the call, and not on the way there or back. */
export const isInCall = (page: Page) => page.evaluate(() => room!.roomCall?.isJoinedCall === true);
export const idOf = (page: Page) => page.evaluate(() => room!.rootStore.participantStore.id!);
/** How often the page logged a text. */
export const said = (page: { log: string[] }, text: string) => page.log.filter((line) => line.includes(text)).length;

/** Runs in the page. Phones can't share a screen, and are known by that. */
function forgetScreenCapture() {
  if (navigator.mediaDevices) Reflect.deleteProperty(MediaDevices.prototype, 'getDisplayMedia');
}
