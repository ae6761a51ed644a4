/*
 * Makes a current browser act like an older one by deleting built-in methods before the page's own
 * code runs. With a list of newer methods gone, a call between two people and a shared PDF must
 * still work. With `Object.hasOwn` gone, the page must show the hint about an outdated browser and
 * nothing else. A script added with `addInitScript` takes effect at the next navigation, so it has
 * to be in place before the address under test is opened.
 */
import type { Page } from 'playwright-core';
import texts from '../../client/src/locales/unsupportedBrowser.ru.ts';
import { sharePdf } from '../support/pdfOf.ts';
import { check, framesOf, expect } from '../support/visitor.ts';

/** Runs in the page. What the oldest browser that is let in lacks. */
function forgetNewMethods() {
  // The iterator helpers belong to the prototype that all built-in iterators share, which has no
  // global name in older engines. It is reached from an array iterator by going up two prototypes.
  const missing: [object, string[]][] = [
    [Array.prototype, ['toSorted', 'toReversed', 'toSpliced', 'with']],
    [Promise, ['withResolvers', 'try']],
    [Set.prototype, ['union', 'intersection', 'difference', 'isSubsetOf']],
    [Object.getPrototypeOf(Object.getPrototypeOf([].values())), ['map', 'filter', 'some', 'every', 'find', 'toArray']],
    [Object, ['groupBy']],
    [URL, ['canParse', 'parse']],
    [AbortSignal, ['any', 'timeout']],
    [globalThis, ['requestIdleCallback', 'OffscreenCanvas', 'scheduler', 'navigation']],
  ];
  // A name that the browser does not have is no error for `Reflect.deleteProperty`, so the list
  // may run ahead of the browser in use.
  for (const [owner, names] of missing) for (const name of names) Reflect.deleteProperty(owner, name);
}

check('the oldest browser that is let in holds a call and shares a file', { timeout: 300_000 }, async ({ enter }) => {
  const prepare = (page: Page) => page.addInitScript(forgetNewMethods);
  const olga = await enter('Olga', { isOwner: true, hasDevices: true, prepare });
  const boris = await enter('Boris', { prepare });
  await expect.poll(() => framesOf(boris, 'Olga')).toBeGreaterThan(5);

  await sharePdf(olga, ['0 1 0']);
});

check('an older browser says that it is one, and runs nothing of the client', async ({ open }) => {
  const page = await open('/v1/health', { language: 'ru' });
  await page.addInitScript(() => Reflect.deleteProperty(Object, 'hasOwn'));
  for (const address of ['/room/demo', '/chat.html']) {
    await page.goto(address);
    // The whole text of the body is compared, so anything shown beside the hint fails the check
    // too.
    expect(await page.locator('body').innerText()).toBe(texts.hintOutdated);
    expect([await page.title(), await page.locator('script').count()]).toEqual(['Vortaxel', 1]);
  }
});
