/* oxlint-disable unicorn/prefer-add-event-listener, unicorn/require-post-message-target-origin -- a port is no window */
interface NoiseSuppressor {
  memory: WebAssembly.Memory;
  newState(): number;
  deleteState(state: number): void;
  /** Where the next samples go, in bytes. */
  getInput(state: number): number;
  /** Where as many cleaned samples stand, in bytes; 0 while there are none. */
  pipe(state: number, length: number): number;
  /** From 0 to 1. */
  getVadProb(state: number): number;
}

/** Takes the noise out of a microphone. Asked with `true` it says how likely somebody is speaking; `false` ends it. */
export class NoiseSuppressionWorklet extends AudioWorkletProcessor {
  private readonly suppressor: NoiseSuppressor;
  private readonly state: number;
  private samples: Float32Array;
  private isAlive = true;

  constructor({ processorOptions }: { processorOptions: { module: WebAssembly.Module } }) {
    super();
    this.suppressor = new WebAssembly.Instance(processorOptions.module).exports as unknown as NoiseSuppressor;
    this.state = this.suppressor.newState();
    this.samples = new Float32Array(this.suppressor.memory.buffer);
    this.port.onmessage = ({ data: isQuestion }: MessageEvent<boolean>) => {
      if (!this.isAlive) return;
      if (isQuestion) this.port.postMessage({ vadProb: this.suppressor.getVadProb(this.state) });
      else this.end();
    };
  }

  process([input]: Float32Array[][], [output]: Float32Array[][]): boolean {
    if (!this.isAlive) return false;
    const [heard, cleaned] = [input?.[0], output?.[0]];
    if (!heard || !cleaned) return true;

    this.memory.set(heard, this.suppressor.getInput(this.state) / 4);
    const start = this.suppressor.pipe(this.state, heard.length) / 4;
    if (start) cleaned.set(this.memory.subarray(start, start + heard.length));
    return true;
  }

  /** Memory that has grown is another buffer. */
  private get memory() {
    const { buffer } = this.suppressor.memory;
    if (this.samples.buffer !== buffer) this.samples = new Float32Array(buffer);
    return this.samples;
  }

  private end() {
    this.isAlive = false;
    this.suppressor.deleteState(this.state);
  }
}

registerProcessor('rnnoise', NoiseSuppressionWorklet);
