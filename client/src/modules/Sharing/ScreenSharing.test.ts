/*
 * Runs ScreenSharing against a fake client whose answers each test chooses, and checks which
 * captures stay live, what is published and which error text is shown. createSharing builds the
 * sharing with its room and records every request and every captured track. Tests change the
 * answer or the room between calls, or while a capture is pending, to reach the races. Time is
 * faked, because the code judges refusals by how fast they come and limits captures in the desktop
 * application.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ScreenTracksOptions } from '#media-client/types.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { TestStreamTrack } from '../Peers/testMediaPeer.fixture.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { TrackStopReason } from '#shared/media.ts';
import { ScreenSharing } from './ScreenSharing.ts';

/** What the client captured, and what became of it. */
class TestTrack {
  mediaStreamTrack: TestStreamTrack & { getSettings(): object };
  isPublished = false;
  publishOptions: unknown;

  constructor(readonly kind: 'audio' | 'video') {
    // ScreenSharing reads the settings of a published picture for its log. The empty object makes
    // it fall back to 'unknown'.
    this.mediaStreamTrack = Object.assign(new TestStreamTrack(kind), { getSettings: () => ({}) });
  }
  async publish(options?: unknown) {
    this.isPublished = true;
    this.publishOptions = options;
  }
  async unpublish() {
    this.isPublished = false;
  }
  async replaceTrack(track: TestTrack | TestTrack['mediaStreamTrack']) {
    // Given another captured track, the old source is stopped and the new one taken over, so both
    // objects then hold the same media stream track. A bare media stream track is swapped in
    // without stopping anything.
    if (track instanceof TestTrack) this.mediaStreamTrack.stop();
    this.mediaStreamTrack = track instanceof TestTrack ? track.mediaStreamTrack : track;
  }
}

const demos: string[] = [];
beforeEach(() => {
  vi.useFakeTimers();
  // Emptied in place, because the spy and the tests share this one array.
  demos.length = 0;
  // Only the topic is recorded, and no event reaches real subscribers.
  vi.spyOn(eventBus, 'post').mockImplementation((topic) => void demos.push(topic));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  // A desktopApi left behind would put later tests under the time limit and the error rules of the
  // desktop application.
  vi.unstubAllGlobals();
});

function createSharing({ isWebinar = false, isLimitReached = false } = {}) {
  const captured: TestTrack[] = [];
  const requests: ScreenTracksOptions[] = [];
  // Read anew at each capture, so replacing it changes what the next enable gets. It stays in
  // force until it is replaced again.
  let answer: () => Promise<TestTrack[]> | TestTrack[] = () => [new TestTrack('video')];
  const client = {
    createScreenMediaTracks: async (options: ScreenTracksOptions) => {
      // Noted before the answer, so refused captures count as well. The captured list gets only
      // what was delivered, in order of delivery over all calls.
      requests.push(options);
      const tracks = await answer();
      captured.push(...tracks);
      return tracks;
    },
    deleteTrack: async (track: TestTrack) => {
      await track.unpublish();
      track.mediaStreamTrack.stop();
    },
  };
  // A mutable object that the sharing reads on each access. Setting roomCall in the middle of a
  // test moves the participant to another room.
  const room = {
    myPeer: { peerId: 'me', hasScreenAudioPermission: true, slots: { withScreenSharing: null } },
    isWebinar,
    isDemoCountLimitExceed: isLimitReached,
    roomCall: 'main room',
  };
  const config = { options: { width: 1920, height: 1080 }, encoderConfig: { encodings: [{ maxFramerate: 24 }] } };
  const videoConfigStore = { videoConfig: { screenSharingConfig: config }, screenSharingEncoderConfig: {} };
  const params = { getId: () => 'me', client, getRoomStore: () => room, videoConfigStore };
  // The parameters hold just the parts these tests reach, so the cast gets them past the type
  // check.
  const sharing = new ScreenSharing(params as never);
  const share = (...kinds: ('video' | 'audio')[]) => {
    answer = () => kinds.map((kind) => new TestTrack(kind));
    return sharing.enable('screen');
  };
  return { sharing, room, captured, requests, share, answerWith: (next: typeof answer) => (answer = next) };
}

