// @ts-check
import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { findChromium } from './chromium.mjs';
import { openScene } from './effectsFiles/draw.mjs';
import { looks, toCube } from './effectsFiles/looks.mjs';
import { films, pictures, portrait } from './effectsFiles/scenes.mjs';

// Draws the backgrounds and colour filters that everybody can choose: `node scripts/effectsFiles.mjs`, or only some of them:
// `node scripts/effectsFiles.mjs 100 cs_1`. Needs ffmpeg, and without a graphics card an hour or two.

const target = 'client/public/esdk';
const [framesPerSecond, seconds] = [15, 6];
/** Sharp in the form's tiles on fine screens, too. */
const tile = 'scale=-2:144,crop=180:144';

/** What is out of focus has no details to lose: it is drawn smaller, and enlarged. */
const getSize = (
  /** @type {import('./effectsFiles/draw.mjs').Scene} */ { room, blur = 0 },
  /** @type {number} */ width,
) => {
  const scale = room || blur > 0.005 ? 0.75 : 1;
  return { width: width * scale, height: (width * scale * 9) / 16 };
};

const words = process.argv.slice(2);
const isWanted = (/** @type {string} */ name) => !words.length || words.includes(name);
for (const folder of ['images', 'videos', 'filters/images']) mkdirSync(`${target}/${folder}`, { recursive: true });
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });

for (const [name, scene] of Object.entries(pictures)) {
  if (!isWanted(name)) continue;
  const { draw, close } = await openScene(browser, scene, getSize(scene, 1920));
  const picture = await draw(0);
  await close();
  savePicture(picture, `images/${name}.jpg`, 'scale=1920:1080:flags=lanczos');
  savePicture(picture, `images/0${name}.jpg`, tile);
}

for (const [name, scene] of Object.entries(films)) {
  if (!isWanted(name)) continue;
  const { draw, close } = await openScene(browser, scene, getSize(scene, 1280));
  const options = `-y -loglevel error -f image2pipe -framerate ${framesPerSecond} -i - -vf scale=1280:720:flags=lanczos
    -pix_fmt yuv420p -c:v libx264 -crf 19 -preset slow -movflags +faststart ${target}/videos/${name}.mp4`;
  const encoder = spawn('ffmpeg', options.split(/\s+/), { stdio: ['pipe', 'inherit', 'inherit'] });
  const frames = framesPerSecond * seconds;
  for (let frame = 0; frame < frames; frame += 1) {
    const picture = await draw(frame / frames);
    if (!frame) savePicture(picture, `videos/0${name}.jpg`, tile);
    encoder.stdin.write(picture);
  }
  encoder.stdin.end();
  const [code] = await once(encoder, 'exit');
  if (code) throw new Error(`${name}.mp4 is not whole`);
  await close();
}

const wantedLooks = [...looks.entries()].filter(([index]) => isWanted(`cs_${index + 1}`));
if (wantedLooks.length) {
  const { draw, close } = await openScene(browser, portrait, { width: 720, height: 576 });
  const picture = await draw(0);
  await close();
  for (const [index, look] of wantedLooks) {
    const file = `${target}/filters/cs_${index + 1}.cube`;
    writeFileSync(file, toCube(look));
    // Nearer, so that the face is seen.
    savePicture(picture, `filters/images/${index + 1}.jpg`, `crop=480:384:152:112,${tile},lut3d=${file}`);
  }
}
await browser.close();

function savePicture(/** @type {Buffer} */ input, /** @type {string} */ file, filter = 'null') {
  const options = `-y -loglevel error -f image2pipe -i - -vf ${filter} -q:v 3 ${target}/${file}`;
  execFileSync('ffmpeg', options.split(' '), { input });
}
