import { readFileSync } from 'node:fs';
import { Refusal, type Answer, type CreateModule, type Route } from '../http/module.ts';
import { runEffectsKit } from './runEffectsKit.ts';
import { script } from './boards.ts';

/** Stands in for the firm whose kit changes camera pictures: its script, and the backgrounds and filters to choose. */
export const effectsKit: CreateModule = () => ({
  routes: [
    { method: 'GET', path: '/esdk/:version/tsvb-web.js', handle: () => script(runEffectsKit) },
    file('/esdk/images/:name', (number) => drawing(backgroundColors[number - 100])),
    file('/esdk/videos/:name', (number, name) =>
      name.endsWith('.mp4') ? video(number) : drawing(backgroundColors[number - 200]),
    ),
    file('/esdk/filters/images/:name', (number) => drawing(filterColors(number))),
    file('/esdk/filters/:name', (number) => lookUpTable(filterColors(number)[1])),
  ],
});

/** Every file is known by the number in its name. */
function file(path: string, find: (number: number, name: string) => Answer): Route {
  return {
    method: 'GET',
    path,
    handle({ params }) {
      const name = params.name!;
      return find(Number(/\d+/.exec(name)), name);
    },
  };
}

/** The videos run between the same colours. */
const backgroundColors: readonly (readonly [string, string])[] = [
  ['#1684f6', '#7fd6ff'],
  ['#f2623e', '#fdc73c'],
  ['#5e0c6b', '#a240f7'],
  ['#06aa2a', '#c9f299'],
  ['#163498', '#309fb1'],
  ['#c0437f', '#ffd1e3'],
  ['#4f5a6b', '#d4d4d4'],
  ['#1d1d2c', '#3f8ef8'],
  ['#8c315d', '#fb6a71'],
  ['#588c8c', '#e2b978'],
];

/** Twenty tints around the colour circle. */
const filterColors = (number: number) => ['#808080', hueColor((number - 1) / 20)] as const;

function hueColor(turn: number) {
  const channel = (shift: number) => Math.round(150 + 70 * Math.cos(2 * Math.PI * (turn - shift)));
  return `#${[0, 1 / 3, 2 / 3].map((shift) => channel(shift).toString(16).padStart(2, '0')).join('')}`;
}

/** Browsers go by the type that is said here, not by the end of the name. */
function drawing(colors: readonly [string, string] | undefined): Answer {
  if (!colors) throw new Refusal(404, { code: 'not_found' });
  const [dark, light] = colors;
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="1280" height="720" viewBox="0 0 1280 720">
    <defs><linearGradient id="sky" x1="0" y1="0" x2="1" y2="1">
      <stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/>
    </linearGradient></defs>
    <rect width="1280" height="720" fill="url(#sky)"/>
    <circle cx="980" cy="210" r="110" fill="#fff" opacity=".35"/>
    <path d="M0 560Q320 380 640 540T1280 470V720H0Z" fill="${dark}" opacity=".55"/>
    <path d="M0 640Q400 520 760 630T1280 590V720H0Z" fill="${dark}"/>
  </svg>`;
  return { body: Buffer.from(picture), headers: { 'content-type': 'image/svg+xml' } };
}

function video(number: number): Answer {
  if (!backgroundColors[number - 200]) throw new Refusal(404, { code: 'not_found' });
  const body = readFileSync(new URL(`../files/backgrounds/${number}.webm`, import.meta.url));
  return { body, headers: { 'content-type': 'video/webm' } };
}

/** The smallest table there is, from black to white, drawn half-way to the tint. */
function lookUpTable(tint: string): Answer {
  const tinted = [1, 3, 5].map((at) => Number.parseInt(tint.slice(at, at + 2), 16) / 255);
  const rows = Array.from({ length: 8 }, (_, corner) =>
    tinted.map((part, channel) => ((((corner >> channel) & 1) + part) / 2).toFixed(4)).join(' '),
  );
  return { body: Buffer.from(['LUT_3D_SIZE 2', ...rows].join('\n')), headers: { 'content-type': 'text/plain' } };
}
