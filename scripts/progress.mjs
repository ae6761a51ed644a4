// @ts-check

/** Tells `test.mjs` of each file of tests as it ends. */
export default class Progress {
  #ended = 0;
  #all = 0;

  /** @param {readonly unknown[]} files */
  onTestRunStart(files) {
    this.#all = files.length;
  }

  /** @param {import('vitest/node').TestModule} file */
  onTestModuleEnd(file) {
    this.#ended += 1;
    process.send?.(`${this.#ended} of ${this.#all}: ${file.relativeModuleId}`);
  }
}
