import { check as base } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';
import { drawScreen } from './sharedScreen.ts';

export { expect } from '../support/check.ts';

interface Visit {
  isOwner?: boolean;
  isPhone?: boolean;
}

/** `enter` brings somebody into the call, where `share` shows a picture of 1600 by 900 pixels as their screen. */
export const check = base.extend('enter', async ({ open, service }) => {
  return async (name: string, { isOwner = false, isPhone = false }: Visit = {}) => {
    const page = await open('/v1/health', { isPhone });
    await page.addInitScript(isPhone ? forgetScreenCapture : drawScreen);
    if (isOwner) await becomeOwner(page, service);
    await page.goto(`/room/demo?participantName=${name}`);
    await page.locator('#join-icon-button').click();
    await page.locator('#grid-desktop, #grid-mobile').waitFor();
    return page;
  };
});

/** Runs in the page. Phones can't share a screen, and are known by that. */
function forgetScreenCapture() {
  if (navigator.mediaDevices) Reflect.deleteProperty(MediaDevices.prototype, 'getDisplayMedia');
}
