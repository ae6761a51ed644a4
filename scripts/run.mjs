// @ts-check
import { prepare } from './setup.mjs';

// Runs a script in TypeScript: `node scripts/run.mjs scripts/check-texts.ts`. What it needs is imported from its top.

prepare();
const { runnerImport } = await import('vite');
await runnerImport(`./${process.argv[2]}`);
