/*
 * Plays a webinar with an organiser and one guest, then checks that the guest's contact details,
 * message, reaction and time online reach the organiser's spreadsheet. The guest's page feeds the
 * service with reports while the call runs, the organiser ends the call, and the report is
 * downloaded from the room's statistics. The call has to end last, after the reports have arrived.
 */
import { readFileSync } from 'node:fs';
import { readSpreadsheet } from '../../service/http/spreadsheet.fixture.ts';
import { check, expect, join, waitForCall } from '../support/visitor.ts';

check('the organiser of a webinar gets what each guest left and did there', async ({ enter, open, service }) => {
  const stage = service.hosted.roomByAlias('stage')!;
  const fields = ['email', 'phone'].map((slug) => ({ slug, title: '', type: slug, enabled: true, required: true }));
  stage.joinSettings = { fields };
  const olga = await enter('Olga', { room: 'stage', isOwner: true });

  const anna = await open('/v1/health');
  // Installed before the room loads, so that the page's timers run on this clock and twenty
  // seconds can be skipped at once.
  await anna.clock.install();
  await anna.goto('/room/stage');
  await anna.getByTestId('email').fill('anna@example.org');
  await anna.getByTestId('phone').fill('+49 170 1234567');
  await join(anna, '=1+1');
  await waitForCall(anna);
  await anna.getByTestId('heart').click();
  await anna.getByPlaceholder('Enter your message').fill('Hello');
  const answer = anna.waitForResponse('**/messages/send');
  await anna.keyboard.press('Enter');
  // Her page counts what was taken, and others may read it before that.
  await (await answer).finished();
  await olga.getByText('Hello', { exact: true }).waitFor();
  for (const period of [1, 2]) {
    await anna.clock.fastForward(20_000);
    const reports = async () => (await service.requests('POST /v1/analytics/metrics')).map(({ body }) => body);
    // One report per jump is expected, with 20 seconds each: one match after the first round, two
    // after the second.
    const ofAnna = expect.objectContaining({ userName: '=1+1', onlineDuration: 20 });
    await expect
      .poll(async () => (await reports()).filter((body) => ofAnna.asymmetricMatch(body)))
      .toHaveLength(period);
  }

  await olga.getByTestId('leave-room').click();
  await olga.locator('#end-call').click();
  await olga.getByTestId('apply-dialog-button').click();
  await olga.waitForURL(/end-call/);
  await olga.goto(`/space/${stage.spaceId}`);
  await olga.locator('[data-qa-alias=stage]').getByTestId('lesson-analytics').click();
  await olga.getByText('2 participants', { exact: true }).waitFor();
  const download = async () => {
    const started = olga.waitForEvent('download');
    await olga.locator('#download-report-icon-button').click();
    return started;
  };
  await service.answer({ path: '/v1/spaces/:spaceId/analytics/report', status: 400 });
  await olga.locator('#download-report-icon-button').click();
  await olga.getByText('Failed to download').waitFor();
  const rows = readSpreadsheet(readFileSync(await (await download()).path()));
  // The name must come back as the text typed, not as the sum 2, and the phone number without its
  // spaces.
  expect(rows.at(-1)).toEqual(['=1+1', 'anna@example.org', '+491701234567', 1, 1, 1]);
  expect(rows.at(-2)![0]).toBe('Olga');

  const name = 'Отчёт 1.xlsx';
  // Header values hold one byte per character, so the UTF-8 bytes are written as Latin-1: 'О'
  // becomes two characters. The browser must put the name together again.
  const headers = { 'content-disposition': `attachment; filename="${Buffer.from(name).toString('latin1')}"` };
  await service.answer({ path: '/v1/spaces/:spaceId/analytics/report', status: 200, body: '', headers });
  expect((await download()).suggestedFilename()).toBe(name);
});
