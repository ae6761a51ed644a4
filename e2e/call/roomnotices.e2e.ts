/*
 * Checks what a person in the room is told and asked: questions before leaving, toasts, sounds,
 * and what the page after the call offers. `enter` is replaced by a version that hooks the sounds
 * before the page loads and can change the page's `room` between loading and joining. The sounds
 * gather in the page's global `heard`, which starts empty at each load. Toasts and sounds are
 * mostly compared as whole lists, so a repeated or leftover one fails too. Many time limits are
 * part of what is checked, not just patience.
 */
import type { Page, WebSocket } from 'playwright-core';
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { check as base, expect, join, namesOn, waitForCall } from '../support/visitor.ts';

declare global {
  // oxlint-disable-next-line no-var
  var room: RoomStore | undefined;
  // oxlint-disable-next-line no-var
  var heard: { sound: string; at: number }[];
}

/** `enter` brings somebody into a call whose sounds are noted; `atDoor` runs on the loaded page before the join. */
const check = base.extend('enter', async ({ visit }) => {
  type Visit = Parameters<typeof visit>[0] & { atDoor?: () => void };
  return async (name: string, { atDoor, prepare, ...options }: Visit = {}) => {
    const page = await visit({
      ...options,
      // The test's own `prepare` has been taken out of `options`, so it does not replace this one
      // but runs after the sounds are hooked.
      prepare: async (page) => {
        await page.addInitScript(noteSounds);
        await prepare?.(page);
      },
    });
    // `atDoor` works on `room`, so the page has to be ready first, and what it changes must be in
    // place before the join.
    await page.getByTestId('join').waitFor();
    if (atDoor) await page.evaluate(atDoor);
    // For an owner the given name is not passed on to the form.
    await join(page, options.isOwner ? undefined : name);
    await waitForCall(page);
    return page;
  };
});

function noteSounds() {
  globalThis.heard = [];
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    // A source ending in `sounds/join-request.mp3` is noted as `join-request`. Elements that play
    // a stream have no such source and are passed over, and so is the silent file.
    const sound = /sounds\/(.+)\.mp3/.exec(this.src)?.[1];
    if (sound && sound !== 'silence') heard.push({ sound, at: Date.now() });
    // The real `play` still runs on the same element and its promise goes back to the caller, so
    // the page behaves as without the hook.
    return play.call(this);
  };
}

/**
 * Despite its name this gives no yes or no: it waits and fails after five seconds, so it has to be
 * awaited.
 */
const isLoaded = (page: Page) =>
  expect.poll(() => page.evaluate(() => room!.isPeersAndParticipantsLoaded), { timeout: 5000 }).toBe(true);
const sounds = (page: Page) => page.evaluate(() => heard.map(({ sound }) => sound));
const demos = (page: Page) => page.evaluate(() => room!.totalDemoSlots);
const toasts = (page: Page) => page.locator('.Toastify__toast').allTextContents();
const accept = (page: Page) => page.getByTestId('apply-dialog-button').click();
const decline = (page: Page) => page.getByTestId('abort-dialog-button').click();
const pathOf = (page: Page) => new URL(page.url()).pathname;

check('who leaves is asked first, and only a yes takes them out', async ({ enter }) => {
  const [anna, boris] = [await enter('Anna'), await enter('Boris')];
  await expect.poll(() => namesOn(anna)).toEqual(['Anna', 'Boris']);

  await boris.getByTestId('leave-room').click();
  await decline(boris);
  // The keyboard is for talking.
  await boris.getByTestId('leave-room').press('Enter');
  expect(await boris.getByTestId('apply-dialog-button').count()).toBe(0);
  expect(await namesOn(anna)).toEqual(['Anna', 'Boris']);

  // Screen readers press the mouse, and in Safari such a click counts 0, like a key's.
  for (const button of ['users-button', 'chat-button', 'leave-room']) {
    for (const type of ['mousedown', 'click']) await boris.getByTestId(button).dispatchEvent(type);
    // The two panels show their state on the button itself. The effect of `leave-room` is the
    // question that is answered right after the loop.
    if (button !== 'leave-room') await boris.locator(`[data-testid=${button}][data-qa-enable=true]`).waitFor();
  }
  await accept(boris);
  await expect.poll(() => pathOf(boris)).toBe('/end-call/demo');
  await expect.poll(() => namesOn(anna)).toEqual(['Anna']);

  await boris.getByTestId('feedback-return').click();
  await expect.poll(() => boris.url()).toMatch(/\/room\/demo$/);
});

