/*
 * Drives browser pages as an owner, a guest, a link visitor and the recorder itself, and compares
 * what they show with the state and the requests of the service they talk to. A check gets `enter`
 * for people in the call, `open` for other pages, and `service`, through which it reads the hosted
 * records, puts in its own, or plans an answer that fails or comes late. Steps within a check
 * build on one another: the records listed, renamed and deleted later are those made by the
 * recordings before. Waiting is done by locators and polls, since pages learn of changes some time
 * after the service has them.
 */
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { sharePdf } from '../support/pdfOf.ts';
import { check, expect, join } from '../support/visitor.ts';

/**
 * Four minutes in milliseconds. The checks here play through recordings, playback and page loads
 * in real time, one step after another.
 */
const timeout = 240_000;

const button = (page: Page, id: string) => page.locator(`#${id}-icon-button`);
const mark = (page: Page) => page.getByTestId('record-indicator');

/**
 * Opens the download menu and chooses an entry, then gives back the proposed file name and the
 * whole content. `download.path()` resolves when the file is complete, so the bytes read are not a
 * part of it.
 */
async function chooseDownload(page: Page, item: string) {
  await button(page, 'download-video').click();
  // The wait for the download is set up before the click, as the first entry of the array.
  // Clicking first could let a quick download start unheard, and the wait would run into its time
  // limit.
  const [download] = await Promise.all([page.waitForEvent('download'), page.getByTestId(`${item}-menu-item`).click()]);
  return { name: download.suggestedFilename(), content: readFileSync(await download.path()) };
}

