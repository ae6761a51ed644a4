/*
 * Drives a call in real browser pages and checks its controls: bars that shrink into a menu, the
 * space bar, muting, devices, reactions, names and link copying. Checks bring people in through
 * `come`, then act on one page and look at the effect there or on another person's page. Page
 * state such as `room`, `flights` and `captureDelay` lives in the browser and is reached through
 * `evaluate`. States that should arrive are polled, while states that should not change are
 * watched for a fixed time, since a poll would accept the first good reading.
 */
import type { Page } from 'playwright-core';
import { RoomRole } from '../../client/src/modules/Roles/roles.ts';
import { describe } from '../check.ts';
import { check as base, expect } from '../join/visitor.ts';
import { prepareDevices } from './devices.ts';

/**
 * Without `room` the person lands in the room `demo`. `hasNoCamera` goes to the device script, and
 * the other fields go on to `visit`.
 */
interface Person {
  room?: string;
  isOwner?: boolean;
  hasDevices?: boolean;
  hasNoCamera?: boolean;
}

/** `come` brings somebody into a call, with its bars and a microphone that always sounds. */
const check = base.extend('come', async ({ visit }) => {
  return async (name: string, { hasNoCamera = false, ...options }: Person = {}) => {
    // An init script runs before the page's own scripts, so the client finds the prepared devices
    // from its first request on.
    const prepare = (page: Page) => page.addInitScript(prepareDevices, hasNoCamera);
    const page = await visit(name, { ...options, piece: 'ControlPanel', prepare });
    // `room` may not exist yet while the page loads, hence the `?.`. A webinar counts as joined
    // without `myPeer`; elsewhere the wait goes on until it is there.
    await page.waitForFunction(() => room?.isRoomJoined && (room.isWebinar || room.myPeer));
    await page.getByTestId('leave-room').waitFor();
    return page;
  };
});

/**
 * A disabled button counts as off even when it is pressed, so a false result alone does not tell
 * muted from locked.
 */
const isOn = (page: Page, id: 'Camera' | 'Microphone') =>
  page.getByTestId(id).evaluate((button: HTMLButtonElement) => !button.disabled && button.ariaPressed === 'true');
/**
 * Measures in the listener's page, so pass the page of the one who hears, not of the one who
 * speaks.
 */
const isHeard = (page: Page) => page.evaluate(() => loudness() > 0.05);

describe('what the window has no room for stands in the menu', () => {
  // The widths come in pairs one pixel apart, on both sides of a limit: at 741 the grid button is
  // in the bar, at 740 it has moved to the menu.
  check.for([
    ['moderator', 741, 'grid-view-button', true],
    ['moderator', 740, 'grid-view-button', false],
    ['moderator', 631, 'users-button', true],
    ['moderator', 630, 'users-button', false],
    ['webinar guest', 568, 'user-drop-down', true],
    ['webinar guest', 567, 'user-drop-down', false],
  ] as const)('%s, %i px: %s', async ([who, width, control, isInBar], { come }) => {
    const page = await come('Anna', who === 'moderator' ? { isOwner: true } : { room: 'stage' });
    await page.setViewportSize({ width, height: 800 });
    await expect.poll(() => page.locator('#control-panel').getByTestId(control).isVisible()).toBe(isInBar);
    const more = page.getByTestId('more-controls-button');
    // Without anything in it there is no menu.
    if (width === 741) expect(await more.isVisible()).toBe(false);
    // With no menu button the control must be in the bar, and the check ends here, as it does at
    // 741. Otherwise the menu must show the control exactly when the bar does not.
    if (!(await more.isVisible())) return expect(isInBar).toBe(true);
    await more.click();
    const menu = page.locator('#more-controls-menu');
    await menu.waitFor();
    expect(await menu.getByTestId(control).isVisible()).toBe(!isInBar);
  });
});

