import {
  getDocument,
  type PDFDocumentProxy,
  PDFWorker,
  RenderingCancelledException,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
// oxlint-disable-next-line import/default -- the build makes a worker of it
import ReaderWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker';

// The reader is large: whoever needs it comes in a chunk of its own. Its newest form runs in the newest browsers only.

export type PdfDocument = PDFDocumentProxy;

export interface OpenedPdf {
  document: Promise<PdfDocument>;
  close(): void;
}

/** What was read of each file: browsers refuse to read one again that has changed on the disk, or is gone. */
const contents = new WeakMap<File, Blob>();

export function openPdf(file: File): OpenedPdf {
  const closing = new AbortController();
  const open = async () => {
    const kept = contents.get(file) ?? file;
    // A browser may have had no room for a copy. The file itself can still do.
    const data = await kept.arrayBuffer().catch(() => file.arrayBuffer());
    // Now, since the reader takes the bytes away.
    if (!contents.has(file)) contents.set(file, new Blob([data]));
    closing.signal.throwIfAborted();
    const port = new ReaderWorker();
    const worker = PDFWorker.create({ port });
    const task = getDocument({ data, worker, BinaryDataFactory: SuppliedFiles, useWorkerFetch: false });
    const end = () => void task.destroy().finally(() => port.terminate());
    closing.signal.addEventListener('abort', end, { once: true });
    return task.promise;
  };
  return { document: open(), close: () => closing.abort() };
}

export interface PageView {
  /** From 0. */
  index: number;
  /** Clockwise, in degrees. */
  rotate: number;
  /** In pixels of the picture; without any the page has its own size. */
  height?: number;
  width?: number;
}

/** A picture of one page; null when it is not wanted any more. */
export async function drawPage(
  document: PdfDocument,
  { index, rotate, height, width }: PageView,
  signal: AbortSignal,
): Promise<HTMLCanvasElement | null> {
  const page = await document.getPage(index + 1);
  if (signal.aborted) return null;
  const rotation = (page.rotate + rotate) % 360;
  const plain = page.getViewport({ scale: 1, rotation });
  const scale = height ? height / plain.height : width ? width / plain.width : devicePixelRatio;
  const viewport = page.getViewport({ scale, rotation });
  const canvas = Object.assign(globalThis.document.createElement('canvas'), {
    width: Math.round(viewport.width),
    height: Math.round(viewport.height),
  });
  const task = page.render({ canvas, viewport });
  signal.addEventListener('abort', () => task.cancel(), { once: true });
  try {
    await task.promise;
    return canvas;
  } catch (error) {
    if (error instanceof RenderingCancelledException) return null;
    throw error;
  }
}

/** Fonts, character tables and decoders that a file may need and not hold. They come with this build. */
class SuppliedFiles {
  async fetch({ filename }: { kind: string; filename: string }): Promise<Uint8Array> {
    const path = Object.keys(suppliedFiles).find((file) => file.endsWith(`/${filename}`));
    const response = path && (await fetch(suppliedFiles[path]!));
    if (!response || !response.ok) throw new Error(`Unable to load ${filename}`);
    return new Uint8Array(await response.arrayBuffer());
  }
}

const suppliedFiles = import.meta.glob<string>(
  [
    '/../node_modules/pdfjs-dist/cmaps/*.bcmap',
    '/../node_modules/pdfjs-dist/standard_fonts/*.{pfb,ttf}',
    '/../node_modules/pdfjs-dist/wasm/*.wasm',
  ],
  { query: '?url&no-inline', import: 'default', eager: true },
);
