/** The values of a map of ids: whole numbers first, in ascending order, then the others as they were added. */
export function inListingOrder<Value>(map: ReadonlyMap<string, Value>): Value[] {
  const numbered: [number, Value][] = [];
  const others: Value[] = [];
  for (const [key, value] of map) {
    if (/^\d+$/.test(key)) numbered.push([Number(key), value]);
    else others.push(value);
  }
  numbered.sort(([a], [b]) => a - b);
  return [...numbered.map(([, value]) => value), ...others];
}

/** Orders records by their creation, newest first. */
export function byNewestCreated(a: { createdAt: string }, b: { createdAt: string }) {
  return Date.parse(b.createdAt) - Date.parse(a.createdAt);
}
