import type { Page } from 'playwright-core';
import { fakeHost } from '../support/fakeHost.ts';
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
const openDevices = (page: Page) =>
  page.evaluate(() => captured.filter(({ readyState }) => readyState === 'live').length);

describe('a call ends with its screen', () => {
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
    const anna = await visit({ prepare: async (page) => (await fakeHost(page), await prepare(page)) });
    // A way forward exists only for those who came back.
    await navigate(anna, '/auth/signin');
    await anna.getByTestId('join').waitFor({ state: 'detached' });
    await anna.goBack();
    await join(anna, 'Anna', { hasDevices: true });
    await waitForCall(anna);
    await expect.poll(() => framesOf(boris, 'Anna')).toBeGreaterThan(0);

    await go(anna, () => service.answer({ path: '/v1/*', status: 410, times: 1000 }));
    await tileOf(boris, 'Anna').waitFor({ state: 'detached' });
    await expect.poll(() => openDevices(anna)).toBe(0);
  });
});

/** How much sound and how many pictures have arrived. */
const received = (page: Page) =>
  page.evaluate(async () => {
    const sums = { sound: 0, pictures: 0 };
    for (const connection of connections) {
      for (const report of (await connection.getStats()).values()) {
        if (report.type !== 'inbound-rtp') continue;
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
        socket.onMessage((message) => isSilent || service.send(message));
        service.onMessage((message) => isSilent || socket.send(message));
      }),
  });
  await expect.poll(() => received(boris)).toMatchObject({ pictures: expect.toSatisfy((count) => count > 0) });

  const buttons = ['Microphone', 'Camera'].map((id) => anna.getByTestId(id));
  const arePressed = () => Promise.all(buttons.map((button) => button.getAttribute('aria-pressed')));
  for (const button of buttons) await button.click();
  await expect.poll(arePressed).toEqual(['false', 'false']);
  isSilent = true;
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

check(
  'the microphone follows the switch of noise suppression, in the call and on the next visit',
  async ({ enter }) => {
    const anna = await enter('Anna', { hasDevices: true });
    const isSuppressed = () =>
      anna.evaluate(
        () => room!.rootStore.participantStore.microphoneTrack?.mediaStreamTrack.getSettings().noiseSuppression,
      );
    await expect.poll(isSuppressed).toBe(true);
    await anna.getByTestId('user-drop-down').click();
    await anna.getByText('Devices', { exact: true }).click();
    await anna.locator('dialog').getByText('Noise suppresion').click();
    await expect.poll(isSuppressed).toBe(false);
    await anna.getByTestId('save').click();

    await anna.reload();
    await join(anna, undefined, { hasDevices: true });
    await waitForCall(anna);
    await expect.poll(isSuppressed).toBe(false);
  },
);

check('who writes on in the chat when a poll takes its place stays unseen and unheard', async ({ enter }) => {
  const [olga, anna] = [await enter('Olga', { isOwner: true }), await enter('Anna')];
  await anna.locator('[data-qa=input-message]').click();
  await startPoll(olga, 'Shall we?', 'Open-ended answer');
  while (!(await anna.getByTestId('poll-question-submit').isVisible())) await anna.keyboard.press('x');
  await anna.keyboard.type(' c');
  // By then the devices would be on.
  await anna.waitForTimeout(2000);
  for (const id of ['Camera', 'Microphone']) {
    expect(await anna.getByTestId(id).getAttribute('aria-pressed'), id).toBe('false');
  }
});

check('of a display nothing is shared when the chosen region is unknown', async ({ enter }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true, prepare: fakeHost }), await enter('Boris')];
  await olga.locator('#demo-button-icon-button').click();
  await olga.locator('#screen-screensharing').click();
  await olga.getByText('Other', { exact: true }).click();
  await olga.getByRole('button', { name: 'Screen 1' }).click();
  await olga.locator('#startScreensharing-icon-button').click();
  await olga.getByText('The selected region could not be shared').waitFor();
  expect(await boris.evaluate(() => room!.roomScreenVideoTracks.length)).toBe(0);
});
