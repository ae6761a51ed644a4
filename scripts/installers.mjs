// @ts-check
import { spawnSync } from 'node:child_process';
import { cpSync, existsSync, renameSync, rmSync } from 'node:fs';
import { prepare, repository } from './setup.mjs';

// Builds the installers of this system into dist/installers. The packaging tool and Electron come from the internet.
// Further words go to the tool: npm run installers -- --mac --arm64
// VORTAXEL_SETTINGS names a file with the addresses of a deployment (host/settings.ts), which is packed with it.

prepare();
const { build } = await import('vite');
const { buildDesktop } = await import('./buildDesktop.mjs');

const folder = `${repository}dist/installation`;
rmSync(folder, { recursive: true, force: true });
await buildDesktop(folder);
await build({ logLevel: 'warn', build: { outDir: `${folder}/spa-bundle` } });
if (process.env.VORTAXEL_SETTINGS) cpSync(process.env.VORTAXEL_SETTINGS, `${folder}/settings.json`);

const tool = ['--yes', 'electron-builder@26', '--config', 'host/packaging/electron-builder.json', '--publish', 'never'];
const { status } = spawnSync('npx', [...tool, ...process.argv.slice(2)], { stdio: 'inherit', shell: true });
process.exitCode = status ?? 1;

// The client offers this one for download under a name without the processor.
const intelImage = `${repository}dist/installers/vortaxel-x64-latest.dmg`;
if (existsSync(intelImage)) renameSync(intelImage, `${repository}dist/installers/vortaxel-latest.dmg`);
