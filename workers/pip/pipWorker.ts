/*
 * Runs the drawing inside a worker. An Init message makes startRenderer try the kinds of renderer
 * in turn and answer with Ready or Error; after that, messages are handed to the renderer that
 * worked, until Destroy lets go of it. Frames take a detour through scheduleFrame, which keeps one
 * waiting frame and draws it from a timer.
 */
import { CanvasPipRenderer } from './CanvasPipRenderer.ts';
import type { PipFrameData, PipLogger } from './pipFrame.ts';
import { closeFrames, type PipRendererBase } from './PipRendererBase.ts';
import {
  type PipDrawingType,
  type PipWorkerAnswer,
  PipWorkerMessageType,
  type PipWorkerRequest,
} from './pipWorkerMessages.ts';
import { WebGl2PipRenderer } from './webgl/WebGl2PipRenderer.ts';

let pipWorkerRenderer: PipRendererBase | null = null;

globalThis.addEventListener('message', ({ data }: MessageEvent<PipWorkerRequest>) => {
  if (data.type === PipWorkerMessageType.Init) {
    void startRenderer(data);
    return;
  }
  // Init takes time, so a message may come before the renderer is ready. It is dropped with a
  // warning and not kept for later.
  if (!pipWorkerRenderer) {
    console.warn(`PipWorker: Received message of type "${data.type}" before initialization`);
    return;
  }
  switch (data.type) {
    case PipWorkerMessageType.RenderFrame:
      scheduleFrame(data.frameData);
      break;
    case PipWorkerMessageType.SetThemeColors:
      pipWorkerRenderer.setThemeColors(data.colors);
      break;
    case PipWorkerMessageType.SetSpeakerImage:
      pipWorkerRenderer.setSpeakerImage(data.bitmap);
      break;
    case PipWorkerMessageType.SetNoCamText:
      pipWorkerRenderer.setNoCamText(data.text);
      break;
    case PipWorkerMessageType.Destroy:
      pipWorkerRenderer.destroy();
      // Later messages end at the check above until another Init has succeeded.
      pipWorkerRenderer = null;
      break;
  }
});

let nextFrame: PipFrameData | null = null;

/** Of the frames that came while the last one was drawn only the newest counts, or a slow machine would never catch up. */
function scheduleFrame(frameData: PipFrameData) {
  // A waiting frame means that its timer is already set, so the new frame just takes its place.
  // The old one will not be drawn, and its pictures are closed here. The timer gives messages
  // already in the queue the chance to replace the frame before it is drawn.
  if (nextFrame) closeFrames(nextFrame);
  else setTimeout(drawNextFrame);
  nextFrame = frameData;
}

function drawNextFrame() {
  const frameData = nextFrame;
  // Emptied before drawing, so that the next frame to arrive sets a timer of its own.
  nextFrame = null;
  if (frameData) pipWorkerRenderer?.renderFrame(frameData);
}

async function startRenderer({ canvas, params, forceCanvas }: InitMessage) {
  const types: PipDrawingType[] = forceCanvas ? ['Canvas'] : ['WebGL2', 'Canvas'];
  let lastError: unknown;
  for (const rendererType of types) {
    let renderer: PipRendererBase | undefined;
    try {
      renderer = new renderers[rendererType]({ ...params, logger: workerConsoleLogger }, canvas);
      await renderer.init();
      // Assigned only after init has succeeded, so messages don't reach a renderer that is half
      // set up.
      pipWorkerRenderer = renderer;
      answer({ type: PipWorkerMessageType.Ready, rendererType });
      return;
    } catch (error) {
      // Still undefined if the constructor itself threw; otherwise what init had already set up is
      // given back before the next try.
      renderer?.destroy();
      lastError = error;
    }
  }
  // Reached only when no kind worked. An error of any class is sent as plain text, and only that
  // of the last try.
  answer({ type: PipWorkerMessageType.Error, error: String(lastError) });
}

type InitMessage = Extract<PipWorkerRequest, { type: typeof PipWorkerMessageType.Init }>;

const renderers = { Canvas: CanvasPipRenderer, WebGL2: WebGl2PipRenderer };

function answer(message: PipWorkerAnswer) {
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a page that started a worker has no origin
  globalThis.postMessage(message);
}

/** The page's log doesn't reach into a worker. */
const workerConsoleLogger: PipLogger = {
  info: (message, context) => console.info(message, context),
  warn: (message, context) => console.warn(message, context),
  error: (message, context) => console.error(message, context),
};