describe('the space bar', () => {
  check('switches with a tap and talks while it is held', async ({ come }) => {
    const [anna, boris] = [await come('Anna'), await come('Boris')];
    await anna.keyboard.press('Space');
    await expect.poll(() => isHeard(boris), { timeout: 10_000 }).toBe(true);
    await anna.keyboard.press('Space');
    await expect.poll(() => isHeard(boris), { timeout: 5000 }).toBe(false);

    // The button can be disabled while the microphone is still switching, so the next key press
    // waits for it.
    await expect.poll(() => anna.getByTestId('Microphone').isEnabled()).toBe(true);
    await anna.keyboard.down('Space');
    // Long enough for the press to count as holding, not as a tap.
    await anna.waitForTimeout(1100);
    await expect.poll(() => isHeard(boris), { timeout: 5000 }).toBe(true);
    await anna.keyboard.up('Space');
    await expect.poll(() => isHeard(boris), { timeout: 5000 }).toBe(false);
    expect(await isOn(anna, 'Microphone')).toBe(false);
  });

  check('leaves nobody on the air whose microphone opens after the release', async ({ come }) => {
    const [anna, boris] = [await come('Anna'), await come('Boris')];
    // Makes opening the microphone slower than the hold: the key is released after about 1100 ms,
    // before the device is there.
    await anna.evaluate(() => (captureDelay = 3000));
    await anna.keyboard.down('Space');
    await anna.waitForTimeout(1100);
    // Shows that the hold has taken effect before the release. Otherwise the silence below would
    // prove nothing.
    expect(await anna.evaluate(() => room!.rootStore.participantStore.isEnableAudioLock)).toBe(true);
    await anna.keyboard.up('Space');
    // Listens 22 times, 250 ms apart. With the 1100 ms of holding that makes about 6600 ms, which
    // outlasts two openings of 3000 ms one after the other.
    for (let time = 0; time < 5500; time += 250) {
      await anna.waitForTimeout(250);
      expect(await isHeard(boris)).toBe(false);
    }
    // Without noise suppression the device opens once more.
    await expect.poll(() => isOn(anna, 'Microphone')).toBe(false);
    await expect.poll(() => boris.evaluate(() => room!.participantsWithActiveMics.length)).toBe(0);
  });
});

check('who comes in with the microphone on keeps it on', async ({ come }) => {
  const anna = await come('Anna', { hasDevices: true });
  await expect.poll(() => isOn(anna, 'Microphone'), { timeout: 10_000 }).toBe(true);
  // Gives a late switch-off time to show itself after the microphone has first come on.
  await anna.waitForTimeout(1000);
  expect(await isOn(anna, 'Microphone')).toBe(true);
});

check('a moderator mutes and locks a microphone, whose button says why', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const boris = await come('Boris', { hasDevices: true });
  await expect.poll(() => isOn(boris, 'Microphone'), { timeout: 10_000 }).toBe(true);
  const nameOfBoris = olga.locator('#grid-desktop').getByText('Boris', { exact: true });
  const microphoneOfBoris = nameOfBoris.locator('..').getByTestId('toggle-microphone');
  await expect.poll(() => microphoneOfBoris.getAttribute('data-qa-enable'), { timeout: 10_000 }).toBe('true');

  // The first click mutes, and Boris could still switch on again. The second click, made once
  // Olga's button shows him muted, locks his button.
  await microphoneOfBoris.click();
  await expect.poll(() => isOn(boris, 'Microphone')).toBe(false);
  expect(await boris.getByTestId('Microphone').isEnabled()).toBe(true);
  await expect.poll(() => microphoneOfBoris.getAttribute('data-qa-enable')).toBe('false');
  await microphoneOfBoris.click();
  await expect.poll(() => boris.getByTestId('Microphone').isDisabled()).toBe(true);
  // `force` skips Playwright's wait for an enabled element, which a locked button would not pass.
  await boris.getByTestId('Microphone').hover({ force: true });
  await boris.getByRole('tooltip', { name: 'Administrator has disabled your microphone' }).waitFor();
});

check('without a camera the button tells, and can be pressed again', async ({ come }) => {
  const anna = await come('Anna', { hasNoCamera: true });
  const toast = anna.locator('.Toastify__toast');
  for (let press = 0; press < 2; press += 1) {
    await anna.getByTestId('Camera').click();
    await toast.getByText('No available device').or(toast.getByText('camera')).waitFor();
    await expect.poll(() => anna.getByTestId('Camera').isEnabled()).toBe(true);
    await toast.getByLabel('close').click();
    // The old message must be gone, or the second round could take it for its own.
    await toast.waitFor({ state: 'detached' });
  }
});

check('the other page sees the camera that is chosen during the call', async ({ come }) => {
  const [anna, boris] = [await come('Anna', { hasDevices: true }), await come('Boris')];
  const isRedSeen = () => boris.evaluate(() => isRedShown());
  await expect.poll(() => boris.locator('video').count(), { timeout: 10_000 }).toBe(1);
  // Red must be absent first, so that seeing it later can come only from the change of camera.
  expect(await isRedSeen()).toBe(false);
  await expect.poll(() => isOn(anna, 'Camera')).toBe(true);
  await anna.getByRole('button', { name: 'Device menu' }).first().click();
  await anna.getByText('Change camera').click();
  await anna.getByText('Red camera').click();
  await expect.poll(isRedSeen, { timeout: 10_000 }).toBe(true);
});

