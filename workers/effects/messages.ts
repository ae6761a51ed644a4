import type { VideoEffectsSettings } from '../../media-client/effectsKit.ts';
import type { ColorTable } from './colorTable.ts';

/** Where a camera's pictures come from, and where the changed ones go. */
export interface FrameStreams {
  readable: ReadableStream<VideoFrame>;
  writable: WritableStream<VideoFrame>;
}

/** What finds people: a small runtime, and the model that it runs. */
export interface Models {
  runtime: WebAssembly.Module;
  model: ArrayBuffer;
}

/** The effects to show. What is loaded for them comes along only when it is another than before. */
export interface Scene {
  effects: VideoEffectsSettings;
  /** "film" where the page plays it. Null for none. */
  background?: ImageBitmap | 'film' | null;
  /** Null for none. */
  colorTable?: ColorTable | null;
}

/** From the page to the thread that changes the pictures of one camera. */
export type EffectsRequest =
  | { type: 'begin'; source: FrameStreams | MediaStreamTrack }
  | { type: 'models'; models: Models }
  | { type: 'show'; scene: Scene }
  | { type: 'film'; picture: VideoFrame }
  | { type: 'stop' };

export type EffectsAnswer =
  /** The first of all. Whether the thread can read cameras and write pictures by itself; some browsers let only the page. */
  | { type: 'ready'; isSupported: boolean }
  /** The changed picture of a camera that came as a track. */
  | { type: 'track'; track: MediaStreamTrack }
  /** The background goes on: its next picture, please. */
  | { type: 'film' }
  | { type: 'failed'; reason: unknown };

// Some browsers have these in the page and others in workers; the type library of the web has them in neither.
export const frameApi = globalThis as {
  MediaStreamTrackProcessor?: new (source: { track: MediaStreamTrack }) => { readable: ReadableStream<VideoFrame> };
  MediaStreamTrackGenerator?: new (options: { kind: 'video' }) => MediaStreamTrack & {
    writable: WritableStream<VideoFrame>;
  };
  VideoTrackGenerator?: new () => { track: MediaStreamTrack; writable: WritableStream<VideoFrame> };
};
