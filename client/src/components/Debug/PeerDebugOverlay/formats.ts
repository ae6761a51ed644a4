// How the panel writes what it shows. What is missing is a dash.

type Amount = number | undefined;

/**
 * Cuts towards zero and does not round: 12.9 becomes '12'.
 */
export const whole = (value: Amount) => (isKnown(value) ? String(Math.trunc(value)) : NOTHING);

/**
 * Whole numbers stay without a fraction and others get a fixed number of digits: 3 gives '3', 2.5
 * gives '2.50'.
 */
export function decimal(value: Amount, digits = 2): string {
  if (!isKnown(value)) return NOTHING;
  return Number.isInteger(value) ? String(value) : value.toFixed(digits);
}

export const yesNo = (value: boolean | undefined) => (value === undefined ? NOTHING : value ? 'yes' : 'no');

/**
 * JSON.stringify leaves out undefined fields, so a record holding only those also ends as a dash.
 */
export function json(record: object | undefined): string {
  const text = JSON.stringify(record ?? {});
  return text === '{}' ? NOTHING : text;
}

/**
 * The share of lost packets among all expected ones, lost + received. A sum of 0 is caught first,
 * as 0 / 0 would be NaN.
 */
export function loss(lost: Amount, received: Amount): string {
  if (!isKnown(lost) || !isKnown(received) || lost + received === 0) return NOTHING;
  return `${decimal((lost / (lost + received)) * 100)}%`;
}

/** Several counts in one row. */
export const wholes = (...values: Amount[]) => values.map(whole).join(' / ');

export interface EncodingRecord {
  width?: number;
  height?: number;
  maxBitrate?: number;
  maxFramerate?: number;
  scaleResolutionDownBy?: number;
}

export function formatEncodings(encoding: EncodingRecord | undefined): string {
  if (!encoding) return NOTHING;
  const { maxBitrate, scaleResolutionDownBy, maxFramerate } = encoding;
  // The checks are against undefined so that a 0 is still written; filter then drops the false and
  // undefined parts.
  const parts = [
    formatResolution(encoding),
    maxBitrate !== undefined && `maxBr:${Math.trunc(maxBitrate)}`,
    scaleResolutionDownBy !== undefined && `scale:${scaleResolutionDownBy}`,
    maxFramerate !== undefined && `fps:${maxFramerate}`,
  ].filter(Boolean);
  // With none of the known fields set, the whole record is written as JSON rather than hidden.
  return parts.join(', ') || json(encoding);
}

/**
 * Returns undefined and not a dash, so that formatEncodings can leave the part out.
 */
export function formatResolution({ width, height }: { width?: number; height?: number }): string | undefined {
  return width === undefined || height === undefined ? undefined : `${Math.trunc(width)}x${Math.trunc(height)}`;
}

export const NOTHING = '-';

/**
 * NaN counts as missing, and the type guard lets callers calculate without another check.
 */
const isKnown = (value: Amount): value is number => value !== undefined && !Number.isNaN(value);
