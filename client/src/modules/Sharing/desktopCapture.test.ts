/*
 * Runs captureChoice against a stubbed desktop application and a stubbed capture, and checks what
 * each is asked for and in which order. The application is put among the globals before each test;
 * afterwards the recorded calls are wiped, while the default answers stay. The region listener is
 * registered once per loaded module, not once per test, so the region test counts on being the
 * first here to choose a region.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RegionRectangle } from '#bridge/types.ts';
import { RoomType } from '#shared/rooms.ts';
import { captureChoice, type DesktopCaptureChoice } from './desktopCapture.ts';

/**
 * The default region has no height, so it does not count as whole and null is passed on in its
 * place. Linux as the default system keeps restrictOwnAudio out of the constraints.
 */
const host = {
  setSelectedScreenSource: vi.fn(async () => {}),
  showSystemScreenPrivacySettings: vi.fn(async () => {}),
  closeScreenSharingPanel: vi.fn(async () => {}),
  getRegion: vi.fn(async (): Promise<Partial<RegionRectangle>> => ({ left: 0, top: 0, width: 0.5 })),
  getOSInfo: vi.fn(async () => ({ platform: 'linux', osVersion: '6.1.0' })),
  onRegionChange: vi.fn<(listener: (region: Partial<RegionRectangle>) => void) => void>(),
};
beforeEach(() => vi.stubGlobal('desktopApi', host));
afterEach(() => {
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

const capture = vi.fn(async () => 'stream' as unknown as MediaStream);
const setScreenRegionToShare = vi.fn();
const choose = (choice: Partial<DesktopCaptureChoice>, type: RoomType | null = RoomType.Lesson) => {
  const videoConfig = { screenSharingConfig: { options: { width: 1920, height: 1080 } } };
  const participantStore = { videoConfigStore: { videoConfig }, screenTrackSharing: { setScreenRegionToShare } };
  const chosen: DesktopCaptureChoice = { sourceId: 'screen:1', kind: 'screen', withSound: true, ...choice };
  return captureChoice(chosen, { roomStore: { type }, participantStore } as never, capture);
};

test('the application hears of the choice before the capture, which is limited to the size of the room', async () => {
  // The expectation runs inside the capture, so it fails if the application is told only
  // afterwards. A failure here rejects the capture and, being rethrown, still reaches the test.
  capture.mockImplementationOnce(async () => {
    expect(host.setSelectedScreenSource).toHaveBeenCalledWith({ selectedKind: 'screen', selectedSourceId: 'screen:1' });
    return 'stream' as unknown as MediaStream;
  });
  expect(await choose({})).toBe('stream');
  const video = { deviceId: 'screen:1', width: { max: 1920 }, height: { max: 1080 } };
  const audio = { noiseSuppression: false, autoGainControl: false };
  expect(capture).toHaveBeenCalledWith({ audio, video });
});

// Build 20348 is the first that counts, and the Linux row shows that a high enough version is not
// sufficient without win32. An undefined value here also matches constraints that lack the key.
test.each([
  ['win32', '10.0.19045', undefined],
  ['win32', '10.0.20348', true],
  ['win32', '10.0.26100', true],
  ['linux', '10.1.0', undefined],
])('on %s %s the voices of the call are left out of the sound: %s', async (platform, osVersion, restrictOwnAudio) => {
  host.getOSInfo.mockResolvedValueOnce({ platform, osVersion });
  await choose({});
  const audio = { noiseSuppression: false, autoGainControl: false, restrictOwnAudio };
  expect(capture).toHaveBeenCalledWith(expect.objectContaining({ audio }));
});

test('only whole rectangles make a region, the one before is forgotten, and the page has one listener', async () => {
  await choose({ kind: 'region' });
  await choose({ kind: 'region' });
  expect(setScreenRegionToShare.mock.calls).toEqual([[null], [null]]);
  expect(host.onRegionChange).toHaveBeenCalledTimes(1);
  const region = { left: 0, top: 0, width: 0.5, height: 0.5 };
  // The listener registered by the first choice is called by hand. The second region has only a
  // left side, so it is dropped and the last whole one stays.
  for (const next of [region, { left: 0 }]) host.onRegionChange.mock.calls[0]![0](next);
  expect(setScreenRegionToShare.mock.calls.slice(2)).toEqual([[region]]);
});

test('only a refused capture takes back what the application prepared, and leads to the settings of the system', async () => {
  // Both checks fail before anything is prepared, so there is nothing to take back and no settings
  // to show.
  await expect(choose({ sourceId: null })).rejects.toThrow('getDisplayMedia called when sourceId is unknown');
  await expect(choose({}, null)).rejects.toThrow('Room type is unknown');
  expect(host.showSystemScreenPrivacySettings).not.toHaveBeenCalled();
  capture.mockRejectedValueOnce(new Error('Permission denied'));
  await expect(choose({})).rejects.toThrow('Permission denied');
  expect(host.closeScreenSharingPanel).toHaveBeenCalledTimes(1);
  expect(host.showSystemScreenPrivacySettings).toHaveBeenCalledTimes(1);
});
