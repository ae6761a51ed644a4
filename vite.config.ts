import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { loadEnv } from 'vite';
import { defineConfig } from 'vitest/config';
import { logRules } from './client/src/shared/logRules.ts';
import { createChunkNames } from './scripts/chunkGroups.ts';
import { mobileAppLinks } from './scripts/mobileAppLinks.ts';
import { roomHints } from './scripts/roomHints.ts';

const repository = fileURLToPath(new URL('.', import.meta.url));
const { version } = JSON.parse(readFileSync(`${repository}package.json`, 'utf8')) as { version: string };

/** Scripts for other threads, which are loaded by these names from the root of the client's files. */
const threadScripts = ['audio-level-worklet', 'noiseSuppressionWorklet', 'testBrowserSupportWorklet', 'timerWorker'];

export default defineConfig(({ mode }) => ({
  root: 'client',
  envDir: repository,
  // The package's own entry is its build for development.
  resolve: { alias: { 'react-router': `${repository}node_modules/react-router/dist/production/index.mjs` } },
  plugins: [react(), mobileAppLinks(loadEnv(mode, repository)), roomHints()],
  // For the first script of the page, which says what build this is and reports what fails early.
  define: {
    'import.meta.env.VERSION': JSON.stringify(version),
    'import.meta.env.BUILD_DATE': JSON.stringify(new Date().toISOString()),
    'import.meta.env.LOG_RULES': JSON.stringify(logRules),
  },
  build: {
    outDir: `${repository}dist/client`,
    emptyOutDir: true,
    // Most licences of the packages ask that their text goes along.
    license: { fileName: 'licenses.md' },
    // The oldest Safari that the client lets in.
    target: ['es2022', 'safari15.4'],
    // Where a browser does not know these hints, it loads the same files a little later.
    modulePreload: { polyfill: false },
    // The stores belong together and are needed at once.
    chunkSizeWarningLimit: 3000,
    rolldownOptions: {
      input: [
        'client/index.html',
        // The text chat alone.
        'client/chat.html',
        ...threadScripts.map((name) => `workers/${name}.ts`),
      ],
      output: {
        codeSplitting: { groups: [{ name: createChunkNames(), includeDependenciesRecursively: false }] },
        entryFileNames: ({ name }) => (threadScripts.includes(name) ? '[name].js' : 'assets/[name]-[hash].js'),
      },
    },
  },
  test: {
    root: repository,
    environment: 'node',
    // A busy machine may take its time.
    testTimeout: 30_000,
    include: ['{client,chat,workers,overlay,media-client,host,service,scripts}/**/*.test.{ts,tsx}'],
  },
}));