describe('reactions', () => {
  check('many hearts of one person are few requests and count once', async ({ come, service }) => {
    const olga = await come('Olga', { isOwner: true });
    const boris = await come('Boris');
    await olga.evaluate(countFlights);
    await boris.getByTestId('heart').click({ clickCount: 5, delay: 5 });
    // Five clicks give 6 pictures, which is two reactions of three pictures. The counter still
    // shows 1, because it counts the person.
    await expect.poll(() => olga.evaluate(() => flights)).toBe(6);
    await expect.poll(() => olga.getByTestId('heart').textContent()).toBe('1');
    // An upper limit would hold too early, so late requests get time to arrive before they are
    // counted.
    await boris.waitForTimeout(500);
    expect((await service.requests()).filter(({ path }) => path.endsWith('/reactions')).length).toBeLessThanOrEqual(2);

    await olga.evaluate(() => {
      // An own property hides the inherited one, so the page takes itself for hidden. The reaction
      // must then still be counted, but without pictures.
      Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
      flights = 0;
    });
    await boris.getByTestId('fire').click();
    await expect.poll(() => olga.getByTestId('fire').textContent()).toBe('1');
    expect(await olga.evaluate(() => flights)).toBe(0);
    await olga.getByTestId('reset-reactions').click();
    await expect.poll(() => olga.getByTestId('heart').textContent()).toBe('0');
  });

  check('there is a button for each that the room allows, and none is unknown', async ({ come, service }) => {
    const demo = service.hosted.roomByAlias('demo')!;
    demo.reactionSettings = { heart: true, 'thumb-up': false, 'thumb-down': false, fire: true };
    const olga = await come('Olga', { isOwner: true });
    const buttons = olga.locator('[data-stats=ui_room_reaction]');
    expect(await buttons.evaluateAll((all) => all.map(({ dataset }) => dataset.testid))).toEqual(['heart', 'fire']);

    // The unknown reaction is sent first, so once `fire` shows 1 the page has had its chance to
    // take in `bomb` as well.
    service.hosted.postToRoom(demo.id, 'newReaction', { peerId: 'somebody', reactionType: 'bomb' });
    service.hosted.postToRoom(demo.id, 'newReaction', { peerId: 'somebody', reactionType: 'fire' });
    await expect.poll(() => buttons.allTextContents()).toEqual(['0', '1']);
    expect(await olga.evaluate(() => room!.rootStore.uiStore.roomReactions.length)).toBe(1);
  });
});

/** Three pictures fly for each reaction. */
function countFlights() {
  // Runs inside the page, where Playwright sends it as text, so it can use nothing from this
  // module's scope.
  globalThis.flights = 0;
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) {
      // Text nodes have no `classList`, hence the `?.`. Only the added nodes themselves are looked
      // at, not what lies inside them.
      flights += [...addedNodes].filter((node) => (node as Element).classList?.contains('reaction')).length;
    }
  }).observe(document.body, { childList: true, subtree: true });
}

check('every control has a name, and the key C works only as a shortcut', async ({ come }) => {
  const anna = await come('Anna', { isOwner: true });
  for (const width of [1440, 600]) {
    await anna.setViewportSize({ width, height: 800 });
    for (const toolbar of ['#control-panel', '#room-header']) {
      const outline = await anna.locator(toolbar).ariaSnapshot();
      expect(outline).toContain('- button "');
      // A snapshot writes a named button as `- button "Name"`, so a button without a quote after
      // it has no name. The line before makes sure that the bar has buttons to judge.
      expect(outline).not.toMatch(/- button(?! ")/);
    }
  }

  await anna.evaluate(() => document.body.append(document.createElement('input')));
  await anna.keyboard.press('Control+c');
  await anna.locator('body > input').focus();
  await anna.keyboard.press('c');
  // The camera is off from the start, so a wait is needed to notice a switch that should not come.
  await anna.waitForTimeout(500);
  expect(await isOn(anna, 'Camera')).toBe(false);
  await anna.locator('body > input').blur();
  await anna.keyboard.press('c');
  await expect.poll(() => isOn(anna, 'Camera'), { timeout: 10_000 }).toBe(true);
});

check('a link counts as copied only when it is', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  // Those above choose a link in a dialog.
  await olga.evaluate((role) => room!.setRoleInRoom(role), RoomRole.CoModerator);
  // A function cannot be copied out of the page, so a handle keeps it there until it is put back
  // below.
  const write = await olga.evaluateHandle(() => navigator.clipboard.writeText);
  await olga.evaluate(() => (navigator.clipboard.writeText = () => Promise.reject(new Error('refused'))));
  await olga.getByTestId('invite').click();
  await olga.getByText('Something went wrong').waitFor();
  expect(await olga.getByText('Link copied to clipboard').count()).toBe(0);

  await olga.evaluate((original) => (navigator.clipboard.writeText = original), write);
  await olga.getByTestId('invite').click();
  await olga.getByText('Link copied to clipboard').waitFor();
  expect(await olga.evaluate(() => navigator.clipboard.readText())).toBe(`${new URL(olga.url()).origin}/room/demo`);
});
