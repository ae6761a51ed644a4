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
import { outdatedBrowsers } from './scripts/outdatedBrowsers.ts';
import { roomHints } from './scripts/roomHints.ts';
import { threadScripts } from './scripts/threadScripts.ts';

const repository = fileURLToPath(new URL('.', import.meta.url));
const { version } = JSON.parse(readFileSync(`${repository}package.json`, 'utf8')) as { version: string };
const withoutStorage = '--no-experimental-webstorage';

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
    outdatedBrowsers,
    roomHints(),
    threadScripts(
      `${repository}workers/audio-level-worklet.ts`,
      `${repository}workers/noiseSuppressionWorklet.ts`,
      `${repository}workers/testBrowserSupportWorklet.ts`,
      `${repository}workers/timerWorker.ts`,
    ),
    effectsKitFiles,
  ],
  css: {
    postcss: {
      plugins: [
        {
          postcssPlugin: 'older-viewport-units',
          // Chromium before 108 leaves out each line with one of the newer units, and takes the line before it.
          // What places things by anchors knows these units.
          Declaration(line) {
            const value = line.value.replaceAll(/(?<=\d)dv(?=[hw]\b)/g, 'v');
            if (value !== line.value && !value.includes('anchor')) line.cloneBefore({ value });
          },
        },
      ],
    },
  },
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
    // From 25 on Node has a `localStorage` of its own, which would take the place of the page's.
    execArgv: process.allowedNodeEnvironmentFlags.has(withoutStorage) ? [withoutStorage] : [],
    // From 21 on Node's `navigator` speaks the system's language.
    env: { LC_ALL: 'en_US.UTF-8' },
    // A busy machine may take its time.
    testTimeout: 30_000,
    include: ['{client,chat,workers,overlay,media-client,host,service,scripts}/**/*.test.{ts,tsx}'],
  },
}));
