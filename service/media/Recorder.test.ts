/*
 * Drives the recorder with a stubbed camera against a seeded state and judges it by three traces:
 * the states told to the room, the record map and the file map. Each test starts a recording
 * through `begin`, which hands back the pending promise, so a test can act before or after the
 * camera runs. States that follow the end of a recording arrive in later promise callbacks, hence
 * the polling with `vi.waitFor`.
 */
import { expect, test, vi } from 'vitest';
import type { CloudRecord } from '#modules/Api/records.ts';
import type { Call } from '../state/calls.ts';
import type { Hosted } from '../state/hosted.ts';
import { createSeededHosted } from '../state/seed.ts';
import type { Camera } from './Camera.ts';
import type { MemberFields } from './Channel.ts';
import { Film } from './Film.ts';
import { Recorder } from './Recorder.ts';

/** A record that is made with a camera of the test's own, and the states that the room is told of. */
function begin(fields: Partial<Camera> = {}) {
  const hosted = createSeededHosted();
  const told: string[] = [];
  // Nothing is sent: the order of the collected states is what the tests compare.
  vi.spyOn(hosted, 'postToRoom').mockImplementation((_, __, payload) => {
    told.push((payload as { recordState: string }).recordState);
  });
  // Failures and the fallback to the clip are logged here. Silencing it also lets a test read the
  // last message.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const done = async () => {};
  const camera: Camera = {
    type: 'video/mp4',
    begin: done,
    // The bytes must not be empty, or the recorder would delete the record instead of storing a
    // file.
    cut: () => Buffer.from('film'),
    pause: done,
    resume: done,
    stop: done,
    close: vi.fn(done),
    ...fields,
  };
  const record = { id: 'record', roomId: 'room', state: 'new' } as CloudRecord;
  // Stored beforehand, so that a test can tell a kept record from a deleted one.
  hosted.records.set(record.id, record);
  const recorder = new Recorder(hosted);
  // Not awaited, yet by now the camera is registered, `onBroken` is set and 'new' is told, because
  // all that happens before the recorder first waits.
  return { hosted, told, camera, record, recorder, begun: recorder.begin(record, camera) };
}

function come(hosted: Hosted, participantId: string) {
  const admission: MemberFields = { participantId, role: 'host', producePermissions: [], isModerator: false };
  hosted.media.channel('room').join(admission, {});
}

const fail = async () => {
  throw new Error('The browser is gone');
};

test('a record goes through its states and gets its film', async () => {
  const { hosted, told, camera, record, recorder, begun } = begin();
  await begun;
  await recorder.pause(record);
  await recorder.resume(record);
  // Ending answers at once with 'stopping'; the file and the last two states come after the
  // camera's own stop.
  expect(recorder.end(record).state).toBe('stopping');
  await vi.waitFor(() => expect(record.state).toBe('finished'));
  expect(told).toEqual(['new', 'recording', 'paused', 'recording', 'stopping', 'stopped', 'finished']);
  expect(hosted.files.get('record')).toEqual({ type: 'video/mp4', bytes: camera.cut(0) });
  expect(camera.close).toHaveBeenCalled();
});

// The columns are title, camera overrides, action, last state told, and whether record and file
// are both kept. In the last row the end lies a second before now, thus before `startedAt`, which
// counts as nothing recorded.
test.each<[string, Partial<Camera>, (begun: ReturnType<typeof begin>) => unknown, string, boolean]>([
  ['a camera that breaks leaves what it has filmed', {}, ({ camera }) => camera.onBroken!(), 'failed', true],
  [
    'so does one that breaks at the end',
    { stop: fail },
    ({ recorder, record }) => recorder.end(record),
    'failed',
    true,
  ],
  ['one that never ran leaves nothing', { begin: fail }, () => {}, 'failed', false],
  [
    'neither does a call that ends before it runs',
    { begin: () => new Promise(() => {}) },
    ({ recorder, record }) => recorder.end(record),
    'aborted',
    false,
  ],
  [
    'nor one that everybody left before',
    {},
    ({ recorder, record, begun }) => begun.then(() => recorder.end(record, Date.now() - 1000)),
    'aborted',
    false,
  ],
])('%s', async (_, fields, act, state, isKept) => {
  const all = begin(fields);
  // Waiting in every row would hang on the camera whose `begin` never settles. The last row waits
  // inside its own action.
  if (state === 'failed') await all.begun;
  act(all);
  await vi.waitFor(() => expect(all.told.at(-1)).toBe(state));
  expect([all.hosted.records.has('record'), all.hosted.files.has('record')]).toEqual([isKept, isKept]);
  expect(all.camera.close).toHaveBeenCalled();
});

