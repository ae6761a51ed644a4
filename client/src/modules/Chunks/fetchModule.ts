declare global {
  /** What the page of a room has asked for before the client ran (scripts/roomHints.ts): whether it came, by address. */
  var roomFiles: Record<string, Promise<boolean>> | undefined;
}

/** Reads a module to its end, without running it. The log knows the words of the error. */
export async function fetchModule(address: string) {
  const isThere = (await globalThis.roomFiles?.[address]) || (await readFile(address));
  if (!isThere) throw new Error(`Failed to fetch dynamically imported module: ${new URL(address, location.href).href}`);
}

const readFile = (address: string) =>
  fetch(address)
    .then((response) => response.arrayBuffer().then(() => response.ok))
    .catch(() => false);
