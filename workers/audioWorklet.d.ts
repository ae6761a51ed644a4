// What scripts find on the thread that renders sound. The type library of the web has none of it.
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: new (options: never) => AudioWorkletProcessor): void;
declare const sampleRate: number;
