/*
 * Tests how PairConnection negotiates and steers what it sends, on a fake RTCPeerConnection that
 * is stricter than it is complete. The fake takes its time over an offer, names only the sections
 * that were there at its beginning, and throws on overlapping parameter changes or a second local
 * description. Tests open a pair, ask for sound or pictures at chosen moments, and then look at
 * the collected signals or at the parameters of the fake sections.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type OutgoingSource, PairConnection } from './PairConnection.ts';
import type { Signal } from './protocol.ts';
import type { TrackLabel } from './types.ts';

class Transceiver {
  mid: string | null = null;
  direction = 'sendonly';
  codecs: { mimeType: string }[] = [];
  parameters: { encodings: object[]; degradationPreference?: string } = { encodings: [{}] };
  sender = {
    transport: { iceTransport: new EventTarget() as EventTarget | undefined },
    // A copy, so that a change counts only once it is handed to setParameters.
    getParameters: () => structuredClone(this.parameters),
    setParameters: async (parameters: Transceiver['parameters'], options?: object) => {
      // Two changes at once are an error here, so code that doesn't wait for the one before fails
      // its test.
      if (this.isChanging) throw new DOMException('Read before another change', 'InvalidStateError');
      this.isChanging = true;
      await Promise.resolve();
      this.isChanging = false;
      this.parameters = parameters;
      // Notes just the calls with a second argument. The test of a changed path counts these as
      // pictures begun anew.
      if (options) this.options.push(options);
    },
  };
  readonly options: object[] = [];
  private isChanging = false;

  setCodecPreferences(codecs: Transceiver['codecs']) {
    this.codecs = codecs;
  }

  stop() {
    this.direction = 'stopped';
  }
}

/**
 * Gives media sections their names as browsers do: an offer has what was there when it was begun. Of a second
 * description before the answer some browsers take no candidates.
 */
class Connection extends EventTarget {
  signalingState = 'stable';
  connectionState = 'new';
  localDescription?: { type: string; sdp: string };
  private readonly transceivers: Transceiver[] = [];
  private offered: { direction: string }[] = [];

  addTransceiver() {
    const transceiver = new Transceiver();
    this.transceivers.push(transceiver);
    this.dispatchEvent(new Event('negotiationneeded'));
    return transceiver;
  }

  getTransceivers() {
    return this.transceivers;
  }

  async createOffer() {
    // Throws if a section of the previous offer has been stopped since, so an offer can't simply
    // be made again after something ended.
    if (this.offered.some(({ direction }) => direction === 'stopped')) throw new Error('The sections have moved');
    this.offered = [...this.transceivers];
    // The description is nothing but the number of sections at this moment. What is added during
    // the wait below is not in it.
    const offer = { type: 'offer', sdp: String(this.transceivers.length) };
    await new Promise((resolve) => setTimeout(resolve, 5));
    return offer;
  }

  async setLocalDescription(offer: { type: string; sdp: string }) {
    if (this.localDescription) throw new Error('No path is looked for any more');
    this.localDescription = offer;
    // With "1" and two sections the first gets the mid "0" and the second keeps null, as it was
    // not offered.
    for (const [index, transceiver] of this.transceivers.slice(0, Number(offer.sdp)).entries()) {
      transceiver.mid = String(index);
    }
    this.signalingState = 'have-local-offer';
  }
}

