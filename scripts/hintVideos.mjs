// @ts-check
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { findChromium } from './chromium.mjs';

// Draws the short films that show how a browser lets a page use the devices. Needs ffmpeg.

const [framesPerSecond, seconds] = [25, 5];
/**
 * The words are found by their place: their order must be that of the last parameter of the film's
 * `draw`. The size stands a second time in the styles of `body` there, and both must change
 * together.
 */
const films = [
  {
    // A page that was refused gets the devices back.
    target: 'client/src/components/Dialogs/DevicesAccessDialog/hints',
    size: { width: 542, height: 240 },
    draw: drawUnblocking,
    texts: {
      en: ['Camera and microphone', 'Allow access to devices', 'Keep blocking', 'Done'],
      ru: ['Камера и микрофон', 'Разрешить доступ к устройствам', 'Блокировать', 'Готово'],
    },
  },
  {
    // The browser asks for the first time.
    target: 'client/src/components/Room/Layout/AutoJoin/hints',
    size: { width: 430, height: 300 },
    draw: drawQuestion,
    texts: {
      en: ['This site wants to use', 'your camera', 'your microphone', 'Block', 'Allow'],
      ru: ['Сайт хочет использовать', 'вашу камеру', 'ваш микрофон', 'Блокировать', 'Разрешить'],
    },
  },
];

/**
 * Stands before the loop below, since the drawings read it as soon as the first film is made. The
 * fonts are packed into the styles as data, because a page made with `setContent` has no address
 * from which it could load files.
 */
const fonts = ['cyrillic', 'latin']
  .map((letters) => {
    const font = readFileSync(`node_modules/@fontsource/golos-text/files/golos-text-${letters}-500-normal.woff2`);
    // Tells the browser which file to take for which letter. A sign outside of both ranges, such
    // as a long dash (U+2014), would be drawn in the fallback sans-serif.
    const range = letters === 'latin' ? 'U+0-FF' : 'U+400-4FF';
    return `@font-face { font-family: Golos; unicode-range: ${range};
      src: url(data:font/woff2;base64,${font.toString('base64')}) }`;
  })
  .join('\n');

const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });
// Two films, two kinds of browser and two languages make eight drawings, one after another in the
// same browser. As those of "chrome" are encoded twice, twelve files come out.
for (const film of films) {
  for (const kind of ['chrome', 'safari']) {
    // The key of the language goes into the name of the file, as in `chrome-en.mp4`, so another
    // entry in `texts` is enough for another language, as long as the embedded fonts have its
    // letters.
    for (const [language, words] of Object.entries(film.texts)) await make(film, kind, language, words);
  }
}
await browser.close();

/**
 * @param {(typeof films)[number]} film
 * @param {string} kind
 * @param {string} language
 * @param {string[]} words
 */