check('an owner ends the call for all, or hears that it goes on and stays', async ({ enter, service }) => {
  // Both pages share this list, and the listener is added before they load, so the lines of the
  // call and of the chat are caught from the start.
  const lines: WebSocket[] = [];
  const prepare = (page: Page) => page.on('websocket', (line) => lines.push(line));
  const olga = await enter('Olga', { isOwner: true, prepare });
  const boris = await enter('Boris', { prepare });
  // The line of the chat has to be open by now, or the check for closed lines at the end would say
  // nothing about it.
  await boris.waitForFunction(() => room!.chat.isChatReady);
  const finish = async (answer = accept) => {
    await olga.getByTestId('leave-room').click();
    await olga.locator('#end-call').click();
    await answer(olga);
  };
  await finish(decline);
  // One refusal, for the next attempt. The one after it, further down, gets through.
  await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/finish-call', status: 403 });
  await finish();
  await expect.poll(() => toasts(olga)).toContain('Something went wrong');
  // Read as soon as the failure is shown: neither the owner nor the guest has been taken out.
  expect([pathOf(olga), pathOf(boris)]).toEqual(['/room/demo', '/room/demo']);

  // A question that still stands in the room must not follow anybody out.
  await boris.getByTestId('leave-room').click();
  await boris.getByTestId('apply-dialog-button').waitFor();
  await finish();
  await expect.poll(() => pathOf(boris)).toBe('/end-call/demo');
  await boris.getByTestId('feedback-return').waitFor();
  // Looked for after the page behind the call has drawn its own button, so the question has had
  // its chance to appear there.
  expect(await boris.getByTestId('apply-dialog-button').count()).toBe(0);
  await expect.poll(() => pathOf(olga)).toBe('/end-call/demo');
  // Nothing that is still said or written in the room reaches them.
  await expect.poll(() => lines.filter((line) => !line.isClosed()).map((line) => line.url())).toEqual([]);
  await olga.getByTestId('dialog-close').click();
  await expect.poll(() => pathOf(olga)).toBe(`/space/${service.hosted.roomByAlias('demo')!.spaceId}`);
});

/**
 * The wanted target and where the page really ends up. A path of the site is followed; a script or
 * a foreign address leads back to the room.
 */
const exits: [string, string][] = [
  ['/thanks/demo', '/thanks/demo'],
  ['javascript:document.title="taken"', '/room/demo'],
  ['https://elsewhere.example/', '/room/demo'],
];
check.for(exits)('the page after a call leads on to %s as %s', async ([to, path], { open }) => {
  // Encoded, so that the quotes, colons and slashes stay within the one parameter.
  const page = await open(`/end-call/demo?to=${encodeURIComponent(to)}`);
  await expect.poll(() => pathOf(page)).toBe(path);
  expect(await page.title()).not.toBe('taken');
});

check('a lost connection is told once, and that it is back for two seconds', async ({ enter, cut }) => {
  const anna = await enter('Anna');
  await isLoaded(anna);
  const lost = 'Connection lost. Waiting for connection...';
  const back = 'Connection established.';
  const reconnect = await cut(anna);
  await expect.poll(() => toasts(anna)).toEqual([lost]);
  // Long enough for further attempts to connect, which must not add a second toast.
  await anna.waitForTimeout(5000);
  expect(await toasts(anna)).toEqual([lost]);

  await reconnect();
  await expect.poll(() => toasts(anna), { timeout: 10_000 }).toEqual([back]);
  await expect.poll(() => toasts(anna), { timeout: 4000 }).toEqual([]);
});

