/* oxlint-disable unicorn/consistent-function-scoping -- the whole function is sent to the page as text */
import type { EffectsKit, EffectsSession } from '#media-client/effectsKit.ts';

/**
 * Runs in the page, where it stands in for another firm's kit, so it needs nothing from outside itself. It doesn't find
 * people: whoever sits in the middle of the picture is kept, inside an oval, and all around is background.
 */
export function runEffectsKit() {
  // Not every browser has these two, so isSupported has to be asked first: process takes them for
  // granted.
  const { MediaStreamTrackProcessor: Processor, MediaStreamTrackGenerator: Generator } = globalThis as FrameApi;

  /** Where the person stands, in parts of the picture's width, and how large. People see themselves as in a mirror. */
  const places: Record<string, [number, number]> = {
    'left-bottom': [0.4, 0.7],
    'right-bottom': [-0.1, 0.7],
  };

  (globalThis as { tsvb?: EffectsKit }).tsvb = {
    isSupported: async () => Boolean(Processor && Generator),
    process: async (camera) => process(camera),
  };

  function process(camera: MediaStreamTrack): EffectsSession {
    const generator = new Generator!({ kind: 'video' });
    const ending = new AbortController();
    // Person holds the corrected camera picture, later cut to the oval; whole is where the
    // outgoing frame is put together. Both take the camera's size at the first painted frame.
    const person = new OffscreenCanvas(1, 1).getContext('2d')!;
    const whole = new OffscreenCanvas(1, 1).getContext('2d')!;
    let effects: Effects | undefined;
    let files: Record<string, Promise<unknown>> = {};
    let background: HTMLImageElement | HTMLVideoElement | undefined;
    let tint: string | undefined;
    // Numbers the calls of apply, so that one which finishes loading late can tell that a newer
    // one has begun.
    let calls = 0;

    const change = new TransformStream<VideoFrame, VideoFrame>({
      transform(frame, output) {
        const { timestamp } = frame;
        try {
          // Until the first apply has finished, frames are dropped rather than shown unchanged.
          if (!effects) return;
          paint(frame, effects);
          output.enqueue(new VideoFrame(whole.canvas, { timestamp }));
        } finally {
          // Frames hold scarce memory outside the garbage collector, and a camera can stall when
          // they aren't closed, so this happens on every path, dropped frames included.
          frame.close();
        }
      },
    });
    new Processor!({ track: camera }).readable
      .pipeThrough(change)
      .pipeTo(generator.writable, { signal: ending.signal })
      .catch((error: unknown) => {
        // Stopping aborts the pipe, which rejects it; that is expected and not worth a message.
        if (!ending.signal.aborted) console.error('Effects:', error);
      });

    function paint(frame: VideoFrame, wanted: Effects) {
      const { displayWidth: width, displayHeight: height } = frame;
      // Assigning a canvas its size clears it and resets its context even if the number is the
      // same, hence the comparison.
      for (const { canvas } of [person, whole]) {
        if (canvas.width !== width) canvas.width = width;
        if (canvas.height !== height) canvas.height = height;
      }
      const zoom = 1 + (wanted.smartZoom ?? 0);
      // Replaces all that is left of the previous frame, and ends the destination-in mode that
      // keepOval leaves set.
      person.globalCompositeOperation = 'copy';
      person.filter = corrections(wanted);
      // Zooms about the centre: at width 1280 and smartZoom 0.5 the picture is 1920 wide and
      // starts at -320.
      person.drawImage(frame, (width * (1 - zoom)) / 2, (height * (1 - zoom)) / 2, width * zoom, height * zoom);
      person.filter = 'none';

      whole.globalCompositeOperation = 'copy';
      const { blur, backgroundColor } = wanted;
      // The type is tested rather than the value, so that 0, which is black, counts as a colour.
      const hasColor = typeof backgroundColor === 'number' && wanted.background !== '';
      // The radius follows the width, so the blur looks alike at any resolution: strength 1 is
      // 16px at 1280.
      whole.filter = blur ? `blur(${(blur * width) / 80}px)` : 'none';
      // Blurred edges fade away: they are kept outside.
      const spread = blur ? 1.12 : 1;
      whole.setTransform(spread, 0, 0, spread, (width * (1 - spread)) / 2, (height * (1 - spread)) / 2);
      if (background) {
        const [ownWidth, ownHeight] =
          background instanceof HTMLVideoElement
            ? [background.videoWidth, background.videoHeight]
            : [background.naturalWidth, background.naturalHeight];
        // The larger scale covers the whole frame and crops the rest: 640 by 480 on 1280 by 720 is
        // doubled to 1280 by 960, with 120 cut off above and below.
        const scale = Math.max(width / ownWidth, height / ownHeight);
        const [w, h] = [ownWidth * scale, ownHeight * scale];
        whole.drawImage(background, (width - w) / 2, (height - h) / 2, w, h);
      } else if (hasColor) {
        whole.fillStyle = `#${backgroundColor.toString(16).padStart(6, '0')}`;
        whole.fillRect(0, 0, width, height);
      } else {
        // The room itself serves as background. This must come before keepOval, which cuts
        // everything but the middle out of the person canvas.
        whole.drawImage(person.canvas, 0, 0);
      }
      whole.filter = 'none';
      whole.resetTransform();
      whole.globalCompositeOperation = 'source-over';

      if (background || hasColor || blur) {
        keepOval(width, height);
        // Only a replaced background lets the person move. With blur alone the room still shows
        // them at their old place, so the sharp copy must lie exactly over it.
        const place = (background || hasColor) && wanted.layout ? places[wanted.layout] : undefined;
        const [x, scale] = place ?? [0, 1];
        // For left-bottom at 1280 by 720 the copy starts at 512, 216 and measures 896 by 504, so
        // it stands on the bottom edge.
        whole.drawImage(person.canvas, x * width, (1 - scale) * height, scale * width, scale * height);
      }
      if (tint && wanted.colorFilter?.power) {
        whole.globalCompositeOperation = 'soft-light';
        whole.globalAlpha = wanted.colorFilter.power;
        whole.fillStyle = tint;
        whole.fillRect(0, 0, width, height);
        whole.globalAlpha = 1;
        whole.globalCompositeOperation = 'source-over';
      }
      if (wanted.lowerThird?.options) writeName(wanted.lowerThird.options, width, height);
    }

    function keepOval(width: number, height: number) {
      person.globalCompositeOperation = 'destination-in';
      person.save();
      // Makes the oval a circle of radius 1. At 1280 by 720 its centre is 640, 432 and it reaches
      // 384 sideways and 432 up and down, past the bottom edge, so shoulders aren't rounded off
      // below.
      person.translate(width / 2, height * 0.6);
      person.scale(width * 0.3, height * 0.6);
      const oval = person.createRadialGradient(0, 0, 0.85, 0, 0, 1);
      oval.addColorStop(0, '#000');
      oval.addColorStop(1, 'transparent');
      person.fillStyle = oval;
      person.fillRect(-4, -4, 8, 8);
      person.restore();
    }

    function writeName({ color, text }: LowerThird, width: number, height: number) {
      const line = height / 16;
      whole.fillStyle = color?.primary ?? '#000';
      whole.fillRect(width * 0.05, height * 0.78, width * 0.5, line * 2.6);
      whole.fillStyle = '#fff';
      whole.font = `bold ${line}px sans-serif`;
      // The last argument is the greatest width: longer names are squeezed to stay in the box.
      whole.fillText(text?.title ?? '', width * 0.07, height * 0.78 + line * 1.1, width * 0.46);
      whole.font = `${line * 0.7}px sans-serif`;
      whole.fillText(text?.subtitle ?? '', width * 0.07, height * 0.78 + line * 2.1, width * 0.46);
    }

    /** A slider moves often; what was loaded for the last choice is there for the next. */
    async function apply(wanted: Effects) {
      calls += 1;
      const call = calls;
      const { background: address, colorFilter } = wanted;
      const pictureFile = address ? (files[address] ?? loadBackground(address)) : undefined;
      const filterFile = colorFilter?.url ? (files[colorFilter.url] ?? loadTint(colorFilter.url)) : undefined;
      // Keeps just the files of the present choice. Promises are stored, not results, so calls in
      // quick succession share one download.
      files = {
        ...(address && { [address]: pictureFile }),
        ...(colorFilter?.url && { [colorFilter.url]: filterFile }),
      } as typeof files;

      // Both are waited for whatever happens, so a filter that fails doesn't take the background
      // with it.
      const [picture, color] = await Promise.allSettled([pictureFile, filterFile]);
      if (call !== calls) return;
      const isMissing = picture.status === 'rejected';
      const next = isMissing ? undefined : (picture.value as typeof background);
      // A kept file gives the very same element again, so a video plays on while a slider moves.
      if (next !== background) stopBackground();
      background = next;
      tint = color.status === 'rejected' ? undefined : (color.value as string | undefined);
      // Who wanted a background doesn't want the room to be seen.
      effects = isMissing ? { ...wanted, background: undefined, backgroundColor: 0x808080 } : wanted;
      // Thrown only after the new state is in place: the caller learns of the failure while frames
      // go on with what did load.
      if (picture.status === 'rejected') throw picture.reason;
      if (color.status === 'rejected') throw color.reason;
    }

    function stopBackground() {
      if (background instanceof HTMLVideoElement) background.pause();
    }

    return {
      track: generator,
      loadProgress: 1,
      apply: (wanted) => apply(wanted as Effects),
      stop() {
        ending.abort();
        stopBackground();
        generator.stop();
      },
    };
  }

  // Strengths that are absent or 0 add nothing. Sharpness 0.5 with lowLightEffect 0.25 gives
  // contrast(1.2) brightness(1.2).
  function corrections({ sharpness, beautification, colorCorrector, lowLightEffect }: Effects) {
    const filters = [
      sharpness && `contrast(${1 + sharpness * 0.4})`,
      beautification && `blur(${beautification * 1.5}px) brightness(${1 + beautification * 0.08})`,
      colorCorrector && `saturate(${1 + colorCorrector * 0.8})`,
      lowLightEffect && `brightness(${1 + lowLightEffect * 0.8})`,
    ];
    return filters.filter(Boolean).join(' ') || 'none';
  }

  async function loadBackground(address: string) {
    if (!address.endsWith('.mp4')) {
      const image = new Image();
      // The desktop application has its files elsewhere.
      image.crossOrigin = 'anonymous';
      image.src = address;
      // Waits until the picture can be drawn and its natural size is known, which paint divides
      // by.
      await image.decode();
      return image;
    }
    const video = document.createElement('video');
    Object.assign(video, { crossOrigin: 'anonymous', muted: true, loop: true, playsInline: true, src: address });
    // Being muted is what lets browsers start it without a click. Once it plays, its size is known
    // too.
    await video.play();
    return video;
  }

  /** What the filter makes of a middle grey. */
  async function loadTint(address: string) {
    const response = await fetch(address);
    if (!response.ok) throw new Error(`There is no colour filter at ${address}`);
    // Drops headings such as LUT_3D_SIZE, which start with a letter. The rows 0 0 0 and 1 1 0.5
    // then average to rgb(128 128 64).
    const rows = (await response.text()).split('\n').filter((line) => /^[\d.]/.test(line));
    const sums = [0, 1, 2].map((channel) =>
      rows.reduce((sum, row) => sum + Number(row.trim().split(/\s+/)[channel]), 0),
    );
    return `rgb(${sums.map((sum) => Math.round((sum / rows.length) * 255)).join(' ')})`;
  }
}

interface Effects {
  blur?: number;
  sharpness?: number;
  beautification?: number;
  background?: string;
  backgroundColor?: number;
  layout?: string;
  colorCorrector?: number;
  lowLightEffect?: number;
  smartZoom?: number;
  colorFilter?: { url?: string; power?: number };
  lowerThird?: { options?: LowerThird };
}

interface LowerThird {
  color?: { primary?: string };
  text?: { title?: string; subtitle?: string };
}

interface FrameApi {
  MediaStreamTrackProcessor?: new (source: { track: MediaStreamTrack }) => { readable: ReadableStream<VideoFrame> };
  MediaStreamTrackGenerator?: new (options: { kind: 'video' }) => MediaStreamTrack & {
    writable: WritableStream<VideoFrame>;
  };
}
