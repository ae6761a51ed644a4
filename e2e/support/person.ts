import type { Frame, Page } from 'playwright-core';
import type { startService } from '../../service/main.ts';
import { cookieNames } from '../../service/state/tokens.ts';

type Service = Awaited<ReturnType<typeof startService>>;

/** Gives the page's browser the session of the service's owner, as a sign-in would have left it. */
export const becomeOwner = (page: Page, service: Service) => becomeUser(page, service, service.owner.email);

export async function becomeUser(page: Page, { hosted, origin }: Service, email: string) {
  const pair = hosted.tokens.open('user', hosted.userByEmail(email)!.id);
  await page.context().addCookies([
    { name: cookieNames.access, value: pair.access_token, url: origin },
    { name: cookieNames.refresh, value: pair.refresh_token, url: origin },
  ]);
}

/** Sends a request about the space of the service's owner as that person. */
export function askAsOwner(
  { hosted, origin, owner }: Pick<Service, 'hosted' | 'origin' | 'owner'>,
  method: string,
  path: string,
  body: object = {},
) {
  const [spaceId] = hosted.spaces.keys();
  const { access_token } = hosted.tokens.open('user', hosted.userByEmail(owner.email)!.id);
  return fetch(`${origin}/v1/spaces/${spaceId}/${path}`, {
    method,
    headers: { authorization: `Bearer ${access_token}`, 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });
}

/** On the page of the service to which the client leads. */
export async function submitSignIn(page: Page, { email, password }: { email: string; password: string }) {
  await page.getByLabel('E-mail').fill(email);
  await page.getByLabel('Password').fill(password);
  await page.getByRole('button').click();
}

export async function fillSignUp(page: Page, email: string, password: string) {
  await page.getByTestId('email').fill(email);
  await page.getByTestId('phone').fill('+7 912 345 67 89');
  await page.getByTestId('username').fill('Nina New');
  await page.getByTestId('password').fill(password);
  await page.getByTestId('tos-checkbox').check();
  await page.getByTestId('privacy-checkbox').check();
}

/** Goes to another address of the client without loading the page anew. */
export function navigate(page: Page, address: string) {
  return page.evaluate((path) => {
    history.pushState(null, '', path);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
}

export interface Devices {
  /** Camera and microphone are on. */
  hasDevices?: boolean;
}

/** Fills in the form before the call and sends it. */
export async function join(page: Page | Frame, name?: string, { hasDevices }: Devices = {}) {
  if (name) await page.getByTestId('username').fill(name);
  if (hasDevices) {
    // A press is lost while the devices are still being looked for.
    await page.waitForFunction(() => room!.rootStore.participantStore.deviceStore.isDevicesLoaded);
    for (const device of ['camera', 'microphone']) {
      await page.getByTestId(device).click();
      await page.locator(`[data-testid=${device}][aria-pressed=true]`).waitFor();
    }
  }
  await page.getByTestId('join').click();
}

/** Waits until the person is in the call. */
export async function waitForCall(page: Page | Frame) {
  await page.locator('#grid-desktop, #grid-mobile').waitFor();
  // The audience of a webinar has no place of its own among the others.
  await page.waitForFunction(() => room!.isRoomJoined && (room!.isWebinar || room!.myPeer));
}
