/*
 * Describes what page and worker say to each other: requests go to the worker, answers come back.
 * Each message carries a `type` from one table of strings, and checking it tells TypeScript which
 * other fields are there.
 */
import type { PipColorKeys, PipFrameData, PipThemeColors } from './pipFrame.ts';

export const PipWorkerMessageType = {
  Init: 'init',
  Ready: 'ready',
  RenderFrame: 'renderFrame',
  SetThemeColors: 'setThemeColors',
  SetSpeakerImage: 'setSpeakerImage',
  SetNoCamText: 'setNoCamText',
  Error: 'error',
  Destroy: 'destroy',
} as const;
/**
 * Shares its name with the table above, so one import serves both as value and as type. It is the
 * union of the table's strings.
 */
export type PipWorkerMessageType = (typeof PipWorkerMessageType)[keyof typeof PipWorkerMessageType];

export type PipWorkerRequest =
  | {
      type: typeof PipWorkerMessageType.Init;
      /**
       * Has to be in the transfer list of postMessage, because an OffscreenCanvas can't be copied.
       * Afterwards the page can no longer draw on it.
       */
      canvas: OffscreenCanvas;
      params: { noCamText: string; themeColors: PipThemeColors; colorKeys: PipColorKeys };
      /** Draws without WebGL. */
      forceCanvas: boolean;
    }
  | { type: typeof PipWorkerMessageType.RenderFrame; frameData: PipFrameData }
  | { type: typeof PipWorkerMessageType.SetThemeColors; colors: PipThemeColors }
  | { type: typeof PipWorkerMessageType.SetSpeakerImage; bitmap: ImageBitmap }
  | { type: typeof PipWorkerMessageType.SetNoCamText; text: string }
  | { type: typeof PipWorkerMessageType.Destroy };

export type PipWorkerAnswer =
  | { type: typeof PipWorkerMessageType.Ready; rendererType: PipDrawingType }
  | { type: typeof PipWorkerMessageType.Error; error: string };

export type PipDrawingType = 'WebGL2' | 'Canvas';
