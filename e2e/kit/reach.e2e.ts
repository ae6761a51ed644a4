/*
 * Checks that the controls of the join form, the call, its menus, banners, the chat and the event
 * page can be pressed at many window sizes. pressAll installs watchPresses in the page, which
 * swallows presses and notes what they hit, then sends a real mouse to the middle of one control
 * after another. In the end endPresses lifts the block and names the controls that were missed.
 * inEach repeats this per size and collects the misses, so an empty object means that nothing was
 * out of reach. The page stays deaf to presses until endPresses has run, so real clicks belong
 * before or after pressAll.
 */
import type { Page } from 'playwright-core';
import { askAsOwner } from '../support/person.ts';
import { check, expect, join, leave } from '../support/visitor.ts';
import { buttonOf, isOpen, openersOn } from './menusOn.ts';

/**
 * Width and height in CSS pixels, which is why zoom appears as a smaller window: 1280 x 800 at 200
 * % leaves 640 x 400.
 */
const windows = [
  [320, 640],
  [390, 800],
  [640, 800],
  [768, 800],
  [1024, 800],
  // A laptop at 200 % zoom.
  [640, 400],
] as const;
const phones = [
  [320, 568],
  [390, 844],
  // On its side.
  [844, 390],
] as const;

/**
 * Links are named a second time because :enabled does not match them: without the last part none
 * would be pressed.
 */
const controls = ':is(button, a[href], input, textarea, select):enabled, a[href]';
const bars = '#room-header, #control-panel';
/**
 * The banner is a popup too but no menu, so it is left out here.
 */
const menus = '.popup:not([data-qa-id=announcement-popup]), [role][tabindex="-1"]';

/** Presses every control where it is seen, after scrolling where the page does. Answers those that felt nothing. */
async function pressAll(page: Page, places: string): Promise<string[]> {
  // The function is sent to the page as source, where nothing of this module exists. That is why
  // the selectors travel as arguments.
  const count = await page.evaluate(watchPresses, [places, controls] as const);
  for (let index = 0; index < count; index += 1) {
    let place = await page.evaluate((wanted) => placeOf(wanted), index);
    // Nested scrolling boxes may need several turns. After five the control is pressed wherever it
    // is, and shows up among the missed ones if the press lands elsewhere.
    for (let tries = 0; place.by && tries < 5; tries += 1) {
      await page.mouse.move(place.x, place.y);
      await page.mouse.wheel(0, place.by);
      await page.waitForTimeout(100);
      place = await page.evaluate((wanted) => placeOf(wanted), index);
    }
    // One click per control, in the order of the list: endPresses matches the presses with the
    // controls by position alone.
    await page.mouse.click(place.x, place.y);
  }
  return page.evaluate(() => endPresses());
}

declare global {
  /** Where to press a control; with `by`, where to turn the wheel first, and how far. */
  var placeOf: (index: number) => { x: number; y: number; by?: number };
  /** Which controls no press has reached. */
  var endPresses: () => string[];
}

/** Runs in the page. Presses do nothing there until they are ended. */
function watchPresses([places, wanted]: readonly [string, string]) {
  // The list is fixed here, and its indexes are what pressAll passes to placeOf. Controls that are
  // transparent or hidden at this moment are left out, and ones that appear later are not tried.
  const shown = [...document.querySelectorAll(places)]
    .flatMap((place) => [...place.querySelectorAll<HTMLElement>(wanted)])
    .filter((control) => control.checkVisibility({ opacityProperty: true, visibilityProperty: true }));
  const pressed: Element[] = [];
  // One abort removes the listeners of all five event types.
  const listening = new AbortController();
  for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']) {
    const listen = (event: Event) => {
      // Capturing on the window comes before handlers on the elements below, so a press neither
      // opens, sends nor closes anything while the controls are being tried.
      event.stopImmediatePropagation();
      event.preventDefault();
      // A click brings all five events, but must be noted once to keep the positions in step.
      if (type === 'pointerdown') pressed.push(event.target as Element);
    };
    window.addEventListener(type, listen, { capture: true, signal: listening.signal });
  }

  globalThis.placeOf = (index) => {
    const control = shown[index]!;
    // A link that wraps has a box per line, and the middle of the rectangle around them may lie in
    // neither. The first line is pressed instead.
    const { left, top, width, height } = control.getClientRects()[0] ?? control.getBoundingClientRect();
    const [x, y] = [left + width / 2, top + height / 2];
    for (let box = control.parentElement; box; box = box.parentElement) {
      // Boxes that cannot scroll, or have nothing to scroll, are passed over on the way up.
      if (!/auto|scroll/.test(getComputedStyle(box).overflowY) || box.scrollHeight <= box.clientHeight) continue;
      const frame = box.getBoundingClientRect();
      // Only the part of the box inside the window counts, as the rest cannot be seen either.
      const [upper, lower] = [Math.max(frame.top, 0), Math.min(frame.bottom, innerHeight)];
      const middle = (upper + lower) / 2;
      // The innermost box that cuts the control off is scrolled first, and outer ones follow in
      // later calls. In a box from 100 to 500 a control at 700, 40 high, gives y = 720, middle =
      // 300 and by = 420, which centres it. A control taller than its box never fits, but once
      // centred it gives by = 0, which ends the turning in pressAll.
      if (top < upper || top + height > lower) return { x: frame.left + frame.width / 2, y: middle, by: y - middle };
    }
    return { x, y };
  };
  globalThis.endPresses = () => {
    listening.abort();
    // A press on an icon inside a button counts for the button. With no press at this position,
    // contains(null) is false and the control is reported.
    return shown
      .filter((control, index) => !control.contains(pressed[index] ?? null))
      .map((control) => control.id || control.outerHTML.slice(0, 200));
  };
  return shown.length;
}

