/*
 * Drives a RemoteControlStore through the event bus and its own methods, with the service, the
 * room and the subscriptions replaced by small fakes. `start` builds these for one participant;
 * steps sent to the service gather in `sent`, and `state()` joins status, role and open channels
 * into one string. Events are posted with `tell`, which lets the handlers settle, or straight on
 * the bus where two steps have to overlap. Answers that are promises stay open until a test
 * resolves them, which puts the service's reply after later events.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { type BusTopic, eventBus } from '../Bus/eventBus.ts';
import type { MyPeer } from '../Peers/MyPeer.ts';
import { logger } from '../Telemetry/logger.ts';
import { RemoteControlStore } from './RemoteControlStore.ts';
import type { RoomRequestParams } from './RoomRequestStore.ts';

const disposers: (() => void)[] = [];
afterEach(() => {
  // The bus is shared by all tests, so a store that stayed registered would also react to the
  // events of the next one.
  for (const dispose of disposers.splice(0)) dispose();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Handlers go on after several awaits. A timer fires only once the promise callbacks that are
 * ready have run, so the caller sees the settled state.
 */
const tell = async (event: BusTopic, payload: object = {}) => {
  eventBus.post(event, payload as never);
  await new Promise((resolve) => setTimeout(resolve));
};

const removeSubscription = () => {
  throw new Error('The connection is gone');
};

/** The store of one participant, the steps that it sent, and the channels that it opened. */
function start({ me = 'anna', sharing = null as string | null, answers = {} as Record<string, object> } = {}) {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(logger, level).mockReturnValue(undefined);
  const sent: string[] = [];
  // Writes a step as its name and the ids it carries, leaving out absent ones: `finish` has only a
  // participantId and becomes 'finish anna'. Without a prepared answer the result is an empty
  // object, which counts as success for lack of an `error`.
  const step = (name: string) => (request: Record<string, string>) => {
    const { controllerId, controlledId, participantId, reason } = request;
    sent.push([name, controllerId, controlledId, participantId, reason].filter(Boolean).join(' '));
    return Promise.resolve(answers[name] ?? {});
  };
  const api = { request: step('request'), accept: step('accept'), reject: step('reject'), finish: step('finish') };

  const data = { remoteControlRole: 'none' };
  const myPeer = {
    peerId: me,
    appDataStore: { latest: data },
    get isRemoteController() {
      return data.remoteControlRole === 'controller';
    },
    // While the line is lost the role is dropped without an error, so the store has to publish it
    // again later.
    async setRemoteControlRole(role: string) {
      if (!line.isLost) data.remoteControlRole = role;
    },
  } as unknown as MyPeer;
  // Observable, because the store's reactions follow these values through the room's getters; a
  // plain object would never set them off.
  const line = observable({ isLost: false, isJoined: true });
  const channels: string[] = [];
  /** What the last channel tells when it is refused after a lost line. */
  let refuse = () => {};
  const createSubscription = ({ channel }: { channel: string }) => {
    channels.push(channel);
    return {
      on: (event: string, listener: () => void) => void (event === 'unsubscribed' && (refuse = listener)),
      removeAllListeners() {},
      // Takes the name out again, so that `channels` lists what is open now and not what was ever
      // opened.
      unsubscribe: () => channels.splice(channels.indexOf(channel), 1),
    };
  };
  // Anna shares her screen at the start whoever `me` is. A store of boris therefore has no video
  // track of its own.
  const screens = observable(['anna']);
  const params = {
    room: {
      id: 'room',
      spaceId: 'space',
      get myPeer() {
        return line.isJoined ? myPeer : null;
      },
      get isConnectionLost() {
        return line.isLost;
      },
      roomScreenVideoTracks: screens,
      get isScreenSharingOpenByMe() {
        return screens.includes(me);
      },
      roomEventBroker: { centrifuge: { getSubscription: () => null, createSubscription, removeSubscription } },
    },
    participant: {
      screenTrackSharing: {
        desktopScreenSharingKind: sharing,
        get videoTrack() {
          return screens.includes(me) ? {} : undefined;
        },
      },
    },
  } as unknown as RoomRequestParams;
  const store = new RemoteControlStore(params, api as never);
  disposers.push(() => store.dispose());
  // Gives, for example, 'active controlled p2p', or 'ready none' when no channel is open.
  const state = () => [store.status, data.remoteControlRole, ...channels].join(' ');
  // One action for all changes: reactions run after the last of them and never see a half-changed
  // line.
  const setLine = (changes: Partial<typeof line>) => runInAction(() => Object.assign(line, changes));
  // `refuse` is wrapped so that the listener is looked up at the call. A test may take it before
  // any channel exists, when the variable still holds the empty function.
  return { store, sent, state, screens, setLine, refuse: () => refuse() };
}