test('where the browser does not start, the clip is recorded', async () => {
  const film = new Film('/no/browser', { address: '', cookies: [] });
  // Only `begin` comes from the film. Its `NoCamera` makes the recorder start the same record
  // again with a `Clip`, whose type the file has in the end.
  const { hosted, told, record, recorder, begun } = begin({ begin: () => film.begin() });
  await begun;
  // The dot matches no line break, so the pattern also proves that the long driver message was cut
  // to one line.
  expect(vi.mocked(console.error).mock.lastCall, 'one line').toEqual([expect.stringMatching(/^.+\/no\/browser$/)]);
  recorder.end(record);
  await vi.waitFor(() => expect(told.at(-1)).toBe('finished'));
  expect(hosted.files.get('record')!.type).toBe('video/webm');
});

test('the film waits while nobody is in the call, and a pause stays one when they are back', async () => {
  const did: string[] = [];
  const { hosted, told, record, recorder, begun } = begin({
    pause: async () => void did.push('pause'),
    resume: async () => void did.push('resume'),
  });
  const channel = hosted.media.channel('room');
  const enter = (participantId: string) => {
    come(hosted, participantId);
    recorder.followPeople('room');
  };
  const go = (participantId: string) => {
    channel.members.get(participantId)!.leave();
    recorder.followPeople('room');
  };
  await begun;
  // The room is empty when the record starts to run, so the film pauses at once while the record
  // stays 'recording'.
  expect(did, 'who asked for it has left meanwhile').toEqual(['pause']);
  enter('olga');
  enter('boris');
  go('olga');
  // Only the first arrival resumes the film: Boris joins one that runs already, and he is still
  // there when Olga goes. `splice(0)` also empties the list for the next step.
  expect(did.splice(0)).toEqual(['pause', 'resume']);
  await recorder.pause(record);
  go('boris');
  enter('boris');
  // The single pause is the requested one. Once the record is 'paused', coming and going no longer
  // touches the camera.
  expect(did.splice(0)).toEqual(['pause']);
  await recorder.resume(record);
  go('boris');
  expect(did).toEqual(['resume', 'pause']);
  expect(told).toEqual(['new', 'recording', 'paused', 'recording']);
});

test('a film that breaks off has the length that it has by then', async () => {
  const cut = vi.fn<Camera['cut']>(() => Buffer.from('film'));
  const { hosted, camera, begun } = begin({ cut });
  // With somebody there the film isn't paused at its start, so its length grows with the clock.
  come(hosted, 'olga');
  await begun;
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 10_000);
  camera.onBroken!();
  // The clock can go back already, as breaking off cuts the film synchronously.
  now.mockRestore();
  expect(cut.mock.lastCall![0]).toBeGreaterThanOrEqual(10_000);
});

test('a broadcast breaks off with its film', async () => {
  const { hosted, told, camera, begun } = begin();
  await begun;
  vi.spyOn(hosted.calls, 'of').mockReturnValue({ streaming: { recordId: 'record' } } as unknown as Call);
  camera.onBroken!();
  // The first 'failed' is told for the record, the second for the broadcast that ends with it.
  expect(told).toEqual(['new', 'recording', 'failed', 'failed']);
});

test('what happens while the camera takes its time is not undone', async () => {
  const { told, record, recorder, begun } = begin();
  await begun;
  const pausing = recorder.pause(record);
  recorder.end(record);
  // The pause passed its first check, but the state is 'stopping' when the camera is done, so the
  // second check refuses and 'paused' is never told.
  await expect(pausing).rejects.toMatchObject({ status: 409 });
  await vi.waitFor(() => expect(told).toEqual(['new', 'recording', 'stopping', 'stopped', 'finished']));

  const other = begin();
  await other.begun;
  other.recorder.end(other.record);
  other.recorder.discard(other.record);
  // Lets the pending stop settle. It finds the camera released and must add neither a state nor a
  // file.
  await new Promise(setImmediate);
  expect([other.told.at(-1), other.hosted.files.size]).toEqual(['deleted', 0]);
});

test('a call that outlives the service ends without its recording', async () => {
  const { told, record, recorder, begun } = begin();
  await begun;
  await recorder.close();
  // Closing has emptied the camera map, so this returns the record unchanged.
  recorder.end(record);
  expect(told.at(-1)).toBe('recording');
});
