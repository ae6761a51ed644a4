/*
 * Opens two addresses of the built client in separate browser contexts and expects rendered text
 * and no uncaught page error.
 */
import { check, expect } from './check.ts';

check.for([
  ['/', 'light'],
  ['/spaces/any', 'dark'],
] as const)('the built client starts cold at %s', async ([address, theme], { open }) => {
  const page = await open(address, { theme, isPhone: theme === 'dark' });
  await expect.poll(() => page.locator('#root').textContent()).toBeTruthy();
  expect(page.log.filter((line) => line.startsWith('uncaught'))).toEqual([]);
});