check(
  'a call is recorded, seen by all and restreamed, and its record is kept until it is deleted',
  { timeout },
  async ({ enter, open, service }) => {
    // The entries of the array are evaluated in order, so Olga is in the call before Boris starts
    // to enter.
    const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
    await button(olga, 'record').click();
    await olga.getByText('Recording will start within 100 seconds').waitFor();
    await Promise.all([mark(olga).waitFor(), mark(boris).waitFor()]);
    const shown = await mark(boris).textContent();
    // Strings are compared character by character, which suits a padded clock: '00:09' is less
    // than '00:10', whereas '9' would be greater than '10'.
    await expect.poll(async () => (await mark(boris).textContent())! > shown!).toBe(true);
    // The second click of the pair must not undo the pause: the mark has to vanish for Boris, and
    // Olga must still find a button to resume.
    await button(olga, 'pause').dblclick();
    // Only who leads the call sees that it could go on.
    await mark(boris).waitFor({ state: 'detached' });
    await button(olga, 'resume').click();
    await mark(boris).waitFor();
    await button(olga, 'stop').click();
    await button(olga, 'apply-dialog-button').click();
    await mark(boris).waitFor({ state: 'detached' });
    // The mark can be gone before a new recording is possible, so the button is polled until it is
    // enabled.
    await expect.poll(() => button(olga, 'record').isEnabled()).toBe(true);

    await button(olga, 'broadcast').click();
    await olga.getByTestId('broadcast-settings-menu-item').click();
    // The spaces around the address are deliberate. The request compared below has to carry it
    // without them.
    await olga.locator('#change-rtmpUrl-input').fill(' rtmp://stream.test/live ');
    await olga.evaluate(() => navigator.clipboard.writeText('hush'));
    await button(olga, 'paste-rtmpSecret').click();
    await button(olga, 'record-broadcast-settings-dialog-start').click();
    // What is sent on is recorded too, and guests see that.
    await mark(boris).waitFor();
    const onAir = boris.locator('#room-header').getByText('Broadcast');
    // Pausing the recording leaves the broadcast running: from here on Boris's header must name
    // the broadcast, until it is stopped.
    await button(olga, 'pause').click();
    await onAir.waitFor();
    await button(olga, 'broadcast').click();
    await olga.getByTestId('broadcast-stop-menu-item').click();
    await olga.getByText('Broadcast has stopped').waitFor();
    await onAir.waitFor({ state: 'detached' });
    const streamings = (await service.requests('POST')).filter(({ path }) => path.endsWith('/streamings/start'));
    // Comparing the whole list also proves that there was one start request and no second.
    expect(streamings.map(({ body }) => body)).toEqual([{ rtmpUrl: 'rtmp://stream.test/live', rtmpSecret: 'hush' }]);

    await olga.goto('/room/demo/records');
    // One record comes from the plain recording, the other from the one that ran along with the
    // broadcast.
    await expect.poll(() => olga.getByTestId('record-item').count()).toBe(2);
    // The newest record stands on top, so `last()` is the plain recording, the first of the two.
    await olga.getByTestId('record-item').last().click();
    await expect.poll(() => olga.url()).toContain('/room/demo/records?recordId=');
    // Whoever gets this link finds the way to the others.
    await olga.reload();
    await button(olga, 'back-records').click();
    await expect.poll(() => olga.getByTestId('record-item').count()).toBe(2);
    await olga.getByTestId('record-item').last().click();
    await olga.getByRole('button', { name: 'Video: Demo' }).click();
    // A position beyond half a second shows that the video really plays, not just that the dialog
    // has opened.
    await olga.waitForFunction(() => document.querySelector<HTMLVideoElement>('dialog video')!.currentTime > 0.5);

    await button(olga, 'rename-record').click();
    await olga.locator('#rename-input').fill('  First steps ');
    await button(olga, 'save').click();
    await expect.poll(() => olga.getByTestId('record-item').last().textContent()).toContain('First steps');

    const video = await chooseDownload(olga, 'donwload-video-file');
    expect(video.content.equals(readFileSync('service/files/record.webm'))).toBe(true);
    await button(olga, 'download-video').click();
    await olga.getByTestId('transcription-request-menu-item').click();
    // Asks the service's own state, as the files chosen next exist when the transcription is
    // finished. A Map keeps the order of insertion, so its first value is the recording that was
    // just renamed.
    await expect.poll(() => [...service.hosted.records.values()][0]!.transcriptionStatus).toBe('finished');
    const subtitles = await chooseDownload(olga, 'donwload-subtitles-file');
    expect(subtitles.name).toBe('First steps.vtt');
    expect(subtitles.content.toString()).toContain('00:00:03.000 --> 00:00:06.000\n[Olga Owner] …hm.\n');
    for (const text of ['summary', 'transcription']) {
      const { name } = await chooseDownload(olga, `donwload-${text}-file`);
      expect(name).toBe(`First steps-${text}.txt`);
    }

    await button(olga, 'publish-record').click();
    await olga.getByTestId('record-item').getByText('Public').waitFor();
    await button(olga, 'copy-link').click();
    await olga.getByText('Link copied').waitFor();
    const viewer = await open(await olga.evaluate(() => navigator.clipboard.readText()));
    await viewer.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0.5);
    // Its chat has a window of its own.
    const opened = viewer.waitForEvent('popup');
    // The wait for the new window began before this click and is awaited after it, so the window
    // cannot open unnoticed.
    await viewer.locator('[data-stats=ui_chat_popup_window]').click();
    await (await opened).locator('[data-panel-name=chat] textarea').waitFor();
    await olga.goto('/room/demo/records');
    await olga.getByTestId('record-item').last().click();
    await olga.getByText('1 view').waitFor();

    // The locator names no position, and a click on several matches is an error. The list must
    // therefore hold exactly one record when this is called: the search sees to that the first
    // time, the earlier deletion the second time.
    const remove = async () => {
      await olga.getByTestId('record-item').click();
      await button(olga, 'delete-record').click();
      await button(olga, 'apply-dialog-button').click();
    };
    // The others come back with the end of the search, also while the service still deletes.
    await olga.locator('#search-input').fill('First');
    await expect.poll(() => olga.getByTestId('record-item').count()).toBe(1);
    // The delay of 1.5 seconds keeps the deletion under way while the search is cleared. The list
    // fetched meanwhile must show Demo alone, without the record being deleted.
    await service.answer({ method: 'DELETE', path: '/v1/spaces/*', delayMs: 1500 });
    await remove();
    await olga.locator('#search-input').fill('');
    await expect
      .poll(() => olga.getByTestId('record-item').allTextContents())
      .toEqual([expect.stringMatching(/^Demo/)]);
    await remove();
    await olga.getByText('No records in this room').waitFor();
    expect(service.hosted.records.size).toBe(0);

    // More than the list asks for at first.
    const { id: roomId, spaceId } = service.hosted.roomByAlias('demo')!;
    for (let number = 1; number <= 30; number += 1) {
      const [id, createdAt] = [`old-${number}`, new Date().toISOString()];
      const fields = { state: 'finished', publicationStatus: 'unpublished', privateUrl: '' } as const;
      service.hosted.records.set(id, { id, roomId, spaceId, createdAt, name: `Talk ${number}`, ...fields });
    }
    await olga.goto('/room/demo/records');
    // Exact, because 'Talk 1' is also the beginning of 'Talk 10' to 'Talk 19'.
    const oldest = olga.getByTestId('record-item').getByText('Talk 1', { exact: true });
    // The wheel turns whatever lies under the pointer, so the pointer has to be over the list
    // first.
    await olga.getByTestId('record-item').first().hover();
    await expect
      .poll(async () => {
        // Scrolls again on every attempt: a page of records that arrives makes the list longer and
        // moves its end away.
        await olga.mouse.wheel(0, 5000);
        return oldest.isVisible();
      })
      .toBe(true);
    await oldest.click();
    await button(olga, 'publish-record').click();
    await olga.getByText('Select a record to view').waitFor();
  },
);