/**
 * Boris controls anna in these payloads, so `me` decides the side: the store of anna is
 * controlled, that of boris controls.
 */
const between = { controllerId: 'boris', controlledId: 'anna' };
const accepted = { ...between, p2pChannel: 'p2p' };

test('of two who ask, the second is refused while the first waits for the answer', async () => {
  const { store, sent, state } = start();
  await tell('remoteControlRequested', between);
  await tell('remoteControlRequested', { ...between, controllerId: 'vera' });
  expect(sent).toEqual(['reject vera anna already_have_control_request']);
  expect(store.waitingForRemoteControl).toEqual([{ controllerId: 'boris' }]);

  await store.acceptControl();
  // Consent alone opens no channel; its name comes only with the accepted event.
  expect(state()).toBe('active controlled');
  await tell('remoteControlAccepted', accepted);
  expect(state()).toBe('active controlled p2p');

  await tell('remoteControlRequested', { ...between, controllerId: 'vera' });
  expect([state(), sent.at(-1)]).toEqual(['active controlled p2p', 'reject vera anna already_have_control_request']);

  // Vera is neither of the two parties, so her leaving ends nothing.
  await tell('peerLeft', { peerId: 'vera' });
  expect(store.status).toBe('active');
  await tell('peerLeft', { peerId: 'boris' });
  expect(state()).toBe('ready none');
});

test('whoever waits for the answer hears that another was given control', async () => {
  const { store, sent, state } = start();
  await tell('remoteControlRequested', between);
  await store.giveControl('vera', 'anna');
  expect([state(), ...sent]).toEqual([
    'active controlled',
    'reject boris anna already_have_control_request',
    'accept vera anna',
  ]);
});

test('who was refused can ask anew, and another be given control, before the service has answered', async () => {
  let answer = (_answer: object) => {};
  const answered = new Promise<object>((resolve) => (answer = resolve));
  const { store, state } = start({ answers: { reject: answered } });
  await tell('remoteControlRequested', between);
  // Left open on purpose: `rejectControl` resets before it calls the service, so the store is free
  // for the next request already.
  const refusal = store.rejectControl('boris', 'anna', 'user_reject');
  await tell('remoteControlRequested', between);
  expect(state()).toBe('confirmation none');
  await store.giveControl('vera', 'anna');
  await tell('remoteControlAccepted', { ...accepted, controllerId: 'vera' });
  // Must change nothing, as vera has control by now. A reset after the answer would take it from
  // her.
  answer({});
  await refusal;
  expect(state()).toBe('active controlled p2p');
});

test('nobody gets a channel to this computer whom this participant did not let in', async () => {
  const { store, state } = start();
  // Stopped because no parties are set, and an unasked grant sets them only on the controller's
  // side.
  await tell('remoteControlAccepted', accepted);
  expect([state(), store.remoteControlSession]).toEqual(['ready none', null]);
  await tell('remoteControlRequested', between);
  // Now the parties match, and what stops it is that `grantedTo` is still empty: anna was asked
  // but has not said yes.
  await tell('remoteControlAccepted', accepted);
  expect([state(), store.remoteControlSession]).toEqual(['confirmation none', null]);
});

