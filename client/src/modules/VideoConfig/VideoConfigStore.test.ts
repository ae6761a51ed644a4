/*
 * Checks which capture size and encoding layers the store picks for a room type, browser, address,
 * codec and session storage. `createConfig` puts a fake browser and address in place and builds a
 * store around the shared `participantStore`, and `describeSource` turns one source into a short
 * text for the tables to compare. The store makes its configuration at the first read and then
 * keeps it, so the tests set the codec and the storage before they read.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RoomType } from '#shared/rooms.ts';
import { VideoConfigStore, type VideoSourceConfig } from './VideoConfigStore.ts';

const storage = new Map<string, string>();
/**
 * `vi.clearAllMocks` resets the call counts but not these flags, so what the last test assigns
 * here would stay for a test put after it.
 */
const participantStore = {
  isVideoDisabled: true,
  isEnableVideoLock: false,
  cameraTrack: undefined as { isPublished: boolean } | undefined,
  unPublishCameraTrack: vi.fn(async () => {}),
  republishCameraTrack: vi.fn(async () => {}),
};

beforeEach(() => {
  storage.clear();
  vi.clearAllMocks();
  vi.stubGlobal('sessionStorage', { getItem: (key: string) => storage.get(key) ?? null });
});
afterEach(() => vi.unstubAllGlobals());

/**
 * A default replaces only undefined, so a null `type` reaches the store as an unknown room type.
 * The address must be in place before the store is built, since a field initialiser looks for
 * `fhd` in it.
 */
function createConfig({ type = RoomType.Lesson as RoomType | null, browser = '', query = '' } = {}) {
  vi.stubGlobal('navigator', { userAgent: browser });
  vi.stubGlobal('location', { search: query });
  return new VideoConfigStore({ roomStore: { type }, participantStore });
}

const safari = 'Mozilla/5.0 (Macintosh) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.0 Safari/605.1.15';
const yandex = 'Mozilla/5.0 (Macintosh) Chrome/120.0.0.0 YaBrowser/24.1.0 Safari/537.36';
const { Lesson, Webinar } = RoomType;

/**
 * Gives for instance `4/180000/16/L1T1` for a layer: scale, bitrate, frame rate and mode, in the
 * order in which `layer` sets the properties. Without a mode the text ends after the frame rate.
 */
function describeSource({ options, encoderConfig }: VideoSourceConfig) {
  const layers = encoderConfig.encodings.map((encoding) => Object.values(encoding).join('/'));
  return `${options.width}x${options.height}: ${layers.join(' ')}`;
}

// Full HD goes by the presence of `fhd` in capitals or small letters, so `fhd=0` turns it on too,
// and browser and room type then make no difference.
test.each([
  [Lesson, '', 'vp8', '', '960x720: 4/180000/16/L1T1 2/480000/20/L1T1 1/750000/24/L1T1'],
  [Webinar, '', 'vp9', '', '960x720: 3/200000/16/L1T1 1.5/900000/24/L2T2_KEY 1/1400000/30/L3T3_KEY'],
  [Lesson, safari, 'vp8', '', '960x720: 4/180000/16 2/480000/20 1/750000/24'],
  [Webinar, safari, 'vp9', '', '960x720: 3/200000/16/L1T1 1.5/900000/24/L2T2_KEY 1/1400000/30/L3T3_KEY'],
  [Webinar, yandex, 'vp9', '', '960x720: 4/200000/16/L1T1 2/900000/20/L2T2_KEY 1/1400000/24/L3T3_KEY'],
  [Lesson, yandex, 'vp9', '', '960x720: 3/200000/16/L1T1 1.5/900000/24/L2T2_KEY 1/1400000/30/L3T3_KEY'],
  [Lesson, safari, 'vp8', '?FHD', '1920x1080: 2/1000000/25 1/1500000/25'],
  [Webinar, yandex, 'vp9', '?x=1&fhd=0', '1920x1080: 3/400000/16/L1T1 1.5/1000000/24/L2T2_KEY 1/1800000/30/L3T3_KEY'],
] as const)('the camera in a %s, browser "%s", %s, address "%s"', (type, browser, codec, query, expected) => {
  const store = createConfig({ type, browser, query });
  store.setPreferredCodec(codec);
  expect(describeSource(store.videoConfig.cameraConfig)).toBe(expected);
  expect(store.cameraEncoderConfig.preferredCodec).toBe(codec);
});

test.each([
  ['vp8', '', '1920x1080: 1/2400000/24', '2560x1440: 1/2400000/15'],
  ['vp9', '', '1920x1080: 1/1900000/24/L1T1', '2560x1440: 1/1200000/15/L1T1'],
  ['vp8', '?fhd', '1920x1080: 1/2400000/25', '2560x1440: 1/2400000/15'],
  ['vp9', '?fhd', '1920x1080: 1/2500000/25/L1T1', '2560x1440: 1/1200000/15/L1T1'],
] as const)('a shared screen and a PDF with %s, address "%s"', (codec, query, screen, pdf) => {
  const store = createConfig({ query });
  store.setPreferredCodec(codec);
  const { screenSharingConfig, pdfSharingConfig } = store.videoConfig;
  expect([screenSharingConfig, pdfSharingConfig].map(describeSource)).toEqual([screen, pdf]);
});

// A list under `localMediaConfig` still hides `mediaConfig` and then counts as no override, hence
// 960 and not 320.
test.each([
  ['its size alone', { localMediaConfig: '{"cameraConfig":{"options":{"width":640,"height":480}}}' }, 640],
  ['what everybody gets', { mediaConfig: '{"cameraConfig":{"options":{"width":320,"height":240}}}' }, 320],
  ['a list', { localMediaConfig: '[]', mediaConfig: '{"cameraConfig":{"options":{"width":320,"height":240}}}' }, 960],
  ['broken text', { localMediaConfig: '{"cameraConfig"' }, 960],
  ['nothing in it', { localMediaConfig: '{"cameraConfig":null}' }, 960],
])('the tab overrides the camera with %s', (_, stored, width) => {
  for (const [key, text] of Object.entries(stored)) storage.set(key, text);
  const { cameraConfig, ...others } = createConfig().videoConfig;
  expect(cameraConfig.options.width).toBe(width);
  // The configuration above is already made, so emptying the storage leaves it alone and gives a
  // plain one to compare with: only the camera's size may differ.
  storage.clear();
  const { cameraConfig: plain, ...plainOthers } = createConfig().videoConfig;
  expect([cameraConfig.encoderConfig, others]).toEqual([plain.encoderConfig, plainOthers]);
});

test('the first configuration stays until full HD is switched, which publishes a running camera anew', async () => {
  const store = createConfig();
  const first = store.videoConfig;
  store.setPreferredCodec('vp9');
  // The new codec waits for the next configuration, which the switch below makes.
  expect(store.videoConfig).toBe(first);

  Object.assign(participantStore, { isVideoDisabled: false });
  await store.toggleUiCameraFullHD();
  expect(store.videoConfig.cameraConfig.options.width).toBe(1920);
  expect(participantStore.republishCameraTrack).toHaveBeenCalledTimes(1);

  // With the camera off but its track still published, the switch back takes the track down
  // instead of publishing it anew.
  Object.assign(participantStore, { isVideoDisabled: true, cameraTrack: { isPublished: true } });
  await store.toggleUiCameraFullHD();
  expect(participantStore.republishCameraTrack).toHaveBeenCalledTimes(1);
  expect(participantStore.unPublishCameraTrack).toHaveBeenCalledTimes(1);

  expect(() => createConfig({ type: null }).videoConfig).toThrow('Video config: room type is unknown');
});
