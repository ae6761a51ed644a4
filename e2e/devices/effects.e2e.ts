import type { Page } from 'playwright-core';
import { check, expect, join, waitForCall } from '../support/visitor.ts';
import { drawnPerson } from '../../workers/effects/drawnPerson.fixture.ts';
import type { frameApi } from '../../workers/effects/messages.ts';

/** A browser that says nothing of being a test's. */
const hideTest = (page: Page) =>
  page.addInitScript(() => {
    const userAgent = navigator.userAgent.replace('Headless', '');
    Object.defineProperty(navigator, 'userAgent', { value: userAgent });
  });

type Color = [red: number, green: number, blue: number];
const orange: Color = [0xf2, 0x62, 0x3e];
const skin: Color = [0xe0, 0xac, 0x8c];
const wall: Color = [0x8a, 0x6f, 0xb0];

/** Somebody sits before a violet wall with a small lamp, until the check moves them. */
async function sitDown(page: Page) {
  await hideTest(page);
  await page.addInitScript(drawCameras, { drawnPerson, wall: `rgb(${wall.join()})` });
}
const moveTo = (page: Page, seat: number) => page.evaluate((place) => void (globalThis.seat = place), seat);

/** Runs in the page. All cameras show the same; one takes its time, and another program has one. */
function drawCameras({ drawnPerson, wall }: { drawnPerson: readonly Oval[]; wall: string }) {
  globalThis.seat = 0.3;
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 });
  const context = canvas.getContext('2d')!;
  setInterval(() => {
    context.fillStyle = wall;
    context.fillRect(0, 0, 640, 360);
    context.fillStyle = 'white';
    context.fillRect(570, 50, 12, 12);
    for (const { color, x, y, width, height } of drawnPerson) {
      context.fillStyle = color;
      context.beginPath();
      context.ellipse(globalThis.seat * 640 + x * 360, y * 360, width * 180, height * 180, 0, 0, 7);
      context.fill();
    }
  }, 50);

  const { mediaDevices } = navigator;
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.enumerateDevices = async () => {
    const kind = 'videoinput';
    const cameras = ['Busy camera', 'Slow camera'].map((label) => ({ deviceId: label, groupId: '', kind, label }));
    return [...(await list()), ...(cameras as unknown as MediaDeviceInfo[])];
  };
  mediaDevices.getUserMedia = async (constraints = {}) => {
    const video = constraints.video as MediaTrackConstraints | undefined;
    if (!video) return capture(constraints);
    const name = (video.deviceId as ConstrainDOMStringParameters | undefined)?.exact as string;
    if (name.endsWith(' camera')) await new Promise((resolve) => setTimeout(resolve, 1000));
    if (name === 'Busy camera') throw new DOMException('Could not start video source', 'NotReadableError');
    return canvas.captureStream();
  };
}

type Oval = (typeof drawnPerson)[number];

declare global {
  /** Where the person before the camera sits, in parts of the picture's width. */
  var seat: number;
  /** Of every picture of the other person that came so far: how much of it has the colour of the room. */
  var roomSeen: number[];
}

/** Runs in the page: looks at every picture that comes of the other person, shown or not. */
function watchForRoom(wall: Color) {
  globalThis.roomSeen = [];
  const context = new OffscreenCanvas(64, 36).getContext('2d', { willReadFrequently: true })!;
  const isWall = (data: Uint8ClampedArray, point: number) =>
    wall.every((part, at) => Math.abs(data[point * 4 + at]! - part) < 30);

  const { RTCPeerConnection: Connection } = globalThis;
  globalThis.RTCPeerConnection = class extends Connection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      this.addEventListener('track', ({ track }) => track.kind === 'video' && void watch(track));
    }
  };

  async function watch(track: MediaStreamTrack) {
    const { readable } = new (globalThis as typeof frameApi).MediaStreamTrackProcessor!({ track });
    for await (const picture of readable as unknown as AsyncIterable<VideoFrame>) {
      context.drawImage(picture, 0, 0, 64, 36);
      picture.close();
      const { data } = context.getImageData(0, 0, 64, 36);
      const seen = Array.from({ length: 64 * 36 }, (_, point) => isWall(data, point)).filter(Boolean);
      globalThis.roomSeen.push(seen.length / (64 * 36));
    }
  }
}

