import type { Page } from 'playwright-core';
import { check, expect, message, write } from './check.ts';

const list = (page: Page) => page.locator('#message-list > div');

check('the list is never blank, however far it jumps', async ({ come, say, service, channel }) => {
  const rules = say('Boris', 'The rules');
  // Rows of many heights, and then of the smallest one.
  for (let number = 1; number <= 200; number += 1) {
    say(number % 3 ? 'Boris' : 'Chen', `Number ${number}. `.repeat(1 + (number % 20)));
  }
  const anna = await come('Anna');
  await message(anna, 'Number 200.').waitFor();
  await anna.waitForTimeout(500);
  await watchFrames(anna);

  for (let number = 201; number <= 300; number += 1) say('Boris', `Number ${number}.`);
  await message(anna, 'Number 300.').waitFor();

  service.hosted.chats.pin(channel, Number(rules.id));
  await anna.locator('#last-pinned-message').getByText('The rules').click();
  await message(anna, 'The rules').waitFor();
  await write(anna, 'Mine');
  await message(anna, 'Mine').waitFor();
  await expect
    .poll(() => list(anna).evaluate((frame) => frame.scrollHeight - frame.clientHeight - frame.scrollTop))
    .toBeLessThan(1);

  const frames = await anna.evaluate(() => (globalThis as unknown as { emptyParts: number[] }).emptyParts);
  expect(frames.length).toBeGreaterThan(50);
  expect(Math.max(...frames)).toBeLessThan(0.2);
});

check('what is copied from the chat has no looks', async ({ come, say }) => {
  say('Boris', 'The rules');
  const anna = await come('Anna');
  await write(anna, 'Mine');
  await message(anna, 'Mine').getByText('Mine').dblclick();
  await anna.keyboard.press('Control+c');
  const copied = () =>
    anna.evaluate(async () => {
      const [item] = await navigator.clipboard.read();
      return [item!.types, await navigator.clipboard.readText()];
    });
  expect(await copied()).toEqual([['text/plain'], 'Mine']);

  // Without a selection the last copy stays.
  await message(anna, 'The rules').click();
  await anna.keyboard.press('Control+c');
  expect(await copied()).toEqual([['text/plain'], 'Mine']);
});

/** Notes for each painted frame how much of the list's height shows no message. */
const watchFrames = (page: Page) =>
  list(page).evaluate((frame) => {
    const emptyParts: number[] = [];
    Object.assign(globalThis, { emptyParts });
    const { port1, port2 } = new MessageChannel();
    let paintedAt = 0;
    port1.addEventListener('message', () => {
      // Something has scrolled since: this is not what was painted.
      if (frame.scrollTop !== paintedAt) return;
      const { top, bottom, height } = frame.getBoundingClientRect();
      const shown = [...frame.querySelectorAll('article')].reduce((sum, row) => {
        const box = row.getBoundingClientRect();
        const part = Math.min(box.bottom, bottom) - Math.max(box.top, top);
        return row.checkVisibility({ visibilityProperty: true }) ? sum + Math.max(0, part) : sum;
      }, 0);
      emptyParts.push(1 - shown / height);
    });
    port1.start();

    // Sizes are observed at the end of a frame, when whoever scrolls in it has done so.
    const pulse = document.body.appendChild(document.createElement('i'));
    pulse.style.cssText = 'position: fixed; width: 1px';
    new ResizeObserver(() => {
      paintedAt = frame.scrollTop;
      port2.postMessage(null);
    }).observe(pulse);
    const beat = () => {
      pulse.style.width = pulse.style.width === '1px' ? '2px' : '1px';
      requestAnimationFrame(beat);
    };
    beat();
  });