async function make({ target, size, draw }, kind, language, words) {
  // Two device pixels for each CSS pixel: 542 × 240 becomes frames of 1084 × 480. Doubling also
  // keeps both sides even, which yuv420p needs.
  const page = await browser.newPage({ viewport: size, deviceScaleFactor: 2 });
  await page.setContent(draw(kind, words));
  // Without this wait the first frames could show the fallback font.
  await page.evaluate(() => document.fonts.ready);
  const frames = mkdtempSync(join(tmpdir(), 'hint-'));
  // 125 frames, from 0 to 4.96 seconds. The one at 5 seconds is left out, because it would equal
  // the first and make a repeated film stand still for a moment.
  for (let frame = 0; frame < framesPerSecond * seconds; frame += 1) {
    await page.evaluate(
      (time) => {
        // The animations are stopped and set to the time of the frame, so the film runs evenly
        // however long a screenshot takes. Frame 50 shows 2000 ms, which is 40% of the keyframes.
        // Those of pseudo-elements, like the stroke through the camera, are among them.
        for (const animation of document.getAnimations()) {
          animation.pause();
          animation.currentTime = time;
        }
      },
      (frame / framesPerSecond) * 1000,
    );
    // Three digits, as `%03d` in the call of ffmpeg expects: 000 to 124. With 1000 frames or more
    // both would need another digit.
    await page.screenshot({ path: join(frames, `${String(frame).padStart(3, '0')}.png`) });
  }
  await page.close();

  mkdirSync(target, { recursive: true });
  // The shared words are split at spaces, so the path of the frames must not contain any. The
  // frame rate stands before `-i` because it tells how to read the pictures, and `-y` replaces the
  // film of an earlier run without asking.
  const encode = (/** @type {string} */ ending, /** @type {string[]} */ ...options) =>
    execFileSync('ffmpeg', [
      ...`-y -loglevel error -framerate ${framesPerSecond} -i ${frames}/%03d.png -pix_fmt yuv420p`.split(' '),
      ...options,
      join(target, `${kind}-${language}.${ending}`),
    ]);
  // `+faststart` puts the index at the beginning of the file, so that a browser can start playing
  // before it has everything.
  encode('mp4', '-c:v', 'libx264', '-crf', '26', '-preset', 'veryslow', '-movflags', '+faststart');
  // For VP9, `-crf` means constant quality only together with a bit rate of 0.
  if (kind === 'chrome') encode('webm', '-c:v', 'libvpx-vp9', '-crf', '36', '-b:v', '0');
  // `execFileSync` waits for ffmpeg, so nothing reads the frames any more.
  rmSync(frames, { recursive: true });
}

