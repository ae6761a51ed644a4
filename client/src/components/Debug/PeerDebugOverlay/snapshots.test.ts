/*
 * Checks the written forms of figures and the building of snapshots from partial records. The
 * first group compares strings; the second sends a made-up peer and track through the user and
 * inbound builders and looks only at the fields that matter.
 */
import { expect, test } from 'vitest';
import { decimal, formatEncodings, loss, whole } from './formats.ts';
import { buildInboundSnapshot, buildUserSnapshot } from './snapshots.ts';

// The left values are worked out while the table is built, and %s puts each into the name of its
// test. 2.55 gives '2.5' because its binary value lies slightly below 2.55.
test.each([
  [loss(5, 95), '5%'],
  [loss(1, 2), '33.33%'],
  [loss(0, 0), '-'],
  [loss(undefined, 5), '-'],
  [whole(12.9), '12'],
  [whole(Number.NaN), '-'],
  [decimal(3), '3'],
  [decimal(2.55, 1), '2.5'],
  [formatEncodings({ maxBitrate: 1500.7, scaleResolutionDownBy: 2 }), 'maxBr:1500, scale:2'],
  [formatEncodings({ width: 640, height: 360, maxFramerate: 30 }), '640x360, fps:30'],
  [formatEncodings({ dtx: true } as object), '{"dtx":true}'],
  [formatEncodings({}), '-'],
])('%s', (written, expected) => expect(written).toBe(expected));

test('a participant is described by what they tell, the rest stays open', () => {
  // Parts are split at the slashes, then at the bar. The third slash part does not appear in the
  // expected result.
  const host = 'desktop-app/Windows|10/vortaxel|2.1.0/vortaxel|6.301.9';
  // The role inside appData differs from the outer one, which proves that the inner one wins.
  const peer = { peerId: 'p', role: 'host', appData: { host, roleInRoom: 'role_room_user' } } as never;
  expect(buildUserSnapshot(peer)).toMatchObject({
    role: 'role_room_user',
    deviceType: 'desktop-app',
    osName: 'Windows',
    osVersion: '10',
    browserName: 'vortaxel',
    browserVersion: '2.1.0',
  });
  // The jitter of 0.025 seconds should come out as 25 ms, and the width 640.2 should be cut to
  // 640.
  const peerTrack = {
    videoWebRTCStats: { jitter: 0.025, frameWidth: 640.2, frameHeight: 360 },
    consumer: { id: 'c', producerId: 'x', availableSpatialLayers: [] },
  };
  const videoTrack = { peerTrack, connectionScores: { Qv: 4 }, availableResolutions: [] } as never;
  // Would give 1 for any pair of scores. With no audio track there is no Qa, so the expected Qav
  // is undefined and not 1.
  const calculator = { calculateAVCompositeMOS: () => 1 };
  const snapshot = buildInboundSnapshot({ peer, label: 'screen-video', calculator }, { videoTrack, audioTrack: null });
  expect(snapshot).toMatchObject({
    category: 'screenShare',
    scores: { Qv: 4, Qav: undefined },
    media: { video: { jitterMs: 25, resolution: '640x360' } },
    layers: { mode: 'inbound', consumerId: 'c' },
  });
});