/** The colours of the first picture within an element, at places in parts of its width and height. */
const lookAt = (page: Page, element: string, ...places: [x: number, y: number][]) =>
  page
    .locator(`${element} video`)
    .first()
    .evaluate((video: HTMLVideoElement, places) => {
      const context = new OffscreenCanvas(100, 100).getContext('2d')!;
      context.drawImage(video, 0, 0, 100, 100);
      return places.map(([x, y]) => [...context.getImageData(x * 100, y * 100, 1, 1).data].slice(0, 3));
    }, places);

/** Encoders change colours a little. */
const isNear = (color: number[] = [], wanted: Color) =>
  color.length === 3 && color.every((part, index) => Math.abs(part - wanted[index]!) < 30);

/** Whether a person's cheek is where they sit, and the background all around and where they sat before. */
async function seesPerson(page: Page, element: string, seat: number, emptySeat: number) {
  const places: [number, number][] = [
    [seat - 0.04, 0.35],
    [emptySeat, 0.35],
    [0.04, 0.04],
    [0.96, 0.96],
  ];
  const [cheek, ...room] = await lookAt(page, element, ...places);
  return isNear(cheek, skin) && room.every((color) => isNear(color, orange));
}

/** Before the call, with the camera on. */
async function openBackgrounds(page: Page) {
  await page.getByTestId('camera').click();
  await page.getByTestId('effects').click();
  const dialog = page.locator('dialog');
  await dialog.getByText('Background', { exact: true }).click();
  return dialog;
}

async function chooseOrangeBackground(page: Page) {
  const dialog = await openBackgrounds(page);
  await dialog.getByText('Color', { exact: true }).click();
  await dialog.getByLabel('#F2623E').click();
  await expect.poll(() => seesPerson(page, 'dialog', 0.3, 0.6)).toBe(true);
  await dialog.getByTestId('apply-video-effects').click();
  await dialog.waitFor({ state: 'detached' });
}

/** Without a graphics card every picture keeps several processors busy. */
const timeout = 300_000;

check(
  'whoever chose a background is seen before it, wherever they sit, and their room never',
  { timeout },
  async ({ enter, visit }) => {
    const anna = await visit({ prepare: sitDown });
    const boris = await enter('Boris', { prepare: (page) => page.addInitScript(watchForRoom, wall) });
    await chooseOrangeBackground(anna);
    await join(anna, 'Anna');
    await waitForCall(anna);
    await expect.poll(() => seesPerson(boris, '#grid-desktop', 0.3, 0.6)).toBe(true);

    await moveTo(anna, 0.65);
    await expect.poll(() => seesPerson(boris, '#grid-desktop', 0.65, 0.3)).toBe(true);
    await moveTo(anna, 2);
    await expect.poll(async () => isNear((await lookAt(boris, '#grid-desktop', [0.65, 0.35]))[0], orange)).toBe(true);
    await moveTo(anna, 0.3);

    const camera = anna.getByLabel('cam', { exact: true });
    await camera.click();
    await expect.poll(() => camera.getAttribute('aria-pressed')).toBe('false');
    await camera.click();
    await expect.poll(() => seesPerson(boris, '#grid-desktop', 0.3, 0.6)).toBe(true);

    await anna.locator('#camera-button-container').getByLabel('Device menu').click();
    for (const name of ['Busy camera', 'Slow camera']) {
      await anna.getByTestId('change-input-video').click();
      await anna.getByText(name).click();
      await anna.waitForTimeout(2000);
      await expect.poll(() => seesPerson(boris, '#grid-desktop', 0.3, 0.6)).toBe(true);
    }

    const roomSeen = await boris.evaluate(() => globalThis.roomSeen);
    expect(roomSeen.length).toBeGreaterThan(10);
    // At the edges of a person the background mixes with the room.
    expect(Math.max(...roomSeen)).toBeLessThan(0.02);

    // The menu is still open.
    await anna.getByText('Visual effects').click();
    await anna.getByTestId('reset-video-effects').click();
    await anna.getByTestId('apply-video-effects').click();
    await expect.poll(async () => isNear((await lookAt(boris, '#grid-desktop', [0.04, 0.04]))[0], wall)).toBe(true);
  },
);

