/*
 * Breaks calls on purpose and checks how the pages recover: sockets that are refused or fall
 * silent, blocked media, refused joins, expiring tokens, a restarted service. Faults on the side
 * of the page are set up by a `prepare` function given to `enter`, because routes and init scripts
 * must be in place before the page opens its connections. Faults on the side of the service come
 * from `control` and `answer`, or from replacing a method of `service.hosted`. Recovery takes its
 * own time, so results are mostly polled, and exact counts are compared once a poll has shown that
 * the page got that far.
 */
import type { Page, Route } from 'playwright-core';
import { inject } from 'vitest';
import { startService } from '../../service/main.ts';
import { drawScreen } from '../call/sharedScreen.ts';
import { check, expect, framesOf, idOf, isInCall, leave, namesOn, said } from '../support/visitor.ts';

/**
 * A routed socket reaches the server only through `connectToServer`, so closing it here means that
 * the service never hears of it.
 */
const blockWebSocket = (page: Page) => page.routeWebSocket(/connection\/websocket/, (socket) => socket.close());

/** A changed network closes nothing: the socket of the call falls silent, and only the next one gets through. */
function fallSilent() {
  // Does nothing until the page opens a socket. Each new socket puts its own function here, so the
  // latest one is silenced.
  let silence = () => {};
  return {
    // Looks the variable up when called. Handing out `silence` itself would give the tests the
    // empty function, as they take it before any socket exists.
    silence: () => silence(),
    prepare: (page: Page) =>
      page.routeWebSocket(/v1\/channel/, (socket) => {
        const service = socket.connectToServer();
        // Belongs to this socket alone, so the next one the page opens starts out working.
        let isSilent = false;
        silence = () => (isSilent = true);
        socket.onMessage((message) => isSilent || service.send(message));
        service.onMessage((message) => isSilent || socket.send(message));
        // On a silent line the service isn't told of the close either and keeps its end open, as
        // it would after a change of network.
        socket.onClose((code, reason) => isSilent || void service.close({ code, reason }));
      }),
  };
}

/** Runs in the page: it learns no address at which others could be reached, until `isBlocked` is taken back. */
function blockMedia() {
  const Native = RTCPeerConnection;
  globalThis.isBlocked = true;
  globalThis.RTCPeerConnection = class extends Native {
    /**
     * A candidate that comes while blocked is dropped, not kept for later, so lifting the block
     * alone doesn't bring it back.
     */
    override async addIceCandidate(candidate?: RTCIceCandidateInit | null) {
      if (!globalThis.isBlocked) await super.addIceCandidate(candidate);
    }
    /**
     * Candidates can also stand in the description itself. Each line that starts with
     * `a=candidate` is cut out with its line break, and the rest stays as it was.
     */
    override setRemoteDescription({ type, sdp = '' }: RTCSessionDescriptionInit) {
      return super.setRemoteDescription({
        type,
        sdp: globalThis.isBlocked ? sdp.replace(/a=candidate.*\r\n/g, '') : sdp,
      });
    }
  };
}

declare global {
  // Has to be `var`: a `let` or `const` would not be typed as a property of `globalThis`.
  var isBlocked: boolean | undefined;
}

/** Whether pictures of somebody keep coming. */
async function sees(page: Page, name: string) {
  // Compares two counts 300 ms apart: 40 and then 49 means that pictures come, 40 and again 40
  // that the last one is frozen.
  const before = await framesOf(page, name);
  await page.waitForTimeout(300);
  return (await framesOf(page, name)) > before;
}

check(
  'a broken connection is made once more through a relay, then a firewall is blamed',
  async ({ enter, service }) => {
    const [anna, boris] = [await enter('Anna', { hasDevices: true }), await enter('Boris', { hasDevices: true })];
    const expectEverybodySeen = async () => {
      for (const [page, other] of [
        [anna, 'Boris'],
        [boris, 'Anna'],
      ] as const) {
        await expect.poll(() => sees(page, other)).toBe(true);
        expect(await namesOn(page)).toEqual(['Anna', 'Boris']);
      }
    };
    const joins = async () => (await service.requests('POST /v1/calls/join-credentials')).length;
    // Asks for Anna's id at each break, so that the second one hits her as she is after joining
    // once more.
    const breakConnection = async () =>
      service.control('timeOutTransport', { participantId: await idOf(anna), reason: 'dtls' });

    await expectEverybodySeen();
    await breakConnection();
    // Two requests from entering and one from joining again make three.
    await expect.poll(joins, { timeout: 5000 }).toBe(3);
    await expect.poll(() => isInCall(anna)).toBe(true);
    await expectEverybodySeen();

    await breakConnection();
    const isBlamed = () => anna.evaluate(() => room!.rootStore.uiStore.isFireWallBlocksConnectionWarningOpen);
    await expect.poll(isBlamed).toBe(true);
    // Still three: the second break led to the warning without another join.
    expect(await joins()).toBe(3);
  },
);

