// @ts-check
import { execFileSync } from 'node:child_process';
import { chmodSync, copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

// Makes the letters of the picture-in-picture window anew: `node scripts/fontAtlas.mjs`. Needed only for another font
// or other letters, so what it takes is installed for the one run.

const SIZE = 24;
const IMAGE_SIZE = 512;
/** Around each letter, for the distances outside of it. */
const MARGIN = 2;
/** Names come in many languages. */
const LETTERS = [...range(' ', '~'), ...range('À', 'ž'), ...range('Ѐ', 'џ'), ...'ҐґȘșȚț№«»–—’…'].join('');

const directory = mkdtempSync(join(tmpdir(), 'font-atlas-'));
try {
  const dependencies = { '@expo-google-fonts/golos-text': '0.4.2', '@pixi/msdf-bmfont-xml': '3.0.0' };
  // Its later versions can't be loaded by the generator.
  const overrides = { 'maxrects-packer': '2.7.3' };
  writeFileSync(join(directory, 'package.json'), JSON.stringify({ private: true, dependencies, overrides }));
  execFileSync('npm', ['install', '--ignore-scripts', '--no-audit'], { cwd: directory, stdio: 'inherit' });

  const generator = 'node_modules/@pixi/msdf-bmfont-xml';
  chmodSync(join(directory, generator, 'bin/linux/msdfgen.linux'), 0o755);
  writeFileSync(join(directory, 'letters.txt'), LETTERS);
  const options = {
    '-f': 'json',
    '-d': 2,
    '-i': 'letters.txt',
    '-s': SIZE,
    '-r': 2 * MARGIN,
    '-m': `${IMAGE_SIZE},${IMAGE_SIZE}`,
  };
  const font = 'node_modules/@expo-google-fonts/golos-text/700Bold/GolosText_700Bold.ttf';
  const words = [...Object.entries(options).flat().map(String), '--pot', '--square', '-o', 'atlas.png', font];
  execFileSync('node', [`${generator}/cli.js`, ...words], { cwd: directory });

  const target = 'workers/pip/webgl/golosTextBold';
  copyFileSync(join(directory, 'atlas.png'), `${target}.png`);
  const { chars, kernings } = JSON.parse(readFileSync(join(directory, 'GolosText_700Bold.json'), 'utf8'));
  const atlas = {
    size: SIZE,
    imageSize: IMAGE_SIZE,
    margin: MARGIN,
    glyphs: chars.map(
      (/** @type {Record<string, number>} */ { id, x, y, width, height, xoffset, yoffset, xadvance }) => [
        id,
        x,
        y,
        width,
        height,
        xoffset,
        yoffset,
        xadvance,
      ],
    ),
    kernings: kernings
      // There are ten thousand, most of them too small to be seen.
      .filter((/** @type {{ amount: number }} */ { amount }) => Math.abs(amount) >= 1)
      .map((/** @type {Record<string, number>} */ { first, second, amount }) => [first, second, amount]),
  };
  writeFileSync(`${target}.json`, `${JSON.stringify(atlas)}\n`);
} finally {
  rmSync(directory, { recursive: true });
}

/** @param {string} first @param {string} last */
function range(first, last) {
  const [from, to] = [first.charCodeAt(0), last.charCodeAt(0)];
  return Array.from({ length: to - from + 1 }, (_, index) => String.fromCharCode(from + index));
}
