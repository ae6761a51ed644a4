/*
 * Plays losses of the line against a Comeback with fake stores and a faked clock, and checks what
 * is on again afterwards. createSpeaker joins the call named first, steps onto the stage and stays
 * for a minute. A test then loses the line, lets time go by and joins again, with a call id or
 * without one. The tables show the main rule: after a short absence things come back whatever the
 * id is, after a long one it matters whether the meeting is the same.
 */
import { action, observable } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Comeback } from './Comeback.ts';

// Absence relies on both setInterval and Date, so both have to be under the control of the test.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const SECOND = 1000;
const MINUTE = 60 * SECOND;
/**
 * Lets pending promises run as well, so pass(0) means going as far as possible without any time
 * going by.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
/** No timer runs while the computer sleeps. */
const sleep = (milliseconds: number) => vi.setSystemTime(Date.now() + milliseconds);

/** What somebody shows. The others see it again only if that is still allowed. */
function createShown(isAllowed: boolean) {
  const shown = { isInterrupted: false, isShown: true };
  return Object.assign(shown, {
    // A refusal leaves the thing interrupted and is told by the result, not by an exception.
    async resume() {
      shown.isInterrupted = !isAllowed;
      return isAllowed;
    },
    async disable() {
      Object.assign(shown, { isInterrupted: false, isShown: false });
    },
  });
}

/** Somebody on the stage of a webinar with everything on, who shows a file. */
async function createSpeaker(changes: Changes = {}) {
  const { isHost = true, isRecorder = false, isStageFull = false, people = 2 } = changes;
  const calls = observable(
    {
      activeCall: null as { id: string } | null,
      // Undefined until tell is called, as for somebody who has joined but has not heard which
      // call it is.
      get callId(): string | undefined {
        return this.activeCall?.id;
      },
    },
    {},
    { deep: false },
  );
  const tell = action((id: string) => void (calls.activeCall = { id }));

  const deviceStore = observable({
    shouldEnableCameraAfterJoin: true,
    shouldEnableMicrophoneAfterJoin: true,
    setShouldEnableCameraAfterJoin(isOn: boolean) {
      this.shouldEnableCameraAfterJoin = isOn;
    },
    setShouldEnableMicrophoneAfterJoin(isOn: boolean) {
      this.shouldEnableMicrophoneAfterJoin = isOn;
    },
    joinWithDevicesOff() {
      this.shouldEnableCameraAfterJoin = false;
      this.shouldEnableMicrophoneAfterJoin = false;
    },
  });
  const devices = { camera: true, microphone: true };
  // Copies the wishes of the device store at the moment of the call. A wish that changes later
  // does not reach the devices.
  const startDevices = vi.fn(async () => {
    devices.camera = deviceStore.shouldEnableCameraAfterJoin;
    devices.microphone = deviceStore.shouldEnableMicrophoneAfterJoin;
  });
  const file = createShown(isHost);
  const screen = { isDisabled: true };
  const myPeer = { appData: { isOutOfScreen: false } };
  const notices: string[] = [];
  // The notices lose their first nine characters, the length of 'warnings.', so
  // 'warnings.stageIsFull' is compared as 'stageIsFull'.
  const room = {
    isWebinar: true,
    isConnectionLost: false,
    usersPeerOnScreenInWebinarReachedLimit: false,
    calls,
    rootStore: {
      uiStore: { setCommonToast: ({ message }: { message: string }) => void notices.push(message.slice(9)) },
    },
  };
  const participant = {
    isWebinarHost: true,
    isRecorder,
    client: { peers: Array.from({ length: people }) },
    deviceStore,
    pdfTrackSharing: file,
    screenTrackSharing: screen,
  };
  const moderation = {
    async setIsPeerOutOfScreen(_: unknown, isOutOfScreen: boolean) {
      myPeer.appData.isOutOfScreen = isOutOfScreen;
      return true;
    },
  };
  const comeback = new Comeback({ room, participant, moderation, peers: { myPeer } } as never);

  /** Without a call the service does not tell of one yet. */
  const join = async (callId?: string, { closedFor = 0 } = {}) => {
    comeback.prepare();
    if (callId) tell(callId);
    sleep(closedFor);
    // In a webinar a join puts the person off the stage, so an s in the result after a rejoin
    // shows that they were brought back.
    myPeer.appData.isOutOfScreen = room.isWebinar;
    comeback.arrive();
    // Not awaited, since it may be waiting for a call id or for devices that never start.
    void comeback.resume(startDevices);
    await pass(0);
  };
  const lose = () => {
    // Comes before the fakes are changed, so that Comeback can still see what was on.
    comeback.interrupt();
    Object.assign(devices, { camera: false, microphone: false });
    file.isInterrupted = file.isShown;
    screen.isDisabled = true;
  };
  await join('first');
  myPeer.appData.isOutOfScreen = false;
  // Gives Absence notes that are older than its 30 uncertain seconds.
  await pass(MINUTE);
  // Set after the minute on the stage, so that the limit and the role differ only on the way back.
  room.usersPeerOnScreenInWebinarReachedLimit = isStageFull;
  participant.isWebinarHost = isHost;

  return {
    comeback,
    deviceStore,
    room,
    screen,
    startDevices,
    tell,
    join,
    lose,
    /** The first letters of what is on: stage, file, camera, microphone. */
    get isOn() {
      // The letters follow the order of the keys, so everything is 'sfcm'. The value is worked out
      // when it is read, so it must not be destructured before the scenario has run.
      const f = file.isShown && !file.isInterrupted;
      const all = { s: !myPeer.appData.isOutOfScreen, f, c: devices.camera, m: devices.microphone };
      return Object.entries(all).reduce((on, [letter, isThere]) => on + (isThere ? letter : ''), '');
    },
    notices,
  };
}