/** The same for the bars of a call or an event, and for every menu that opens from them. */
async function pressBarsAndMenus(page: Page) {
  const missed = await pressAll(page, bars);
  // Collected after pressAll has made the page answer to presses again, since the next step really
  // opens the menus.
  for (const opener of await openersOn(page, bars)) {
    await buttonOf(page, opener).click();
    await page.waitForTimeout(600);
    // The prefix tells from which button the menu came: `people > mute` is a row `mute` in the
    // menu of `people`.
    missed.push(...(await pressAll(page, menus)).map((row) => `${opener[0]} > ${row}`));
    await page.keyboard.press('Escape');
    // A menu still open could cover the next button, so the loop goes on only when this one
    // reports itself closed.
    await expect.poll(() => isOpen(page, opener)).toBe(0);
  }
  return missed;
}

/** What is out of reach, by the size of the window. */
async function inEach(sizes: readonly (readonly [number, number])[], page: Page, press: () => Promise<string[]>) {
  const found: Record<string, string[]> = {};
  for (const [width, height] of sizes) {
    await page.setViewportSize({ width, height });
    // What lay behind a sheet lightens up slowly.
    await page.waitForTimeout(600);
    const missed = await press();
    // Sizes without a miss get no entry, which lets callers compare with {}.
    if (missed.length > 0) found[`${width} x ${height}`] = missed;
  }
  return found;
}

check.for([
  ['a guest in a window', { isOwner: false, isPhone: false }],
  ['the owner in a window', { isOwner: true, isPhone: false }],
  ['a guest on a phone', { isOwner: false, isPhone: true }],
  ['the owner on a phone', { isOwner: true, isPhone: true }],
] as const)('the join form can be used after a failure: %s', async ([, person], { service, visit }) => {
  const page = await visit(person);
  // The first attempt to join is refused, so the form is tried in the state it returns to, with
  // the error notice still over it.
  await service.control('refuseMedia', { what: 'join', count: 1 });
  await join(page);
  // This notice stays.
  await page.getByText('Connection error').waitFor();
  await page.locator('#join-icon-button:enabled').waitFor();
  await page.locator('#support-icon-button').waitFor();
  expect(await inEach(person.isPhone ? phones : windows, page, () => pressAll(page, 'section'))).toEqual({});
});

check.for([
  ['in a window', false],
  ['on a phone', true],
] as const)(
  'bars and menus of a webinar can be used %s while a question waits for an answer',
  { timeout: 300_000 },
  async ([, isPhone], { enter }) => {
    const speaker = await enter('Olga', { room: 'stage', isOwner: true });
    await speaker.getByRole('button', { name: 'Start the broadcast' }).click();
    const olga = await enter('Olga', { room: 'stage', isOwner: true, isPhone });
    await olga.getByText('Would you like to join as a speaker?').waitFor();
    if (!isPhone) {
      // In a window the bars are tried first before the chat button is pressed, then once more
      // together with the menus after it.
      expect(await inEach(windows, olga, () => pressAll(olga, bars))).toEqual({});
      await olga.getByTestId('chat-button').click();
    }
    // Letters at 130 % make a phone of 360 pixels that narrow.
    const sizes = isPhone ? ([...phones, [277, 492]] as const) : windows;
    expect(await inEach(sizes, olga, () => pressBarsAndMenus(olga))).toEqual({});
  },
);