/** One animation of the whole length for everything that moves, so that the end meets the beginning. */
function drawUnblocking(/** @type {string} */ kind, /** @type {string[]} */ [title, allow, block, done]) {
  const isSafari = kind === 'safari';
  // Where the button stands that opens the choice, and where the choice hangs.
  const [button, card] = isSafari ? [138, 120] : [452, 206];
  // Drawn in `currentColor`, so the camera follows the animation `device` from red to green, as
  // does the stroke over it.
  const camera = `<svg width="18" height="18" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2"
    stroke-linecap="round" stroke-linejoin="round"><path d="m16 13 5.2 3.5a.5.5 0 0 0 .8-.4V7.9a.5.5 0 0 0-.8-.4L16 10.5"/>
    <rect x="2" y="6" width="14" height="12" rx="2"/></svg>`;
  // The percentages are one timetable for all the animations. The pointer presses the button at
  // 18% (0.9 s), the card is open from 25%, the choice changes after the press at 47%, "Done" is
  // pressed at 77%, and by 86% the camera is green without its stroke. Whoever moves one press
  // must move what answers it. The duration needs `!important`, since each `animation: name` would
  // set it back to 0. The pointer's places follow from `button` and `card`: in Chrome it presses
  // at 464, 52 and then at 230, 124.
  return `<!doctype html><style>
    ${fonts}
    *, ::after { box-sizing: border-box; animation-duration: ${seconds}s !important; animation-timing-function: ease-in-out; }
    body { margin: 0; width: 542px; height: 240px; overflow: hidden; background: linear-gradient(120deg, #d0d6ea, #e8ebf5);
      font: 500 14px/18px Golos, sans-serif; color: #060a2d; }
    .window { position: absolute; inset: 28px 28px -20px; border-radius: 12px; background: #fff;
      box-shadow: 0 8px 32px #16349826; }
    .bar { display: flex; align-items: center; gap: 7px; height: 44px; padding: 0 14px; border-bottom: 1px solid #e8ebf5; }
    .bar i { width: 10px; height: 10px; border-radius: 50%; background: #d4d5de; }
    .address { flex: 1; height: 28px; margin: 0 ${isSafari ? '70px 0 32px' : '8px 0 12px'}; border-radius: 14px;
      background: #f1f1f4; }
    .text { position: absolute; top: 19px; left: ${isSafari ? 170 : 100}px; width: 130px; height: 6px; border-radius: 3px;
      background: #d4d5de; }
    .device { position: absolute; top: 8px; left: ${button - 28}px; display: grid; place-items: center; width: 28px;
      height: 28px; border-radius: 50%; color: #e11d08; animation: device; }
    .device::after { position: absolute; width: 22px; height: 2px; border-radius: 1px; background: currentColor;
      rotate: 45deg; content: ''; animation: strike; }
    .page { margin: 24px; height: 160px; border-radius: 10px; background: #f1f1f4; }
    .card { position: absolute; top: 74px; left: ${card}px; width: 292px; padding: 14px 16px; border-radius: 12px;
      background: #fff; box-shadow: 0 4px 24px #060a2d33; transform-origin: ${button - card}px 0; animation: card; }
    b { display: block; margin-bottom: 8px; }
    .row { display: flex; align-items: center; gap: 10px; height: 28px; }
    .row i { width: 16px; height: 16px; border: 2px solid #b7b9c9; border-radius: 50%; }
    .row.on i { animation: on; } .row.off i { animation: off; }
    .done { width: fit-content; margin: 8px 0 0 auto; padding: 5px 16px; border-radius: 8px; background: #163498; color: #fff; }
    .pointer { position: absolute; top: 0; left: 0; animation: pointer; }
    @keyframes device { 0%, 82% { color: #e11d08; background: none } 18%, 76% { background: #fce5e2 }
      86%, 97% { color: #06aa2a; background: none } }
    @keyframes strike { 0%, 82%, 100% { scale: 1 } 86%, 97% { scale: 0 1 } }
    @keyframes card { 0%, 20%, 84%, 100% { opacity: 0; scale: .9 } 25%, 79% { opacity: 1; scale: 1 } }
    @keyframes on { 0%, 47%, 100% { border: 2px solid #b7b9c9 } 50%, 97% { border: 5px solid #163498 } }
    @keyframes off { 0%, 47%, 100% { border: 5px solid #163498 } 50%, 97% { border: 2px solid #b7b9c9 } }
    @keyframes pointer { 0%, 100% { translate: 300px 200px } 15%, 24% { translate: ${button + 12}px 52px; scale: 1 }
      18% { translate: ${button + 12}px 52px; scale: .8 } 42%, 54% { translate: ${card + 24}px 124px; scale: 1 }
      47% { translate: ${card + 24}px 124px; scale: .8 } 72%, 82% { translate: ${card + 244}px 194px; scale: 1 }
      77% { translate: ${card + 244}px 194px; scale: .8 } }
  </style>
  <div class="window">
    <div class="bar"><i></i><i></i><i></i><div class="address"></div></div>
    <div class="text"></div><div class="device">${camera}</div><div class="page"></div>
  </div>
  <div class="card"><b>${title}</b>
    <div class="row on"><i></i>${allow}</div><div class="row off"><i></i>${block}</div><div class="done">${done}</div>
  </div>
  <svg class="pointer" width="24" height="24" viewBox="0 0 24 24" fill="#060a2d" stroke="#fff" stroke-width="1.5">
    <path d="M4 2.5v17l4.6-4.3 3 6.8 3-1.3-3-6.7h6.2z"/></svg>`;
}

