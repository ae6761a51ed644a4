/** Begins to fetch a file. `download` reads it to its end and tells how far it is; the controller stops it. */
export async function fetchWithProgress(address: string, handleProgress: (loaded: number, total: number) => void) {
  const controller = new AbortController();
  const response = await fetch(address, { signal: controller.signal, cache: 'reload' });
  const length = response.headers.get('content-length');
  const { body } = response;
  if (!response.ok || !body || length === '0') throw new Error('Invalid fetch response');

  const download = async () => {
    let loaded = 0;
    const counted = body.pipeThrough(
      new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
        transform(piece, stream) {
          if (!piece.length) return;
          stream.enqueue(piece);
          loaded += piece.length;
          // What a proxy or the storage packs names no length, or that of the packed file.
          if (loaded <= Number(length)) handleProgress(loaded, Number(length));
        },
      }),
    );
    return new Response(counted).blob();
  };
  return { controller, download };
}

/** Lets the browser keep a file under a name. */
export function saveBlobAs(blob: Blob, fileName: string) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(blob);
  link.download = fileName;
  document.body.append(link);
  link.click();
  link.remove();
  // Some browsers read the file only after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

/** A file's name as it can be read in a line of text. Marks that turn the direction could hide what kind of file it is. */
export const readableFileName = (name: string | null | undefined) =>
  (name ?? '').slice(0, 500).replace(/[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g, '');

/** "1.5 KB", or the number alone. */
export function formatBytes(bytes: number | undefined, decimals = 2, isNumberOnly = false): string {
  if (!bytes) return '0 Kb';
  const exponent = Math.floor(Math.log(bytes) / Math.log(1024));
  const value = Number((bytes / 1024 ** exponent).toFixed(decimals));
  return isNumberOnly ? String(value) : `${value} ${units[exponent] ?? '?'}`;
}

const units = ['b', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB'];
