import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

/** The checks in real browsers: `npx vitest run --config e2e/vitest.config.ts <file>`. */
export default defineConfig({
  test: {
    root: fileURLToPath(new URL('..', import.meta.url)),
    include: ['e2e/**/*.e2e.ts'],
    globalSetup: 'e2e/support/buildClient.ts',
    // Every file starts browsers of its own, which keep two cores busy; more of them at once only slow each other down.
    maxWorkers: Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2))),
    // The browser speaks English, and writes the names of files in all letters.
    env: { LC_ALL: 'C.UTF-8' },
    // Calls between several browsers take five times as long while the other files run.
    testTimeout: 120_000,
    hookTimeout: 60_000,
    // A busy machine may take its time; what holds is seen at once all the same.
    expect: { poll: { timeout: 15_000 } },
  },
});
