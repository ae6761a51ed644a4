/*
 * Checks how the settings form saves by itself, against a small service kept in memory. The fakes
 * read and replace `stored` and `showings`, which are set anew before each test, while real
 * editors and forms run on top of them. Timers are fake, so a test lets the save delay pass by
 * running all timers, and then compares what the form shows with what the service holds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AssetsApi } from '../Api/families/AssetsApi.ts';
import type { PlaybackEvent } from '../Api/families/PlaybackEventsApi.ts';
import type { Playback, PlaybacksApi } from '../Api/families/PlaybacksApi.ts';
import type { JoinField } from '../Api/records.ts';
import { PlaybackEditorStore } from './PlaybackEditorStore.ts';
import { playbackEventsHolder } from './PlaybackEventsModule.ts';
import { PlaybackSettingsForm } from './PlaybackSettingsForm.ts';

/** What the service holds. */
let stored: Playback;
/**
 * Like a partial update: what is undefined stays as it was. It makes a new object each time, so an
 * editor opened earlier keeps its old copy, as in another person's browser.
 */
const updatePlayback = vi.fn(
  async ({ name, joinSettingsFields }: { name?: string; joinSettingsFields?: JoinField[] }) => {
    stored = {
      ...stored,
      name: name ?? stored.name,
      joinSettings: { fields: joinSettingsFields ?? stored.joinSettings.fields },
    };
    return { data: stored };
  },
);
const playbacksApi = {
  updatePlayback,
  // Reads `stored` when called, so a form that fetches before saving sees what others have saved
  // by then.
  fetchPlayback: async () => ({ data: stored }),
  fetchPlaybackTimeline: async () => ({ error: 'none' }),
  previewPlayback: async () => ({ error: 'none' }),
} as unknown as PlaybacksApi;

/** Its showings, of which the service lists two at once. */
let showings: PlaybackEvent[];
const playbackEvents = playbackEventsHolder.getInstance();
const fetchPlaybackEvents = async ({ offset = 0 }) => ({
  data: { items: showings.slice(offset, offset + 2), total: showings.length },
});
const updatePlaybackEvent = vi.fn(async (showing: object) => ({ data: showing }));
// The methods are replaced on the API object of the shared instance, so code that goes through
// this instance meets the fakes.
Object.assign(playbackEvents.PlaybackEventsApi, {
  fetchPlaybackEvents,
  // The answer has an `endDate` that the listed showing may lack. An update that carries it must
  // have been built from a fresh fetch, not from the list.
  fetchPlaybackEvent: async ({ id }: { id: string }) => ({
    data: { ...showings.find((one) => one.id === id), endDate },
  }),
  updatePlaybackEvent,
});
/** Somebody chose it just now. */
const endDate = new Date('2031-01-01');

/**
 * Each call makes an editor of its own, as if one more person had opened the show.
 */
async function openForm() {
  const editor = new PlaybackEditorStore({ spaceId: 'S', playbacksApi, assetsApi: {} as AssetsApi });
  await editor.editPlayback('P');
  return new PlaybackSettingsForm(editor, 'P');
}

beforeEach(() => {
  vi.useFakeTimers();
  updatePlayback.mockClear();
  updatePlaybackEvent.mockClear();
  showings = [];
  stored = { id: 'P', spaceId: 'S', name: 'Lecture', joinSettings: { fields: [] as JoinField[] } } as Playback;
});
afterEach(() => vi.useRealTimers());

test('two people in one editor keep what the other one has changed', async () => {
  // Both open before anything is saved, so what Boris has loaded is out of date once Anna saves.
  const [anna, boris] = [await openForm(), await openForm()];
  anna.setName('Lecture for everybody');
  anna.changeField('phone', { enabled: true });
  await vi.runAllTimersAsync();
  // Only this change is his. Sending his whole old list would switch the phone off again.
  boris.changeField('email', { required: false });
  await vi.runAllTimersAsync();

  expect(boris.name).toBe('Lecture for everybody');
  expect(stored.joinSettings.fields).toMatchObject([
    { slug: 'email', enabled: true, required: false },
    { slug: 'phone', enabled: true },
  ]);
  // Anna's two changes fall within one delay and go as one save; the other is Boris's.
  expect(updatePlayback).toHaveBeenCalledTimes(2);
});