/** Says no as browsers do. */
async function refuseAfter(ms: number, message = 'Permission denied'): Promise<never> {
  // Moves the fake clock after the request was made, so the code measures exactly this many
  // milliseconds until the refusal.
  await vi.advanceTimersByTimeAsync(ms);
  throw new Error(message);
}

/**
 * Goes by the media stream track, so after a replacement the old and the new object both count
 * while their common source is live.
 */
const live = (tracks: TestTrack[]) =>
  tracks.filter(({ mediaStreamTrack }) => mediaStreamTrack.readyState === 'live').map(({ kind }) => kind);

test('two quick calls start one capture, and stopping ends all of it', async () => {
  const { sharing, captured, requests, share } = createSharing({ isWebinar: true });
  // The second call comes while the first still holds the lock, so it asks for no capture of its
  // own.
  await Promise.all([share('video', 'audio'), sharing.enable('screen')]);
  expect(requests).toHaveLength(1);
  expect(requests[0]!.video).toMatchObject({ width: { max: 1920 }, frameRate: { ideal: 24 } });
  // In the order of capture: the picture gets publish options, the sound is published without any.
  expect(captured.map(({ publishOptions }) => publishOptions)).toEqual([{ keyFrameRequestDelay: 3000 }, undefined]);
  expect(sharing.isDisabled).toBe(false);

  await sharing.disable(TrackStopReason.CloseScreenSharing);
  expect([sharing.isDisabled, live(captured)]).toEqual([true, []]);
  expect(demos).toEqual([CallEvent.StartDemo, CallEvent.StopDemo]);
});

test('another source takes the place of the first, whose capture ends; its sound comes and goes', async () => {
  const { sharing, captured, share } = createSharing();
  await share('video');
  const published = sharing.videoTrack;
  await share('video', 'audio');
  expect(sharing.videoTrack).toBe(published);
  expect(sharing.audioTrack?.isPublished).toBe(true);
  // The replaced track has taken over the source of the second capture, though the published
  // object is still the first.
  expect(captured[0]!.mediaStreamTrack).toBe(captured[1]!.mediaStreamTrack);

  // Index 0 is the first picture, 1 the second picture and 2 the sound that came with it.
  const withSound = captured[2]!;
  await share('video');
  expect([sharing.audioTrack, withSound.isPublished, live([withSound])]).toEqual([undefined, false, []]);
  // Changing the source announces no new demo; only a fresh start does.
  expect(demos).toEqual([CallEvent.StartDemo]);
});

// 500 ms is the exact limit from which a refusal counts as a person's answer, so no error is
// shown. In the second case the sound has to be released too, which the list of live tracks proves
// by holding just the picture.
test.each([
  ['cancels the choice', () => refuseAfter(500), false],
  ['gets a capture without a picture', () => [new TestTrack('audio')], false],
])('who %s goes on showing what was shown', async (_, answer, isDisabled) => {
  const { sharing, captured, share, answerWith } = createSharing();
  await share('video');
  answerWith(answer);
  await sharing.enable('screen');
  expect([sharing.isDisabled, sharing.errorMessage]).toEqual([isDisabled, '']);
  expect(live(captured)).toEqual(['video']);
});

test.each([
  ['in a browser is explained', undefined, expect.stringContaining('make sure you have granted permissions')],
  ['in the application is told by its host', { closeScreenSharingPanel: vi.fn() }, ''],
])('a refusal that is too fast for a person %s, and what was shown stays', async (_, desktopApi, expected) => {
  vi.stubGlobal('desktopApi', desktopApi);
  const { sharing, captured, share, answerWith } = createSharing();
  // The first round refuses a fresh start with nothing shown. The share at its end puts a picture
  // up, so the second round refuses a change of source.
  for (const shown of [[], ['video']]) {
    // One millisecond below the limit, so the refusal can't have been a person's.
    answerWith(() => refuseAfter(499));
    await sharing.enable('screen');
    expect([sharing.errorMessage, live(captured)]).toEqual([expected, shown]);
    await share('video');
  }
  // The last successful share has cleared the error of the refusal before it.
  expect(sharing.errorMessage).toBe('');
});

test('who may not record the screen of their Mac is told so after their choice', async () => {
  const { sharing, answerWith } = createSharing();
  // Five seconds would normally pass for a person's own refusal. The words 'by system' are what
  // makes it count as a missing permission.
  answerWith(() => refuseAfter(5000, 'Permission denied by system'));
  await sharing.enable('screen');
  expect(sharing.errorMessage).toContain('make sure you have granted permissions');
});

