/* oxlint-disable unicorn/require-post-message-target-origin -- a port is no window */
/* oxlint-disable unicorn/prefer-add-event-listener -- Chromium has another name for the event of "onprocessorerror" */
export interface CleanerListener {
  /** Clean sound comes, or no more: browsers hold a page's sound back, for example during a telephone call. */
  runningChanged(): void;
  brokeDown(error: Error): void;
}

/** What the library was taught with. The browser converts what a microphone gives. */
const sampleRate = 48_000;
/** What comes out first is silence, and nobody shall miss a syllable for it. */
const firstSoundMs = 50;

/** Takes the noise out of a microphone's sound, on a thread of its own. */
export class SoundCleaner {
  isRunning = false;
  private readonly output: MediaStreamAudioDestinationNode;
  private input?: MediaStreamAudioSourceNode;
  private readonly ending = new AbortController();

  /** None where the browser can't run it. */
  static async start(listener: CleanerListener): Promise<SoundCleaner | undefined> {
    if (!(await findSupport())) return undefined;
    const parts = await loadParts();
    // It is heard on no loudspeaker, and needs none. Browsers that don't know this choose one.
    const options = { sampleRate, sinkId: { type: 'none' } };
    const context = new AudioContext(options);
    try {
      return new SoundCleaner(context, await openWorklet(context, parts), listener);
    } catch (error) {
      void context.close();
      throw error;
    }
  }

  private constructor(
    private readonly context: AudioContext,
    private readonly worklet: AudioWorkletNode,
    private readonly listener: CleanerListener,
  ) {
    this.output = new MediaStreamAudioDestinationNode(context, { channelCount: 1 });
    worklet.connect(this.output);
    worklet.onprocessorerror = () => listener.brokeDown(new Error('The noise suppression broke down'));
    const { signal } = this.ending;
    context.addEventListener('statechange', () => this.followState(), { signal });
    // Some browsers let a page begin to sound only then.
    globalThis.addEventListener('click', () => this.resume(), { signal });
    void this.followState();
  }

  /** Stays the same, whatever microphone is listened to. */
  get track(): MediaStreamTrack {
    return this.output.stream.getAudioTracks()[0]!;
  }

  listenTo(microphone: MediaStreamTrack) {
    if (this.input?.mediaStream.getAudioTracks()[0] !== microphone) this.connect(new MediaStream([microphone]));
  }

  stop() {
    this.isRunning = false;
    this.ending.abort();
    this.worklet.onprocessorerror = null;
    this.worklet.port.postMessage(false);
    this.track.stop();
    void this.context.close();
  }

  private connect(microphone: MediaStream) {
    this.input?.disconnect();
    this.input = this.context.createMediaStreamSource(microphone);
    this.input.connect(this.worklet);
  }

  private async followState() {
    this.setRunning(false);
    if (this.context.state !== 'running') return this.resume();

    const { currentTime } = this.context;
    // After a telephone call Safari may say that it runs while it stands still, and gives nothing but silence.
    while (this.context.currentTime === currentTime) {
      if (!(await this.runsOn())) return;
    }
    // Anew: what came in while the sound was held back would stay as delay.
    if (this.input) this.connect(this.input.mediaStream);
    if (await this.runsOn()) this.setRunning(true);
  }

  private setRunning(isRunning: boolean) {
    if (this.isRunning === isRunning) return;
    this.isRunning = isRunning;
    this.listener.runningChanged();
  }

  /** False when it has ended meanwhile, or is held back again. */
  private async runsOn(): Promise<boolean> {
    await new Promise((resolve) => setTimeout(resolve, firstSoundMs));
    return !this.ending.signal.aborted && this.context.state === 'running';
  }

  /** Only what rests: during a telephone call an iPhone is "interrupted", and goes on by itself. */
  private resume() {
    if (this.context.state === 'suspended') this.context.resume().catch(() => {});
  }
}

interface Parts {
  module: WebAssembly.Module;
  /** The address of the worklet's script. */
  script: string;
}

/** A worklet that has answered: one that could not begin would only be silent. */
async function openWorklet(context: AudioContext, { module, script }: Parts): Promise<AudioWorkletNode> {
  await context.audioWorklet.addModule(script);
  const worklet = new AudioWorkletNode(context, 'rnnoise', {
    // Both channels in one: a voice may be on the second alone.
    channelCount: 1,
    channelCountMode: 'explicit',
    outputChannelCount: [1],
    processorOptions: { module },
  });
  await new Promise((resolve, reject) => {
    worklet.port.addEventListener('message', resolve, { once: true });
    worklet.port.start();
    worklet.onprocessorerror = () => reject(new Error('The noise suppression could not begin'));
    worklet.port.postMessage(true);
  });
  return worklet;
}

/** Whether a thread for sound takes compiled code, here the shortest there is. Safari's does since 16.4. */
const findSupport = once(async () => {
  const context = new OfflineAudioContext(1, 1, sampleRate);
  await context.audioWorklet.addModule('/testBrowserSupportWorklet.js');
  try {
    const module = new WebAssembly.Module(Uint8Array.of(0, 0x61, 0x73, 0x6d, 1, 0, 0, 0));
    return Boolean(new AudioWorkletNode(context, 'tstsupp', { processorOptions: { module } }));
  } catch {
    return false;
  }
});

/** Kept for the next time, when the line may be lost. */
const loadParts = once(async (): Promise<Parts> => {
  const [library, script] = await Promise.all(['/rnnoise-processor.wasm', '/noiseSuppressionWorklet.js'].map(load));
  return { module: await WebAssembly.compile(await library!.arrayBuffer()), script: URL.createObjectURL(script!) };
});

async function load(address: string): Promise<Blob> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`${address} answered ${response.status}`);
  return response.blob();
}

/** Does it once, unless it fails. */
function once<Result>(make: () => Promise<Result>): () => Promise<Result> {
  let made: Promise<Result> | undefined;
  return () => {
    made ??= make().catch((error: unknown) => {
      made = undefined;
      throw error;
    });
    return made;
  };
}