test('an empty name is not saved, a change that still waits is, and one that failed goes with the next', async () => {
  const form = await openForm();
  form.close();
  // An empty name sets no timer, so neither the delay nor `close` has anything to save.
  form.setName('');
  await vi.runAllTimersAsync();
  form.close();
  expect(updatePlayback).not.toHaveBeenCalled();

  updatePlayback.mockResolvedValueOnce({ error: 'offline' } as never);
  form.setName('Talk');
  await vi.runAllTimersAsync();
  // The failed change stays in the form although the service still has the old name.
  expect([form.name, stored.name]).toEqual(['Talk', 'Lecture']);
  // Another look at the settings shows what is true.
  await form.close();
  expect(form.name).toBe('Lecture');
  updatePlayback.mockResolvedValueOnce({ error: 'offline' } as never);
  form.setName('Talk');
  await vi.runAllTimersAsync();
  // The new change joins the name that failed, and `close` sends both at once without waiting for
  // the delay.
  form.changeField('phone', { enabled: true });
  form.close();
  await vi.runAllTimersAsync();
  expect([stored.name, stored.joinSettings.fields[1]!.enabled]).toEqual(['Talk', true]);
});

test('an editor that is opened while the last one still saves shows what it saved', async () => {
  const form = await openForm();
  form.setName('Talk');
  // A changed field makes the save fetch the newest list first, so it is still under way when the
  // next editor opens.
  form.changeField('phone', { enabled: true });
  void form.close();
  expect((await openForm()).name).toBe('Talk');
});

test.each([
  ['told of late', false],
  ['taken up late', true],
])('a publication that is %s and a name that is saved meanwhile are both shown', async (_, isTakenUpLate) => {
  const editor = new PlaybackEditorStore({ spaceId: 'S', playbacksApi, assetsApi: {} as AssetsApi });
  await editor.editPlayback('P');
  const form = new PlaybackSettingsForm(editor, 'P');
  const pause = () => new Promise((resolve) => setTimeout(resolve, 2000));
  // The name falls due after 700 ms, within this pause of 2000 ms. Taken up late, the publication
  // reads `stored` after the pause. Told of late, it is stored at once, but its answer still
  // carries the name from before, which must not replace the newer one.
  updatePlayback.mockImplementationOnce(async () => {
    if (isTakenUpLate) await pause();
    const published: Playback = { ...stored, readinessStatus: 'published' };
    stored = published;
    if (!isTakenUpLate) await pause();
    return { data: published };
  });
  void editor.publish();
  form.setName('Talk');
  await vi.runAllTimersAsync();
  expect([form.name, editor.isPublished]).toEqual(['Talk', true]);
});

test('a deleted video is gone, though the service does not name it any more', async () => {
  stored.assetId = 'video';
  const editor = new PlaybackEditorStore({ spaceId: 'S', playbacksApi, assetsApi: {} as AssetsApi });
  await editor.editPlayback('P');
  // The key is left out altogether, so laying the answer over the old playback would keep the
  // deleted video.
  const { assetId: _, ...emptied } = stored;
  updatePlayback.mockResolvedValueOnce({ data: emptied as Playback });
  await editor.deleteVideo();
  expect(editor.hasPlaybackContent).toBe(false);
});

test('a new name goes to the showings that are still to come too, once; one that does not take it is told of', async () => {
  vi.setSystemTime('2030-05-06T12:00Z');
  const plan = (id: string, startDate: string | null, others: Partial<PlaybackEvent> = {}) =>
    ({ id, name: 'Lecture', startDate: startDate && new Date(startDate), ...others }) as PlaybackEvent;
  // At noon on 6 May, "over" has passed, "named" has the new name already and the rule of "no
  // more" ended at midnight. The other three must be renamed. With two showings to a page each of
  // them lies on another page, so all three pages have to be read.
  showings = [
    plan('over', '2030-05-05'),
    plan('next', '2030-05-07'),
    plan('named', '2030-05-07', { name: 'Talk' }),
    plan('every day', '2030-05-01', { recurrence: '0 10 * * 1,2,3,4,5,6,7' }),
    plan('no more', '2030-05-01', { recurrence: '0 10 * * 1,2,3,4,5,6,7', endDate: new Date('2030-05-06') }),
    plan('always', null),
  ];
  const form = await openForm();
  form.changeField('phone', { enabled: true });
  await vi.runAllTimersAsync();
  // A changed field alone concerns no showing.
  expect(updatePlaybackEvent).not.toHaveBeenCalled();

  updatePlaybackEvent.mockResolvedValueOnce({ error: 'busy' } as never);
  form.setName('Talk');
  await vi.runAllTimersAsync();
  const renamed = { name: 'Talk', endDate };
  // "next" is refused, yet the ones after it still get their turn, and nothing is sent twice.
  expect(updatePlaybackEvent.mock.calls).toMatchObject([
    [{ ...renamed, id: 'next' }],
    [{ ...renamed, id: 'every day' }],
    [{ ...renamed, id: 'always' }],
  ]);
  expect(playbackEvents.error).toBe('admin.playbackEdit.updateError');
});