beforeEach(() => {
  vi.stubGlobal('RTCPeerConnection', Connection);
  // VP8 stands first by default, so that a preference for another codec shows in the order.
  const codecs = ['video/VP8', 'video/VP9', 'video/AV1'].map((mimeType) => ({ mimeType }));
  vi.stubGlobal('RTCRtpReceiver', { getCapabilities: () => ({ codecs }) });
  vi.stubGlobal('reportError', console.error);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Has just the members that these tests need; the cast hides that the rest is absent.
 */
const sourceOf = (kind: string, { label, codec }: { label?: TrackLabel; codec?: string } = {}) =>
  ({
    label,
    mediaStreamTrack: { kind },
    isSending: true,
    getEncodings: () => [],
    getPreferredCodec: () => codec,
  }) as unknown as OutgoingSource;

const send = (pair: PairConnection, kind: 'audio' | 'video') =>
  pair.send(kind, sourceOf(kind), { isMuted: false, layer: 0 });

/**
 * Collects what the pair would send to the other side. The sections are the fake's own objects, so
 * tests can look into them and change them.
 */
function openPair(isLeading = true) {
  const signals: Signal[] = [];
  const ignore = () => {};
  const connected = vi.fn<() => void>();
  const pair = new PairConnection({}, isLeading, {
    signal: (signal) => signals.push(signal),
    trackArrived: ignore,
    connecting: ignore,
    connected,
    disconnected: ignore,
    failed: ignore,
  });
  const sections = () => pair.connection.getTransceivers() as unknown as Transceiver[];
  return { pair, signals, sections, connected };
}

/**
 * The state is set before the event, as the listener finds it in a browser.
 */
function connect({ connection }: PairConnection) {
  Object.assign(connection, { connectionState: 'connected' });
  connection.dispatchEvent(new Event('connectionstatechange'));
}

/**
 * One millisecond falls into the five that the fake needs for an offer: it has begun but isn't
 * ready.
 */
const offerBegins = () => new Promise((resolve) => setTimeout(resolve, 1));

test.each([
  ['sent', send],
  [
    'received',
    (pair: PairConnection, kind: 'audio' | 'video') => pair.receive({ type: 'room-wanted', consumerId: kind, kind }),
  ],
] as const)('a picture that is wanted right after the sound is in the same offer: %s', async (direction, want) => {
  const { pair, signals } = openPair();
  want(pair, 'audio');
  await offerBegins();
  want(pair, 'video');

  await vi.waitFor(() => expect(signals).toHaveLength(1));
  // The keys are mids. Picture and sound both have one only if the offer was begun after both were
  // there.
  expect(signals[0]).toMatchObject({ type: 'offer', [direction]: { 0: 'audio', 1: 'video' } });
});

test('what ends while it is being offered does not keep the rest from the other side', async () => {
  const { pair, signals } = openPair();
  send(pair, 'video');
  await offerBegins();
  pair.stopSending('video');
  // The offer under way knows only the video that has just ended. The sound has to reach the other
  // side all the same, in a single offer.
  send(pair, 'audio');
  await vi.waitFor(() => expect(signals).toMatchObject([{ type: 'offer' }]));
});

test.each([
  ['a camera begins sharp', 'camera', { unseen: 0, seen: 4 }, 'maintain-resolution'],
  ['and so it does when it is first seen later', 'camera', { unseen: 60, seen: 4 }, 'maintain-resolution'],
  ['then it goes on moving', 'camera', { unseen: 0, seen: 6 }, 'maintain-framerate'],
  ['a shared screen stays sharp', 'screen-video', { unseen: 0, seen: 6 }, 'maintain-resolution'],
  ['a shared file stays sharp', 'custom-video', { unseen: 0, seen: 6 }, 'maintain-resolution'],
] as const)('on a weak line %s', async (_, label, seconds, expected) => {
  vi.useFakeTimers();
  const { pair, sections } = openPair();
  // Begins muted, so the time until the picture is first seen can be told from the time after it.
  pair.send('video', sourceOf('video', { label }), { isMuted: true, layer: 0 });
  await vi.advanceTimersByTimeAsync(seconds.unseen * 1000);
  await pair.changeDelivery('video', { isMuted: false, layer: 0 });
  // Four seconds after being seen a camera is still kept sharp, after six it is kept moving. With
  // 60 seconds unseen and 4 seen it is still sharp, so the time counts from when it is seen and
  // not from when it was sent.
  await vi.advanceTimersByTimeAsync(seconds.seen * 1000);
  expect(sections()[0]?.parameters.degradationPreference).toBe(expected);
});

test('what is muted right after it was asked for is not sent', async () => {
  const { pair, sections } = openPair();
  pair.send('video', sourceOf('video'), { isMuted: false, layer: 0 });
  // Comes without a wait after the sending, so the first change of parameters may still be under
  // way. The later wish has to win without running into it.
  await pair.changeDelivery('video', { isMuted: true, layer: 0 });
  expect(sections()[0]?.parameters.encodings).toMatchObject([{ active: false }]);
});

test.each([
  ['begins anew', 6, [1, 0]],
  ['that has just begun goes on', 4, [0, 0]],
])('on another path a picture %s', async (_, seconds, expected) => {
  vi.useFakeTimers();
  const { pair, sections } = openPair();
  for (const kind of ['video', 'audio'] as const) send(pair, kind);
  connect(pair);
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  // Reported on the first section, the video. The sound in the second is expected to get no such
  // request, whatever the time.
  sections()[0]!.sender.transport.iceTransport!.dispatchEvent(new Event('selectedcandidatepairchange'));
  await vi.advanceTimersByTimeAsync(0);
  expect(sections().map(({ options }) => options.length)).toEqual(expected);
});

test('a connection is known to stand in a browser that says nothing of its path', () => {
  const { pair, sections, connected } = openPair();
  send(pair, 'audio');
  // Taken away after the sending but before the connection stands, so the pair has to do without
  // the path when it connects.
  sections()[0]!.sender.transport.iceTransport = undefined;
  connect(pair);
  expect(connected).toHaveBeenCalledOnce();
});

test('the codec that a sender prefers stands first in the offer, whoever makes it', () => {
  const [leading, following] = [openPair(), openPair(false)];
  for (const { pair } of [leading, following]) {
    pair.send('video', sourceOf('video', { codec: 'vp9' }), { isMuted: false, layer: 0 });
  }
  // The side that doesn't lead makes no offer; its first signal says what it wants to send. The
  // leading side thus gets a second section for receiving, and its codecs must follow the
  // preference of the other sender.
  leading.pair.receive(following.signals[0]!);
  expect(leading.sections().map(({ codecs }) => codecs[0]?.mimeType)).toEqual(['video/VP9', 'video/VP9']);
});
