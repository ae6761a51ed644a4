/** The runtime that `PersonFinder` needs: what its build offers, of which its package says nothing. */
declare module '@twilio/video-processors/dist/build/tflite-simd-1-0-0.js' {
  interface Runtime {
    readonly HEAPU8: Uint8Array;
    readonly HEAPF32: Float32Array;
    /** Where the bytes of the model go. */
    _getModelBufferMemoryOffset(): number;
    /** Answers 0 when it could read them. */
    _loadModel(length: number): number;
    _getInputMemoryOffset(): number;
    _getOutputMemoryOffset(): number;
    /** Answers 0 when it went well. */
    _runInference(): number;
  }
  interface Options {
    instantiateWasm(imports: WebAssembly.Imports, done: (instance: WebAssembly.Instance) => void): object;
    print(line: string): void;
    printErr(line: string): void;
  }
  export default function createRuntime(options: Options): Promise<Runtime>;
}