test.each([
  ['a single window', ['anna'], 'window'],
  ['a screen that is shared no more', [], null],
])('%s can not be controlled', async (_, sharers, sharing) => {
  const { sent, state, screens } = start({ sharing });
  // With an empty list the withdrawal reaction runs too, but as nobody is agreed on yet it sends
  // no step.
  runInAction(() => screens.replace(sharers));
  await tell('remoteControlRequested', between);
  expect([state(), ...sent]).toEqual(['ready none', 'reject boris anna cant_control_window_sharing']);
});

test('control that comes unasked begins when it is taken, and goes with any end', async () => {
  const { store, state, refuse } = start({ me: 'boris' });
  for (const end of [() => tell('remoteControlFinish'), refuse]) {
    // A second time nobody has asked either.
    for (let count = 0; count < 2; count++) {
      await tell('remoteControlAccepted', accepted);
      expect([state(), store.isControlOffered]).toEqual(['active controller', true]);
    }
    // Opens the channel whose name was kept from the accepted event; no further event is needed.
    store.takeGivenControl();
    expect([state(), store.isControlOffered]).toEqual(['active controller p2p', false]);
    await end();
    expect(state()).toBe('ready none');
  }

  await store.requestControl('boris', 'anna', 'control');
  // Each of these two events differs from the open request in one party, so both are ignored and
  // the request goes on waiting.
  await tell('remoteControlRejected', { ...between, controllerId: 'vera', reason: 'user_reject' });
  await tell('remoteControlAccepted', { ...accepted, controlledId: 'vera' });
  expect(state()).toBe('requested none');
  await tell('remoteControlRejected', { ...between, reason: 'user_reject' });
  expect([state(), store.error?.text]).toEqual(['ready none', 'remoteControl.userReject']);
});

test('a request that is taken back while the other accepts it begins nothing', async () => {
  let finish = (_answer: object) => {};
  const finished = new Promise<object>((resolve) => (finish = resolve));
  const { store, sent, state } = start({ me: 'boris', answers: { finish: finished } });
  await store.requestControl('boris', 'anna', 'control');
  // The wish for control is dropped before the service is called. An acceptance that overtakes the
  // answer thus counts as an offer and opens no channel.
  const cancelling = store.abortControlRequest();
  await tell('remoteControlAccepted', accepted);
  expect([state(), store.isControlOffered]).toEqual(['active controller', true]);
  finish({});
  await cancelling;
  expect([state(), ...sent]).toEqual(['aborted none', 'request boris anna', 'finish anna']);

  // Given or granted too late: nobody here waits for it.
  await tell('remoteControlAccepted', accepted);
  expect([state(), store.isControlOffered]).toEqual(['active controller', true]);
});

test('who waits for an answer is not asked meanwhile', async () => {
  const { store, sent, state } = start({ me: 'boris' });
  await store.requestControl('boris', 'anna', 'control');
  await tell('remoteControlRequested', { controllerId: 'vera', controlledId: 'boris' });
  // The status is looked at before the sharing, so the reason is the open request and not that
  // boris shares no screen.
  expect(sent.at(-1)).toBe('reject vera boris already_have_control_request');
  await tell('remoteControlAccepted', accepted);
  expect(state()).toBe('active controller p2p');
});

test.each([
  ['the last screen: the controller tells the service', true, [], 'active controlled', 'accept boris anna'],
  ['another screen stays', true, ['vera'], 'ready none', 'finish anna'],
  ['the request still waits', false, [], 'ready none', 'finish anna'],
])('no channel outlasts the sharing, %s', async (_, isGranted, others, left, lastStep) => {
  const { store, sent, state, screens } = start();
  await tell('remoteControlRequested', between);
  if (isGranted) await store.acceptControl();
  await tell('remoteControlAccepted', accepted);
  runInAction(() => screens.replace(others));
  // The reaction does not wait for `finishControl`, so the end shows only some promise steps
  // later.
  await vi.waitFor(() => expect([state(), sent.at(-1)]).toEqual([left, lastStep]));
});

test('a failed grant takes the control back and shows an error', async () => {
  const { store, sent, state } = start({ answers: { accept: { error: 'no' } } });
  await store.giveControl('boris', 'anna');
  // The finish goes out although the grant failed, because `grantControl` takes an error back
  // through `finishControl`.
  expect([state(), ...sent]).toEqual(['ready none', 'accept boris anna', 'finish anna']);
});

