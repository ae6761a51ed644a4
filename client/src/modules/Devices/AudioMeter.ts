import { createAudioContext } from '#shared/browserSupport.ts';
import { AudioLevel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';

const SAMPLES = 512;

/** Tells the level of a stream about a hundred times a second, until it is disposed. */
export class AudioMeter {
  /** All meters read into it, one after another. */
  private static readonly freqData = new Uint8Array(SAMPLES / 2);

  /** A browser without it stays silent. */
  private readonly context = createAudioContext();
  private end: (() => void) | undefined;

  constructor(stream: MediaStream, onLevel: (level: number) => void) {
    const { context } = this;
    if (!context) return;
    const analyser = context.createAnalyser();
    analyser.smoothingTimeConstant = 0.8;
    analyser.fftSize = SAMPLES;
    const source = context.createMediaStreamSource(stream);
    const processor = context.createScriptProcessor(SAMPLES, 1, 1);
    processor.onaudioprocess = () => {
      analyser.getByteFrequencyData(AudioMeter.freqData);
      onLevel(getLevel(AudioMeter.freqData));
    };
    source.connect(analyser);
    analyser.connect(processor);
    // Nothing is heard there, but without a destination nothing is processed.
    processor.connect(context.destination);
    this.end = () => {
      processor.onaudioprocess = null;
      for (const node of [source, analyser, processor]) node.disconnect();
    };
    void this.resumeAudioContext();
  }

  dispose() {
    if (!this.end) return;
    this.end();
    this.end = undefined;
    void this.context?.close();
  }

  /** Browsers let a page hear nothing before the first click. */
  async resumeAudioContext() {
    const { context } = this;
    if (!context || context.state === 'running') return;
    try {
      await context.resume();
    } catch (error) {
      // Closed before it could begin.
      if (!this.end) return;
      logger.warn('AudioMeter: Failed to resume audio context', { error, state: context.state });
    }
  }
}

/** The bins of a spectrum, each from 0 to 255, as a level from 0 to 10. */
export function getLevel(spectrum: Uint8Array): number {
  // Every hundredth of a second: a function called for each bin would be most of the work.
  let sum = 0;
  for (let bin = 0; bin < spectrum.length; bin += 1) sum += spectrum[bin]!;
  return Math.min(Math.round((sum / spectrum.length / SAMPLES) * 100), AudioLevel.MAX);
}
