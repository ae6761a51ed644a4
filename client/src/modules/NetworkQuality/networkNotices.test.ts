/*
 * Checks the choice of scenario, the tone that follows from it and the wording. The table runs
 * each state through both functions, handing the row's expected scenario to the second. The other
 * test uses the application's own translator, so changing a text quoted there makes it fail.
 */
import { expect, test } from 'vitest';
import type { NetworkQualityGrade, NetworkQualityReason } from '#media-client/types.ts';
import { t } from '#locales/i18n.ts';
import {
  getNetworkIndicatorSeverity,
  getNetworkNoticeScenario,
  getNetworkReasonsText,
  getNetworkScenarioTexts,
} from './networkNotices.ts';

/**
 * The reasons are the same whatever the grade, so even a good direction carries some. Packet loss
 * stands in both directions to show that it is named once.
 */
const state = (uplink: NetworkQualityGrade, downlink: NetworkQualityGrade, device: NetworkQualityGrade = 'good') => ({
  uplink: { level: uplink, reasons: ['packet-loss', 'jitter'] as NetworkQualityReason[] },
  downlink: { level: downlink, reasons: ['packet-loss'] as NetworkQualityReason[] },
  device: { level: device, reasons: [] },
});
const hidden = ['peers-video-hidden', 'layers-lowered'] as const;
const lowered = ['layers-lowered'] as const;

// Poor both ways stays a warning, as only a bad grade in a direction of the scenario gives the
// stronger tone. In the device row that tone comes from the device, not from the poor uplink.
test.each([
  ['all is well', state('good', 'unknown'), [], {}, undefined, 'warn'],
  ['others hidden, nothing known yet', state('good', 'unknown'), hidden, {}, 'severelyDegraded', 'bad'],
  ['others hidden, network back', state('good', 'fair'), hidden, {}, 'recovered', 'recovering'],
  ['lowered, may hide', state('good', 'bad'), lowered, { isHideOffered: true }, 'qualityReducedHideOffered', 'warn'],
  ['the device wins', state('poor', 'good', 'bad'), [], { canAct: false }, 'deviceOverloadUnactionable', 'bad'],
  ['poor both ways', state('poor', 'poor'), [], {}, 'networkIssue', 'warn'],
  ['bad one way', state('poor', 'bad'), [], {}, 'networkIssue', 'bad'],
] as const)('%s', (_, quality, restrictions, options, scenario, severity) => {
  expect(getNetworkNoticeScenario(quality, restrictions, options)).toBe(scenario);
  expect(getNetworkIndicatorSeverity(quality, scenario)).toBe(severity);
});

test('the texts name the reasons once, and of others only what concerns them', () => {
  expect(getNetworkReasonsText(t, state('poor', 'fair'), ['uplink', 'downlink'])).toBe(
    'Network problem: packet loss, unstable latency.',
  );
  expect(getNetworkReasonsText(t, state('good', 'good'), ['uplink', 'downlink'])).toBeUndefined();
  // toEqual passes over undefined properties, so the missing description needs no mention.
  expect(getNetworkScenarioTexts(t, 'networkIssue')).toEqual({ title: 'Poor connection', action: 'Turn off camera' });
  expect(getNetworkScenarioTexts(t, 'recovered', { isSelf: false })).toBeUndefined();
});
