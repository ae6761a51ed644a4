/**
 * Runs in the page before anything else. The microphone sounds without a pause, where the browser's fake one only beeps now
 * and then; beside the browser's camera there is a red one, or no camera at all. What others send can be measured.
 */
export function prepareDevices(hasNoCamera: boolean) {
  const { mediaDevices } = navigator;
  // Browsers offer `mediaDevices` only in secure contexts. Elsewhere there is nothing to replace,
  // and the globals below are not defined either.
  if (!mediaDevices) return;
  let held: Promise<void> | undefined;
  globalThis.holdCapture = () => {
    // `releaseCapture` exists only after this call. Once resolved, `held` stays resolved and lets
    // later requests pass.
    held = new Promise((resolve) => (globalThis.releaseCapture = resolve));
  };
  // Bound, because the browser's methods fail without their `mediaDevices` as `this`.
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);

  const openTone = () => {
    const context = new AudioContext();
    const [tone, output] = [context.createOscillator(), context.createMediaStreamDestination()];
    tone.connect(output);
    tone.start();
    return output.stream;
  };
  const openRedCamera = () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 });
    const context = canvas.getContext('2d')!;
    const draw = () => {
      context.fillStyle = 'red';
      context.fillRect(0, 0, 640, 480);
    };
    draw();
    // A canvas stream gets a new frame only when something is drawn. Every 50 ms makes the 20
    // frames a second asked for below.
    setInterval(draw, 50);
    return canvas.captureStream(20);
  };

  mediaDevices.enumerateDevices = async () => {
    const devices = await list();
    if (hasNoCamera) return devices.filter(({ kind }) => kind !== 'videoinput');
    const red = { deviceId: 'red', groupId: 'red', kind: 'videoinput', label: 'Red camera' } as const;
    return [...devices, { ...red, toJSON: () => red }];
  };
  mediaDevices.getUserMedia = async (wanted) => {
    await held;
    if (wanted?.video && hasNoCamera) throw new DOMException('Requested device not found', 'NotFoundError');
    // The id may stand alone or inside `exact` or `ideal`, so the whole constraint is searched as
    // text. The `''` is there because `JSON.stringify(undefined)` gives no string.
    if (JSON.stringify(wanted?.video ?? '').includes('"red"')) return openRedCamera();
    // Only a request for sound alone gets the tone. One for both sound and picture goes to the
    // browser's devices.
    return wanted?.audio && !wanted.video ? openTone() : capture(wanted);
  };

  let analyser: AnalyserNode | undefined;
  let heardTrack: MediaStreamTrack | undefined;
  globalThis.loudness = () => {
    const track = room!.roomAudioTracks[0]?.track;
    if (!track) return 0;
    // The analyser is kept while the track stays the same. A new one has heard nothing yet, so the
    // first measurement may be 0 and callers poll.
    if (track !== heardTrack) {
      heardTrack = track;
      const context = new AudioContext();
      analyser = context.createAnalyser();
      context.createMediaStreamSource(new MediaStream([track])).connect(analyser);
    }
    const samples = new Float32Array(analyser!.fftSize);
    analyser!.getFloatTimeDomainData(samples);
    return Math.max(...samples.map(Math.abs));
  };
  globalThis.isRedShown = () => {
    const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')!;
    // Shrinks the whole picture to one pixel, whose colour then decides.
    context.drawImage(document.querySelector('video')!, 0, 0, 1, 1);
    const [red = 0, green = 0] = context.getImageData(0, 0, 1, 1).data;
    return red > 150 && green < 80;
  };
}

declare global {
  /** No device opens until `releaseCapture`. */
  var holdCapture: () => void;
  var releaseCapture: () => void;
  /** Of what the other participant sends. */
  var loudness: () => number;
  var isRedShown: () => boolean;
  var flights: number;
}