check("the host's banner can be used beside the chat", async ({ enter }) => {
  const olga = await enter('Olga', { room: 'stage', isOwner: true });
  await olga.getByRole('button', { name: 'Start the broadcast' }).waitFor();
  // Before the chat button is pressed only the wide windows matter: the filter keeps 768 and 1024,
  // and 1000 x 460 is added as a low one. Afterwards all sizes are tried.
  const wide = [[1000, 460], ...windows.filter(([width]) => width > 640)] as const;
  expect(await inEach(wide, olga, () => pressAll(olga, '#grid-desktop'))).toEqual({});
  await olga.getByTestId('chat-button').click();
  expect(await inEach(windows, olga, () => pressAll(olga, '#grid-desktop'))).toEqual({});
});

const banner = { title: 'How to hold a webinar that people stay in', description: 'Today', buttonText: 'Read' };
/**
 * `room` is an alias that the service must already know, for the id is looked up without a
 * fallback.
 */
const showBanner = (service: Parameters<typeof askAsOwner>[0], room: string, texts = banner) =>
  askAsOwner(service, 'POST', `rooms/${service.hosted.roomByAlias(room)!.id}/calls/announcements`, texts);

check('a phone on its side shows the button of the longest banner', async ({ enter, service }) => {
  const anna = await enter('Anna', { isPhone: true });
  // These make 96 and 200 characters, spaces included. Shorter texts would need less room and
  // prove less about the button.
  await showBanner(service, 'demo', { ...banner, title: 'Title '.repeat(16), description: 'Text '.repeat(40) });
  const popup = '[data-qa-id=announcement-popup]';
  await anna.locator(popup).waitFor();
  const sides = [
    [740, 310],
    [568, 240],
  ] as const;
  expect(await inEach(sides, anna, () => pressAll(anna, popup))).toEqual({});
});

check('a viewer on a phone reaches the buttons of the picture under a folded banner', async ({ enter, service }) => {
  const olga = await enter('Olga', { room: 'stage', isOwner: true });
  await olga.getByRole('button', { name: 'Start the broadcast' }).click();
  const anna = await enter('Anna', { room: 'stage', isPhone: true });
  // Taps are part of the test: Playwright taps only what nothing else covers, so a banner over the
  // picture's buttons would let the later ones time out.
  await anna.getByLabel('Exit slot full screen').tap();
  await showBanner(service, 'stage');
  await anna.getByTestId('collapse-expand').tap();
  await anna.getByTestId('slot-fullscreen').tap();
  await anna.getByLabel('Exit slot full screen').tap();

  const fillsScreen = () => anna.evaluate(() => document.fullscreenElement !== null);
  // Leaving the slot's full screen does not end the browser's, which is given up only after the
  // person has left the call.
  expect(await fillsScreen()).toBe(true);
  await leave(anna);
  await anna.waitForURL('**/end-call/**');
  await expect.poll(fillsScreen).toBe(false);
});

check.for([
  ['in a window', false],
  ['on a phone', true],
] as const)('the chat can be used %s while a banner is up', async ([, isPhone], { enter, service }) => {
  const anna = await enter('Anna', { isPhone });
  await showBanner(service, 'demo');
  await anna.getByText(banner.title).waitFor();
  if (isPhone) {
    await anna.getByTestId('more-controls-button').tap();
    await anna.locator('.popup').getByTestId('chat-button').tap();
    await anna.getByLabel('Expand the chat').tap();
  }
  await anna.locator('textarea').fill('Hello');
  // In a window the banner stands beside the chat, so both must be usable. On a phone only the
  // chat is tried.
  const places = isPhone ? '[data-panel-name=chat]' : '[data-panel-name=chat], [data-qa-id=announcement-popup]';
  // The first two phones are the upright ones, so the one on its side is left out.
  const sizes = isPhone ? phones.slice(0, 2) : windows;
  expect(await inEach(sizes, anna, () => pressAll(anna, places))).toEqual({});
});

check.for([
  ['in a window', false],
  ['on a phone', true],
] as const)('the page of an event can be used %s', async ([, isPhone], { open, service }) => {
  // A start ten seconds ago means that the event has already begun when the page opens.
  const showing = { playbackId: 'welcome-show', startDate: new Date(Date.now() - 10_000) };
  const { id } = await (await askAsOwner(service, 'POST', 'playback-events', showing)).json();
  const page = await open(`/event/${id}`, { isPhone });
  const sizes = isPhone ? phones : windows;
  await page.locator('#username-input').waitFor();
  // Presses are swallowed here, so the submit button can be tried at all sizes without sending the
  // form. The real submission follows below.
  expect(await inEach(sizes, page, () => pressAll(page, 'form'))).toEqual({});
  await page.locator('#username-input').fill('Anna');
  await page.locator('button[type=submit]').click();
  await page.locator('#control-panel').waitFor();
  expect(await inEach(sizes, page, () => pressBarsAndMenus(page))).toEqual({});
});
