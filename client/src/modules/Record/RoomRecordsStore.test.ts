/*
 * Tests RoomRecordsStore against mocked room and record services, with a new store before each
 * test. Races are played without timers: a mocked answer first runs a second call on the same
 * store to its end and only then resolves, so the older request is answered last. Assertions read
 * the store's fields and the recorded calls.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { RecordApi } from '../Api/families/RecordApi.ts';
import type { RoomInfo } from '../Api/records.ts';
import { saveFile } from '#shared/page.ts';
import { logger } from '../Telemetry/logger.ts';
import { type RoomRecord, RoomRecordsStore } from './RoomRecordsStore.ts';

vi.mock('#shared/page.ts', { spy: true });
const saved = vi.mocked(saveFile).mockImplementation(() => {});

vi.spyOn(logger, 'error').mockImplementation(() => {});

const record = { id: 'A', name: 'Talk' } as RoomRecord;
const room = (id: string, spaceId = 'space') => ({ id, alias: id, spaceId }) as RoomInfo;
const getRoomByAlias = vi.fn();
const getRecords = vi.fn<RecordApi['getRecords']>();
const getTranscription = vi.fn<RecordApi['getTranscription']>();
const downloadRecord = vi.fn<RecordApi['downloadRecord']>();
const trackRoomRecordDownload = vi.fn();

/**
 * Items need createdAt, as withDates makes a Date of it; the total may differ from the number of
 * ids.
 */
const page = (total: number, ...ids: string[]) =>
  ({ data: { total, items: ids.map((id) => ({ id, createdAt: '2026-01-01T00:00:00Z' })) } }) as never;
/**
 * Plain JSON begins with a bracket and not the gzip mark, so unpackSegments returns these bytes as
 * they are.
 */
const segmentsOf = (...segments: object[]) => btoa(JSON.stringify(segments));

let store: RoomRecordsStore;
beforeEach(() => {
  // Clears the recorded calls but not the implementations: a one-time answer that a test leaves
  // unused would still be queued for the next one.
  vi.clearAllMocks();
  const recordApi = { getRecords, getTranscription, downloadRecord, getSizeInSpace: async () => ({ size: 7 }) };
  const metrics = { marketing: { trackRoomRecordDownload } };
  store = new RoomRecordsStore({ getRoomByAlias }, recordApi as never, metrics as never);
});

test('records come page by page, and late answers to what nobody asks any more are left out', async () => {
  const shown = () => store.records?.items.map(({ id }) => id).join('');
  await store.fetchRecords({});
  expect(getRecords).not.toHaveBeenCalled();

  store.setRoom(room('one'));
  getRecords.mockResolvedValueOnce(page(3, 'a', 'b'));
  await store.fetchRecords({});
  expect(getRecords).toHaveBeenCalledWith({ roomId: 'one', spaceId: 'space', limit: 25 });
  expect([shown(), store.isAllRecordsFetched]).toEqual(['ab', false]);
  getRecords.mockResolvedValueOnce(page(3, 'c'));
  await store.fetchMore({ offset: 2 });
  expect([shown(), store.isAllRecordsFetched]).toEqual(['abc', true]);
  // Somebody has deleted two of them.
  getRecords.mockResolvedValueOnce(page(1));
  await store.fetchMore({ offset: 3 });
  expect([shown(), store.isAllRecordsFetched]).toEqual(['abc', true]);

  const askAnew = () => store.fetchRecords({ name: 'x' });
  // The answer to y waits until the query for x has been asked and shown. By then listsAsked has
  // moved on, so y is dropped.
  getRecords.mockImplementationOnce(() => askAnew().then(() => page(1, 'y'))).mockResolvedValueOnce(page(1, 'x'));
  await store.fetchRecords({ name: 'y' });
  expect(shown()).toBe('x');
  getRecords.mockResolvedValueOnce(page(1, 'x'));
  await store.fetchRecords();
  expect(getRecords).toHaveBeenLastCalledWith({ name: 'x', roomId: 'one', spaceId: 'space', limit: 25 });
});

