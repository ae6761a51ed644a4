/*
 * Brings one or two people at a time into a call and tests the control bar, the space bar, device
 * buttons, reactions and the invite link. The extended `check` gives each test a `come`, which
 * enters a person, replaces the page's devices, closes the side panel and waits until the service
 * counts the person as present. Tests act through buttons and keys, then read the outcome from the
 * DOM, the page's `room` global, or the service's own state. `stateOf` reads a device button,
 * while `isHeard` measures the sound that reaches the other side, so a microphone can be judged
 * from both ends. People of one test must come one after another.
 */
import type { Page } from 'playwright-core';
import { RoomRole } from '#shared/roles.ts';
import { roomChannel } from '../../service/state/hosted.ts';
import { check as base, describe, expect } from '../support/visitor.ts';
import { prepareDevices } from './devices.ts';

/**
 * `come` uses `room`, `hasNoCamera` and `hasClock` itself and hands the rest on to `enter`.
 * Without a `room` the person goes to `demo`.
 */
interface Person {
  room?: string;
  isOwner?: boolean;
  hasDevices?: boolean;
  hasNoCamera?: boolean;
  /** The page's clock can be stopped. */
  hasClock?: boolean;
}

/** `come` brings somebody into a call without its side panel, with a microphone that always sounds. */
const check = base.extend('come', async ({ enter, service }) => {
  // Counts people whichever room they enter. People of one test therefore have to share a room:
  // with one in each of two rooms, the second `come` would wait for a presence of 2 where there is
  // 1.
  let people = 0;
  return async (name: string, { room: alias = 'demo', hasNoCamera = false, hasClock, ...person }: Person = {}) => {
    const page = await enter(name, {
      ...person,
      room: alias,
      // Init scripts take effect with the next navigation, so the devices have to be replaced
      // before the page loads and asks for them.
      prepare: async (page) => {
        await page.addInitScript(prepareDevices, hasNoCamera);
        // An installed clock goes on running until it is paused, so such a person behaves as usual
        // outside `withStoppedClock`.
        if (hasClock) await page.clock.install();
      },
    });
    // The chat opens with the call.
    await page.locator('#side-panel').waitFor();
    // Pressing the button of the open chat closes it, which gives the bar the full width that the
    // tests below count on.
    await page.getByTestId('chat-button').click();
    await page.locator('#side-panel').waitFor({ state: 'hidden' });
    // What happens in the room before the page listens to it is lost.
    const channel = roomChannel(service.hosted.roomByAlias(alias)!.id);
    // Raised before the poll, so that the newcomer is included: the second person waits until the
    // channel has 2 keys.
    people += 1;
    await expect.poll(() => Object.keys(service.hosted.realtime.presence(channel))).toHaveLength(people);
    return page;
  };
});

/** However long the machine takes for it, in the page no time passes but what `clock.runFor` adds. */
async function withStoppedClock({ clock }: Page, act: () => Promise<unknown>) {
  // A running clock may have passed the moment at which it is to pause.
  const now = Date.now();
  // Holds the date still while the timers go on, so `now` cannot become the past before the next
  // call.
  await clock.setFixedTime(now);
  // Stops the timers as well. From here they fire only through `runFor`.
  await clock.pauseAt(now);
  // Ends the fixed date again. Otherwise `runFor` would fire timers while `Date.now()` in the page
  // stood still.
  await clock.setSystemTime(now);
  await act();
  await clock.resume();
}

/** A device's button is busy while it is being switched. */
const stateOf = (page: Page, id: 'Camera' | 'Microphone') =>
  page.getByTestId(id).evaluate((button: HTMLButtonElement) => {
    // Either lock makes both buttons busy, so a microphone also reads `busy` while the camera is
    // being switched. A button that a moderator has locked is disabled and reads `busy` too.
    const { isEnableAudioLock, isEnableVideoLock } = room!.rootStore.participantStore;
    if (button.disabled || isEnableAudioLock || isEnableVideoLock) return 'busy';
    return button.ariaPressed === 'true' ? 'on' : 'off';
  });
/**
 * A single measurement, 0 when no audio track has arrived. The steady tone from `prepareDevices`
 * lies far above 0.05, so there are no pauses in which a live microphone would seem silent.
 */
const isHeard = (page: Page) => page.evaluate(() => loudness() > 0.05);

