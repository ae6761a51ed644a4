import { expect, test, vi } from 'vitest';
import { Comeback } from './Comeback.ts';

const raised = { isHandRaised: true, handRaisedAt: 5 };

/** Somebody on the stage shows a file and has raised a hand when they are lost, and is back. */
async function comeBack({ people = 2, callId = 'first', isShowable = true, ...changes }: Changes) {
  const file = { isInterrupted: true, resume: vi.fn(async () => isShowable), disable: vi.fn() };
  const deviceStore = { joinWithDevicesOff: vi.fn(), setShouldEnableCameraAfterJoin: vi.fn() };
  const participant = {
    isWebinarHost: true,
    client: { peers: Array.from({ length: people }) },
    deviceStore,
    screenTrackSharing: { isInterrupted: false },
    pdfTrackSharing: file,
  };
  const setCommonToast = vi.fn();
  const room = {
    isWebinar: true,
    isHandRaisingAllowed: true,
    usersPeerOnScreenInWebinarReachedLimit: false,
    roomStateSync: { isSynced: true },
    calls: { callId: 'first' },
    catchUpWithSettings() {},
    rootStore: { uiStore: { setCommonToast } },
  };
  const moderation = { setIsPeerOutOfScreen: vi.fn() };
  const peers = { myPeer: { appData: { isOutOfScreen: false, ...raised } } };
  const comeback = new Comeback({ room, participant, moderation, peers } as never);
  await comeback.prepare();
  await vi.waitFor(() => expect(comeback).toHaveProperty('callId', 'first'));
  comeback.interrupt();

  Object.assign(room, { calls: { callId } }, changes);
  Object.assign(participant, changes);
  await comeback.prepare();
  const hand = comeback.raisedHand;
  await comeback.resume(async () => {});
  await vi.waitFor(() => expect(file.resume.mock.calls.length + file.disable.mock.calls.length).toBeGreaterThan(0));
  return {
    isHandUp: hand.handRaisedAt === 5,
    isOnStage: moderation.setIsPeerOutOfScreen.mock.calls.length === 1,
    isFileShown: file.disable.mock.calls.length === 0,
    areDevicesOff: deviceStore.joinWithDevicesOff.mock.calls.length === 1,
    notices: setCommonToast.mock.calls.map(([{ message }]) => message.replace('warnings.', '')),
  };
}

interface Changes {
  /** How many are in the call, and which one it is. */
  people?: number;
  callId?: string;
  isShowable?: boolean;
  isWebinarHost?: boolean;
  isHandRaisingAllowed?: boolean;
  usersPeerOnScreenInWebinarReachedLimit?: boolean;
}

const everything = { isHandUp: true, isOnStage: true, isFileShown: true, areDevicesOff: false, notices: [] };
const noFile = { isFileShown: false, notices: ['fileNoLongerShared'] };

test.each<[string, Changes, object]>([
  ['goes on with everything', {}, {}],
  [
    'finds the stage full',
    { usersPeerOnScreenInWebinarReachedLimit: true },
    { isOnStage: false, notices: ['stageIsFull'] },
  ],
  ['has lost the role', { isWebinarHost: false, isShowable: false }, { isOnStage: false, ...noFile }],
  ['finds hands forbidden', { isHandRaisingAllowed: false }, { isHandUp: false }],
  [
    'comes into the next meeting',
    { callId: 'next' },
    { isHandUp: false, isOnStage: false, areDevicesOff: true, ...noFile },
  ],
  ['is alone in the next meeting', { callId: 'next', people: 1 }, { isHandUp: false, areDevicesOff: true }],
])('who was lost and %s', async (_, change, expected) => {
  expect(await comeBack(change)).toEqual({ ...everything, ...expected });
});
