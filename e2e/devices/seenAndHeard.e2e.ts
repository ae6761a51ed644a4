/*
 * These checks measure at the receiving end, in frames, sound energy and tracks, and compare that
 * with what the sender's page shows. Init scripts must run before the app, since they wrap
 * getUserMedia and RTCPeerConnection to keep what the page creates; the readers later count or sum
 * over these globals. Several checks first prove that something does arrive, so that a later
 * silence means something. Others load the built worklet and worker directly, or keep typing while
 * the field with the focus disappears.
 */
import type { Page } from 'playwright-core';
import { answerRequest, callsTo, fakeHost } from '../support/fakeHost.ts';
import { navigate } from '../support/person.ts';
import { check, describe, expect, framesOf, join, startPoll, tileOf, waitForCall } from '../support/visitor.ts';

// Nobody may be seen or heard without knowing it: these checks look at what somebody else receives.

/** Runs in the page: keeps what it captures. */
function watchDevices() {
  const { mediaDevices } = navigator;
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  globalThis.captured = [];
  mediaDevices.getUserMedia = async (constraints) => {
    const stream = await capture(constraints);
    captured.push(...stream.getTracks());
    return stream;
  };
}

declare global {
  var captured: MediaStreamTrack[];
}

const prepare = (page: Page) => page.addInitScript(watchDevices);
/**
 * Ended tracks stay in the list, so only the live ones are counted. Zero means that nothing
 * captured is still running.
 */
const openDevices = (page: Page) =>
  page.evaluate(() => captured.filter(({ readyState }) => readyState === 'live').length);

describe('a call ends with its screen', () => {
  // Each way gets the page and a function that makes the service fail; only the forced update uses
  // the latter.
  const ways: [name: string, (page: Page, failAll: () => Promise<unknown>) => Promise<unknown>][] = [
    ['by the forward button', (page) => page.goForward()],
    ['on another page', (page) => navigate(page, '/auth/signup')],
    [
      'by a forced update',
      async (page, failAll) => {
        await page.getByTestId('user-drop-down').click();
        await page.getByText('Profile', { exact: true }).click();
        await page.locator('#user-name-input').fill('Ann');
        // Only now: whatever the page asks first brings the update.
        await failAll();
        await page.getByTestId('save-username').click();
        await page.getByText('Checking for updates').waitFor();
      },
    ],
  ];
  check.for(ways)('%s', async ([, go], { enter, visit, service }) => {
    const boris = await enter('Boris');
    // The comma runs both preparations in order and returns the second's promise, so that both are
    // in place before the page loads.
    const anna = await visit({ prepare: async (page) => (await fakeHost(page), await prepare(page)) });
    // A way forward exists only for those who came back.
    await navigate(anna, '/auth/signin');
    // The other page must have replaced this one, or going back could start too early.
    await anna.getByTestId('join').waitFor({ state: 'detached' });
    await anna.goBack();
    await join(anna, 'Anna', { hasDevices: true });
    await waitForCall(anna);
    // Boris must have seen Anna first, or her absence below would prove nothing.
    await expect.poll(() => framesOf(boris, 'Anna')).toBeGreaterThan(0);

    // The failure is handed over as a function, so that each way picks its moment. It covers up to
    // 1000 requests, so that a repeated one fails as well.
    await go(anna, () => service.answer({ path: '/v1/*', status: 410, times: 1000 }));
    // Gone for Boris is not enough: her own captures must have stopped too.
    await tileOf(boris, 'Anna').waitFor({ state: 'detached' });
    await expect.poll(() => openDevices(anna)).toBe(0);
  });
});

/** How much sound and how many pictures have arrived. */
const received = (page: Page) =>
  page.evaluate(async () => {
    const sums = { sound: 0, pictures: 0 };
    // The list comes from keepConnections, which therefore has to be installed in any page that is
    // measured.
    for (const connection of connections) {
      for (const report of (await connection.getStats()).values()) {
        if (report.type !== 'inbound-rtp') continue;
        // A report carries either sound or pictures, so the missing number counts as 0. Both are
        // running totals, and only the difference between two readings tells what arrived in
        // between.
        sums.sound += report.totalAudioEnergy ?? 0;
        sums.pictures += report.framesDecoded ?? 0;
      }
    }
    return sums;
  });

