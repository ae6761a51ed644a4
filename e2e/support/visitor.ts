import type { Frame, Page } from 'playwright-core';
import { check as base, type Visit } from './check.ts';
import { type Devices, join, submitSignIn, waitForCall } from './person.ts';

export { describe, expect } from './check.ts';
export { join, waitForCall };

interface RoomVisit extends Visit {
  /** What follows "/room/" in the address. */
  room?: string;
  /** The person signs in as the owner of the space. */
  isOwner?: boolean;
  /** Runs before any page of the client opens. */
  prepare?: (page: Page) => unknown;
}

/**
 * `visit` brings somebody to the page of a room, `enter` through its form into the call. A check that acts between the
 * two calls `visit`, `join` and `waitForCall` itself. `cut` takes the network from somebody in a call until the function
 * that it answers is called.
 */
export const check = base
  .extend('visit', async ({ open, service }) => {
    return async ({ room = 'demo', isOwner, prepare, ...visit }: RoomVisit = {}) => {
      // Any address of the service will do to have a page of the right origin.
      const page = await open('/v1/health', visit);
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
  })
  .extend('cut', async ({ service }) => {
    return async (page: Page) => {
      await page.context().setOffline(true);
      // An open socket outlives that; the page itself closes those of events and chat.
      await service.control('loseMedia', { participantId: await idOf(page) });
      return () => page.context().setOffline(false);
    };
  });

/** Signs in with the service's own form, which leads back to an address of the client. */
async function signIn(page: Page, person: { email: string; password: string }, address: string) {
  const clientPage = new URL(`/auth/signin?to=${encodeURIComponent(address)}`, page.url());
  await page.goto(`/sign-in?return=${encodeURIComponent(clientPage.href)}`);
  await submitSignIn(page, person);
  // The page may have used up some of the rest of its address already.
  await page.waitForURL(({ pathname }) => pathname === address.replace(/[?].*/, ''));
}

/** The clock goes on while no timer runs, as on a computer that sleeps. */
export const sleepFor = (page: Page, minutes: number) =>
  page.evaluate((milliseconds) => {
    const now = Date.now.bind(Date);
    Date.now = () => now() + milliseconds;
  }, minutes * 60_000);

export async function leave(page: Page | Frame) {
  await page.getByTestId('leave-room').click();
  // Who may end the call for everybody chooses first.
  const choice = page.locator('#leave-call');
  const confirm = page.getByTestId('apply-dialog-button');
  await choice.or(confirm).waitFor();
  if (await choice.isVisible()) await choice.click();
  await confirm.click();
}

export const cardOf = (page: Page, name: string) =>
  page.getByTestId('participant-card').filter({ hasText: name, visible: true });
/** Chooses an entry of the menu on somebody's card in the list of people. */
export async function choose(page: Page, name: string, entry: string) {
  await cardOf(page, name).hover();
  await cardOf(page, name).getByTestId('participant-extra-menu').click();
  await page.getByTestId(`${entry}-menu-item`).click();
}
/** Writes a poll in its panel, which must be closed, and starts it. */
export async function startPoll(page: Page, question: string, answerType: string) {
  await page.getByTestId('polls-button').click();
  await page.getByTestId('create-poll-button').click();
  await page.getByTestId('poll-form-question').fill(question);
  await page.locator('#poll-form-answer-type-select').click();
  await page.getByRole('option', { name: answerType }).click();
  await page.getByTestId('poll-form-save').click();
  await page.getByTestId('start-poll-button').click();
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
