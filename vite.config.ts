import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { loadEnv } from 'vite';
import { defineConfig } from 'vitest/config';
import { logRules } from './client/src/shared/logRules.ts';
import { createChunkNames } from './scripts/chunkGroups.ts';
import { effectsKitFile, effectsKitFiles } from './scripts/effectsKitFiles.ts';
import { firstFiles } from './scripts/firstFiles.ts';
import { mobileAppLinks } from './scripts/mobileAppLinks.ts';
import { roomHints } from './scripts/roomHints.ts';
import { threadScripts } from './scripts/threadScripts.ts';

const repository = fileURLToPath(new URL('.', import.meta.url));
const { version } = JSON.parse(readFileSync(`${repository}package.json`, 'utf8')) as { version: string };

export default defineConfig(({ mode }) => ({
  root: 'client',
  envDir: repository,
  resolve: {
    alias: {
      // The package's own entry is its build for development.
      'react-router': `${repository}node_modules/react-router/dist/production/index.mjs`,
      // What the build puts around each `import()`.
      '\0vite/preload-helper.js': `${repository}client/src/modules/Chunks/importFiles.ts`,
    },
  },
  plugins: [
    react(),
    mobileAppLinks(loadEnv(mode, repository)),
    firstFiles,
    roomHints(),
    threadScripts(
      `${repository}workers/audio-level-worklet.ts`,
      `${repository}workers/noiseSuppressionWorklet.ts`,
      `${repository}workers/testBrowserSupportWorklet.ts`,
      `${repository}workers/timerWorker.ts`,
    ),
    effectsKitFiles,
  ],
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
    modulePreload: {
      // Where a browser does not know these hints, it loads the same files a little later.
      polyfill: false,
      // The build leaves out the module's own file where it needs no other.
      resolveDependencies: (file, others, { hostType }) =>
        hostType === 'js' ? [...new Set([file, ...others])] : others,
    },
    // The stores belong together and are needed at once.
    chunkSizeWarningLimit: 3000,
    rolldownOptions: {
      input: [
        'client/index.html',
        // The text chat alone.
        'client/chat.html',
        // The effects kit, which the page loads by its address.
        'workers/effects/effectsKit.ts',
      ],
      output: {
        entryFileNames: ({ name }) => (name === 'effectsKit' ? effectsKitFile : 'assets/[name]-[hash].js'),
        codeSplitting: { groups: [{ name: createChunkNames(), includeDependenciesRecursively: false }] },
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