test('where the page around this one forbids to share screens, nobody is sent to look for permissions', async () => {
  const { sharing, answerWith } = createSharing();
  answerWith(() => {
    // The mention of the permissions policy keeps this message as it is, instead of the general
    // error that asks for permissions.
    throw new Error('Access to the feature "display-capture" is disallowed by permissions policy.');
  });
  await sharing.enable('screen');
  expect(sharing.errorMessage).toBe('Failed to enable screen share due to application permission policy');
});

test('a source that ends by itself ends the sharing, also while another one is being chosen', async () => {
  const { sharing, captured, share, answerWith } = createSharing();
  const end = () => {
    const { mediaStreamTrack } = captured[captured.length - 1]!;
    // Stopping a track fires no 'ended' event by itself, so the event is sent by hand.
    mediaStreamTrack.stop();
    mediaStreamTrack.dispatchEvent(new Event('ended'));
  };
  await share('video');
  end();
  // The handler starts disable without anyone awaiting it, so the test has to wait for the result.
  await vi.waitFor(() => expect(sharing.isDisabled).toBe(true));

  await share('video');
  answerWith(() => {
    // The end comes in the middle of enable, and the refusal after it brings no replacement. The
    // check at the close of enable finds the dead track and ends the sharing.
    end();
    throw new Error('Permission denied');
  });
  await sharing.enable('screen');
  expect([sharing.isDisabled, sharing.videoTrack]).toEqual([true, undefined]);
});

test('another source that is chosen once a lost connection has ended the first is not captured in vain', async () => {
  const { sharing, captured, share, answerWith } = createSharing();
  await share('video');
  answerWith(() => {
    // Empties videoTrack while the capture is pending. The change then sees that its target is
    // gone, releases both new tracks and doesn't start afresh.
    sharing.reset();
    return [new TestTrack('video'), new TestTrack('audio')];
  });
  await sharing.enable('screen');
  expect([sharing.isDisabled, live(captured)]).toEqual([true, []]);
});

test('sound that ends before its picture is taken back', async () => {
  const { sharing, captured, share } = createSharing();
  await share('video', 'audio');
  const [picture, sound] = captured;
  sound!.mediaStreamTrack.stop();
  sound!.mediaStreamTrack.dispatchEvent(new Event('ended'));
  // Checked without waiting: the sound is dropped and unpublished in the same turn as its event.
  expect([sharing.audioTrack, sound!.isPublished, picture!.isPublished]).toEqual([undefined, false, true]);
});

test('what somebody chooses for one room is not shown in the next, where they can choose anew', async () => {
  const { sharing, room, captured, share, answerWith } = createSharing();
  answerWith(() => {
    // The room changes before the tracks are delivered, so they are released and the start goes on
    // without a picture. It ends as a missing track, with no error text.
    room.roomCall = 'breakout room';
    return [new TestTrack('video'), new TestTrack('audio')];
  });
  await sharing.enable('screen');
  expect([sharing.isDisabled, sharing.errorMessage, live(captured)]).toEqual([true, '', []]);
  await share('video');
  expect([sharing.isDisabled, live(captured)]).toEqual([false, ['video']]);
});

test('who is moved to another room while their screen share begins is told of no failure', async () => {
  const { sharing, room, captured, answerWith } = createSharing();
  const video = new TestTrack('video');
  video.publish = async () => {
    // Here the capture was already accepted and publishing fails after the move. The track is
    // still stopped, but the error is withheld because the room is no longer the one it began in.
    room.roomCall = 'breakout room';
    throw new Error('connection_lost');
  };
  answerWith(() => [video]);
  await sharing.enable('screen');
  expect([sharing.isDisabled, sharing.errorMessage, live(captured)]).toEqual([true, '', []]);
});

