// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { lightPalette } from './palettes.ts';

// The themes are built while their module loads, so each test needs a fresh module, and no brand
// kept in the tab by an earlier one.
beforeEach(() => {
  vi.resetModules();
  sessionStorage.clear();
});

/** The themes are built for the brand that the page has when they are loaded. */
async function loadThemes(search: string) {
  // The address has to be set before the import, which reads the brand from it.
  history.replaceState(null, '', `/${search}`);
  return import('./themes.ts');
}

/**
 * Reads the stylesheet back into an object. Only values written as "#" and word characters match;
 * a colour in another notation would be missing here and fail the comparison with the palette.
 */
const rootProperties = (styles: string) =>
  Object.fromEntries([...styles.matchAll(/--zk-([\w-]+): (#\w+);/g)].map(([, key, value]) => [key, value]));

test('the root gets the whole palette in its order', async () => {
  const { lightTheme } = await loadThemes('');
  const properties = rootProperties(lightTheme.styles);
  // Entries are compared as lists because toEqual ignores the order of an object's keys.
  expect(Object.entries(properties)).toEqual(Object.entries(lightPalette));
  expect(Object.keys(properties)).toHaveLength(55);
});

test("a brand's colours go to the page, and canvases keep the palette's own", async () => {
  const { darkTheme } = await loadThemes('?client=trovemund');
  expect(rootProperties(darkTheme.styles)).toMatchObject({ bg: '#011811', accent03: '#2CC5BC' });
  // rawColors is the palette before the brand's colours are merged in, so the same keys differ
  // from those in the stylesheet.
  expect(darkTheme.rawColors).toMatchObject({ bg: '#1D1D2C', accent03: '#A5B9FF' });
  expect(darkTheme.colors.bg).toBe('var(--zk-bg)');
});

test('a link with an unknown brand shows a readable page, and the tab forgets the brand', async () => {
  // Every plain object inherits "constructor", so a lookup that doesn't check for own keys would
  // take it for a known brand.
  sessionStorage.setItem('zkClient', '"constructor"');
  await expect(loadThemes('')).rejects.toThrow('Unknown Domain');
  expect(document.body.textContent).toContain('constructor');
  expect(document.querySelector('a')?.getAttribute('href')).toBe('/');

  // The storage is deliberately not cleared here: the second load succeeds only if the failed one
  // removed the stored brand.
  vi.resetModules();
  await expect(loadThemes('')).resolves.toBeDefined();
});
