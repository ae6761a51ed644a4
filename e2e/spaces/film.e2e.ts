/*
 * Records a call with a real browser and checks the film against what the call showed. Olga shares
 * a PDF whose pages are plain colours and turns them while the recording runs, pauses and goes on,
 * so a colour in the film tells when it was taken. The page of the recording browser is reached
 * through a spy on `launch`, and each turn waits until that page shows the new colour. In the end
 * the file's headers, its pictures and its sound are checked.
 */
import { chromium } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';
import { findChromium } from '../../scripts/chromium.mjs';
import { prepareDevices } from '../call/devices.ts';
import { colorOf, watchFilm } from '../support/film.ts';
import { sharePdf } from '../support/pdfOf.ts';
import { check, expect } from '../support/visitor.ts';

/** A second browser that also films takes its time where eight others run. */
const patience = { timeout: 90_000 };

/** What the headers of picture and sound say, in seconds. Some players go by that alone. */
const namedLengths = (film: Buffer) =>
  [...film.toString('latin1').matchAll(/mdhd/g)].map(
    ({ index }) => Number(film.readBigUInt64BE(index + 28)) / film.readUInt32BE(index + 24),
  );

check(
  'a film has what a call showed and played, but for its pause',
  { timeout: 300_000 },
  async ({ enter, service }) => {
    // The other checks do without films, which cost a browser each.
    service.hosted.browser = findChromium();
    // The spy lets the real launch through and keeps its result. It has to be there before the
    // recording starts, as the first launch it sees is taken for the recorder's.
    const launch = vi.spyOn(chromium, 'launch');
    onTestFinished(() => launch.mockRestore());

    const olga = await enter('Olga', {
      isOwner: true,
      prepare: (page) => page.addInitScript(prepareDevices, true),
    });
    const button = (id: string) => olga.locator(`#${id}-icon-button`);
    await olga.getByTestId('Microphone').click();
    // Red, green and blue parts of each page: the first is green, the second blue, the third red.
    await sharePdf(olga, ['0 1 0', '0 0 1', '1 0 0']);
    await button('record').click();
    await button('pause').waitFor(patience);

    // What the recorder sees comes a little later than at home.
    const recorder = (await launch.mock.results[0]!.value).contexts()[0]!.pages()[0]!;
    const seen = recorder.locator('#big-slots video');
    const turnTo = async (color: string) => {
      await button('next').click();
      await expect.poll(() => colorOf(seen), patience).toBe(color);
    };
    await expect.poll(() => colorOf(seen), patience).toBe('green');
    // But for the microphones beside the names.
    const others = 'button:visible:not([data-stats=ui_room_slot_microphone_state])';
    expect(await recorder.locator(others).count()).toBe(0);
    // Gives the film a second of green before the pause.
    await olga.waitForTimeout(1000);
    await button('pause').click();
    await button('resume').waitFor();
    // Blue comes and goes within the pause, and red is there before the recording goes on. The
    // film should therefore have green and red but no blue.
    await turnTo('blue');
    await turnTo('red');
    await olga.waitForTimeout(1000);
    await button('resume').click();
    await button('pause').waitFor();
    await olga.waitForTimeout(1500);
    await button('stop').click();
    await button('apply-dialog-button').click();
    await expect.poll(() => [...service.hosted.records.values()][0]!.state, patience).toBe('finished');

    await olga.goto('/room/demo/records');
    await olga.getByTestId('record-item').click();
    await olga.getByRole('button', { name: 'Video: Demo' }).click();
    const video = olga.locator('dialog video');
    // 4 means that the browser has enough data to play on.
    await expect.poll(() => video.evaluate(({ readyState }: HTMLVideoElement) => readyState)).toBe(4);
    await video.evaluate((element: HTMLVideoElement) => element.pause());
    const { id, duration } = [...service.hosted.records.values()][0]!;
    const length = expect.closeTo(duration! / 1000);
    // Each track has its own 'mdhd' header with a length in ticks and the ticks per second: 240000
    // at 48000 makes 5 seconds. Both picture and sound must come within 0.005 seconds of the
    // duration that the service has noted.
    expect(namedLengths(Buffer.from(service.hosted.files.get(id)!.bytes))).toEqual([length, length]);
    const { colors, loudest } = await watchFilm(video);
    expect(colors).toEqual(expect.arrayContaining(['green', 'red']));
    expect(colors).not.toContain('blue');
    expect(loudest).toBeGreaterThan(0.1);
  },
);