check('who turns on their devices is heard and seen only once the service knows', async ({ enter }) => {
  const boris = await enter('Boris', { prepare: (page) => page.addInitScript(keepConnections) });
  let isSilent = false;
  const anna = await enter('Anna', {
    hasDevices: true,
    prepare: (page) =>
      page.routeWebSocket(/\/channel/, (socket) => {
        const service = socket.connectToServer();
        // While silent, messages are dropped in both directions but the socket stays open, so the
        // page isn't told that the service can't hear it.
        socket.onMessage((message) => isSilent || service.send(message));
        service.onMessage((message) => isSilent || socket.send(message));
      }),
  });
  await expect.poll(() => received(boris)).toMatchObject({ pictures: expect.toSatisfy((count) => count > 0) });

  const buttons = ['Microphone', 'Camera'].map((id) => anna.getByTestId(id));
  const arePressed = () => Promise.all(buttons.map((button) => button.getAttribute('aria-pressed')));
  await expect.poll(arePressed).toEqual(['true', 'true']);
  // Switched off while the service still listens, so that it knows both devices as off when the
  // silence begins.
  for (const button of buttons) await button.click();
  await expect.poll(arePressed).toEqual(['false', 'false']);
  isSilent = true;
  // The page may act on these clicks, but no word of them reaches the service.
  for (const button of buttons) await button.click();
  // What was under way has arrived by then.
  await boris.waitForTimeout(500);
  const before = await received(boris);
  await boris.waitForTimeout(1500);
  // What stands in for missing sound has next to no energy.
  expect(await received(boris)).toEqual({ pictures: before.pictures, sound: expect.closeTo(before.sound, 5) });
});

function keepConnections() {
  const Original = RTCPeerConnection;
  globalThis.connections = [];
  // A subclass behaves like the original and only notes each new connection. Those made before
  // this ran would be missing from the list.
  globalThis.RTCPeerConnection = class extends Original {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      connections.push(this);
    }
  };
}

declare global {
  var connections: RTCPeerConnection[];
}

/** Runs in the page: its microphone hears a fan and a keyboard, and between the events "speak" and "pause" a voice. */
function sitAtNoisyDesk() {
  const { mediaDevices } = navigator;
  if (!mediaDevices) return;
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    if (!wanted?.audio || wanted.video) return capture(wanted);
    const context = new AudioContext();
    const output = context.createMediaStreamDestination();
    const noise = context.createBufferSource();
    // One channel of two seconds, which is looped below, so the noise never runs out.
    noise.buffer = context.createBuffer(1, 2 * context.sampleRate, context.sampleRate);
    const samples = noise.buffer.getChannelData(0);
    let fan = 0;
    for (let index = 0; index < samples.length; index += 1) {
      const random = Math.random() - 0.5;
      // Keeping 98 % of the last value smooths the random steps into a low rumble, the fan.
      fan = fan * 0.98 + random * 0.05;
      // Every 9000 samples a burst starts and fades: its factor is 1 at first, 0.37 after 200
      // samples and below 0.01 after 1000. At 48 kHz that is a keystroke about every 0.19 s.
      samples[index] = fan + random * 0.3 * Math.exp((index % 9000) / -200);
    }
    noise.loop = true;
    noise.connect(output);
    noise.start();

    // A sawtooth has overtones above its 130 Hz, as a voice does and a sine doesn't.
    const voice = new OscillatorNode(context, { type: 'sawtooth', frequency: 130 });
    // Silent until the first "speak", while the noise runs from the start.
    const volume = new GainNode(context, { gain: 0 });
    voice.connect(volume).connect(output);
    voice.start();
    addEventListener('speak', () => (volume.gain.value = 0.3));
    addEventListener('pause', () => (volume.gain.value = 0));
    return output.stream;
  };
}

