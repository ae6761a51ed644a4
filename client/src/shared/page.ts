// What the page does with its document, its windows and its files.

import { isDesktopApp } from './clientInfo.ts';

/** The style transform that turns a camera picture as the person has set it. */
export function getVideoTransformCss({ videoIncline, videoFlipH, videoFlipV }: VideoTransform): string {
  return [videoIncline && `rotate(${videoIncline}deg)`, videoFlipH && 'scaleX(-1)', videoFlipV && 'scaleY(-1)']
    .filter(Boolean)
    .join(' ');
}

export interface VideoTransform {
  /** In degrees. */
  videoIncline?: number;
  videoFlipH?: boolean;
  videoFlipV?: boolean;
}

/**
 * A number is a length in pixels, a text already a length.
 * @public
 */
export function toCssSize(value: unknown): string | undefined {
  if (typeof value === 'number') return `${value}px`;
  return typeof value === 'string' ? value : undefined;
}

/** The third argument of `window.open`. */
export function buildWindowFeatures(features: Record<string, string | number | boolean>): string {
  return Object.entries(features)
    .map(([name, value]) => `${name}=${typeof value === 'boolean' ? (value ? 'yes' : 'no') : value}`)
    .join(',');
}

/** Answers false when the browser keeps the tab from opening, as it does except shortly after a click. */
export function openTab(address: string): boolean {
  const page = window.open(address, '_blank');
  // With "noopener" no window would be told from a blocked one.
  if (page) page.opener = null;
  // The desktop application hands the address to the browser, and there is no window to speak of.
  return Boolean(page) || isDesktopApp();
}

/** Keeps what is dropped beside its place from being opened: some browsers show it in place of the page. */
export function refuseStrayDrops() {
  window.addEventListener('dragover', (event) => {
    const { defaultPrevented, dataTransfer, target } = event;
    // Text fields take links and texts by themselves, but no file.
    const isForField = target instanceof Element && target.matches(':read-write');
    if (defaultPrevented || !dataTransfer || (isForField && !dataTransfer.types.includes('Files'))) return;
    event.preventDefault();
    dataTransfer.dropEffect = 'none';
  });
}

/** Hands the person a file with the value as readable JSON. */
export function saveJsonFile(value: unknown, fileName: string) {
  saveFile(new Blob([JSON.stringify(value, null, 2)], { type: 'text/plain;charset=utf-8' }), fileName);
}

export function saveFile(content: Blob, fileName: string) {
  const url = URL.createObjectURL(content);
  const link = Object.assign(document.createElement('a'), { href: url, download: fileName });
  link.click();
  // Some browsers read the file only after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
}

/** In seconds. An object address is released once it has been read. */
export function getVideoDuration(url: string): Promise<number> {
  const video = document.createElement('video');
  let timer: ReturnType<typeof setTimeout>;
  const duration = new Promise<number>((resolve, reject) => {
    timer = setTimeout(() => reject({ url, error: new Error('The video has no length') }), LENGTH_TIMEOUT_MS);
    video.preload = 'metadata';
    video.addEventListener('error', (error) => reject({ url, error }));
    // Once more when the length changes: what a browser has recorded tells none, and it shows only at the far end.
    video.addEventListener('durationchange', () => {
      if (Number.isFinite(video.duration)) resolve(video.duration);
    });
    video.addEventListener('loadedmetadata', () => {
      if (!Number.isFinite(video.duration)) video.currentTime = FAR_AHEAD_S;
    });
    video.src = url;
  });
  return duration.finally(() => {
    clearTimeout(timer);
    if (url.startsWith('blob:')) URL.revokeObjectURL(url);
    video.removeAttribute('src');
    video.load();
  });
}

/** To find it the browser may have to load the whole video. */
const LENGTH_TIMEOUT_MS = 10 * 60_000;
/** Longer than any video. */
const FAR_AHEAD_S = 1e9;

export function isValidHtml(text: string): boolean {
  return !new DOMParser().parseFromString(text, 'text/html').querySelector('parsererror');
}

/** The document with a script in its head that runs the function, which must need nothing from outside itself. */
export function injectScriptIntoHtml(html: string, run: () => void): string {
  const page = new DOMParser().parseFromString(html, 'text/html');
  const script = page.createElement('script');
  script.type = 'text/javascript';
  script.textContent = `(${run.toString()})();`;
  page.head.append(script);
  return page.documentElement.innerHTML;
}

/** Runs inside a frame that we have written (`injectScriptIntoHtml`) and tells the page around it how large it is. */
export function postDocumentSize() {
  window.addEventListener('load', function report() {
    const { scrollWidth: width, scrollHeight: height } = document.documentElement;
    if (height) window.parent.postMessage({ type: 'documentSize', width, height }, '*');
    // A busy browser lays the page out long after it has loaded.
    else setTimeout(report, 50);
  });
}

/** Fills the screen with the desktop application's main window. In a browser nothing happens. */
export async function enterDesktopFullScreen() {
  await desktopHost()?.enterFullScreenMode();
}

export async function exitDesktopFullScreen() {
  await desktopHost()?.exitFullScreenMode();
}

function desktopHost() {
  return (globalThis as { desktopApi?: FullScreenHost }).desktopApi;
}

interface FullScreenHost {
  enterFullScreenMode(): Promise<unknown>;
  exitFullScreenMode(): Promise<unknown>;
}
