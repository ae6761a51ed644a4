// @ts-check
import { spawnSync } from 'node:child_process';
import { rmSync } from 'node:fs';
import { prepare, repository } from './setup.mjs';

// Builds the installers of this system into dist/installers. The packaging tool and Electron come from the internet.
// Further words go to the tool: npm run installers -- --mac --arm64

prepare();
const { build } = await import('vite');
const { buildDesktop } = await import('./buildDesktop.mjs');

const folder = `${repository}dist/installation`;
rmSync(folder, { recursive: true, force: true });
await buildDesktop(folder);
await build({ logLevel: 'warn', build: { outDir: `${folder}/spa-bundle` } });

const tool = ['--yes', 'electron-builder@26', '--config', 'host/electron-builder.json', '--publish', 'never'];
const { status } = spawnSync('npx', [...tool, ...process.argv.slice(2)], { stdio: 'inherit', shell: true });
process.exitCode = status ?? 1;
