import { createRequire } from 'node:module';
import type { Browser, BrowserContextOptions, JSHandle, Page } from 'playwright-core';
import { NoCamera, type Camera } from './Camera.ts';

export interface Scene {
  address: string;
  cookies: { name: string; value: string; url: string }[];
}

/** Films what a page shows and plays. For that it opens the page in a browser of its own, which nobody sees or hears. */
export class Film implements Camera {
  readonly type = 'video/mp4';
  onBroken?: () => void;
  private readonly pieces: Buffer[] = [];
  private browser?: Promise<Browser>;
  private shooting?: JSHandle<Shooting>;
  private isOver = false;

  constructor(
    private readonly program: string,
    private readonly scene: Scene,
  ) {}

  cut(lengthMs: number) {
    const film = Buffer.concat(this.pieces);
    writeLength(film, lengthMs);
    return film;
  }

  async begin() {
    this.browser = launch(this.program);
    const browser = await this.browser.catch((error: unknown) => {
      throw new NoCamera(`${this.program} doesn't start: ${reasonOf(error)}`);
    });
    const context = await browser.newContext(surroundings);
    await context.addCookies(this.scene.cookies);
    const page = await context.newPage();
    await page.exposeFunction('keepPiece', (piece: string) => void this.pieces.push(Buffer.from(piece, 'base64')));

    await page.goto(this.scene.address, { waitUntil: 'commit' });
    // Before the page joins the call: this also keeps the machine from playing it aloud.
    this.shooting = await page.evaluateHandle(prepareShooting, film);
    await page.locator('#recorded-call[aria-busy=false]').waitFor({ state: 'attached', timeout: longestWaitMs });
    this.watch(browser, page);
    await this.shooting.evaluate((shooting) => shooting.start());
  }

  async pause() {
    await this.shooting?.evaluate(({ recorder }) => recorder.pause());
  }

  async resume() {
    await this.shooting?.evaluate(({ recorder }) => recorder.resume());
  }

  async stop() {
    this.isOver = true;
    try {
      await this.shooting?.evaluate((shooting) => shooting.stop());
    } finally {
      await this.close();
    }
  }

  async close() {
    this.isOver = true;
    // It may never have started.
    const browser = await this.browser?.catch(() => undefined);
    await browser?.close();
  }

  private watch(browser: Browser, page: Page) {
    const breakOff = () => {
      if (!this.isOver) this.onBroken?.();
    };
    browser.once('disconnected', breakOff);
    page.once('crash', breakOff);
    // A page that loads anew has forgotten the film.
    page.once('domcontentloaded', breakOff);
  }
}

const film = { width: 1280, height: 720, frameRate: 15, bitsPerSecond: 1_000_000, keyFrameMs: 2000, pieceMs: 2000 };

const surroundings: BrowserContextOptions = {
  viewport: { width: film.width, height: film.height },
  colorScheme: 'light',
};

/** People are told that a recording begins within 100 seconds. */
const longestWaitMs = 90_000;

async function launch(program: string): Promise<Browser> {
  // Only who records needs the driver, and an import this late fails where the service runs from its sources.
  const { chromium } = createRequire(import.meta.url)('playwright-core') as typeof import('playwright-core');
  return chromium.launch({
    executablePath: program,
    timeout: longestWaitMs,
    args: ['--auto-accept-this-tab-capture', '--autoplay-policy=no-user-gesture-required'],
    // The film would be silent.
    ignoreDefaultArgs: ['--mute-audio'],
    // The page shows what other people bring. Root can't have a sandbox.
    chromiumSandbox: process.getuid?.() !== 0,
    // The driver would catch these and leave the process running.
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
  });
}

/** The driver's own message is a page long: it names every switch and every step. */
const reasonOf = (error: unknown) => reasons.map((reason) => reason.exec(String(error))?.[0]).find(Boolean);
const reasons = [/No usable sandbox!.+?\.(?= )/, /error while loading .+/, /exitCode=\d+/, /.+/];

/**
 * Into the headers of picture and sound, which the browser writes before it knows. Without it some players take what they
 * have loaded for the whole film, and can't go further.
 */
function writeLength(film: Buffer, lengthMs: number) {
  const headers = film.subarray(0, film.indexOf('mvex'));
  // The mark of the version with long numbers belongs to it.
  const name = 'mdhd\x01';
  for (let at = headers.indexOf(name); at >= 0; at = headers.indexOf(name, at + 1)) {
    const ticksPerSecond = headers.readUInt32BE(at + 24);
    headers.writeBigUInt64BE(BigInt(Math.round((lengthMs / 1000) * ticksPerSecond)), at + 28);
  }
}

interface Shooting {
  recorder: MediaRecorder;
  /** Waits for the first picture. */
  start(): Promise<void>;
  /** Waits until the last piece is kept. */
  stop(): Promise<void>;
}

declare const keepPiece: (piece: string) => Promise<void>;

/** Runs in the page. */
async function prepareShooting({ width, height, frameRate, bitsPerSecond, keyFrameMs, pieceMs }: typeof film) {
  const capture = await navigator.mediaDevices.getDisplayMedia({
    preferCurrentTab: true,
    video: { width, height, frameRate },
    // As it is: what browsers do for voices takes music and other steady sounds away.
    audio: {
      suppressLocalAudioPlayback: true,
      echoCancellation: false,
      noiseSuppression: false,
      autoGainControl: false,
    },
  } as DisplayMediaStreamOptions);
  // Players know the first one best; not every browser can write it.
  const mimeType = ['video/mp4;codecs=avc1.42E01F,opus', 'video/mp4;codecs=vp9,opus'].find((type) =>
    MediaRecorder.isTypeSupported(type),
  );
  const recorder = new MediaRecorder(capture, {
    mimeType,
    videoBitsPerSecond: bitsPerSecond,
    videoKeyFrameIntervalDuration: keyFrameMs,
  } as MediaRecorderOptions);

  const write = (piece: Blob) =>
    new Promise<string>((resolve) => {
      const reader = new FileReader();
      reader.addEventListener('load', () => resolve(String(reader.result)));
      reader.readAsDataURL(piece);
    });
  let kept = Promise.resolve();
  recorder.addEventListener('dataavailable', ({ data }) => {
    kept = kept.then(async () => {
      const address = await write(data);
      // The type before the content has commas too.
      await keepPiece(address.slice(address.lastIndexOf(',') + 1));
    });
  });
  const start = async () => {
    // The recorder tells of its start when it has a picture: a still page gives one a second.
    const isStarted = new Promise((resolve) => recorder.addEventListener('start', resolve));
    recorder.start(pieceMs);
    await isStarted;
  };
  const stop = async () => {
    const isStopped = new Promise((resolve) => recorder.addEventListener('stop', resolve));
    recorder.stop();
    await isStopped;
    await kept;
  };
  return { recorder, start, stop };
}
