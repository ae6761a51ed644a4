// @ts-check
import { readFileSync, writeFileSync } from 'node:fs';
import { builtinModules } from 'node:module';
import { build } from 'vite';
import { repository } from './setup.mjs';

const runtimes = ['electron', 'chromium'];
/** A bridge script for each kind of page of the application. */
const bridgePages = ['mainPage'];

/**
 * Builds the desktop host into a folder laid out as an installation, where `out` holds the program and the bridge scripts.
 * @param {string} folder
 */
export async function buildDesktop(folder) {
  await run({
    ssr: { noExternal: true, external: ['electron'] },
    build: {
      ssr: true,
      outDir: `${folder}/out/main`,
      rolldownOptions: {
        input: Object.fromEntries(runtimes.map((runtime) => [runtime, `host/runtime/${runtime}/main.ts`])),
        external: ['electron', ...builtinModules, /^node:/],
      },
    },
  });

  // A sandboxed page can't load modules, so each bridge script is one file with its way to the host inside.
  for (const runtime of runtimes) {
    for (const page of bridgePages) {
      const name = `bridge:${page}.${runtime}`;
      const source = `
        import { transport } from '${repository}host/runtime/${runtime}/pageTransport.ts';
        import { exposeBridge } from '${repository}host/bridge/${page}.ts';
        exposeBridge(transport);`;
      await run({
        plugins: [
          {
            name: 'bridge-entry',
            resolveId: (id) => (id === name ? name : null),
            load: (id) => (id === name ? source : null),
          },
        ],
        build: {
          outDir: `${folder}/out/bridge`,
          rolldownOptions: {
            input: name,
            external: ['electron'],
            output: {
              format: runtime === 'electron' ? 'cjs' : 'iife',
              entryFileNames: `${page}.${runtime}.${runtime === 'electron' ? 'cjs' : 'js'}`,
            },
          },
        },
      });
    }
  }
  writeFileSync(`${folder}/out/bridge/none.cjs`, '// For windows that get no bridge.\n');

  const { name, version, description } = JSON.parse(readFileSync(`${repository}package.json`, 'utf8'));
  const main = 'out/main/electron.js';
  const fields = { name, productName: 'Vortaxel', version, description, type: 'module', main };
  writeFileSync(`${folder}/package.json`, JSON.stringify(fields));
}

/** @param {import('vite').InlineConfig} config */
function run(config) {
  return build({
    configFile: false,
    root: repository,
    publicDir: false,
    logLevel: 'warn',
    ...config,
    build: { emptyOutDir: false, target: 'es2022', minify: false, ...config.build },
  });
}