/** What takes the background away after it was chosen, and whether the person knows it in the next call too. */
const losses: [string, (page: Page) => unknown, boolean][] = [
  ['can not be loaded', (page) => page.route('**/tsvb-web.js', (route) => route.fulfill({ status: 404 })), false],
  ['the browser can not draw any more', (page) => page.addInitScript(loseWebGL), true],
];

check.for(losses)(
  'whoever has a background that %s is seen only once they know it',
  { timeout },
  async ([, lose, isKnownLater], { enter, visit }) => {
    const anna = await visit({ prepare: sitDown });
    const boris = await enter('Boris', { prepare: (page) => page.addInitScript(watchForRoom, wall) });
    await chooseOrangeBackground(anna);
    await lose(anna);
    const camera = anna.locator('[aria-label=cam]:enabled');
    const joinAnew = async () => {
      await anna.reload();
      await join(anna, 'Anna', { hasDevices: true });
      await waitForCall(anna);
      await anna.getByText('Video effects temporarily not available').waitFor();
    };

    await joinAnew();
    await expect.poll(() => camera.getAttribute('aria-pressed')).toBe('false');
    await anna.waitForTimeout(1000);
    expect(await boris.evaluate(() => globalThis.roomSeen)).toEqual([]);

    await camera.click();
    await expect.poll(async () => isNear((await lookAt(boris, '#grid-desktop', [0.04, 0.04]))[0], wall)).toBe(true);
    expect(await anna.getByText('Failed to enable camera').count()).toBe(0);

    await joinAnew();
    await expect.poll(() => camera.getAttribute('aria-pressed')).toBe(String(isKnownLater));
  },
);

check('the own room can be blurred and coloured', { timeout }, async ({ visit }) => {
  const anna = await visit({ prepare: sitDown });
  const dialog = await openBackgrounds(anna);
  // A lamp, and the wall around it.
  const look = () => lookAt(anna, 'dialog', [0.9, 0.155], [0.8, 0.5]);
  const switchEffect = (name: string) => dialog.getByText(name, { exact: true }).click();
  await expect.poll(look).toEqual([[255, 255, 255], wall]);
  await switchEffect('Background blur');
  await expect.poll(async () => (await look())[0]![0]).toBeLessThan(200);
  expect((await look())[1]).toEqual(wall);
  await switchEffect('Color filter');
  await expect.poll(async () => (await look())[1]).not.toEqual(wall);
  for (const name of ['Background blur', 'Color filter']) await switchEffect(name);
  await expect.poll(look).toEqual([[255, 255, 255], wall]);
});

/** Runs in the page, as where graphics acceleration was switched off. */
function loseWebGL() {
  OffscreenCanvas.prototype.getContext = () => null;
}

check('a background that can not be read is refused, and one that is not applied is not shown', async ({ visit }) => {
  const anna = await visit({ prepare: hideTest });
  const dialog = await openBackgrounds(anna);
  const photograph = { name: 'IMG_0042.HEIC', mimeType: 'image/heic', buffer: Buffer.from('\0\0\0\x18ftypheic') };
  await dialog.locator('#image-picker').setInputFiles(photograph);
  await anna.getByText('Image type not supported').waitFor();

  // What is chosen and not applied is not seen before the call either: the others would see the room.
  const isOrange = async (element: string) => isNear((await lookAt(anna, element, [0.04, 0.04]))[0], orange);
  await dialog.getByText('Color', { exact: true }).click();
  await dialog.getByLabel('#F2623E').click();
  await expect.poll(() => isOrange('dialog')).toBe(true);
  await anna.getByTestId('dialog-close').click();
  await dialog.waitFor({ state: 'detached' });
  await expect.poll(() => isOrange('body')).toBe(false);
});
