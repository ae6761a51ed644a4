import chromeEnMp4 from './hints/chrome-en.mp4';
import chromeEnWebm from './hints/chrome-en.webm';
import chromeRuMp4 from './hints/chrome-ru.mp4';
import chromeRuWebm from './hints/chrome-ru.webm';
import safariEnMp4 from './hints/safari-en.mp4';
import safariRuMp4 from './hints/safari-ru.mp4';

/** Films of the browser's question for the devices (`scripts/hintVideos.mjs`): the first format that plays counts. */
export const questionHints = {
  chrome: { en: [chromeEnWebm, chromeEnMp4], ru: [chromeRuWebm, chromeRuMp4] },
  safari: { en: [safariEnMp4], ru: [safariRuMp4] },
};
