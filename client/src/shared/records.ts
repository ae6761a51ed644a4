// Small questions about numbers and plain records.

export function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(value, min), max);
}

/**
 * The value as a number, or null when it is none.
 * @public
 */
export function toFiniteNumber(value: unknown): number | null {
  const number = Number(value);
  return Number.isFinite(number) ? number : null;
}

export function isShallowDifferent(a: object, b: object): boolean {
  return Object.keys(a).length !== Object.keys(b).length || !isEmptyObject(getChangedFields(a, b));
}

/** The fields of the first record that differ in the second, as the second has them. */
export function getChangedFields<Fields extends object>(a: Fields, b: Partial<Fields>): Partial<Fields> {
  const changed = (Object.keys(a) as (keyof Fields)[]).filter((key) => a[key] !== b[key]);
  return Object.fromEntries(changed.map((key) => [key, b[key]])) as Partial<Fields>;
}

export function isEmptyObject(record: object): boolean {
  return Object.keys(record).length === 0;
}

/** The object or list that the text holds, or null for anything else. */
export function parseJsonObject<Value extends object>(text: string): Value | null {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' ? (value as Value | null) : null;
  } catch {
    return null;
  }
}
