/** A reader this close to the end reads along, in pixels. */
const endTolerance = 24;

/** Where somebody reads in a list of rows that changes: at its end, or at a row further up. */
export class ReadingPlace {
  isAtEnd = true;
  private scrollTop = 0;
  /** The first one in view. */
  private row = 0;

  constructor(private keys: readonly string[]) {}

  /** Somebody has scrolled, or the list has another height. */
  look({ scrollTop, clientHeight, scrollHeight }: Element, row: number) {
    // Only who scrolls up leaves the end: when there is suddenly less room, the end has moved and not the reader.
    this.isAtEnd =
      scrollHeight - clientHeight - scrollTop <= endTolerance || (this.isAtEnd && scrollTop >= this.scrollTop);
    this.scrollTop = scrollTop;
    this.row = row;
  }

  /** Takes the rows that are drawn now. Answers whether there is something new to follow. */
  take(keys: readonly string[]): boolean {
    const end = this.keys.at(-1);
    this.keys = keys;
    return this.isAtEnd && end !== undefined && end !== keys.at(-1);
  }

  /** Whether rows have come or gone above the reader only: as many as before follow the row that they look at. */
  isChangedAbove(keys: readonly string[]): boolean {
    const { keys: before, row } = this;
    if (before.length === keys.length) return false;
    const places = new Map(keys.map((key, index) => [key, index]));
    // The row may be among those that went; then the next one counts that is still there.
    for (let index = row; index < before.length; index += 1) {
      const place = places.get(before[index]!);
      if (place !== undefined) return place !== index && keys.length - place === before.length - index;
    }
    return false;
  }
}
