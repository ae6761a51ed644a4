/*
 * Checks that quality records from other clients are read leniently and that the own state
 * survives encoding and decoding. Each row of the table gives a received record, the older single
 * grade and the directions expected to differ from unknown.
 */
import { expect, test } from 'vitest';
import { decodeNetworkQuality, emptyNetworkQuality, encodeNetworkQuality } from './peerNetworkQuality.ts';

const unknown = emptyNetworkQuality();

test.each([
  ['nothing is known of a peer that tells nothing', undefined, undefined, {}],
  ['an older client tells its uplink only', undefined, 'bad', { uplink: { level: 'bad', reasons: [] } }],
  [
    'unknown reasons are dropped',
    { u: { l: 'poor', r: ['loss', 'aliens', 7] } },
    'good',
    {
      uplink: { level: 'poor', reasons: ['packet-loss'] },
    },
  ],
  [
    'reasons that are no list count as none',
    { v: { l: 'bad', r: 'cpu' } },
    'good',
    {
      device: { level: 'bad', reasons: [] },
    },
  ],
  ['only poor and bad grades travel', { d: { l: 'fair', r: ['rtt'] } }, 'good', {}],
  ['no record at all', 'garbage', 'bad', {}],
  ['no records inside', { u: null, d: 'bad', v: [] }, 'bad', {}],
])('%s', (_, nq, outbound, expected) => {
  // Spreading over `unknown` also proves that the directions a row leaves out stay untouched. In
  // the last two rows the grade 'bad' is ignored, because a record was given, if a useless one.
  expect(decodeNetworkQuality(nq, outbound)).toEqual({ ...unknown, ...expected });
});

test('what is sent is read as it was, without what is good', () => {
  const uplink = { level: 'poor', reasons: ['packet-loss', 'jitter'] } as const;
  const state = { ...unknown, uplink: { ...uplink, reasons: [...uplink.reasons] } };
  // The good downlink is left out of the short form, so decoding gives it back as unknown, just as
  // `state` has it.
  const nq = encodeNetworkQuality({ ...state, downlink: { level: 'good', reasons: [] } });
  expect(nq).toEqual({ u: { l: 'poor', r: ['loss', 'jit'] } });
  expect(decodeNetworkQuality(nq)).toEqual(state);
  expect(encodeNetworkQuality(unknown)).toBeUndefined();
});
