/*
 * Checks the small windows in which the desktop application asks about guests and remote control.
 * The page asks through the application's interfaces, and answers about joining come back by a
 * callback that writes them into the page's title, where the checks can read them. One question
 * must be gone before the next is asked, because a box is found as the one page beside the main
 * one.
 */
import texts from '#locales/en.ts';
import { press } from './application.ts';
import { check, expect } from './check.ts';

check('the desktop application asks in boxes of its own and tells the page the answer', async ({ start }) => {
  const application = await start();
  const { page } = application;
  await page.evaluate((table) => desktopApi!.setUserLanguage('en', table), texts);
  await page.evaluate(() =>
    desktopWaitingRoomApi!.joinRequestCallback((...answer) => (document.title = JSON.stringify(answer))),
  );
  const question = async () => {
    await expect.poll(() => application.pages()).toHaveLength(2);
    return application.pages().find((other) => other !== page)!;
  };

  // `void` drops the promise, so evaluate returns at once and does not wait for an answer that is
  // given further down.
  await page.evaluate(() => void desktopWaitingRoomApi!.showJoinRequest('anna', 'Anna'));
  const box = await question();
  expect(await box.locator('h1').textContent()).toBe('Anna wants to join room');
  // Meant for another window, from which the box takes the keyboard now: a slow machine needs long to come here.
  await box.evaluate(() => dispatchEvent(new Event('focus')));
  // Space and Enter would press a button that Tab has reached. The title must stay "Client", which
  // shows that keys typed just after the focus give no answer.
  await Promise.all(['a', 'Space', 'Tab', 'Enter', 'Tab', 'Space', 'Escape'].map((key) => box.keyboard.press(key)));
  await box.waitForTimeout(1100);
  expect(await page.title()).toBe('Client');
  await box.keyboard.press('Tab');
  // The answer closes the box, which can cut off the press itself; the title tells whether it
  // arrived.
  await box.keyboard.press('Enter').catch(() => {});
  await expect.poll(() => page.title()).toBe('["anna",true]');

  await expect.poll(() => application.pages()).toHaveLength(1);
  await page.evaluate(() => void desktopWaitingRoomApi!.showCrowdJoinRequest(false));
  await question();
  await page.evaluate(() => desktopWaitingRoomApi!.hideJoinRequest());
  await expect.poll(() => application.pages()).toHaveLength(1);

  // Who waits for a question hears that it was taken back.
  const isOver = page.evaluate(() => desktopRemoteControlApi!.request('Anna'));
  await question();
  // The request is still pending in `isOver`, which can settle only once evaluate's promise does.
  await page.evaluate(() => desktopRemoteControlApi!.closeRequest());
  await isOver;

  await page.evaluate(() => void desktopWaitingRoomApi!.showCrowdJoinRequest(true));
  await press(await question(), 'Ignore everyone');
  await expect.poll(() => page.title()).toBe('["crowd",false,true]');
});
