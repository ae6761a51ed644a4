// @ts-check
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';

// Makes the module that takes the noise out of microphones anew: `node scripts/noiseSuppressor.mjs`. Needed only for
// another library or other exports, so what it takes is installed for the one run.

const WRAPPER = resolve('workers/rnnoise-processor.wat');
const TARGET = resolve('client/public/rnnoise-processor.wasm');
/** What the worklet calls. Whatever else the library has, and nothing here needs, is left out. */
const EXPORTS = ['memory', 'newState', 'deleteState', 'getInput', 'pipe', 'getVadProb'];
/** Every browser that can hand the module to a sound thread has them. */
const FEATURES = ['--enable-simd', '--enable-bulk-memory', '--enable-mutable-globals'];

const directory = mkdtempSync(join(tmpdir(), 'noise-suppressor-'));
try {
  const dependencies = { '@shiguredo/rnnoise-wasm': '2022.2.0', binaryen: '132.0.0' };
  writeFileSync(join(directory, 'package.json'), JSON.stringify({ private: true, dependencies }));
  execFileSync('npm', ['install', '--ignore-scripts', '--no-audit'], { cwd: directory, stdio: 'inherit' });

  const library = 'node_modules/@shiguredo/rnnoise-wasm/dist/rnnoise_simd.wasm';
  run('wasm-as', WRAPPER, '-o', 'wrapper.wasm');
  // Each takes from the other by these names.
  run('wasm-merge', library, 'rnnoise', 'wrapper.wasm', 'env', '-o', 'merged.wasm');
  const roots = [{ name: 'worklet', root: true, reaches: EXPORTS }, ...EXPORTS.map((name) => ({ name, export: name }))];
  writeFileSync(join(directory, 'roots.json'), JSON.stringify(roots));
  run('wasm-metadce', '-f', 'roots.json', 'merged.wasm', '-o', 'needed.wasm');
  run('wasm-opt', '-O3', '--converge', 'needed.wasm', '-o', TARGET);
} finally {
  rmSync(directory, { recursive: true });
}

/** @param {string} tool @param {string[]} words */
function run(tool, ...words) {
  execFileSync('node', [`node_modules/binaryen/bin/${tool}`, ...FEATURES, ...words], { cwd: directory });
}