describe('what the window has no room for stands in the menu', () => {
  const [demo, users, chat, polls, announcements, grid, settings] = [
    'demo-button',
    'users-button',
    'chat-button',
    'polls-button',
    'announcements',
    'grid-view-button',
    'user-drop-down',
  ];
  // Only these ids are compared, so other buttons in the bar do not matter. `settings` is in none
  // of the moderator's lists, so the test fails if that button shows up there.
  const moving = [demo, users, chat, polls, announcements, grid, settings];

  // Each width comes with the ids expected in the bar, from left to right, and in the menu.
  // Neighbouring widths pin a threshold to the pixel: at 741 the moderator has all six in the bar,
  // at 740 `grid` and `polls` have moved to the menu.
  check.for<[who: string, person: Person, widths: [width: number, inBar: string[], inMenu: string[]][]]>([
    [
      'a moderator',
      { isOwner: true },
      [
        [741, [demo, users, chat, polls, announcements, grid], []],
        [740, [demo, users, chat, announcements], [grid, polls]],
        [680, [demo, users, chat], [grid, announcements, polls]],
        [630, [demo, chat], [grid, announcements, polls, users]],
        [567, [chat], [grid, announcements, polls, users, demo]],
        [460, [], [grid, announcements, chat, polls, users, demo]],
      ],
    ],
    [
      'a guest of a webinar',
      { room: 'stage' },
      [
        [569, [chat, grid, settings], []],
        [568, [chat, settings], [grid]],
        [567, [chat], [settings, grid]],
      ],
    ],
  ])('%s', async ([, person, widths], { come }) => {
    const page = await come('Anna', person);
    // Sorts by the left edge, since the order in the document need not be the order on the screen.
    // Buttons with the same left edge keep their document order, because the sort is stable.
    const shownIn = async (toolbar: string) => {
      const buttons = page.locator(`${toolbar} button:visible`);
      const ids = await buttons.evaluateAll((all) =>
        all
          .toSorted((a, b) => a.getBoundingClientRect().x - b.getBoundingClientRect().x)
          .map(({ dataset }) => dataset.testid!),
      );
      return ids.filter((id) => moving.includes(id));
    };
    const more = page.getByTestId('more-controls-button');

    for (const [width, inBar, inMenu] of widths) {
      await page.setViewportSize({ width, height: 800 });
      // The page hears of its new size with the next frame, and closes its menus then.
      await page.waitForFunction((wanted) => innerWidth === wanted, width);
      await page.evaluate(() => new Promise(requestAnimationFrame));
      // A menu still open from the previous width could be closed by the click below, which is
      // meant to open it.
      await page.locator('#more-controls-menu').waitFor({ state: 'detached' });

      await expect.poll(() => shownIn('#control-panel'), { message: `${width} px` }).toEqual(inBar);
      await expect.poll(() => more.isVisible(), { message: `${width} px` }).toBe(inMenu.length > 0);
      // With nothing to move there is no button to press. The menu then does not exist, its
      // locator finds no buttons, and the empty list matches.
      if (inMenu.length > 0) await more.click();
      await expect.poll(() => shownIn('#more-controls-menu'), { message: `${width} px` }).toEqual(inMenu);
    }
  });
});

check('beside a panel a narrow window keeps every control within reach', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  await olga.getByTestId('users-button').click();
  await olga.setViewportSize({ width: 500, height: 800 });
  const last = olga.getByTestId('grid-view-button');
  // The window is 500 px wide, so a right edge beyond 500 would mean that the last button is cut
  // off.
  await expect.poll(() => last.evaluate((button) => button.getBoundingClientRect().right)).toBeLessThanOrEqual(500);
  expect(await last.isVisible()).toBe(true);
  // At this width without a panel some buttons would move to the menu, as the table above shows
  // between 567 and 460. Beside a panel the menu is not used at all.
  expect(await olga.getByTestId('more-controls-button').count()).toBe(0);
  // Part of the check: the panel's own close button must be within reach at this width too.
  await olga.getByTestId('close-side-panel').click();
  await olga.locator('#side-panel').waitFor({ state: 'hidden' });
});