test('who could not ask for control may ask again', async () => {
  const { store, state } = start({ me: 'boris', answers: { request: { error: 'no' } } });
  await store.requestControl('boris', 'anna', 'control');
  expect(state()).toBe('ready none');
});

test('whoever lost control has it back only with another consent', async () => {
  const { store, state } = start();
  await store.giveControl('boris', 'anna');
  // The role is still on its way when it ends and the same one asks anew.
  eventBus.post('remoteControlAccepted', accepted);
  // The accepted handler still waits for the role here. When it goes on, the parties are the same
  // again through the new request, and only the cleared `grantedTo` keeps it from setting the
  // status to active.
  eventBus.post('remoteControlFinish', {});
  await tell('remoteControlRequested', between);
  expect(state()).toBe('confirmation none');

  await store.acceptControl();
  await tell('remoteControlAccepted', accepted);
  expect(state()).toBe('active controlled p2p');
  const ending = store.finishControl('anna');
  // `finishControl` withdraws the consent before it calls the service, so this acceptance comes
  // too late even with the end unanswered.
  await tell('remoteControlAccepted', accepted);
  expect(store.remoteControlSession).toBeNull();
  await ending;
});

test('the late answer to an end takes nothing from whoever was given control since', async () => {
  const { store, state } = start();
  await store.giveControl('boris', 'anna');
  const ending = store.finishControl('anna');
  // This reset raises the count that `finishControl` remembered. Its answer then finds another
  // number and leaves vera's control alone.
  eventBus.post('remoteControlFinish', {});
  const grant = store.giveControl('vera', 'anna');
  await Promise.all([ending, grant]);
  expect([state(), store.controllerId]).toEqual(['active controlled', 'vera']);
});

test('who ends control at the same moment as the other hears of no failure', async () => {
  const { store, state } = start({ answers: { finish: { error: 'not found' } } });
  await store.giveControl('boris', 'anna');
  const ending = store.finishControl('anna');
  // The end was reached by the event, so the error in the later answer is dropped along with the
  // rest of `finishControl`.
  eventBus.post('remoteControlFinish', {});
  await ending;
  expect([state(), store.error]).toEqual(['ready none', null]);
});

test('a grant that ends before the service has answered does not begin, and the other is told', async () => {
  const { store, sent, state } = start();
  await tell('remoteControlRequested', between);
  const grant = store.acceptControl();
  // Clears the parties while the accept is under way. Its success then meets no agreement, and the
  // store sends a finish so that boris does not believe he has control.
  await store.handleRemoteControlFinish();
  await grant;
  expect([state(), ...sent]).toEqual(['ready none', 'accept boris anna', 'finish anna']);
});

test.each([
  ['anna', 'controlled'],
  ['boris', 'controller'],
])('what %s could not tell the others while the line was lost, they hear when it is back', async (me, role) => {
  const { store, state, setLine } = start({ me });
  setLine({ isLost: true });
  if (me === 'anna') await store.giveControl('boris', 'anna');
  else await store.requestControl('boris', 'anna', 'control');
  await tell('remoteControlAccepted', accepted);
  // The session opens all the same, but the role was dropped by the lost line.
  expect(state()).toBe('active none p2p');
  setLine({ isLost: false });
  expect(state()).toBe(`active ${role} p2p`);

  setLine({ isLost: true });
  await tell('remoteControlFinish');
  // The store is back at ready, yet the others still see the old role until the line returns.
  expect(state()).toBe(`ready ${role}`);
  setLine({ isLost: false });
  expect(state()).toBe('ready none');
});

test('who joins the call anew takes no agreement along', async () => {
  const { store, state, setLine } = start();
  setLine({ isLost: true });
  await store.giveControl('boris', 'anna');
  await tell('remoteControlAccepted', accepted);
  // Without a peer the store forgets everything. Otherwise the return of the line would publish
  // anna as controlled, from an agreement made before she left.
  setLine({ isJoined: false });
  setLine({ isJoined: true, isLost: false });
  expect(state()).toBe('ready none');
});
