/*
 * Tests the list of messages where it draws, scrolls and gives text to the clipboard, with more
 * messages than it keeps rows for in the page. Messages from others come through `say`, while
 * Anna's page scrolls, selects and writes as a person would. For blank spots `watchFrames` has to
 * be started before the jumps; it gathers one number per measured frame in a global of the page,
 * which the check reads at the end.
 */
import type { Page } from 'playwright-core';
import { check, expect, message, write } from './check.ts';

const list = (page: Page) => page.locator('#message-list > div');

check('the list is never blank, however far it jumps', async ({ come, say, service, channel }) => {
  const rules = say('Boris', 'The rules');
  // Rows of many heights, and then of the smallest one.
  for (let number = 1; number <= 200; number += 1) {
    // The text is repeated 1 to 20 times: number 19 gives 20 times, number 20 gives once. Every
    // third message is Chen's, so the author changes too.
    say(number % 3 ? 'Boris' : 'Chen', `Number ${number}. `.repeat(1 + (number % 20)));
  }
  const anna = await come('Anna');
  await message(anna, 'Number 200.').waitFor();
  // The first filling of the list gets half a second to settle, so that the frames measured below
  // belong to the jumps alone.
  await anna.waitForTimeout(500);
  await watchFrames(anna);

  for (let number = 201; number <= 300; number += 1) say('Boris', `Number ${number}.`);
  await message(anna, 'Number 300.').waitFor();

  service.hosted.chats.pin(channel, Number(rules.id));
  await anna.locator('#last-pinned-message').getByText('The rules').click();
  await message(anna, 'The rules').waitFor();
  // Anna stands at the very top after the click on the pin. Her own message has to bring the list
  // back to its end, a jump over all 300 numbers.
  await write(anna, 'Mine');
  await message(anna, 'Mine').waitFor();
  await expect
    .poll(() => list(anna).evaluate((frame) => frame.scrollHeight - frame.clientHeight - frame.scrollTop))
    .toBeLessThan(1);

  const frames = await anna.evaluate(() => (globalThis as unknown as { emptyParts: number[] }).emptyParts);
  // `Math.max` of nothing is -Infinity and would pass the next line, so first there must be enough
  // frames. The limit of 0.2 lets a fifth of the height be empty at worst.
  expect(frames.length).toBeGreaterThan(50);
  expect(Math.max(...frames)).toBeLessThan(0.2);
});