check(
  'a voice is heard without its noise until the person switches that off, also on the next visit',
  async ({ enter }) => {
    const boris = await enter('Boris', { prepare: (page) => page.addInitScript(keepConnections) });
    const prepare = (page: Page) => page.addInitScript(sitAtNoisyDesk);
    const anna = await enter('Anna', { hasDevices: true, prepare });
    /** The energy that reaches Boris in a second. */
    const hear = async (event: 'speak' | 'pause') => {
      await anna.evaluate((event) => dispatchEvent(new Event(event)), event);
      await boris.waitForTimeout(1000);
      const before = await received(boris);
      await boris.waitForTimeout(1000);
      return (await received(boris)).sound - before.sound;
    };
    await expect.poll(() => hear('speak')).toBeGreaterThan(0.001);
    // With the voice paused only the noise is left, and hardly any of it may arrive.
    await expect.poll(() => hear('pause')).toBeLessThan(0.00002);
    const voice = await hear('speak');

    await anna.getByTestId('user-drop-down').click();
    await anna.getByText('Devices', { exact: true }).click();
    await anna.locator('dialog').getByText('Noise suppresion').click();
    await anna.getByTestId('save').click();
    // With 0 digits, closeTo accepts a ratio between 0.5 and 1.5: the voice stays about as loud as
    // before.
    expect((await hear('speak')) / voice).toBeCloseTo(1, 0);
    // At least ten times the limit that held with the suppression on, so the noise is clearly
    // back.
    expect(await hear('pause')).toBeGreaterThan(0.0002);

    // The init script runs again on reload, so the same desk is there, and only the stored setting
    // can explain the noise that follows.
    await anna.reload();
    await join(anna, undefined, { hasDevices: true });
    await waitForCall(anna);
    await expect.poll(() => hear('pause')).toBeGreaterThan(0.0002);
  },
);

/** It answers, then fails in the middle of a word. */
const brokenSuppressor = `registerProcessor('rnnoise', class extends AudioWorkletProcessor {
  left = 1000;
  constructor() {
    super();
    this.port.onmessage = () => this.port.postMessage({ vadProb: 0 });
  }
  process() {
    this.left -= 1;
    if (!this.left) throw new Error('Out of memory');
    return true;
  }
})`;

// The first answer makes the module fail to load. The second loads, and throws at its 1000th call
// of process: with blocks of 128 samples at 48 kHz, that is after about 2.7 seconds, in the midst
// of the call.
check.for([
  ['is missing', 'rnnoise-processor.wasm', { status: 404 }],
  ['breaks down', 'noiseSuppressionWorklet.js', { contentType: 'text/javascript', body: brokenSuppressor }],
] as const)('where the noise suppression %s, people are heard and told', async ([, file, answer], { enter }) => {
  const boris = await enter('Boris', { prepare: (page) => page.addInitScript(keepConnections) });
  const prepare = (page: Page) => page.route(`**/${file}`, (route) => route.fulfill(answer));
  const anna = await enter('Anna', { hasDevices: true, prepare });
  await anna.getByText('Noise suppression module error').waitFor();
  // Read after the message has appeared. As the energy is a running total, the rise demanded below
  // must come from sound that arrives after the failure.
  const { sound } = await received(boris);
  await expect.poll(async () => (await received(boris)).sound).toBeGreaterThan(sound + 0.001);
});

check('the worklet of the build tells how loud a sound is', async ({ visit }) => {
  const level = await (
    await visit()
  ).evaluate(async () => {
    const context = new AudioContext();
    await context.audioWorklet.addModule('/audio-level-worklet.js');
    const [tone, meter] = [new OscillatorNode(context), new AudioWorkletNode(context, 'audio-level-worklet')];
    tone.connect(meter);
    tone.start();
    return new Promise((resolve) => {
      meter.port.addEventListener('message', ({ data }) => resolve(data.audioLevel));
      // A port with a listener added by addEventListener delivers nothing until it is started.
      meter.port.start();
    });
  });
  // An oscillator's sine has amplitude 1, whose root mean square is 0.707. One digit allows a
  // deviation of less than 0.05.
  expect(level).toBeCloseTo(Math.SQRT1_2, 1);
});