interface Changes {
  /** How many are in the call. */
  people?: number;
  /**
   * False takes the role away after the first minute, and also makes the file refuse to resume.
   */
  isHost?: boolean;
  isRecorder?: boolean;
  isStageFull?: boolean;
}
type Speaker = Awaited<ReturnType<typeof createSpeaker>>;

// A full stage costs the place and the camera, which leaves 'fm'; a lost role costs the place and
// the file, which leaves 'cm'.
test.each<[string, Changes, string, string[]]>([
  ['goes on with everything', {}, 'sfcm', []],
  ['finds the stage full', { isStageFull: true }, 'fm', ['stageIsFull']],
  ['has lost the role', { isHost: false }, 'cm', ['fileNoLongerShared']],
])('who was lost for a minute and %s', async (_, changes, isOn, notices) => {
  const speaker = await createSpeaker(changes);
  speaker.lose();
  // Absence dates the loss back to a note 30 seconds old, so this minute counts as 90 seconds,
  // still below the 120 that make it long.
  await pass(MINUTE);
  // The service was started anew: the same people have another call.
  await speaker.join('next');
  expect([speaker.isOn, speaker.notices]).toEqual([isOn, notices]);
});

// A screen does not come back by itself, so its owner is told, once, and not if they already share
// again.
test.each<[string, (speaker: Speaker) => Promise<unknown>, string[]]>([
  [
    'is told of its end once',
    async ({ join, lose }) => {
      await join('first');
      lose();
      await join('first');
    },
    ['screenNoLongerShared'],
  ],
  [
    'is lost once more before that',
    async ({ join, lose }) => {
      // Joined without a call id, so the notice is still owed when the line is lost again.
      await join();
      lose();
      await join('first');
    },
    ['screenNoLongerShared'],
  ],
  [
    'shares anew before that',
    async ({ join, screen, tell }) => {
      await join();
      screen.isDisabled = false;
      tell('first');
    },
    [],
  ],
])('who shared a screen, was lost for five minutes and %s', async (_, comeBack, notices) => {
  const speaker = await createSpeaker();
  speaker.screen.isDisabled = false;
  speaker.lose();
  await pass(5 * MINUTE);
  await comeBack(speaker);
  await pass(0);
  expect(speaker.notices).toEqual(notices);
});