check('a line that falls silent is noticed, and the call obeys again', async ({ enter }) => {
  const { prepare, silence } = fallSilent();
  const [anna, boris] = [await enter('Anna', { hasDevices: true, prepare }), await enter('Boris')];
  const isHeard = () =>
    boris.evaluate(() =>
      room!.participantPeers.some(({ name, hasActiveMicTrack }) => name === 'Anna' && hasActiveMicTrack),
    );
  await expect.poll(isHeard).toBe(true);

  // The line falls silent before the click, so the news of the muted microphone is lost on the old
  // socket. Boris can learn of it only once Anna's page has noticed and opened another, hence the
  // long timeout below.
  silence();
  await anna.getByTestId('Microphone').click();
  await expect.poll(isHeard, { timeout: 30_000 }).toBe(false);
  await anna.getByTestId('Microphone').click();
  await expect.poll(isHeard).toBe(true);
  await expect.poll(() => sees(boris, 'Anna')).toBe(true);
  // The call recovered with a new socket alone, without joining anew.
  expect(said(anna, 'participant rejoin')).toBe(0);
});

check('a screen is no longer shown as soon as its owner says so, on a silent line too', async ({ enter }) => {
  const { prepare, silence } = fallSilent();
  const olga = await enter('Olga', {
    isOwner: true,
    prepare: async (page) => {
      await page.addInitScript(drawScreen);
      await prepare(page);
    },
  });
  const boris = await enter('Boris');
  const openMenu = () => olga.locator('#demo-button-icon-button').click();
  const item = olga.locator('#screen-screensharing');
  await openMenu();
  await item.click();
  await expect.poll(() => sees(boris, 'Olga')).toBe(true);

  // From here on nothing sent over this socket arrives, yet both the owner's slot and the pictures
  // at Boris's end have to stop within two seconds.
  silence();
  await openMenu();
  await item.click();
  await olga.locator('[data-is-demo-slot]').waitFor({ state: 'detached', timeout: 2000 });
  await expect.poll(() => sees(boris, 'Olga'), { timeout: 2000 }).toBe(false);
  // The menu must have returned to its first state as well, so that sharing can begin again.
  await openMenu();
  expect(await item.textContent()).toBe('Start share');
});

check('who leaves on a silent line is out within a second', async ({ enter }) => {
  const { prepare, silence } = fallSilent();
  const anna = await enter('Anna', { prepare });
  silence();
  await leave(anna);
  // Leaves half a second of slack over the second in the title.
  await anna.waitForURL('**/end-call/**', { timeout: 1500 });
});

check('everybody is seen and heard again after the service was started anew', async ({ enter, service }) => {
  const [anna, boris] = [await enter('Anna', { hasDevices: true }), await enter('Boris', { hasDevices: true })];
  const expectEverybodyThere = async () => {
    for (const [page, other] of [
      [anna, 'Boris'],
      [boris, 'Anna'],
    ] as const) {
      await expect.poll(() => sees(page, other), { timeout: 30_000 }).toBe(true);
      await expect.poll(() => page.evaluate(() => room!.roomAudioTracks.length)).toBe(1);
      expect(await namesOn(page)).toEqual(['Anna', 'Boris']);
    }
  };
  await expectEverybodyThere();
  await service.close();
  // Both services need the same port, and the pages should have lost the first before the second
  // starts. Otherwise the outage might pass unnoticed.
  await anna.getByText('Connection lost').waitFor();
  await anna.waitForTimeout(3000);
  // Takes over the port of the closed service, because the open pages go on asking at that
  // address.
  const next = await startService({
    port: Number(new URL(service.origin).port),
    clientDirectory: inject('clientDirectory'),
    isSteered: true,
  });
  // It has no time for anybody yet: more often than the pages begin anew.
  const path = '/v1/calls/join-credentials';
  for (const status of [503, 429]) await service.answer({ path, status, times: 6 });
  try {
    await expectEverybodyThere();
    const { id } = next.hosted.roomByAlias('demo')!;
    // Counted on the service itself: each of the two is there once, with no second entry left from
    // their repeated attempts.
    expect(next.hosted.calls.participantsIn(id)).toHaveLength(2);
  } finally {
    // The test started this service itself, so it also stops it when a check above fails.
    await next.close();
  }
});