check('what is copied from the chat has no looks', async ({ come, say }) => {
  say('Boris', 'The rules');
  const anna = await come('Anna');
  await write(anna, 'Mine');
  // The double click selects the word. The clipboard must then offer plain text as its sole type,
  // since an HTML part would carry the looks along.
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

check('a chat that is selected from one end to the other is copied whole', async ({ come, say }) => {
  const texts = Array.from({ length: 60 }, (_, index) => `Number ${index + 1}.`);
  for (const text of texts) say('Boris', text);
  const anna = await come('Anna');
  const { mouse, keyboard } = anna;
  const wordsOf = (text: string) => message(anna, text).locator('[data-qa=chat-msg]');
  const placeOf = async (text: string) => (await wordsOf(text).boundingBox())!;
  /** The list takes no mouse while it scrolls. */
  const pointAt = async (text: string, end: 'first' | 'last') => {
    const { width, height } = await placeOf(text);
    const position = { x: end === 'first' ? 1 : width - 1, y: height / 2 };
    // `hover` waits until the text takes the pointer again, which a bare `mouse.move` would not.
    // The point lies one pixel inside the chosen end, at half the height.
    await wordsOf(text).hover({ position });
  };
  const press = async () => {
    await mouse.down();
    await mouse.up();
  };
  const scroll = async (by: number) => {
    const { x, y, width, height } = (await list(anna).boundingBox())!;
    await mouse.move(x + width / 2, y + height / 2);
    const scrollOn = async () => {
      await mouse.wheel(0, by);
      // The function runs in the page and can't see `by`, so the direction goes in as an argument.
      // Upwards the way left is `scrollTop`, downwards it is what remains below; both reach 0 at
      // their end.
      return list(anna).evaluate(
        ({ scrollTop, scrollHeight, clientHeight }, isUp) =>
          isUp ? scrollTop : scrollHeight - clientHeight - scrollTop,
        by < 0,
      );
    };
    await expect.poll(scrollOn).toBeLessThan(1);
  };
  const copied = async () => {
    // Emptying the clipboard first keeps an earlier copy from passing for a new one. If nothing is
    // copied, `match` gives null and the comparison fails.
    await anna.evaluate(() => navigator.clipboard.writeText(''));
    await keyboard.press('Control+c');
    return (await anna.evaluate(() => navigator.clipboard.readText())).match(/Number \d+\./g);
  };

  await message(anna, 'Number 60.').waitFor();
  await pointAt('Number 60.', 'last');
  // The button stays down from here until 'Number 1.' is reached, so the selection grows upwards
  // through new messages, scrolling and loading. The copy must still have the texts from first to
  // last.
  await mouse.down();
  await pointAt('Number 58.', 'first');
  const before = await placeOf('Number 58.');
  say('Boris', 'Somebody writes on');
  await message(anna, 'Somebody writes on').waitFor();
  expect(await placeOf('Number 58.')).toEqual(before);
  // Older pages come in on the way.
  while (!(await message(anna, 'Number 1.').isVisible())) await scroll(-300);
  await pointAt('Number 1.', 'first');
  await mouse.up();
  expect(await copied()).toEqual(texts);

  // Now the first press lies in what is selected.
  await press();
  // Fewer than 30 of the 61 rows are in the page now, so the copy after the Shift click can't lean
  // on all the selected rows being there.
  await expect.poll(() => anna.locator('article').count()).toBeLessThan(30);
  await scroll(300);
  await pointAt('Number 60.', 'last');
  await keyboard.down('Shift');
  await press();
  await keyboard.up('Shift');
  expect(await copied()).toEqual(texts);

  // What changes its size during a press leaves the end in sight.
  const { width, height } = anna.viewportSize()!;
  await mouse.down();
  await anna.setViewportSize({ width, height: height - 200 });
  await anna.waitForTimeout(200);
  await mouse.up();
  const toEnd = () => list(anna).evaluate((it) => it.scrollHeight - it.clientHeight - it.scrollTop);
  await expect.poll(toEnd).toBeLessThan(1);
});

/** Notes for each painted frame how much of the list's height shows no message. */
const watchFrames = (page: Page) =>
  list(page).evaluate((frame) => {
    const emptyParts: number[] = [];
    Object.assign(globalThis, { emptyParts });
    // A message through a port arrives as a task of its own, after the frame in which it was
    // posted, so the measuring looks at what has been painted.
    const { port1, port2 } = new MessageChannel();
    let paintedAt = 0;
    port1.addEventListener('message', () => {
      // Something has scrolled since: this is not what was painted.
      if (frame.scrollTop !== paintedAt) return;
      const { top, bottom, height } = frame.getBoundingClientRect();
      const shown = [...frame.querySelectorAll('article')].reduce((sum, row) => {
        const box = row.getBoundingClientRect();
        // This is the part of the row inside the list. With the list's top at 100, a row from 90
        // to 150 counts 50; a row fully outside gives a negative number, which is taken as 0.
        const part = Math.min(box.bottom, bottom) - Math.max(box.top, top);
        return row.checkVisibility({ visibilityProperty: true }) ? sum + Math.max(0, part) : sum;
      }, 0);
      // Rows that cover 540 of 600 pixels give 0.1.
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
    // An observer is called only when a size changes, so the width swaps between 1 and 2 pixels in
    // each frame. Being fixed, the element doesn't push the page about.
    const beat = () => {
      pulse.style.width = pulse.style.width === '1px' ? '2px' : '1px';
      requestAnimationFrame(beat);
    };
    beat();
  });
