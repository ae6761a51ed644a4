/*
 * Drives a real IframeEvents with messages as a framing page would send them and looks at what is
 * posted back to that page. The window, the location, the participant and the room are plain
 * objects; the event bus is the real one. Each test gets a new instance, while the mocks are
 * shared, so their calls are cleared before they are counted.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import type { settings } from '../../settings.ts';
import { IframeEvents } from './IframeEvents.ts';

const site = 'https://partner.example';
// Vitest lifts this call above the imports, and the settings load before the constant above has
// its value, so the origin is written out here once more.
vi.mock(import('../../settings.ts'), async (original) => {
  const known = (await original()).settings;
  return { settings: { ...known, embeddingOrigins: ['https://partner.example'] } satisfies typeof settings };
});

const parent = { postMessage: vi.fn() };
const participant = {
  isVideoDisabled: true,
  isAudioDisabled: true,
  enableVideo: vi.fn(async () => false),
  disableVideo: vi.fn(async () => true),
  deviceStore: { cameraError: 'NotAllowedError', microphoneError: '', shouldEnableCameraAfterJoin: false },
};
/**
 * The first has neither name nor role and shows the fallbacks; neither has a slot, so a request
 * for fullscreen finds no camera.
 */
const peers = [
  { peerId: 'a', name: undefined, appData: {}, slots: { all: [] } },
  { peerId: 'b', name: 'Boris', appData: { roleInRoom: 'role_room_owner' }, slots: { all: [] } },
];
const room = {
  myPeer: {},
  roomCall: { isJoinedCall: true, peers: { all: peers, getPeer: (id: string) => peers.find((p) => p.peerId === id) } },
};
let iframeEvents: IframeEvents;

beforeEach(() => {
  parent.postMessage.mockClear();
  // The parent is another object than the window, which makes the client count as framed. Both
  // globals must be in place before the constructor adds its listener.
  vi.stubGlobal('window', { parent, addEventListener() {}, removeEventListener() {} });
  vi.stubGlobal('location', { ancestorOrigins: [site] });
  iframeEvents = new IframeEvents({ participant, room } as never);
});
afterEach(() => {
  // Without this the old instance would stay on the event bus and post its own answer to the state
  // changes of a later test.
  iframeEvents.dispose();
  vi.unstubAllGlobals();
});

/**
 * The sender is spread last, so a test can replace the source or the origin of an otherwise
 * acceptable message.
 */
const receive = (data: unknown, sender: object = {}) =>
  iframeEvents.handleWindowMessage({ data, source: parent, origin: site, ...sender } as never);

test.each([
  [
    'a camera that does not go on',
    { event: 'zk_enable_camera' },
    { event: 'zk_device_error', device: 'camera', action: 'enable' },
  ],
  [
    'devices that are off',
    { event: 'zk_report_devices_state' },
    { event: 'zk_devices_state', camera: 'error', microphone: 'disabled' },
  ],
  [
    'people without a name or a role',
    { event: 'zk_get_participants' },
    {
      event: 'zk_participants_list',
      participants: [
        { id: 'a', name: '', role: 'role_room_guest' },
        { id: 'b', name: 'Boris', role: 'role_room_owner' },
      ],
    },
  ],
  [
    'somebody without a camera tile',
    { event: 'zk_participant_enter_fullscreen', participantId: 'b' },
    { event: 'zk_room_error', code: 'participant_has_no_camera' },
  ],
])('tells of %s', async (_, command, answer) => {
  receive(command);
  // The answer comes after a promise or two for the camera, hence the wait; the whole list is
  // compared, so a second answer would fail too.
  await vi.waitFor(() => expect(parent.postMessage.mock.calls).toEqual([[answer, site]]));
});

test('a call starts anew in each room that is joined, and finishes when it is left', () => {
  for (const state of ['room_joined', 'room_joined', 'room_left', 'room_navigate', 'room_joined'] as const) {
    eventBus.post('change_app_state', state);
  }
  // Five states give four messages: room_navigate tells the page nothing, and the second
  // room_joined starts a call although none was left.
  expect(parent.postMessage.mock.calls.map(([message]) => message)).toEqual([
    'zk_start_call',
    'zk_start_call',
    'zk_finish_call',
    'zk_start_call',
  ]);
});

// Origins must match whole, so one that merely begins with the permitted text is refused. A name
// the client itself sends, such as zk_start_call, is no command.
test.each([
  ['another window', { event: 'zk_enable_camera' }, { source: {} }],
  ['another site', { event: 'zk_enable_camera' }, { origin: 'https://partner.example.evil' }],
  ['the site, but no command', { event: 'zk_start_call' }, {}],
  ['the site, but no record', null, {}],
])('leaves alone what comes from %s', (_, data, sender) => {
  participant.enableVideo.mockClear();
  receive(data, sender);
  expect(participant.enableVideo).not.toHaveBeenCalled();
  expect(parent.postMessage).not.toHaveBeenCalled();
});

test.each([
  ['is off', false, 0],
  ['is just going on', true, 1],
])('a camera that %s is off when the site hears so', async (_, shouldEnableCameraAfterJoin, calls) => {
  participant.disableVideo.mockClear();
  participant.deviceStore.shouldEnableCameraAfterJoin = shouldEnableCameraAfterJoin;
  receive({ event: 'zk_disable_camera' });
  const answer = { event: 'zk_camera_disabled', device: 'camera', action: 'disable' };
  await vi.waitFor(() => expect(parent.postMessage.mock.calls).toEqual([[answer, site]]));
  // With the flag false the camera counts as off and disableVideo is spared; with it true the call
  // is made once, and the page gets the same answer.
  expect(participant.disableVideo).toHaveBeenCalledTimes(calls);
});