describe('the space bar', () => {
  check('switches with a tap and talks while it is held', async ({ come }) => {
    const [anna, boris] = [await come('Anna', { hasClock: true }), await come('Boris')];
    // Compares Anna's button with what reaches Boris, so a button that says `on` over a silent
    // microphone fails, and so does the reverse.
    const expectMicrophone = async (state: 'on' | 'off') => {
      await expect.poll(() => stateOf(anna, 'Microphone')).toBe(state);
      await expect.poll(() => isHeard(boris)).toBe(state === 'on');
    };
    for (const state of ['on', 'off'] as const) {
      // With the clock stopped, no page time passes between key down and key up, so a slow machine
      // cannot turn the tap into a hold.
      await withStoppedClock(anna, () => anna.keyboard.press('Space'));
      await expectMicrophone(state);
    }

    await anna.keyboard.down('Space');
    // Real time, long enough to count as holding. That is why the release switches the microphone
    // off, where a tap would have left it on.
    await anna.waitForTimeout(1500);
    await expectMicrophone('on');
    await anna.keyboard.up('Space');
    await expectMicrophone('off');
  });

  check('counts as it was pressed, however late a busy page hears of it', async ({ come }) => {
    const anna = await come('Anna');
    /** Acts while the page does nothing else. */
    const whileBusy = async (forMs: number, act: () => Promise<void>) => {
      // Not awaited here, because the loop has to be running when `act` sends its key. The end is
      // computed outside the page, so a late start of the loop does not prolong it.
      const isFree = anna.evaluate((end) => {
        while (Date.now() < end);
      }, Date.now() + forMs);
      // Gives the loop time to start. The key then arrives about 100 ms into it and waits until
      // the page is free.
      await anna.waitForTimeout(100);
      await Promise.all([act(), isFree]);
    };
    const [press, release] = [() => anna.keyboard.down('Space'), () => anna.keyboard.up('Space')];

    // The press happens at about 100 ms, is heard of at 800 and released at about 1500. That is
    // 1400 ms by the key but only 700 by the page's handling, and it has to count as a hold.
    await whileBusy(800, press);
    await anna.waitForTimeout(700);
    await release();
    await expect.poll(() => stateOf(anna, 'Microphone')).toBe('off');

    await press();
    // The reverse: the key is up again after about 100 ms, but the page learns of it only after
    // 1600. It has to count as a tap and leave the microphone on.
    await whileBusy(1600, release);
    await expect.poll(() => stateOf(anna, 'Microphone')).toBe('on');
    // The poll ends at the first `on`, so the state is read once more later to catch a release
    // that switches it off after all.
    await anna.waitForTimeout(500);
    expect(await stateOf(anna, 'Microphone')).toBe('on');
  });

  check('leaves nobody on the air whose microphone opens after the release', async ({ come }) => {
    const [anna, boris] = [await come('Anna'), await come('Boris')];
    // From here `getUserMedia` waits in Anna's page until `releaseCapture`, which puts the opening
    // of the microphone after the release of the key.
    await anna.evaluate(() => holdCapture());
    await anna.keyboard.down('Space');
    // The lock shows that switching has begun. Only then does the time of holding start, and the
    // release meets a microphone that is still opening.
    await anna.waitForFunction(() => room!.rootStore.participantStore.isEnableAudioLock);
    await anna.waitForTimeout(1500);
    await anna.keyboard.up('Space');
    await anna.evaluate(() => releaseCapture());

    // Asserts at once instead of polling: a poll would wait until a short burst of sound was over
    // and then pass.
    const listen = async () => {
      expect(await isHeard(boris)).toBe(false);
      await boris.waitForTimeout(50);
    };
    // Listens all through the switching. If it never ends, only the time limit of the test stops
    // this loop.
    while ((await stateOf(anna, 'Microphone')) === 'busy') await listen();
    expect(await stateOf(anna, 'Microphone')).toBe('off');
    // Twenty rounds of 50 ms add at least a second, for sound that might come after the button
    // already reads `off`.
    for (let times = 0; times < 20; times += 1) await listen();
    await expect.poll(() => boris.evaluate(() => room!.participantsWithActiveMics.length)).toBe(0);
  });
});

check('who comes in with the microphone on keeps it on', async ({ come }) => {
  const anna = await come('Anna', { hasDevices: true });
  await expect.poll(() => stateOf(anna, 'Microphone')).toBe('on');
  // The poll above is content with one moment of `on`. A second later the microphone must not have
  // been switched off again.
  await anna.waitForTimeout(1000);
  expect(await stateOf(anna, 'Microphone')).toBe('on');
});