test('a list that was asked for before a record got its new name does not bring the old one back', async () => {
  store.setRoom(room('one'));
  getRecords.mockResolvedValueOnce(page(1, 'A'));
  await store.fetchRecords({});
  const renamed = { ...record, name: 'Lecture' };
  // showRecordName replaces the records object during the request, so fetchRecords finds another
  // object than at its start and asks again; the second answer has the new name.
  getRecords
    .mockImplementationOnce(async () => (store.showRecordName('A', 'Lecture'), page(1, 'A')))
    .mockResolvedValueOnce({ data: { total: 1, items: [renamed] } } as never);
  await store.fetchRecords();
  expect(store.records?.items.map(({ name }) => name)).toEqual(['Lecture']);
});

test('of two rooms that are chosen one after the other the second one is shown, though the first comes later', async () => {
  getRoomByAlias
    .mockImplementationOnce(() => store.fetchRoomByAlias('two').then(() => ({ data: room('one') })))
    .mockResolvedValueOnce({ data: room('two') });
  await store.fetchRoomByAlias('one');
  expect(store.room?.id).toBe('two');
});

test('a room that is chosen twice while it loads keeps its records', async () => {
  getRoomByAlias.mockImplementationOnce(async () => {
    await store.fetchRoomByAlias('one');
    getRecords.mockResolvedValueOnce(page(1, 'A'));
    await store.fetchRecords({});
    return { data: room('one') };
  });
  getRoomByAlias.mockResolvedValueOnce({ data: room('one') });
  // The outer call takes the first mock and the nested one the second. When the outer answer
  // comes, the room already has this alias; a further setRoom would empty its records.
  await store.fetchRoomByAlias('one');
  expect(store.records?.total).toBe(1);
});

test('another room keeps the size of its space, another space does not', async () => {
  store.setRoom(room('one'));
  await store.getSizeInSpace();
  store.handleError('errors.downloadError');
  // The space is the same, so resetRoom clears the error and leaves the size; the later change of
  // space goes through resetSpace, which sets it to 0.
  store.setRoom(room('two'));
  expect([store.recordsSizeInSpace, store.isRecordsSizeInSpaceFetched, store.error]).toEqual([7, true, null]);
  store.setRoom(room('three', 'other'));
  expect([store.recordsSizeInSpace, store.isRecordsSizeInSpaceFetched, store.room?.id]).toEqual([0, false, 'three']);
});

test('a video is asked for once at a time, and only a failed request says so', async () => {
  // The first call lists the id in downloads before it awaits, so the second returns ahead of both
  // the metric and the request.
  await Promise.all([store.downloadRecord(record), store.downloadRecord(record)]);
  expect([downloadRecord, trackRoomRecordDownload].map((call) => call.mock.calls.length)).toEqual([1, 1]);
  expect(store.error).toBe(null);
  downloadRecord.mockRejectedValueOnce(new Error());
  await store.downloadRecord(record);
  expect([store.error, store.downloads]).toEqual(['errors.reportDownloadError', []]);
});

test('subtitles name who speaks and keep to their format', async () => {
  const speaker = { name: 'A%20%26%20B' };
  const text = '1 < 2\n\nyes';
  getTranscription.mockResolvedValueOnce({
    segmentsBufferString: segmentsOf({ start: 59.9996, end: 3661.5, speaker, text }),
  });
  await store.downloadSubtitles(record);
  const [file, name] = saved.mock.calls[0]!;
  // The start of 59.9996 s is rounded to 60000 ms before it is split, which gives a full minute
  // and not 59 seconds. The name is decoded before escaping, so %26 ends as an escaped ampersand,
  // and the blank line shrinks to one break.
  const cue = '00:01:00.000 --> 01:01:01.500\n[A &amp; B] 1 &lt; 2\nyes\n';
  expect([name, await file.text()]).toEqual(['Talk.vtt', `WEBVTT\n\n${cue}`]);

  getTranscription.mockResolvedValueOnce({
    segmentsBufferString: segmentsOf({ start: 0, end: 1, speaker: { name: '%' } }),
  });
  // A lone percent sign makes decodeURIComponent throw before anything is saved, so the count of
  // files stays at 1.
  await store.downloadSubtitles(record);
  expect([store.error, saved.mock.calls.length]).toEqual(['errors.downloadError', 1]);
});