check('the worker of the build tells when a time is over, unless it was cancelled', async ({ visit }) => {
  const answer = await (
    await visit()
  ).evaluate(() => {
    const worker = new Worker('/timerWorker.js');
    // Starts 1, cancels it by sending its id without a time, and starts 2. If the cancelling
    // failed, 1 would answer after 20 ms, well before 2.
    for (const order of [{ callbackId: 1, timeoutMs: 20 }, { callbackId: 1 }, { callbackId: 2, timeoutMs: 100 }]) {
      // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker is no window
      worker.postMessage(order);
    }
    // Only the first message settles the promise. The listener is added in the same run as the
    // orders, so no answer can come before it.
    return new Promise((resolve) => worker.addEventListener('message', ({ data }) => resolve(data)));
  });
  expect(answer).toEqual({ callbackId: 2 });
});

/** Writes until the place for it has gone, and then the rest of the sentence. */
async function writeOn(page: Page, hasGone: () => Promise<boolean>) {
  // Single presses with a look after each keep the typing going right across the moment when the
  // field disappears.
  while (!(await hasGone())) await page.keyboard.press('x');
  // With the field gone, these keys go to whatever has the focus now; a space, for one, presses a
  // focused button.
  await page.keyboard.type(' c');
  // By then the devices would be on.
  await page.waitForTimeout(2000);
  for (const id of ['Camera', 'Microphone']) {
    expect(await page.getByTestId(id).getAttribute('aria-pressed'), id).toBe('false');
  }
}

check('who writes on in the chat when a poll takes its place stays unseen and unheard', async ({ enter }) => {
  const [olga, anna] = [await enter('Olga', { isOwner: true }), await enter('Anna')];
  await anna.locator('[data-qa=input-message]').click();
  await startPoll(olga, 'Shall we?', 'Open-ended answer');
  // The poll's button being visible is the sign that the chat has given way.
  await writeOn(anna, () => anna.getByTestId('poll-question-submit').isVisible());
});

check('who writes on when a board or the control of a computer ends stays unseen and unheard', async ({ enter }) => {
  const [olga, anna] = [await enter('Olga', { isOwner: true, prepare: fakeHost }), await enter('Anna')];
  // Takes the selector first and asks later, because writeOn calls it again before each key.
  const hasGone = (selector: string) => async () => (await anna.locator(selector).count()) === 0;
  const choose = async (item: string) => {
    await olga.locator('#demo-button-icon-button').click();
    await olga.locator(item).click();
  };
  await choose('#board-screensharing-start');
  await olga.locator('#boards-picker button').click();
  // The click puts the focus inside the frame, which then vanishes together with it.
  await anna.frameLocator('iframe[title=miro]').locator('canvas').click();
  await choose('#board-screensharing-stop');
  await writeOn(anna, hasGone('iframe[title=miro]'));

  await choose('#screen-screensharing');
  await olga.getByRole('button', { name: 'Screen 1' }).click();
  await olga.locator('#startScreensharing-icon-button').click();
  await anna.locator('#in-slot-take-demo-control-icon-button').click();
  // The request has to have reached Olga's fake host before it can be answered.
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(1);
  await answerRequest(olga, true);
  // Focuses the field that takes Anna's keys for the other computer, which Olga's click then
  // removes.
  await anna.getByTestId('remote-control-input').click();
  await olga.locator('#finish-remote-control-icon-button').click();
  await writeOn(anna, hasGone('[data-testid=remote-control-input]'));
});

check('of a display nothing is shared when the chosen region is unknown', async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true, prepare: fakeHost }), await enter('Boris')];
  await olga.locator('#demo-button-icon-button').click();
  await olga.locator('#screen-screensharing').click();
  await olga.getByText('Other', { exact: true }).click();
  await olga.getByRole('button', { name: 'Screen 1' }).click();
  await olga.locator('#startScreensharing-icon-button').click();
  // Waiting for the message first means that the attempt is over when Boris's tracks are counted.
  await olga.getByText('The selected region could not be shared').waitFor();
  expect(await boris.evaluate(() => room!.roomScreenVideoTracks.length)).toBe(0);
});
