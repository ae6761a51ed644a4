/*
 * Compares what the browser really shows on the `/kit` page with the palettes and with fixed
 * colours, under different themes, brands, pointers and contrast settings. `rootProperties` reads
 * the declared rules, `background` the value in force at the root, and `style` the computed value
 * of one element. The theme comes from the system or from the page's button, and a brand from
 * `client` in the address. Changes of theme are polled, since they may show only a moment after
 * the page has loaded or the button was pressed.
 */
import type { Locator, Page } from 'playwright-core';
import { darkPalette, lightPalette } from '#ui-kit/palettes.ts';
import { check, expect } from '../support/check.ts';

/** The theme's properties as the page's styles declare them, in their order. */
const rootProperties = (page: Page) =>
  page.evaluate(() =>
    [...document.styleSheets]
      .flatMap((sheet) => [...sheet.cssRules])
      .flatMap((rule) => [...rule.cssText.matchAll(/--zk-([\w-]+): (#\w+);/g)])
      .map(([, key, value]) => [key, value]),
  );

/**
 * Gives back a function and not a value, so that `expect.poll` can ask the page again each time.
 */
const background = (page: Page) => () =>
  page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--zk-bg'));

/** Read once the colours have stopped changing. */
const style = (element: Locator, property: string) =>
  element.evaluate(async (node, name) => {
    // `finished` rejects when an animation is cancelled, and `allSettled` carries on regardless.
    // With no animation running it goes straight to the read.
    await Promise.allSettled(node.getAnimations().map((animation) => animation.finished));
    return getComputedStyle(node).getPropertyValue(name);
  }, property);

check('another theme changes the properties of the root and the style of no element', async ({ open }) => {
  const page = await open('/kit');
  // Takes the class and style attributes of every element in these sections. If they stay equal,
  // the new colours can have come only through the properties.
  const ownStyles = () =>
    page
      .locator('#Buttons *, #Colours *, #Text *, #Menus *')
      .evaluateAll((nodes) => nodes.map((node) => [node.getAttribute('class'), node.getAttribute('style')]));
  await page.getByTestId('kit-primary').waitFor();
  // Comparing the entries as a list checks the order of the properties along with their values.
  expect(await rootProperties(page)).toEqual(Object.entries(lightPalette));
  const before = await ownStyles();

  await page.getByTestId('kit-theme').click();
  await expect.poll(() => rootProperties(page)).toEqual(Object.entries(darkPalette));
  expect(await ownStyles()).toEqual(before);
  expect(await style(page.getByTestId('kit-primary'), 'background-color')).toBe('rgb(29, 81, 254)');
});

check('a dark system gets the dark theme, except on a page that has a theme of its own', async ({ open }) => {
  const page = await open('/kit', { theme: 'dark' });
  await expect.poll(background(page)).toBe(darkPalette.bg);
  await page.goto('/free-call');
  await expect.poll(background(page)).toBe(lightPalette.bg);
});

check("a link's brand stays with its tab", async ({ open }) => {
  // This address leads on to another one at once.
  const page = await open('/?client=trovemund', { theme: 'dark' });
  await expect.poll(background(page)).toBe('#011811');
  // The second address names no brand, so the colour must have been kept from the first.
  await page.goto('/kit');
  await expect.poll(background(page)).toBe('#011811');

  const otherTab = await open('/kit', { sameAs: page });
  await expect.poll(background(otherTab)).toBe(darkPalette.bg);
});

// "constructor" is a name that every plain object inherits, so a brand looked up without care
// would seem to exist.
check.for(['Vortaxel', 'constructor'])('"%s" as a brand gets a page that says so', async (brand, { open }) => {
  const page = await open(`/kit?client=${brand}`);
  await page.getByRole('heading', { name: 'Something went wrong' }).waitFor();
  await page.getByText(`Unknown Domain: ${brand}`).waitFor();
  // The unknown brand must not stick to the tab as a known one does, or the kit page would not
  // come back.
  await page.goto('/kit');
  await page.getByTestId('kit-primary').waitFor();
});

// With a mouse, hovering and pressing have a colour each. On a touch screen both stay at the same
// colour, so no hover is left behind after a tap.
check.for([
  ['a mouse', false, ['rgb(208, 214, 234)', 'rgb(22, 52, 152)']],
  ['a touch screen', true, ['rgb(232, 235, 245)', 'rgb(232, 235, 245)']],
] as const)('the colours of a button under %s', async ([, isPhone, expected], { open }) => {
  const page = await open('/kit', { isPhone });
  const button = page.locator('#kit-secondary-icon-button');
  await button.hover();
  const hovered = await style(button, 'background-color');
  // The pointer still rests on the button and is not released, so the second colour is read during
  // the press.
  await page.mouse.down();
  expect([hovered, await style(button, 'background-color')]).toEqual(expected);
});

check('an unknown variant is "secondary", an unknown preset looks as the text around it', async ({ open }) => {
  const page = await open('/kit');
  // This is the colour that the secondary button has on a touch screen in the test above.
  expect(await style(page.getByTestId('kit-unknown'), 'background-color')).toBe('rgb(232, 235, 245)');
  expect(await style(page.locator('#kit-unknown-preset'), 'font')).toBe('20px / 24px "PT Root UI Bold", sans-serif');
});

check('every button shows that the keyboard has reached it', async ({ open }) => {
  const page = await open('/kit');
  await page.getByTestId('kit-primary').waitFor();
  // Browsers show the ring for focus set by a script only if the keyboard was used last, so one
  // real key press comes first.
  await page.keyboard.press('Tab');
  // Tabs, selects and the dots of pages have signs of their own.
  const withoutRing = await page
    .locator('button:enabled:visible:not([role], [id^=pagination-indicator])')
    .evaluateAll((buttons) =>
      buttons
        .filter((button) => {
          button.focus();
          return getComputedStyle(button).outlineStyle === 'none';
        })
        .map((button) => button.outerHTML),
    );
  expect(withoutRing).toEqual([]);
});

check('a tooltip stands beside its button while the pointer rests there', async ({ open }) => {
  const page = await open('/kit');
  const button = page.locator('#Tooltips').getByRole('button', { name: 'top', exact: true });
  const tooltip = page.getByRole('tooltip', { name: 'Copy the link' });
  // In the middle of the window there is room for the tooltip above its button.
  await button.evaluate((node) => node.scrollIntoView({ block: 'center' }));
  await button.hover();
  const box = (await tooltip.boundingBox())!;
  // The gap is ten pixels: a tooltip at y 100 with a height of 30 belongs to a button at 140. Less
  // than half a pixel of difference is let through.
  expect(box.y + box.height + 10).toBeCloseTo((await button.boundingBox())!.y, 0);
  await page.mouse.move(0, 0);
  await tooltip.waitFor({ state: 'detached' });
});

check.for(['light', 'dark'] as const)(
  'in a %s contrast theme of the system people see what is on, and every icon',
  async (theme, { open }) => {
    const page = await open('/kit', { theme });
    await page.emulateMedia({ forcedColors: 'active' });
    // Focus and pointer are taken away first, so that two pictures differ by the control's state
    // and not by a ring or a hover colour.
    const look = async (control: Locator) => {
      await control.blur();
      await page.mouse.move(0, 0);
      return (await control.screenshot({ animations: 'disabled' })).toString('base64');
    };
    const choices = page.locator('#Choices');
    for (const control of [
      choices.getByLabel('I agree'),
      choices.getByLabel('Moderators'),
      choices.getByLabel('Waiting room'),
      page.locator('#Tabs').getByRole('button', { name: 'Fill' }).first(),
    ]) {
      const whenOff = await look(control);
      await control.click();
      // Equal pictures would mean that on and off look the same once the system replaces the
      // colours.
      expect(await look(control), String(control)).not.toBe(whenOff);
    }

    const leave = page.locator('#Buttons').getByRole('button', { name: 'Leave' });
    expect(await style(leave.locator('svg'), 'color')).toBe(await style(leave, 'color'));
  },
);
