/** The record with each of its fields, however deep, left out or of another type. */
export function* spoil(value: unknown): Generator<unknown> {
  yield* [undefined, null, 7, [null, 7], { a: 1 }];
  if (typeof value !== 'object' || !value) return;
  for (const [name, field] of Object.entries(value)) {
    for (const spoiled of spoil(field)) {
      yield Array.isArray(value) ? [spoiled, ...value] : { ...value, [name]: spoiled };
    }
  }
}

/** The same order in every run. */
export function shuffle<Item>(items: Item[]): Item[] {
  let seed = 25;
  const next = () => (seed = (seed * 48_271) % 2_147_483_647);
  return items
    .map((item) => ({ item, place: next() }))
    .toSorted((a, b) => a.place - b.place)
    .map(({ item }) => item);
}