check('a network that lets no media through is blamed for as long as it does not', async ({ enter }) => {
  const prepare = (page: Page) => page.addInitScript(blockMedia);
  const [anna, boris] = [await enter('Anna', { hasDevices: true, prepare }), await enter('Boris', { prepare })];
  const notice = boris.getByText('Network connection is blocked');
  await notice.waitFor();
  // Both pages were blocked from the start, and each has its own flag, so both have to be
  // released.
  for (const page of [anna, boris]) await page.evaluate(() => (globalThis.isBlocked = false));
  await expect.poll(() => sees(boris, 'Anna'), { timeout: 40_000 }).toBe(true);
  // Checked only after pictures arrive: the notice has to go by itself once media gets through.
  await expect.poll(() => notice.count()).toBe(0);
});

check('after five refused attempts no more follow', async ({ enter, service }) => {
  const anna = await enter('Anna');
  const participantId = await idOf(anna);
  // Far more refusals than there are attempts, so it is the page that gives up and not the
  // refusals that run out.
  await service.control('refuseMedia', { what: 'join', count: 100 });
  await service.control('requireRejoin', { participantId });
  // The final message comes first, since counting the failures any earlier could find fewer than
  // five.
  await expect.poll(() => said(anna, 'Rejoin failed after max retries'), { timeout: 20_000 }).toBe(1);
  expect(said(anna, 'RoomCall: participant rejoin failed')).toBe(5);
});

check('on the page of a room the camera is on again after refused attempts', async ({ enter, service }) => {
  const [anna, boris] = [await enter('Anna'), await enter('Boris')];
  await anna.getByTestId('Camera').click();
  await expect.poll(() => sees(boris, 'Anna')).toBe(true);

  const participantId = await idOf(anna);
  // One refusal: the first attempt fails and the next gets through, after which the camera must be
  // on without another click.
  await service.control('refuseMedia', { what: 'join', count: 1 });
  await service.control('requireRejoin', { participantId });
  await expect.poll(() => said(anna, 'RoomCall: participant rejoin failed')).toBe(1);
  await expect.poll(() => sees(boris, 'Anna')).toBe(true);

  // The form comes only when nobody tries any more.
  await service.control('refuseMedia', { what: 'join', count: 100 });
  await service.control('requireRejoin', { participantId });
  await anna.getByTestId('join').waitFor();
  // `said` still counts the failure from the first part: 1 + 5 = 6.
  expect(said(anna, 'RoomCall: participant rejoin failed')).toBe(6);
});

check('a call goes on when its room can not be fetched again', async ({ enter, service }) => {
  const [anna] = [await enter('Anna'), await enter('Boris')];
  await service.control('reset');
  await service.answer({ path: '/v1/spaces/room-join-data/:alias', status: 403 });
  await service.control('requireRejoin', { participantId: await idOf(anna) });
  const refetches = async () => (await service.requests('GET /v1/spaces/room-join-data')).length;
  // Waits until the refused fetch has happened, so that the checks below judge the call after it
  // and not before.
  await expect.poll(refetches, { timeout: 10_000 }).toBe(1);
  await expect.poll(() => namesOn(anna), { timeout: 5000 }).toEqual(['Anna', 'Boris']);
  expect(await isInCall(anna)).toBe(true);
});

check('no error page covers a call whose room is refused while it is joined once more', async ({ enter, service }) => {
  const anna = await enter('Anna');
  const participantId = await idOf(anna);
  // Catches a single request and leaves it unanswered until the test fulfils it; later ones go
  // through to the service. The route has to stand before the rejoin that causes the request.
  const refetch = new Promise<Route>((resolve) => void anna.route('**/room-join-data/*', resolve, { times: 1 }));
  await service.control('requireRejoin', { participantId });
  const heldBack = await refetch;

  await service.control('requireRejoin', { participantId });
  // The refusal must arrive while Anna is out of the call, so it is held back until the second
  // rejoin has begun.
  await expect.poll(() => isInCall(anna)).toBe(false);
  await heldBack.fulfill({ status: 403 });
  await expect.poll(() => isInCall(anna)).toBe(true);
  await expect.poll(() => namesOn(anna)).toEqual(['Anna']);
});

