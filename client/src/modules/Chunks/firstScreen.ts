/** Some pages don't say that they are drawn. */
const LONGEST_WAIT_MS = 15_000;

let setDrawn = () => {};

/** Resolves when the page shows what the person came for. Until then the line and the thread belong to that alone. */
export const firstScreen = new Promise<void>((resolve) => {
  setDrawn = resolve;
  setTimeout(resolve, LONGEST_WAIT_MS);
});

/** Called when it stands in the document: the browser has yet to paint it. */
export function markFirstScreenDrawn() {
  requestAnimationFrame(() => setTimeout(setDrawn));
}
