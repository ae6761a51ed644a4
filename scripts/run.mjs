// @ts-check
import { prepare } from './setup.mjs';

// Runs a script in TypeScript: `node scripts/run.mjs scripts/check-texts.ts`. What it needs is imported from its top.

prepare();
const { runnerImport } = await import('vite');

/** Stores show toasts, and those bring styles, for which there is no page here. */
const withoutStyles = {
  name: 'without-styles',
  enforce: /** @type {const} */ ('pre'),
  /** @param {string} address */
  resolveId: (address) => (address.endsWith('.css') ? '\0styles' : undefined),
  /** @param {string} id */
  load: (id) => (id === '\0styles' ? 'export default {}' : undefined),
};
await runnerImport(`./${process.argv[2]}`, { plugins: [withoutStyles] });
