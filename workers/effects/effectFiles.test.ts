/*
 * Checks what loading answers when files come late, fail or are wanted again. Requests stay open
 * until a test answers them by address, so the test decides the order of arrival.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keepFiles } from './effectFiles.ts';

/** Answers requests when the test says so. */
let answers: Record<string, (response: Response) => void>;
beforeEach(() => {
  answers = {};
  vi.stubGlobal(
    'fetch',
    vi.fn((address: string) => new Promise((answer) => (answers[address] = answer))),
  );
  // The text tells which file a picture was made from.
  vi.stubGlobal('createImageBitmap', async (blob: Blob) => ({ text: await blob.text(), close: vi.fn() }));
});
afterEach(() => vi.unstubAllGlobals());

test('of two backgrounds the one that was chosen last is shown, whichever comes first', async () => {
  const files = keepFiles();
  // Both requests are out when this line is done, since loading runs up to fetch without a pause.
  const [first, second] = ['/sea.jpg', '/wood.jpg'].map((background) => files.load({ background }));
  answers['/wood.jpg']!(new Response('wood'));
  // The overtaken file needs its answer too: its load waits for it before it gives undefined.
  answers['/sea.jpg']!(new Response('sea'));
  expect([await first, (await second)?.background]).toEqual([undefined, expect.objectContaining({ text: 'wood' })]);
});

test('a background that is missing is grey, so that the room stays hidden, and is asked for again', async () => {
  const files = keepFiles();
  const wanted = { background: '/gone.jpg', blur: 1 };
  const missing = files.load(wanted);
  // A 404 does not make fetch reject; the loader throws because the response is not ok.
  answers['/gone.jpg']!(new Response('', { status: 404 }));
  expect(await missing).toMatchObject({
    effects: { backgroundColor: 0x808080, blur: 1 },
    background: null,
    failure: expect.any(Error),
  });

  // A failed file is forgotten, so the same address is fetched again instead of giving the old
  // failure.
  const found = files.load({ ...wanted });
  answers['/gone.jpg']!(new Response('there'));
  expect(await found).toMatchObject({ effects: wanted, background: { text: 'there' }, failure: undefined });
});

test.each([
  ['a film that may not play yet, on a page that is not seen, is there', 'AbortError', undefined],
  ['a film that is missing is grey', 'NotSupportedError', 0x808080],
])('%s', async (_, name, backgroundColor) => {
  // Refuses to play: an AbortError is passed over and the film is kept, another error counts as a
  // missing file.
  const film = { play: () => Promise.reject(new DOMException('', name)) };
  vi.stubGlobal('document', { createElement: () => film });
  const { effects, background } = (await keepFiles().load({ background: '/sea.mp4' }))!;
  expect([effects.backgroundColor, background]).toEqual([backgroundColor, backgroundColor ? null : film]);
});

test('a slider that moves loads nothing anew', async () => {
  const files = keepFiles();
  const effects = { background: '/sea.jpg', colorFilter: { url: '/warm.cube', power: 0.1 } };
  const loaded = files.load(effects);
  answers['/sea.jpg']!(new Response('sea'));
  answers['/warm.cube']!(new Response('LUT_3D_SIZE 1\n1 1 0'));
  const { background } = (await loaded)!;
  // A new object with the same addresses: files are compared by address, so nothing needs an
  // answer here.
  const moved = await files.load({ ...effects, colorFilter: { url: '/warm.cube', power: 0.2 } });
  expect(moved).toMatchObject({ colorTable: { size: 1 }, effects: { colorFilter: { power: 0.2 } } });
  expect(moved?.background).toBe(background);
  // One for the picture, one for the table.
  expect(fetch).toHaveBeenCalledTimes(2);
});