check(
  'a broadcast that waits in vain for the end of the recording says so, and so does a recording that breaks off',
  { timeout },
  async ({ enter, open, service }) => {
    const olga = await enter('Olga', { isOwner: true });
    await button(olga, 'record').click();
    await mark(olga).waitFor();
    const { id, spaceId } = service.hosted.roomByAlias('demo')!;
    // The service takes the command and then does nothing.
    await service.answer({ method: 'POST', path: `/v1/spaces/${spaceId}/rooms/${id}/records/stop`, status: 200 });
    await button(olga, 'broadcast').click();
    await olga.getByTestId('broadcast-settings-menu-item').click();
    await olga.locator('#change-rtmpUrl-input').fill('rtmp://stream.test/live');
    await olga.locator('#change-rtmpSecret-input').fill('hush');
    await button(olga, 'record-broadcast-settings-dialog-start').click();
    await olga.getByText('Failed to start broadcast').waitFor();

    // The same recording breaks off.
    const tab = await open('/room/demo/records', { sameAs: olga });
    // A second page of the same person deletes the record while the first is still in the call.
    // The call page must report the break and then be able to record afresh.
    await tab.getByTestId('record-item').click();
    await button(tab, 'delete-record').click();
    await button(tab, 'apply-dialog-button').click();
    await olga.getByText('Error room recording').waitFor();
    await button(olga, 'record').click();
    await mark(olga).waitFor();
  },
);

check(
  'a room that is set to it is recorded when its administrator enters the next call',
  { timeout },
  async ({ enter }) => {
    const olga = await enter('Olga', { isOwner: true });
    await button(olga, 'user-drop-down').click();
    await olga.locator('#edit-room-settings').click();
    await olga.locator('#auto-record-toggle-toggle').click();
    await button(olga, 'save').click();
    await olga.getByText('Meeting successfully saved').waitFor();
    // Waits for the page after the call, so that the next step does not begin in a call that is
    // still ending.
    const end = async () => {
      await olga.getByTestId('leave-room').click();
      await olga.locator('#end-call').click();
      await olga.getByTestId('apply-dialog-button').click();
      await olga.waitForURL('**/end-call/**');
    };
    await end();

    const boris = await enter('Boris');
    // Boris alone starts no recording. It begins when Olga joins, and the mark then appears for
    // both.
    expect(await mark(boris).count()).toBe(0);
    await olga.goto('/room/demo');
    await join(olga);
    await Promise.all([mark(olga).waitFor(), mark(boris).waitFor()]);
    await end();
    await olga.goto('/room/demo/records');
    // A single record: the call in which the setting was saved has left none.
    await expect.poll(() => olga.getByTestId('record-item').count()).toBe(1);
  },
);

check(
  "the recorder's page shows the call, to nobody without its secret",
  { timeout },
  async ({ enter, open, service }) => {
    const olga = await enter('Olga', { isOwner: true, hasDevices: true });
    // Gives the call a second picture beside the camera, which is why two videos and two labels
    // with Olga's name are expected below.
    await sharePdf(olga, ['0 1 0']);
    await button(olga, 'record').click();
    await mark(olga).waitFor();
    const [recordId] = service.hosted.records.keys();
    const { secret } = (await service.control('recorderSecret', { recordId })) as { secret: string };

    const recorder = await open(`/record/demo?secret=${secret}`);
    await recorder.waitForFunction(() => {
      // A video without a decoded frame has a width of 0, so elements that show nothing yet are
      // not counted.
      const videos = [...document.querySelectorAll('video')].filter(({ videoWidth }) => videoWidth > 0);
      return videos.length === 2 && [...document.querySelectorAll('audio')].some(({ paused }) => !paused);
    });
    expect(await recorder.locator('#grid-desktop').getByText('Olga').count()).toBe(2);
    const controls = '#room-header, #control-panel, [data-testid^=slot-]';
    expect(await recorder.locator(controls).count()).toBe(0);
    // Nobody in the call meets the recorder.
    expect(await olga.evaluate(() => room!.participantPeers.length)).toBe(1);
    const tokens = await recorder.evaluate(() => room!.rootStore.recordStore.cloudRoomRecorder.signalingToken);
    // Filtering and comparing with an empty list makes a failure print the very lines that contain
    // the secret or the token.
    expect(recorder.log.filter((line) => line.includes(secret) || line.includes(tokens!))).toEqual([]);

    // Starts on another path, so that the wait for the refusal is in place before the recorder's
    // page loads.
    const stranger = await open('/v1/health');
    const [refusal] = await Promise.all([
      stranger.waitForResponse('**/records/check-secret'),
      stranger.goto(`/record/demo?secret=${secret.slice(0, -4)}`),
    ]);
    await refusal.finished();
    expect(refusal.status()).toBe(403);
    // What the page makes of it is drawn by the frame after the next.
    await stranger.evaluate(
      () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))),
    );
    expect(await stranger.locator('#grid-desktop, #support-icon-button').count()).toBe(0);
  },
);
