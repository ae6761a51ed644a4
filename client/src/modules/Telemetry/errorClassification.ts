import { settings } from '../../settings.ts';
import { getClientUniqueId, getTabId } from '#shared/identifiers.ts';

/** Where an error most likely comes from, or null for one that no rule knows. */
export function getErrorSource(stack: string, message: string): string | null {
  const rule = ERROR_SOURCE_RULES.find((rule) => contains(stack, rule.stack) || contains(message, rule.message));
  return rule?.source ?? null;
}

function contains(text: string, parts: readonly string[] = []): boolean {
  return parts.some((part) => text.toLowerCase().includes(part.toLowerCase()));
}

interface ErrorSourceRule {
  source: string;
  stack?: readonly string[];
  message?: readonly string[];
}

/** The first rule that matches wins. */
export const ERROR_SOURCE_RULES: readonly ErrorSourceRule[] = [
  { source: 'IFrame', message: ['Script error'] },
  // The audio effects: before the video effects, whose file name is the end of this one.
  { source: 'ASDK', stack: ['atsvb-web.js'] },
  {
    // The video effects.
    source: 'ESDK',
    stack: ['tsvb-web.js'],
    message: [
      'an uncaught webgpu validation error was raised',
      'wasm streaming compile failed',
      'webassembly compilation aborted',
      'response body loading was aborted',
      'attempt to rewrite cached track processor',
      'falling back to arraybuffer instantiation',
    ],
  },
  {
    source: 'Network',
    message: [
      'Non-Error promise rejection captured with value: Timeout',
      'Network Error',
      'timeout of 30000ms exceeded',
      'timeout of 10000ms exceeded',
      'Failed to fetch dynamically imported module',
    ],
  },
  {
    source: 'Browser',
    message: [
      'Object.hasOwn is not a function',
      'Promise.withResolvers is not a function',
      'RTCPeerConnection is not defined',
    ],
  },
  {
    // The media client.
    source: 'SDK',
    stack: ['@skarnovetic/client', 'skarnovetic_client'],
    message: ["InvalidStateError: Failed to execute 'replaceTrack' on 'RTCRtpSender': The peer connection is closed"],
  },
  { source: '3rdParty', stack: ['recaptcha', 'kinescope', 'chrome-extension', settings.webAnalyticsDomain] },
];

/** What goes with every report: who is where, and the ids of this browser and tab. All texts. */
export function getLogContext(): Record<string, string> {
  const known = Object.entries(globalThis.qmr ?? {}).filter(
    ([name, value]) => name !== 'error' && value !== null && value !== undefined,
  );
  return {
    ...Object.fromEntries(known.map(([name, value]) => [name, String(value)])),
    tabId: getTabId(),
    clUId: getClientUniqueId(),
  };
}

/** Describes an error that our code has caught and dealt with. */
export function buildHandledErrorContext(error: Error, extra: Record<string, unknown> = {}): Record<string, unknown> {
  return {
    kind: 'handledError',
    errorName: error.name,
    errorMessage: error.message,
    ...(error.stack ? { stack: error.stack } : {}),
    ...extra,
    ...getLogContext(),
  };
}

/** The texts of a configured ignore list, in order, each once. */
export function normalizeIgnoredErrors(configuration: { errors?: unknown } | null | undefined): string[] {
  const errors = configuration?.errors;
  return Array.isArray(errors) ? distinctTexts(errors) : [];
}

/** Whether any text of the error is, as a whole, in the set of lower-case texts. */
export function matchesIgnoredError(ignored: ReadonlySet<string>, error: ErrorDescription): boolean {
  const { name, message, value, messages = [], context } = error;
  const texts = distinctTexts([name, message, value, ...messages, context?.errorName, context?.errorMessage]);
  return texts.some((text) => ignored.has(text.toLowerCase()));
}

export interface ErrorDescription {
  name?: unknown;
  message?: unknown;
  value?: unknown;
  messages?: readonly unknown[];
  context?: { errorName?: unknown; errorMessage?: unknown };
}

/** The share of page loads that report errors. A setting that makes no sense lets every page report. */
export function getErrorSampleRate(configured = settings.errorSampleRate): number {
  const rate = Number.parseFloat(configured);
  return rate >= 0 && rate <= 1 ? rate : 1;
}

/** True with the probability of the rate. */
export function shouldSample(rate: number): boolean {
  return Math.random() < rate;
}

function distinctTexts(values: readonly unknown[]): string[] {
  const texts = values.filter((value) => typeof value === 'string').map((text) => text.trim());
  return [...new Set(texts)].filter(Boolean);
}
