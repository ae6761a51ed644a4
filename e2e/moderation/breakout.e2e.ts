import type { Page } from 'playwright-core';
import { check, expect } from '../support/visitor.ts';

const whereIs = (page: Page) => page.evaluate(() => room!.isRoomJoined && !room!.isMovingParticipant && room!.name);
const card = (page: Page, name: string) =>
  page.getByTestId('breakout-participant-card').filter({ hasText: name }).first();
const roomOf = (page: Page, name: string) => card(page, name).getByRole('textbox').inputValue();
const session = (page: Page, text: string) => page.getByRole('button', { name: text, exact: true });
/** People move after a delay by chance, and join anew. */
const inTime = { timeout: 25_000 };

async function openRooms(page: Page) {
  await page.evaluate(() => room!.rootStore.uiStore.toggleUsersPanel());
  await page.getByTestId('breakout-rooms').click();
  await page.getByTestId('start-stop-session').waitFor();
}

check(
  'people are sent into breakout rooms, come back, and keep their places',
  { timeout: 120_000 },
  async ({ enter }) => {
    const olga = await enter('Olga', { isOwner: true });
    const [anna, boris] = [await enter('Anna'), await enter('Boris')];
    await openRooms(olga);
    await card(olga, 'Boris').waitFor();
    expect(await session(olga, 'Start session').isDisabled()).toBe(true);

    // By number, and by a distribution, which leaves out who leads the call.
    await card(olga, 'Anna').getByRole('textbox').click();
    await olga.keyboard.type('2');
    await olga.keyboard.press('Enter');
    await expect.poll(() => roomOf(olga, 'Anna')).toBe('2 room');
    await olga.getByTestId('distribution-settings-button').click();
    await olga.getByTestId('distribute-participants').last().click();
    await expect.poll(() => roomOf(olga, 'Boris')).toBe('1 room');
    expect(await roomOf(olga, 'Olga')).toBe('');

    await session(olga, 'Start session').click();
    await expect.poll(() => whereIs(anna), inTime).toBe('Breakout Room 2');
    await expect.poll(() => whereIs(boris), inTime).toBe('Breakout Room 1');
    await anna.getByText('You have been moved to Breakout Room 2').waitFor();
    await anna.getByText('Main room').waitFor();
    expect(await whereIs(olga)).toBe('Demo');

    // The moderator looks in, and finds the panel again on the way back.
    await olga.getByTestId('breakout-rooms-enter-in-room').first().click();
    await expect.poll(() => whereIs(olga), inTime).toBe('Breakout Room 1');
    await olga.getByText('Main room').click();
    await expect.poll(() => whereIs(olga), inTime).toBe('Demo');

    await session(olga, 'Stop session').click(inTime);
    for (const page of [anna, boris]) await expect.poll(() => whereIs(page), inTime).toBe('Demo');
    await anna.getByText('Session is over, you have been returned to Demo').waitFor();
    await expect.poll(() => roomOf(olga, 'Anna'), inTime).toBe('2 room');
    await expect.poll(() => roomOf(olga, 'Boris')).toBe('1 room');
  },
);