check('a rejoin that fails does not go on saying that the connection is back', async ({ enter, service }) => {
  const anna = await enter('Anna');
  await isLoaded(anna);
  const rejoining = 'Connection restored. Rejoining the room...';
  // The two seconds before the refusal leave time to see the notice.
  await service.answer({ path: '/v1/calls/join-credentials', status: 403, delayMs: 2000 });
  // Not awaited here: the toast has to be seen while the rejoin is still running. Its result is
  // taken afterwards.
  const rejoin = anna.evaluate(() => room!.roomCall!.reJoin());
  await expect.poll(() => toasts(anna)).toEqual([rejoining]);
  expect(await rejoin).toBe(false);
  await expect.poll(() => toasts(anna)).toEqual([]);
});

check('between attempts the notice stays, and settings opened then leave no camera on', async ({ enter, service }) => {
  const anna = await enter('Anna');
  await isLoaded(anna);
  // The handle keeps the same store object for the whole test, through the loss of the call.
  const participant = await anna.evaluateHandle(() => room!.rootStore.participantStore);
  await participant.evaluate((store) => store.deviceStore.detectDevices());
  expect(await participant.evaluate((store) => store.enableVideo())).toBe(true);
  await anna.evaluate(() => room!.rootStore.uiStore.openDevicesDialog());

  // The pause after the refused attempt does not end.
  await anna.evaluate(() => {
    const { setTimeout: wait } = window;
    // A wait of exactly 2000 ms is never scheduled, and other waits run as usual. The page thus
    // stays between two attempts for as long as the test needs.
    window.setTimeout = ((run: TimerHandler, ms?: number) => (ms === 2000 ? 0 : wait(run, ms))) as typeof setTimeout;
  });
  // The refusal must be ready before the rejoin is demanded, as the rejoin begins at once.
  await service.control('refuseMedia', { what: 'join', count: 1 });
  await service.control('requireRejoin', { participantId: await participant.evaluate(({ id }) => id) });
  // Both together mark the pause: the attempt is over, but the person is still not back in a call.
  await anna.waitForFunction(() => !room!.isRoomReJoining && room!.rootStore.participantStore.isBetweenCalls);

  await anna.getByTestId('menu-item-Video').click();
  // The preview has to be running before the dialog is cancelled, or there would be no camera to
  // switch off.
  await anna.locator('dialog video').waitFor();
  await anna.getByTestId('cancel').click();
  await expect.poll(() => participant.evaluate((store) => Boolean(store.cameraPreviewTrack))).toBe(false);
  expect(await toasts(anna)).toEqual(['Connection restored. Rejoining the room...']);
});

check('whoever sees nobody after the join hears that it takes long, then where to find help', async ({ enter }) => {
  const anna = await enter('Anna', {
    // The state of the channel does not come.
    atDoor: () => {
      // This function runs in the page and can not see the test's variables, so the title of the
      // document serves as the switch. Until it is changed, each call passes on `false`.
      const take = room!.setIsPeersLoaded.bind(room);
      room!.setIsPeersLoaded = (isLoaded) => take(isLoaded && document.title === 'let them come');
    },
  });
  const slow = 'Connecting is taking longer than usual. Establishing connection…';
  await anna.waitForTimeout(3000);
  expect(await toasts(anna)).toEqual([]);
  await expect.poll(() => toasts(anna), { timeout: 8000 }).toEqual([slow]);
  // The second notice takes the place of the first. `Help` is the text of a separate element,
  // joined on without a space.
  await expect.poll(() => toasts(anna), { timeout: 15_000 }).toEqual(['Network connection is blockedHelp']);
  await anna.evaluate(() => {
    document.title = 'let them come';
    room!.setIsPeersLoaded(true);
  });
  await expect.poll(() => toasts(anna), { timeout: 1000 }).toEqual([]);
});

