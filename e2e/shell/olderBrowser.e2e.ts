import type { Page } from 'playwright-core';
import { pdfOf } from '../support/pdfOf.ts';
import { check, framesOf, expect } from '../support/visitor.ts';

/** Runs in the page. What the oldest browser that is let in lacks. */
function forgetNewMethods() {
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
  for (const [owner, names] of missing) for (const name of names) Reflect.deleteProperty(owner, name);
}

check('the oldest browser that is let in holds a call and shares a file', { timeout: 300_000 }, async ({ enter }) => {
  const prepare = (page: Page) => page.addInitScript(forgetNewMethods);
  const olga = await enter('Olga', { isOwner: true, hasDevices: true, prepare });
  const boris = await enter('Boris', { prepare });
  await expect.poll(() => framesOf(boris, 'Olga')).toBeGreaterThan(5);

  const chooser = olga.waitForEvent('filechooser');
  await olga.locator('#demo-button-icon-button').click();
  await olga.locator('#File-sharing').click();
  await (await chooser).setFiles({ name: 'Plan.pdf', mimeType: 'application/pdf', buffer: pdfOf(['0 1 0']) });
  await olga.locator('[data-testid=pdf-page] canvas').first().waitFor({ timeout: 90_000 });
});
