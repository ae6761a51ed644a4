/*
 * Runs a participant store built by the fixture against a fake localStorage and checks three
 * things: how the own picture is turned, how connection scores are put together, and how a direct
 * chat begins. Saved values go into the map before the store is created, because the first test
 * expects them to be in force from the start. Collaborators are replaced after creation, which
 * works because the store looks them up at the moment of the call.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SidePanelContent } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { createParticipant } from './testStores.fixture.ts';

const storage = new Map<string, string>();
let stores: ReturnType<typeof createParticipant> | undefined;

beforeEach(() => {
  storage.clear();
  vi.restoreAllMocks();
  for (const level of ['info', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
  });
});
afterEach(() => {
  stores?.participant.dispose();
  vi.unstubAllGlobals();
});

test('the own picture is turned as the last time, but never for the recorder', () => {
  storage.set('incline', '90');
  storage.set('fliph', 'broken');
  stores = createParticipant();
  const { participant, myPeer } = stores;
  expect(participant.transformParams).toEqual({ videoIncline: 90, videoFlipH: true, videoFlipV: false });
  // A full turn backwards counts as no turn: -360 is saved as '0'.
  participant.setVideoIncline(-360);
  expect(storage.get('incline')).toBe('0');

  // The angle is 0 already, so the flip is what shows the difference here: videoFlipH goes from
  // true to false.
  participant.setIsRecorder(true);
  const plain = { videoIncline: 0, videoFlipH: false, videoFlipV: false };
  expect(participant.transformParams).toEqual(plain);
  expect(myPeer.setTransformParams).toHaveBeenCalledWith(plain);
});

const trackWith = (scores: object) => ({ connectionScores: scores, videoWebRTCStats: { bitrate: 5 } }) as never;

test('a silent shared screen has no score for its sound, and what is not shared has none at all', async () => {
  stores = createParticipant();
  const { participant } = stores;
  participant.setMicrophoneTrack(trackWith({ Qa: 4 }));
  participant.screenTrackSharing.videoTrack = trackWith({ Qv: 3 });
  expect(participant.connectionScores).toMatchObject({
    devices: { audio: { Qa: 4 }, video: { Qv: undefined } },
    screenShare: { audio: { Qa: undefined }, video: { Qv: 3, bitrate: 5 } },
  });
  // The key is missing, not undefined, since the getter spreads it in only when there is a video
  // track.
  expect(participant.connectionScores).not.toHaveProperty('pdf');
});

test.each([
  ['opens', 'token', ['created', '7'], [[SidePanelContent.CHAT]], []],
  ['stays closed when it began anew meanwhile', 'another token', ['refused', '7'], [], ['chat.displayChatFail']],
])('the chat that a talk of two was begun for %s', async (_, tokenAfter, news, opened, told) => {
  stores = createParticipant();
  const { participant, rootStore, roomStore, uiStore } = stores;
  const tellChat = vi.fn();
  const chat = { chatUserToken: 'token', announceDirectChat: () => tellChat };
  // The token changes while the request is under way, after the store has read the old one. With
  // 'token' again nothing differs and the chat opens; with 'another token' it is refused although
  // the request succeeded.
  const startDirectChat = async () => ((chat.chatUserToken = tokenAfter), { data: { id: '7' } });
  const setSidePanelContent = vi.fn();
  Object.assign(roomStore, { chat });
  Object.assign(uiStore, { setSidePanelContent });
  Object.assign(rootStore.pelQuintApiClient, { room: { startDirectChat } });
  await participant.startDirectChat('Anna');
  expect(tellChat.mock.calls).toEqual([news]);
  expect(setSidePanelContent.mock.calls).toEqual(opened);
  expect(uiStore.setCommonToast.mock.calls.map(([{ message }]) => message)).toEqual(told);
});