/** Everything, and what is left in another meeting: alone, and among others. */
const [same, alone, others] = ['sfcm', 'sf', ''];

// Five minutes are a long absence, so the call id decides. In another meeting nothing comes back
// among others, while somebody alone gets the stage and the file, but neither camera nor
// microphone.
test.each<[string, (speaker: Speaker) => Promise<unknown>, string, Changes?]>([
  ['finds the same meeting', (speaker) => speaker.join('first'), same],
  ['finds another one', (speaker) => speaker.join('next'), others],
  ['is alone in another one', (speaker) => speaker.join('next'), alone, { people: 1 }],
  [
    'hears of the meeting after ten seconds',
    async ({ join, tell }) => {
      await join();
      await pass(10 * SECOND);
      tell('first');
    },
    same,
  ],
  [
    'hears of it too late',
    async ({ join, tell }) => {
      await join();
      // The id is the right one but comes too late. Ten seconds are still in time, so the limit
      // lies between the two.
      await pass(16 * SECOND);
      tell('first');
    },
    others,
  ],
  [
    'has no line for a moment before that',
    async ({ comeback, join, startDevices, tell }) => {
      await join();
      // A short loss of the line with a second resume must not use up the wait for the id.
      comeback.loseLine();
      void comeback.resume(startDevices);
      await pass(SECOND);
      tell('first');
    },
    same,
  ],
  [
    'has switched the camera on and off meanwhile',
    async ({ deviceStore, join, tell }) => {
      await join();
      // The person's last choice is off and outweighs what was on before the loss; the untouched
      // microphone comes back.
      deviceStore.setShouldEnableCameraAfterJoin(true);
      deviceStore.setShouldEnableCameraAfterJoin(false);
      tell('first');
    },
    'sfm',
  ],
  [
    'has switched the microphone on, in another meeting',
    async ({ deviceStore, join, tell }) => {
      await join();
      // A choice made by hand after the return holds in another meeting too, so 'm' remains.
      deviceStore.setShouldEnableMicrophoneAfterJoin(true);
      tell('next');
    },
    'm',
  ],
  [
    'is lost once more before that',
    async ({ join, lose, tell }) => {
      await join();
      // An id that arrives while the line is gone again must turn nothing on.
      lose();
      tell('first');
      await pass(SECOND);
    },
    '',
  ],
  [
    'is lost once more, and back in the same meeting',
    async ({ join, lose }) => {
      await join();
      // What was on before the first loss has to survive the second, although nothing was on by
      // then.
      lose();
      await join('first');
    },
    same,
  ],
  [
    'leaves before that',
    async ({ comeback, join, tell }) => {
      await join();
      comeback.stop();
      tell('first');
    },
    '',
  ],
  [
    'gets no further than the realtime connection the first time',
    async ({ comeback, join, tell }) => {
      // An attempt that stops before arrive. The id heard during it must not pass for the meeting
      // the person was in, or the next join would restore everything.
      comeback.prepare();
      tell('next');
      await join('next');
    },
    others,
  ],
])('who was lost for five minutes and %s', async (_, comeBack, isOn, changes) => {
  const speaker = await createSpeaker(changes);
  speaker.lose();
  await pass(5 * MINUTE);
  await comeBack(speaker);
  await pass(0);
  expect(speaker.isOn).toBe(isOn);
});

test('who was lost on the stage is known to come back to it until they stand there', async () => {
  const { comeback, join, lose, tell } = await createSpeaker();
  lose();
  await pass(5 * MINUTE);
  await join();
  // Without an id the return is still pending; it is over once they stand on the stage.
  expect(comeback.isReturningToStage).toBe(true);
  tell('first');
  await pass(0);
  expect(comeback.isReturningToStage).toBe(false);
});

