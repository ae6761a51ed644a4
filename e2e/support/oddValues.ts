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

/** A drawing of a million circles in 2 KB: every level shows the one below it ten times. */
export const endlessPicture = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg"><g id="a0"><circle r="9"/></g>${[1, 2, 3, 4, 5, 6]
    .map((level) => `<g id="a${level}">${`<use href="#a${level - 1}" x="1"/>`.repeat(10)}</g>`)
    .join('')}</svg>`,
)}`;
