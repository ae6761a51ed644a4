/*
 * Checks the support chat around a call and the activity chart that a moderator opens within one.
 * Both start from people and rooms that the service already holds, and the second moves the start
 * of the call back so that there is a past to show. What the client posts as metrics is read from
 * the recorded requests.
 */
import { becomeOwner } from '../support/person.ts';
import { check, expect } from '../support/visitor.ts';

check('the support chat is at hand outside of calls and greets people by name', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(`/space/${service.hosted.roomByAlias('demo')!.spaceId}`);
  // The chat learns the name from the profile.
  await page.getByText('Olga Owner').waitFor();
  const button = page.locator('#support-icon-button');
  await button.click();
  await page.getByRole('dialog', { name: 'Support' }).getByText('Hello, ').waitFor();

  await page.goto('/room/demo');
  await button.waitFor();
  await page.locator('#join-icon-button').click();
  // Joining is awaited first, so the button is looked for in the call and not on the way into it.
  await page.waitForFunction(() => globalThis.room?.isRoomJoined);
  await expect.poll(() => button.count()).toBe(0);
});

check('a moderator sees how lively the call has been since it began', async ({ enter, service }) => {
  await enter('Boris');
  const { calls, roomByAlias } = service.hosted;
  // Boris's arrival has brought the call into being, and its start is moved back five minutes
  // before Olga enters, so that she meets a call with a past. `roomByAlias` was taken off its
  // object, hence `call` to give it back its `this`.
  calls.of(roomByAlias.call(service.hosted, 'demo')!.id)!.startedAt = new Date(Date.now() - 5 * 60_000).toISOString();
  const olga = await enter('Olga', { isOwner: true });
  // The chat opens by itself on arrival, and would take the place of a panel opened before it.
  await olga.getByPlaceholder('Enter your message').waitFor();
  await olga.evaluate(() => room!.rootStore.uiStore.toggleUsersPanel());
  await olga.locator('#users-activity-icon-button').click();
  const online = olga.getByRole('button', { name: 'Total online' });
  await expect.poll(() => online.textContent()).toContain('2');
  expect((await service.requests('POST /v1/analytics/metrics')).map(({ body }) => body)).toContainEqual(
    expect.objectContaining({ userName: 'Olga', roomType: 'lesson', platform: expect.any(String) }),
  );

  // Climbs from the button to the enclosing block with a z-index in its style, which is the part
  // that moves.
  const card = online.locator('xpath=ancestor::div[contains(@style, "z-index")]');
  const before = (await card.boundingBox())!;
  // Takes hold of the card 300 right of and 10 below its corner. The pointer then goes 100 to the
  // right, which the card follows, and about 2000 up, where the card must stop at 0 and not leave
  // the window.
  await olga.mouse.move(before.x + 300, before.y + 10);
  await olga.mouse.down();
  await olga.mouse.move(before.x + 400, before.y - 2000, { steps: 3 });
  await olga.mouse.up();
  expect(await card.boundingBox()).toMatchObject({ x: before.x + 100, y: 0 });
  await olga.locator('#close-pulse-chart-icon-button').click();
  await expect.poll(() => online.count()).toBe(0);

  const usage = async () => (await service.requests('POST /v1/analytics/metrics')).map(({ body }) => body);
  const ofOlga = { userName: 'Olga', onlineDuration: 20, activeCameraDuration: 0, role: 'role_room_owner' };
  // One posted body with these values is enough; its other fields are left open. Polling is needed
  // because the figures grow only while Olga stays in the call.
  await expect.poll(usage, { timeout: 25_000 }).toContainEqual(expect.objectContaining(ofOlga));
});
