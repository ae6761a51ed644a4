// @ts-check
import { cpSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { builtinModules } from 'node:module';
import react from '@vitejs/plugin-react';
import { build } from 'vite';
import { repository } from './setup.mjs';

const allRuntimes = ['electron', 'chromium'];
/** A bridge script for each kind of page of the application. */
const bridgePages = ['mainPage', 'sketchPage', 'borderPage'];

/**
 * Builds the desktop host into a folder laid out as an installation, where `out` holds the program, the bridge scripts,
 * the pages over the shared screen and the native modules.
 * @param {string} folder
 * @param {string[]} runtimes
 */
export async function buildDesktop(folder, runtimes = allRuntimes) {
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
        import { transport } from '/host/runtime/${runtime}/pageTransport.ts';
        import { exposeBridge } from '/host/bridge/${page}.ts';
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

  await run({
    root: `${repository}overlay`,
    plugins: [react()],
    build: {
      outDir: `${folder}/out/layers`,
      // The pages may load nothing from an address that holds its own content.
      assetsInlineLimit: 0,
      rolldownOptions: {
        input: ['sketch-layout', 'screenSharingBorderWindow'].map((page) => `${repository}overlay/${page}.html`),
      },
    },
  });
  copyNativeModules(`${folder}/out/native`);

  const { name, version, description } = JSON.parse(readFileSync(`${repository}package.json`, 'utf8'));
  const main = 'out/main/electron.js';
  // By the last one Linux finds the entry and the picture of a running application.
  const texts = { name, productName: 'Vortaxel', version, description, desktopName: `${name}.desktop` };
  writeFileSync(`${folder}/package.json`, JSON.stringify({ ...texts, type: 'module', main }));
}

/**
 * One file for each system that a module has a build for. That for the system's windows is installed for this system only.
 * @param {string} folder
 */
function copyNativeModules(folder) {
  mkdirSync(folder, { recursive: true });
  const modules = `${repository}node_modules`;
  for (const system of readdirSync(`${modules}/robotjs/prebuilds`)) {
    const [file] = readdirSync(`${modules}/robotjs/prebuilds/${system}`);
    cpSync(`${modules}/robotjs/prebuilds/${system}/${file}`, `${folder}/input.${system}.node`);
  }
  for (const name of readdirSync(`${modules}/@miniben90`)) {
    const system = /^x-win-(\w+-(?:x64|arm64|ia32))(?:-gnu|-msvc)?$/.exec(name)?.[1];
    if (!system) continue;
    cpSync(
      `${modules}/@miniben90/${name}/${name.replace('x-win-', 'x-win.')}.node`,
      `${folder}/windows.${system}.node`,
    );
  }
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
