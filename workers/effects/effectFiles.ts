import type { VideoEffectsSettings } from '../../media-client/effectsKit.ts';
import { readColorTable } from './colorTable.ts';

/** Loads what effects need besides the camera: a background and a colour table. */
export function keepFiles() {
  const background = keepLast(openBackground, closeBackground);
  const colorTable = keepLast(loadColorTable);
  let latest: VideoEffectsSettings | undefined;

  return {
    /** The effects as they can be shown, or nothing when others have been chosen meanwhile. */
    async load(wanted: VideoEffectsSettings) {
      latest = wanted;
      const files = [background.load(wanted.background), colorTable.load(wanted.colorFilter?.url)] as const;
      const [picture, table] = await Promise.allSettled(files);
      if (latest !== wanted) return undefined;
      const isMissing = picture.status === 'rejected';
      return {
        // Who wanted a background doesn't want the room to be seen.
        effects: isMissing ? { ...wanted, background: undefined, backgroundColor: MIDDLE_GREY } : wanted,
        background: isMissing ? null : (picture.value ?? null),
        colorTable: table.status === 'rejected' ? null : (table.value ?? null),
        failure: [picture, table].find((file) => file.status === 'rejected')?.reason as unknown,
      };
    },
    close() {
      latest = undefined;
      void background.load(undefined);
    },
  };
}

const MIDDLE_GREY = 0x808080;

/** Keeps the file that was wanted last: a slider asks for it at every step. */
function keepLast<File>(open: (address: string) => Promise<File>, close?: (file: File) => void) {
  let last: { address?: string; file?: Promise<File> } = {};
  return {
    async load(address: string | undefined): Promise<File | undefined> {
      if (last.address !== address) {
        if (close) last.file?.then(close, () => {});
        const next = { address, file: address ? open(address) : undefined };
        last = next;
        // It may be there when it is wanted again.
        next.file?.catch(() => {
          if (last === next) last = {};
        });
      }
      return last.file;
    },
  };
}

/** Workers can't play films: the page does. */
const openBackground = (address: string): Promise<ImageBitmap | HTMLVideoElement> =>
  /^data:video|\.(mp4|webm)$/.test(address) ? playFilm(address) : loadPicture(address);

const closeBackground = (background: ImageBitmap | HTMLVideoElement) =>
  'pause' in background ? background.pause() : background.close();

const loadPicture = async (address: string) => createImageBitmap(await (await load(address)).blob());
const loadColorTable = async (address: string) => readColorTable(await (await load(address)).text());

async function load(address: string) {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`There is no file for the effects at ${address}`);
  return response;
}

async function playFilm(address: string) {
  const film = document.createElement('video');
  // The desktop application has its films elsewhere.
  Object.assign(film, { crossOrigin: 'anonymous', muted: true, loop: true, playsInline: true, src: address });
  try {
    await film.play();
  } catch (error) {
    // On a page that isn't seen browsers hold a silent film back, and let it go on by themselves later.
    if ((error as Error).name !== 'AbortError') throw error;
  }
  return film;
}
