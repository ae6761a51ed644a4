import type { Page } from 'playwright-core';
import { sharePdf } from '../support/pdfOf.ts';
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

  await sharePdf(olga, ['0 1 0']);
});