/** The browser's question hangs under the address, or stands in the middle of the page. */
function drawQuestion(/** @type {string} */ kind, /** @type {string[]} */ [title, camera, microphone, block, allow]) {
  const isSafari = kind === 'safari';
  // For Safari, 75 puts the card of 280 in the middle of the 430 wide film. For Chrome, 78 lets it
  // hang just under the bar, which ends at 28 + 44 = 72.
  const [left, top] = isSafari ? [75, 104] : [62, 78];
  // The card opens by 14%, "Allow" is pressed at 68% (3.4 s), and the card is gone at 82%. The
  // pointer aims at the card's corner plus 205, 128, about the middle of that button: 267, 206 in
  // Chrome and 280, 232 in Safari. This counts on a title of one line. A second one would push the
  // buttons 18 pixels down, and the pointer would not follow.
  return `<!doctype html><style>
    ${fonts}
    * { box-sizing: border-box; animation-duration: ${seconds}s !important; animation-timing-function: ease-in-out; }
    body { margin: 0; width: 430px; height: 300px; overflow: hidden; background: linear-gradient(120deg, #d0d6ea, #e8ebf5);
      font: 500 14px/18px Golos, sans-serif; color: #060a2d; }
    .window { position: absolute; inset: 28px 28px -20px; border-radius: 12px; background: #fff;
      box-shadow: 0 8px 32px #16349826; }
    .bar { display: flex; align-items: center; gap: 7px; height: 44px; padding: 0 14px; border-bottom: 1px solid #e8ebf5; }
    .bar i { width: 10px; height: 10px; border-radius: 50%; background: #d4d5de; }
    .address { flex: 1; height: 28px; margin-left: 8px; border-radius: 14px; background: #f1f1f4; }
    .page { margin: 24px; height: 200px; border-radius: 10px; background: #f1f1f4; }
    .card { position: absolute; top: ${top}px; left: ${left}px; width: 280px; padding: 16px; border-radius: 12px;
      background: #fff; box-shadow: 0 4px 24px #060a2d33; transform-origin: ${isSafari ? '50% 50%' : '40px 0'};
      animation: card; }
    b { display: block; margin-bottom: 8px; }
    .row { display: flex; align-items: center; gap: 10px; height: 28px; }
    .buttons { display: flex; gap: 8px; margin-top: 12px; }
    .buttons span { flex: 1; padding: 7px 0; border-radius: 8px; background: #e8ebf5; text-align: center; }
    .buttons .allow { background: #163498; color: #fff; animation: press; }
    .pointer { position: absolute; top: 0; left: 0; animation: pointer; }
    @keyframes card { 0%, 8%, 82%, 100% { opacity: 0; scale: .9 } 14%, 76% { opacity: 1; scale: 1 } }
    @keyframes press { 0%, 62%, 74%, 100% { background: #163498 } 68% { background: #3d5ecc } }
    @keyframes pointer { 0%, 20%, 100% { translate: 330px 262px } 55%, 80% { translate: ${left + 205}px ${top + 128}px; scale: 1 }
      68% { translate: ${left + 205}px ${top + 128}px; scale: .8 } }
  </style>
  <div class="window"><div class="bar"><i></i><i></i><i></i><div class="address"></div></div><div class="page"></div></div>
  <div class="card"><b>${title}</b>
    <div class="row">${glyph('<path d="m16 13 5.2 3.5a.5.5 0 0 0 .8-.4V7.9a.5.5 0 0 0-.8-.4L16 10.5"/><rect x="2" y="6" width="14" height="12" rx="2"/>')}${camera}</div>
    <div class="row">${glyph('<path d="M12 19v3M19 10v2a7 7 0 0 1-14 0v-2"/><rect x="9" y="2" width="6" height="13" rx="3"/>')}${microphone}</div>
    <div class="buttons"><span>${block}</span><span class="allow">${allow}</span></div>
  </div>
  <svg class="pointer" width="24" height="24" viewBox="0 0 24 24" fill="#060a2d" stroke="#fff" stroke-width="1.5">
    <path d="M4 2.5v17l4.6-4.3 3 6.8 3-1.3-3-6.7h6.2z"/></svg>`;
}

/**
 * Wraps paths drawn for a box of 24 into an icon of 18 pixels, so lines of 2 come out 1.5 wide.
 * The colour is fixed, as nothing in this film recolours the icons.
 */
function glyph(/** @type {string} */ paths) {
  return `<svg width="18" height="18" viewBox="0 0 24 24" fill="none"
  stroke="#163498" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">${paths}</svg>`;
}
