/*
 * Checks that the built client can start: cold at two addresses, in a browser that refuses
 * storage, and with script files that can be loaded one after another. It also checks how the
 * server answers addresses with a dot near the end. Page checks look for a landmark element and
 * then for uncaught errors in the page log, while the last check only reads the built files from
 * the directory that vitest injects.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { inject } from 'vitest';
import { check, expect } from '../support/check.ts';

const uncaught = (log: string[]) => log.filter((line) => line.startsWith('uncaught'));

check.for([
  ['/', '[data-testid="sign-in"]', 'light'],
  ['/room/demo', '#join-icon-button', 'dark'],
] as const)('the built client starts cold at %s', async ([address, landmark, theme], { open }) => {
  // The dark row doubles as the phone row, so two runs cover both themes and both kinds of device.
  const page = await open(address, { theme, isPhone: theme === 'dark' });
  await page.locator(landmark).waitFor();
  expect(uncaught(page.log)).toEqual([]);
});

check('a browser that keeps nothing still brings the person into a call', async ({ open }) => {
  const page = await open('/v1/health');
  // An init script runs before the page's own scripts on later navigations, so it has to be added
  // before going to the room.
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    // The getter itself throws, so merely reading `window.localStorage` fails, not just a call on
    // it.
    for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { get: refuse });
    IDBFactory.prototype.open = refuse;
  });
  await page.goto('/room/demo?participantName=Anna');
  await page.locator('#join-icon-button').click();
  await page.locator('#grid-desktop').waitFor();

  // One line is expected for the whole visit, however often the client turns to storage.
  expect(page.log.filter((line) => line.includes('Get local storage error'))).toHaveLength(1);
  expect(uncaught(page.log)).toEqual([]);
});

check('an address that ends like a file is a page for a person and a missing file for a page', async ({ service }) => {
  const statusOf = async (path: string, accept: string) =>
    (await fetch(service.origin + path, { headers: { accept } })).status;
  expect(await statusOf('/chat/demo/A.Smith', 'text/html,*/*')).toBe(200);
  expect(await statusOf('/assets/gone.js', '*/*')).toBe(404);
});

check('no two files of the client need each other first', () => {
  const folder = `${inject('clientDirectory')}/assets`;
  // Matches static imports in minified form, such as `from"./a.js"` and `import"./a.js"`. A
  // dynamic `import("./a.js")` has a parenthesis there and is passed over, since it need not be
  // loaded first.
  const importsOf = (file: string) =>
    [...readFileSync(`${folder}/${file}`, 'utf8').matchAll(/(?:from|import)"\.\/([^"]+\.js)"/g)].map(
      ([, name]) => name!,
    );
  const scripts = readdirSync(folder).filter((file) => file.endsWith('.js'));
  // Without this an empty folder would pass the check below.
  expect(scripts.length).toBeGreaterThan(10);
  const left = new Map(scripts.map((file) => [file, importsOf(file)]));
  // In the order in which a browser can start them.
  const findReady = () => scripts.filter((file) => left.get(file)?.every((name) => !left.has(name)));
  // Each round removes the files whose imports are all gone already. If a imports b, the first
  // round removes b and the second a; if b also imports a, neither is ever ready and both stay in
  // `left`. Removed files are not found again, because `left.get` gives undefined for them.
  for (let ready = findReady(); ready.length; ready = findReady()) for (const file of ready) left.delete(file);
  expect([...left.keys()]).toEqual([]);
});