check(
  'newcomers are heard twice in five seconds at most, a share that ran before never',
  async ({ enter, service }) => {
    const anna = await enter('Anna');
    const share = () =>
      anna.evaluate(async () => {
        // A painted canvas stands in for a shared screen, so no picker of the browser is needed.
        const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 });
        canvas.getContext('2d')!.fillRect(0, 0, 320, 180);
        const [videoTrack] = canvas.captureStream(5).getVideoTracks();
        const { client } = room!.rootStore.participantStore;
        const track = await client.createCustomVideoTrack({ videoTrack: videoTrack! });
        await track.publish();
      });
    await isLoaded(anna);
    await share();
    await expect.poll(() => demos(anna)).toBe(1);

    const boris = await enter('Boris');
    await isLoaded(boris);
    await expect.poll(() => demos(boris)).toBe(1);
    // Boris hears neither the share that was already running nor the people who were there before
    // him.
    expect(await sounds(boris)).toEqual([]);
    await expect.poll(() => sounds(anna)).toEqual(['join-request']);

    const channelId = service.hosted.roomByAlias('demo')!.id;
    const addPerson = () => service.control('addSimulatedPeople', { channelId, count: 1 });
    await addPerson();
    await expect.poll(() => sounds(boris), { timeout: 4000 }).toEqual(['join-request']);
    // Two people at nearly the same moment give one sound, so three newcomers make two in all.
    await addPerson();
    await addPerson();
    await expect.poll(() => sounds(boris)).toEqual(['join-request', 'join-request']);
    // The sounds are meant to be five seconds apart; half a second is left for the inexactness of
    // timers.
    expect(await boris.evaluate(() => heard[1]!.at - heard[0]!.at)).toBeGreaterThan(4500);
  },
);

check('a demonstration is heard when it starts, not by its starter or by who comes later', async ({ enter }) => {
  const [olga, anna] = [await enter('Olga', { isOwner: true }), await enter('Anna')];
  // Anna must be fully in the call first, or the demonstration could count as one that ran before
  // she came.
  await isLoaded(anna);
  await olga.locator('#demo-button-icon-button').click();
  await olga.locator('#broadcast').click();
  await expect.poll(() => sounds(anna)).toEqual(['demo-started']);
  // Olga may have heard Anna come in, so her list need not be empty.
  expect(await sounds(olga)).not.toContain('demo-started');
  // Pages that play a broadcast are heavy, and it goes on without them.
  await Promise.all([olga.close(), anna.close()]);

  const boris = await enter('Boris', {
    // What runs in the call is known later than its people.
    atDoor: () => {
      const take = room!.calls.setActiveCallData.bind(room!.calls);
      // Each call is put off by 500 ms, again and again, until the people are loaded, and then
      // goes through with the data it was given. The function has a name so that it can call
      // itself.
      room!.calls.setActiveCallData = function later(...data) {
        setTimeout(() => (room!.isPeersAndParticipantsLoaded ? take(...data) : later(...data)), 500);
      };
    },
  });
  await expect.poll(() => demos(boris), { timeout: 10_000 }).toBe(1);
  expect(await sounds(boris)).toEqual([]);
});

check('whoever is asked whether they are still here says so, on a phone too', async ({ enter, service }) => {
  const sent: string[] = [];
  const prepare = (page: Page) =>
    page.on('websocket', (line) => line.on('framesent', ({ payload }) => sent.push(String(payload))));
  const anna = await enter('Anna', { isPhone: true, prepare });
  const participantId = await anna.evaluate(() => room!.rootStore.participantStore.id);
  await service.control('askForActivity', { participantId, time: 31_000 });
  const text = anna.getByText('The meeting will end in');
  // Of the 31 seconds, one or two may have passed before the text is read.
  await expect.poll(() => text.textContent()).toMatch(/in (30|29) seconds/);
  // Screen readers speak of it, but not of every second.
  expect(await anna.getByRole('alert').allTextContents()).toEqual(['Are you still here?']);
  await expect.poll(() => text.textContent(), { timeout: 4000 }).toMatch(/in 28 seconds/);
  await anna.getByTestId('in-room-toast-continue').click();
  await expect.poll(() => text.count()).toBe(0);
  // Else the service would end the call for her.
  await expect.poll(() => sent.filter((message) => message.includes('confirmActivity'))).toHaveLength(1);
});
