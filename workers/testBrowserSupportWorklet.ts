/** Does nothing: a browser that can make a node of it runs worklets. */
export class TestBrowserSupportWorklet extends AudioWorkletProcessor {
  process() {
    return false;
  }
}

registerProcessor('tstsupp', TestBrowserSupportWorklet);