check.for(['a WebSocket', 'server-sent events'])(
  'a short-lived token is replaced again and again over %s',
  async (transport, { enter, service }) => {
    const { realtime } = service.hosted;
    const grant = realtime.connectionToken.bind(realtime);
    // Replaced before Anna enters, so that even her first token lasts only four seconds. `bind`
    // keeps the original working on its own object, and everything else that was wanted is passed
    // on as it came.
    realtime.connectionToken = (wanted) => grant({ ...wanted, lifetimeSeconds: 4 });
    const anna = await enter('Anna', { prepare: transport === 'a WebSocket' ? undefined : blockWebSocket });
    const { id } = service.hosted.roomByAlias('demo')!;
    // The connections as they are before any waiting, to be compared at the end.
    const connections = Object.keys(realtime.presence(`room:${id}`));

    const refreshes = async () =>
      (await service.requests('POST /v1/spaces')).filter(({ path }) => path.endsWith('centrifuge-token')).length;
    // At least three refreshes, so a new token that is itself about to expire gets replaced too.
    await expect.poll(refreshes, { timeout: 25_000 }).toBeGreaterThan(2);
    service.hosted.postToRoom(id, 'roomUpdated', { room: { name: 'Renamed' } });
    await expect.poll(() => anna.title()).toBe('Renamed');
    expect(said(anna, 'refresh token error')).toBe(0);
    // The same connections as at first: the tokens were replaced without connecting anew.
    expect(Object.keys(realtime.presence(`room:${id}`))).toEqual(connections);
  },
);

check('without a WebSocket the events of the room come as server-sent events', async ({ enter, service }) => {
  const anna = await enter('Anna', { room: 'demo?noChat', prepare: blockWebSocket });
  const { id } = service.hosted.roomByAlias('demo')!;
  service.hosted.postToRoom(id, 'roomUpdated', { room: { name: 'Renamed' } });
  await expect.poll(() => anna.title()).toBe('Renamed');
  // A single request: the stream was opened once and stayed open for the event.
  expect((await service.requests('GET /connection/sse')).length).toBe(1);

  await anna.close();
  const present = () => Object.keys(service.hosted.realtime.presence(`room:${id}`)).length;
  // Closing the page must also end its presence in the room, not just the stream.
  await expect.poll(present, { timeout: 3000 }).toBe(0);
});

check('the state of the call is loaded when the service does not send it', async ({ enter, service }) => {
  // Drops whatever the service would send to a single participant. It has to happen before Anna
  // enters, or the state could still arrive that way.
  service.hosted.postToParticipant = () => {};
  const anna = await enter('Anna');
  const isSynced = () => anna.evaluate(() => room!.roomStateSync.isSynced);
  // Not yet synced right after entering, which shows that the later change comes from loading and
  // not from an event.
  expect(await isSynced()).toBe(false);
  await expect.poll(isSynced, { timeout: 8000 }).toBe(true);
  // Once for the call, and once for the announcements, which never wait for the event.
  expect(
    (await service.requests('GET /v1/spaces')).filter(({ path }) => path.endsWith('active-call-data')),
  ).toHaveLength(2);
  expect(await anna.evaluate(() => Boolean(room!.calls.callId))).toBe(true);
});

check('a moderator switches a microphone off, and its owner learns why', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna', { hasDevices: true });
  const annasId = await idOf(anna);
  const hears = () => olga.evaluate(() => room!.roomAudioTracks.length);
  await expect.poll(hears, { timeout: 10_000 }).toBe(1);
  // Holds on to the track object itself, so that its state can still be read after the store has
  // let go of it.
  const capture = await anna.evaluateHandle(() => room!.rootStore.participantStore.microphoneTrack!.mediaStreamTrack);

  await olga.evaluate((id) => room!.devicesController.turnOffPeersMicrophone([id]), annasId);
  await expect.poll(hears).toBe(0);
  // `ended` means that the capture was stopped for good, not merely muted.
  await expect.poll(() => capture.evaluate(({ readyState }) => readyState)).toBe('ended');
  await anna.getByText('Administrator has turned off your microphone').waitFor();

  // Anna is no moderator, so the same call from her page ends in an error, even for her own
  // microphone.
  await anna.evaluate((id) => room!.devicesController.turnOffPeersMicrophone([id]), annasId);
  expect(await anna.evaluate(() => room!.devicesController.error)).toBe('errors.turnOffDevicesError');
});