test.each<[string, (speaker: Speaker) => Promise<unknown>]>([
  [
    'that was asleep notices it late, and hears of the next meeting first',
    async ({ comeback, join, lose, tell }) => {
      // Counted from the first join, the last note before the sleep is at 60 seconds and the
      // computer wakes at 360. At 374 the notes of 365 and 370 are too young to be certain, so the
      // loss is dated back to 60.
      sleep(5 * MINUTE);
      tell('next');
      await pass(14 * SECOND);
      comeback.loseLine();
      // Absence keeps its first date, so these seconds must not make the loss look recent.
      await pass(40 * SECOND);
      lose();
      await join('next');
    },
  ],
  [
    'falls asleep before it has heard of its meeting',
    async ({ comeback, join, lose, tell }) => {
      lose();
      await join();
      await pass(20 * SECOND);
      // The id that is heard after this sleep may belong to a later meeting, so it must not be
      // taken for theirs.
      sleep(5 * MINUTE);
      tell('next');
      await pass(14 * SECOND);
      comeback.loseLine();
      lose();
      await join('next');
    },
  ],
  [
    'is closed on the way back',
    async ({ join, lose }) => {
      lose();
      // The five minutes go by between prepare and arrive, so a length measured at prepare would
      // be too short.
      await join('next', { closedFor: 5 * MINUTE });
    },
  ],
  [
    'loses the line again before everything is on',
    async ({ join, lose, startDevices }) => {
      lose();
      await pass(80 * SECOND);
      // The devices never finish starting, so the absence is not over. Dated 30 seconds back, it
      // is 110 seconds long at this join and 150 at the next, which is past the limit of 120.
      startDevices.mockReturnValueOnce(new Promise(() => {}));
      await join('next');
      await pass(20 * SECOND);
      lose();
      await pass(20 * SECOND);
      await join('next');
    },
  ],
])('a computer that %s brings nobody into another meeting', async (_, happen) => {
  const speaker = await createSpeaker();
  await happen(speaker);
  expect(speaker.isOn).toBe(others);
});

test('the meeting in which somebody went on at once is theirs after a longer loss too', async () => {
  const speaker = await createSpeaker();
  speaker.lose();
  await speaker.join();
  await pass(20 * SECOND);
  // Heard without a sleep in between, this id replaces the first one as the meeting they belong
  // to.
  speaker.tell('next');
  await pass(MINUTE);
  speaker.lose();
  await pass(5 * MINUTE);
  await speaker.join('next');
  expect(speaker.isOn).toBe(same);
});

// The limit of ten minutes holds for a speaker in a webinar; viewers and the recorder are brought
// back however long it took in these cases.
test.each<[string, Changes, number, boolean]>([
  ['a speaker who was away for nine minutes is brought back', {}, 9, false],
  ['a speaker who was away for eleven comes back by themselves', {}, 11, true],
  ['a viewer is brought back after an hour', { isHost: false }, 60, false],
  ['so is the recorder', { isRecorder: true }, 60, false],
])('in a webinar %s', async (_, changes, minutes, isUpToPerson) => {
  const { comeback } = await createSpeaker(changes);
  // No notes are made meanwhile, so the time counts from the last one before the sleep: nine
  // minutes are 540 seconds, below the 600 of a turn, and eleven are 660.
  sleep(minutes * MINUTE);
  comeback.loseLine();
  expect(comeback.isUpToPerson).toBe(isUpToPerson);
});

test('who is back has not been away since the first loss, though their camera is still starting', async () => {
  const { comeback, join, lose, startDevices } = await createSpeaker();
  lose();
  startDevices.mockReturnValueOnce(new Promise(() => {}));
  await join('first');
  await pass(60 * MINUTE);
  lose();
  // The turn is measured from the latest loss, here half a minute or so back, and not from the one
  // an hour ago.
  expect(comeback.absence.isPastTurn).toBe(false);
});
