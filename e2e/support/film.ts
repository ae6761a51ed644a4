/*
 * Measures a video in a page: its colours by seeking through it and reading the middle pixel, its
 * volume by fetching the same source again and decoding the sound. Functions given to `evaluate`
 * run in the page, so they can use nothing else from this module.
 */
import type { Locator } from 'playwright-core';

/** What a film shows every half second, and its loudest moment. */
export async function watchFilm(video: Locator) {
  const length = await video.evaluate(({ duration }: HTMLVideoElement) => duration);
  const colors = new Set<string>();
  for (let time = 0; time < length; time += 0.5) {
    await video.evaluate(seek, time);
    colors.add(await colorOf(video));
  }
  return { colors: [...colors], loudest: await video.evaluate(findLoudest) };
}

/** The colour in the middle of a video, when it is a pure one. */
export const colorOf = (video: Locator): Promise<string> => video.evaluate(readColor);

function readColor(element: HTMLElement | SVGElement) {
  const video = element as HTMLVideoElement;
  const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')!;
  context.drawImage(video, video.videoWidth / 2, video.videoHeight / 2, 1, 1, 0, 0, 1, 1);
  const parts = [...context.getImageData(0, 0, 1, 1).data].slice(0, 3);
  const strongest = parts.indexOf(Math.max(...parts));
  // Leaves room for compression: 230, 20, 15 counts as red, while 200, 120, 0 gives "none".
  const isPure = parts.every((part, index) => (index === strongest ? part > 150 : part < 100));
  return isPure ? ['red', 'green', 'blue'][strongest]! : 'none';
}

async function seek(element: HTMLElement | SVGElement, time: number) {
  const video = element as HTMLVideoElement;
  // Listens before the time is set, so that the event can't be missed.
  const isThere = new Promise((resolve) => video.addEventListener('seeked', resolve, { once: true }));
  video.currentTime = time;
  await isThere;
}

async function findLoudest(element: HTMLElement | SVGElement) {
  const film = await fetch((element as HTMLVideoElement).currentSrc);
  // Nothing is rendered, so a length of one sample is enough; decoding still returns the whole
  // sound.
  const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(await film.arrayBuffer());
  return sound.getChannelData(0).reduce((loudest, sample) => Math.max(loudest, Math.abs(sample)), 0);
}