test.each([
  ['a first source that is being captured', false, 'capture', []],
  ['a first source that is being published', false, 'publish', []],
  ['another source that is being captured', true, 'capture', ['video']],
  ['another source that the others see already', true, 'replaceTrack', []],
] as const)('who takes back %s shows no more of it, and can choose anew', async (_, isChange, slowStep, left) => {
  const { sharing, captured, share, answerWith } = createSharing();
  if (isChange) await share('video');
  let goOn = () => {};
  const slowness = new Promise<void>((resolve) => (goOn = resolve));
  const next = new TestTrack('video');
  // Fails only after the cancelling, as a publish that was cut short would. That failure must not
  // appear as an error.
  if (slowStep === 'publish') next.publish = () => slowness.then(() => Promise.reject(new Error('Given up')));
  if (slowStep === 'replaceTrack') {
    const [shown] = captured;
    const replace = shown!.replaceTrack.bind(shown);
    // The swap itself happens at once and just its completion is held back, so the old source is
    // already gone when cancel is called. That is why nothing is left in this case.
    shown!.replaceTrack = (track) => replace(track).then(() => slowness);
  }
  answerWith(() => (slowStep === 'capture' ? slowness.then(() => [next]) : [next]));

  const onEnabled = vi.fn();
  const start = sharing.enable('screen', onEnabled);
  // No time passes, but pending promises are worked off, so enable has reached its slow step
  // before it is cancelled.
  await vi.advanceTimersByTimeAsync(0);
  const cancelling = sharing.cancel();
  // Checked before the slow step goes on: cancelling has to take effect without waiting for it.
  expect(live(captured)).toEqual(left);
  goOn();
  await Promise.all([start, cancelling]);
  // The sharing is still on only where the earlier picture survives, so an empty list goes with
  // isDisabled being true.
  expect([live(captured), sharing.isDisabled, sharing.errorMessage]).toEqual([left, left.length === 0, '']);
  expect(onEnabled).not.toHaveBeenCalled();

  // The mark left by cancel must not reach into the next attempt; enable clears it at its start.
  await share('video');
  expect(sharing.isDisabled).toBe(false);
});

test('in the desktop application the capture has five seconds, and what comes later is let go', async () => {
  vi.stubGlobal('desktopApi', { closeScreenSharingPanel: vi.fn() });
  const { sharing, captured, answerWith } = createSharing();
  // Holds the resolver, so the capture stays open past the limit and can be answered afterwards.
  let deliver: ((tracks: TestTrack[]) => void) | undefined;
  answerWith(() => new Promise((resolve) => (deliver = resolve)));
  const start = sharing.enable('screen');
  await vi.advanceTimersByTimeAsync(5000);
  await start;
  expect(sharing.errorMessage).toBe('Timeout while getting media tracks for screen sharing');
  deliver!([new TestTrack('video')]);
  // Waited for first, because the check for live tracks would also pass on a list that is still
  // empty.
  await vi.waitFor(() => expect(captured).toHaveLength(1));
  await vi.waitFor(() => expect(live(captured)).toEqual([]));
});

// Known messages get a text of their own, while an unknown one such as 'Boom' is appended to the
// general text.
test.each([
  ['Failed to start screen sharing: no selectedSourceId provided', 'No screen source selected for sharing'],
  ['NotAllowedError: Permission policy', 'Failed to enable screen share due to application permission policy'],
  ['Boom', 'Failed to enable screen share: Boom'],
])('"%s" is told as "%s"', (message, text) => {
  const { sharing } = createSharing();
  sharing.setToggleError(new Error(message));
  expect(sharing.errorMessage).toBe(text);
});

test.each([
  ['unknown', null],
  ['known, but nothing can cut it out', { left: 0, top: 0, width: 0.5, height: 0.5 }],
])('of a display nothing is shown when the region is %s', async (_, region) => {
  const { sharing, captured } = createSharing();
  sharing.setScreenRegionToShare(region);
  await sharing.enable('region');
  // One capture was made, but it was never published: without a usable region the whole display
  // must not be shown in its place.
  expect(captured.map(({ publishOptions, isPublished }) => [publishOptions, isPublished])).toEqual([
    [undefined, false],
  ]);
  expect([sharing.isDisabled, live(captured)]).toEqual([true, []]);
  expect(sharing.errorMessage).toBe('The selected region could not be shared. Nothing is shown to the others');
});

test('with all places taken nothing starts', async () => {
  const { sharing, requests } = createSharing({ isLimitReached: true });
  await sharing.enable('screen');
  // The limit is checked before the capture, so nobody is asked to choose a screen in vain.
  expect([requests.length, sharing.errorMessage]).toEqual([0, 'All demonstration slots are already taken']);
});
