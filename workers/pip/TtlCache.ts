/** Keeps what has been used lately. `dispose` runs for every value that leaves it. */
export class TtlCache<Key, Value> {
  private readonly entries = new Map<Key, { value: Value; usedAt: number }>();

  constructor(private readonly dispose?: (value: Value, key: Key) => void) {}

  get size() {
    return this.entries.size;
  }

  get(key: Key): Value | undefined {
    const entry = this.entries.get(key);
    if (entry) entry.usedAt = Date.now();
    return entry?.value;
  }

  set(key: Key, value: Value) {
    const held = this.entries.get(key);
    if (held && held.value !== value) this.dispose?.(held.value, key);
    this.entries.set(key, { value, usedAt: Date.now() });
    return this;
  }

  delete(key: Key) {
    const entry = this.entries.get(key);
    if (entry) this.dispose?.(entry.value, key);
    return this.entries.delete(key);
  }

  clear() {
    for (const key of this.entries.keys()) this.delete(key);
  }

  /** Drops what has not been used for this many milliseconds. */
  cleanup(ttl: number) {
    const now = Date.now();
    for (const [key, { usedAt }] of this.entries) if (now - usedAt > ttl) this.delete(key);
  }
}