check('a moderator mutes and locks a microphone, whose button says why', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const boris = await come('Boris', { hasDevices: true });
  await expect.poll(() => stateOf(boris, 'Microphone')).toBe('on');
  const nameOfBoris = olga.locator('#grid-desktop').getByText('Boris', { exact: true });
  // The moderator's button is looked up from the name's parent element, so that it is the one in
  // Boris's tile and not in Olga's.
  const microphoneOfBoris = nameOfBoris.locator('..').getByTestId('toggle-microphone');
  await expect.poll(() => microphoneOfBoris.getAttribute('data-qa-enable')).toBe('true');

  // The first click only mutes. `off` also proves that the button is not disabled yet, since that
  // would read `busy`.
  await microphoneOfBoris.click();
  await expect.poll(() => stateOf(boris, 'Microphone')).toBe('off');
  await expect.poll(() => microphoneOfBoris.getAttribute('data-qa-enable')).toBe('false');
  // The second click, on a microphone that is already off, locks it.
  await microphoneOfBoris.click();
  await expect.poll(() => boris.getByTestId('Microphone').isDisabled()).toBe(true);
  await boris.getByTestId('Microphone').hover({ force: true });
  await boris.getByRole('tooltip', { name: 'Administrator has disabled your microphone' }).waitFor();

  // The third click lifts the lock but does not switch the microphone on. Boris has to press his
  // own button for that.
  await microphoneOfBoris.click();
  await boris.getByText('Administrator has enabled your microphone').waitFor();
  await boris.getByTestId('Microphone').click();
  await expect.poll(() => microphoneOfBoris.getAttribute('data-qa-enable')).toBe('true');
});

check('without a camera the button tells, and can be pressed again', async ({ come }) => {
  const anna = await come('Anna', { hasNoCamera: true });
  const toast = anna.locator('.Toastify__toast');
  // The second round proves that a refused camera leaves no lock behind and is reported anew.
  for (let press = 0; press < 2; press += 1) {
    await anna.getByTestId('Camera').click();
    await toast.getByText('Could not access camera').waitFor();
    await expect.poll(() => anna.getByTestId('Camera').isEnabled()).toBe(true);
    // It may have gone by itself meanwhile.
    await toast.evaluateAll((shown: HTMLElement[]) => shown[0]?.click());
    // A toast left over from the first round would satisfy the wait for the text in the second.
    await toast.waitFor({ state: 'detached' });
  }
});

check('the other page sees the camera that is chosen during the call', async ({ come }) => {
  const [anna, boris] = [await come('Anna', { hasDevices: true }), await come('Boris')];
  const isRedSeen = () => boris.evaluate(() => isRedShown());
  // `isRedShown` looks at the first video of the page, so there must be exactly one: Anna's, as
  // Boris came without devices.
  await expect.poll(() => boris.locator('video').count()).toBe(1);
  expect(await isRedSeen()).toBe(false);
  await expect.poll(() => stateOf(anna, 'Camera')).toBe('on');
  await anna.getByRole('button', { name: 'Device menu' }).first().click();
  await anna.getByText('Change camera').click();
  await anna.getByText('Red camera').click();
  await expect.poll(isRedSeen).toBe(true);
});

