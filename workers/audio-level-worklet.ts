/* oxlint-disable unicorn/prefer-add-event-listener, unicorn/require-post-message-target-origin -- a port is no window */
const SMOOTHING_FACTOR = 0.8;
const UPDATE_INTERVAL_IN_MS = 100;

/** Says several times a second how loud its input is, from 0 to 1. A peak fades away slowly. */
export class AudioLevelWorklet extends AudioWorkletProcessor {
  private audioLevel = 0;
  private updateIntervalInMS = UPDATE_INTERVAL_IN_MS;
  private framesToReport = this.intervalInFrames;

  constructor() {
    super();
    this.port.onmessage = ({ data }: MessageEvent<{ updateIntervalInMS?: number }>) => {
      if (data.updateIntervalInMS) this.updateIntervalInMS = data.updateIntervalInMS;
    };
  }

  private get intervalInFrames() {
    return (this.updateIntervalInMS / 1000) * sampleRate;
  }

  process([input]: Float32Array[][]): boolean {
    const samples = input?.[0];
    if (!samples?.length) return true;
    const energy = samples.reduce((sum, sample) => sum + sample * sample, 0);
    this.audioLevel = Math.max(Math.sqrt(energy / samples.length), this.audioLevel * SMOOTHING_FACTOR);

    this.framesToReport -= samples.length;
    if (this.framesToReport < 0) {
      this.framesToReport += this.intervalInFrames;
      this.port.postMessage({ audioLevel: this.audioLevel });
    }
    return true;
  }
}

registerProcessor('audio-level-worklet', AudioLevelWorklet);
