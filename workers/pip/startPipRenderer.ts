/*
 * Chooses a renderer for the page and sets it going. startPipRenderer builds one frame source,
 * lists the candidates that the query allows and returns the first whose init succeeds.
 * startDrawing is a separate step for the caller, to be taken with the renderer it got back.
 */
import { CanvasPipRenderer } from './CanvasPipRenderer.ts';
import { PIP_FRAME_RATE, type PipLogger, type PipThemeColors } from './pipFrame.ts';
import { type PipGridSlots, PipFrameSource } from './PipFrameSource.ts';
import type { PipRendererParams } from './PipRendererBase.ts';
import { pipTemplates } from './pipTemplates.ts';
import { PipWorkerBridge } from './PipWorkerBridge.ts';
import { RafThrottler } from './RafThrottler.ts';
import { VideoFrameProvider } from './VideoFrameProvider.ts';
import { WebGl2PipRenderer } from './webgl/WebGl2PipRenderer.ts';

export type PipRenderer = PipWorkerBridge | CanvasPipRenderer | WebGl2PipRenderer;

/** The best renderer that works here. Words in the page's address leave some out, for the search after faults. */
export async function startPipRenderer({ query, slots, ...given }: PipStartParams): Promise<PipRenderer> {
  const { logger } = given;
  // Null where tracks can't be read directly. That isn't an error: the source is created all the
  // same, and video elements serve instead.
  const videoFrameProvider = createFrameProvider(query, logger);
  const source = new PipFrameSource({ slots, templates: pipTemplates, videoFrameProvider });
  // One set of params, with the same source and frame provider, is handed to each candidate in
  // turn.
  const params = { ...given, colorKeys, source, videoFrameProvider };
  const candidates = listCandidates(query);
  let lastError: unknown;
  for (const [index, { type, create }] of candidates.entries()) {
    let renderer: PipRenderer | undefined;
    try {
      renderer = create(params);
      await renderer.init();
      logger.info(`PiP: ${type} renderer initialized successfully`);
      return renderer;
    } catch (error) {
      // Cleans up after a failed init before the next candidate is made. If the constructor threw,
      // there is nothing to destroy.
      renderer?.destroy();
      lastError = error;
      // A failure counts as an error only for the last candidate; before that it is a warning, as
      // another one follows.
      if (index < candidates.length - 1) logger.warn(`PiP: ${type} renderer failed, trying next fallback`, { error });
      else logger.error(`PiP: ${type} renderer failed to initialize`, { error });
    }
  }
  // The list is never empty, so an error has been caught by the time this is reached.
  throw lastError;
}

/** Keeps the small window moving until it is stopped. */
export function startDrawing(renderer: PipRenderer): RafThrottler {
  // Draws once at once, then at most every 83 ms or so (1000 / 12). The result isn't awaited, so a
  // failure inside renderFrame doesn't show up here. The caller has to keep the throttler, as its
  // `stop` ends the loop.
  const throttler = new RafThrottler(() => void renderer.renderFrame(), PIP_FRAME_RATE);
  throttler.start();
  return throttler;
}

interface PipStartParams {
  noCamText: string;
  themeColors: PipThemeColors;
  slots: PipGridSlots;
  logger: PipLogger;
  /** Of the page's address. */
  query: string;
}

/**
 * The order is the order of the tries. Without any of the words it is Worker, WebGL2, Canvas; with
 * noWorkerPip it is WebGL2, Canvas; with both words only Canvas is left. The words are found
 * anywhere in the query, whatever value they have.
 */
function listCandidates(query: string): Candidate[] {
  const isCanvasForced = query.includes('forceCanvasPip');
  const isWorkerLeftOut = query.includes('noWorkerPip');
  const canvas: Candidate = { type: 'Canvas', create: (params) => new CanvasPipRenderer(params) };
  if (isCanvasForced && isWorkerLeftOut) return [canvas];

  // The worker has its own choice between WebGL and canvas, so the forced canvas is passed on to
  // it.
  const worker: Candidate = { type: 'Worker', create: (params) => new PipWorkerBridge(params, isCanvasForced) };
  const webGl: Candidate = { type: 'WebGL2', create: (params) => new WebGl2PipRenderer(params) };
  return [...(isWorkerLeftOut ? [] : [worker]), webGl, canvas];
}

interface Candidate {
  type: 'Worker' | 'WebGL2' | 'Canvas';
  create(params: PipRendererParams & { source: PipFrameSource }): PipRenderer;
}

function createFrameProvider(query: string, logger: PipLogger) {
  if (query.includes('noVideoFrameProvider')) return null;
  // The constructor throws where the browser lacks the track processor, so this try is the test
  // for support.
  try {
    const provider = new VideoFrameProvider(logger);
    logger.info('PiP: VideoFrameProvider initialized successfully');
    return provider;
  } catch {
    logger.warn('PiP: VideoFrameProvider is not available, falling back to video elements');
    return null;
  }
}

/**
 * Names to be looked up in the theme's colours, not colours themselves, so a new theme needs no
 * change here.
 */
const colorKeys = {
  slot: { text: 'contrast', background: 'secondary02', frameBackground: 'bgContrast' },
  speaker: { iconColor: 'successBase' },
  noCam: { text: 'primary' },
};