describe('reactions', () => {
  check('many hearts of one person are few requests and count once', async ({ come, service }) => {
    const olga = await come('Olga', { isOwner: true });
    const boris = await come('Boris', { hasClock: true });
    await olga.evaluate(countFlights);
    await withStoppedClock(boris, async () => {
      // The last one comes 280 ms after the first.
      for (let click = 0; click < 5; click += 1) {
        await boris.getByTestId('heart').click();
        await boris.clock.runFor(70);
      }
      // Lets the page send what it has held back from the quick clicks before the clock runs
      // freely again.
      await boris.clock.runFor(1000);
    });
    // Five clicks make two requests, and each brings three pictures: 2 × 3 = 6. The counter still
    // shows 1, because both come from the same person.
    await expect.poll(() => olga.evaluate(() => flights)).toBe(6);
    await expect.poll(() => olga.getByTestId('heart').textContent()).toBe('1');

    await olga.evaluate(() => {
      // An own property hides the browser's getter, so the page takes itself for hidden. Reactions
      // must then still be counted, but no pictures fly.
      Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
      flights = 0;
    });
    await boris.getByTestId('fire').click();
    await expect.poll(() => olga.getByTestId('fire').textContent()).toBe('1');
    expect(await olga.evaluate(() => flights)).toBe(0);
    const sent = (await service.requests()).filter(({ path }) => path.endsWith('/reactions'));
    expect(sent.map(({ body }) => body)).toMatchObject([{ type: 'heart' }, { type: 'heart' }, { type: 'fire' }]);
    await olga.getByTestId('reset-reactions').click();
    await expect.poll(() => olga.getByTestId('heart').textContent()).toBe('0');
  });

  check('there is a button for each that the room allows, and none is unknown', async ({ come, service }) => {
    const demo = service.hosted.roomByAlias('demo')!;
    // Set before Olga comes, so that her page starts with these settings.
    demo.reactionSettings = { heart: true, 'thumb-up': false, 'thumb-down': false, fire: true };
    const olga = await come('Olga', { isOwner: true });
    const buttons = olga.locator('[data-stats=ui_room_reaction]');
    expect(await buttons.evaluateAll((all) => all.map(({ dataset }) => dataset.testid))).toEqual(['heart', 'fire']);

    // The unknown type goes first. Once the `fire` after it is counted, the page has had its
    // chance to trip over `bomb`.
    service.hosted.postToRoom(demo.id, 'newReaction', { peerId: 'somebody', reactionType: 'bomb' });
    service.hosted.postToRoom(demo.id, 'newReaction', { peerId: 'somebody', reactionType: 'fire' });
    await expect.poll(() => buttons.allTextContents()).toEqual(['0', '1']);
    expect(await olga.evaluate(() => room!.rootStore.uiStore.roomReactions.length)).toBe(1);
  });
});

/** Three pictures fly for each reaction. */
function countFlights() {
  // Runs in the page, where nothing from this module's scope exists. Calling it again would add a
  // second observer and count twice.
  globalThis.flights = 0;
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) {
      // Counts added nodes that carry the class themselves, not ones nested inside them. Text
      // nodes have no `classList`, hence the `?.`.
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
      // A named button reads `- button "Name"` in the snapshot. This line makes sure that there
      // are buttons at all, or the next would pass on an empty toolbar.
      expect(outline).toContain('- button "');
      expect(outline).not.toMatch(/- button(?! ")/);
    }
  }

  await anna.evaluate(() => document.body.append(document.createElement('input')));
  // Neither the copy shortcut nor a `c` typed into a field may switch the camera.
  await anna.keyboard.press('Control+c');
  await anna.locator('body > input').focus();
  await anna.keyboard.press('c');
  expect(await stateOf(anna, 'Camera')).toBe('off');
  // Takes the focus out of the input, so that the next `c` counts as a shortcut.
  await anna.getByTestId('peer-slot').click();
  await anna.keyboard.press('c');
  // A key that counts shows at once, so the two above did not.
  expect(await stateOf(anna, 'Camera')).not.toBe('off');
  await expect.poll(() => stateOf(anna, 'Camera')).toBe('on');
});

check('a link counts as copied only when it is', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  // Those above choose a link in a dialog.
  await olga.evaluate((role) => room!.setRoleInRoom(role), RoomRole.CoModerator);
  // Both ways of copying fail now: the clipboard rejects and the old command reports `false`. The
  // page must not claim success.
  await olga.evaluate(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('refused'));
    document.execCommand = () => false;
  });
  await olga.getByTestId('invite').click();
  await olga.getByText('Something went wrong').waitFor();
  expect(await olga.getByText('Link copied to clipboard').count()).toBe(0);

  // The frame of another site has only the old way.
  await olga.evaluate(() => Reflect.deleteProperty(document, 'execCommand'));
  await olga.getByTestId('invite').click();
  const notice = olga.locator('.Toastify__toast').filter({ hasText: 'Link copied to clipboard' });
  const distanceFromRight = () => notice.evaluate((element) => innerWidth - element.getBoundingClientRect().right);
  expect(await distanceFromRight()).toBeLessThan(30);
  expect(await olga.evaluate(() => navigator.clipboard.readText())).toBe(`${new URL(olga.url()).origin}/room/demo`);

  // The first notice has to be gone, or the last measurement could find it instead of the new one.
  await notice.click();
  await notice.waitFor({ state: 'detached' });
  await olga.getByTestId('users-button').click();
  await olga.getByTestId('breakout-rooms').click();
  await olga.getByTestId('invite').click();
  // With the panel open the notice keeps clear of it: 360 px from the right edge, where it was
  // less than 30 before.
  expect(await distanceFromRight()).toBe(360);
});
