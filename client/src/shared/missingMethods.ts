/* oxlint-disable no-extend-native, unicorn/no-array-sort, unicorn/no-array-reverse -- they are what is added here */
// Some browsers that calls work in lack these methods, Safari before 16 and 17 among them. Imported for its effect,
// before everything else.

export const arrayMethods = {
  toSorted(this: unknown[], compare?: (a: unknown, b: unknown) => number) {
    return [...this].sort(compare);
  },
  toReversed(this: unknown[]) {
    return [...this].reverse();
  },
  toSpliced(this: unknown[], ...change: [number, number, ...unknown[]]) {
    const copy = [...this];
    copy.splice(...change);
    return copy;
  },
  with(this: unknown[], index: number, value: unknown) {
    const copy = [...this];
    copy.splice(index, 1, value);
    return copy;
  },
};

for (const [name, value] of Object.entries(arrayMethods)) {
  if (!(name in Array.prototype)) {
    Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true });
  }
}

URL.canParse ??= (address, base) => {
  try {
    return Boolean(new URL(address, base));
  } catch {
    return false;
  }
};

// Nothing draws where there is no canvas.
if (globalThis.CanvasRenderingContext2D) {
  // It takes no radius: the corners are plain.
  CanvasRenderingContext2D.prototype.roundRect ??= CanvasRenderingContext2D.prototype.rect;
}
