/*
 * Plays an owner and other people on separate pages and follows polls from the form to the
 * results. `write` fills in a form and leaves it unsaved, so a test can still change options and
 * settings; `answer` sends a reply and waits for the thanks. Results are read from the polls panel
 * of whoever should or should not see them. Where the outcome depends on two things meeting, a
 * route handler holds a request back until the other has happened, so the order does not rest on
 * luck.
 */
import type { Page, Route } from 'playwright-core';
import { check as base, choose, expect, join, startPoll } from '../support/visitor.ts';

/** `come` brings somebody into the call, with the chat that carries the polls. */
const check = base.extend('come', async ({ enter }) => {
  return async (name: string, { isOwner = false } = {}) => {
    const page = await enter(name, { isOwner });
    // The polls come by way of the chat, so nobody is handed to a test before it is ready.
    await page.waitForFunction(() => room!.chat.isChatReady);
    // Owners alone open the panel by hand. For the others it appears when a poll starts, and
    // several tests rely on that.
    if (isOwner) await page.getByTestId('polls-button').click();
    return page;
  };
});

const panel = (page: Page) => page.locator('[data-panel-name=polls]');
/**
 * Gives one text for each row, with white space between the cells, hence the `\s+` in the
 * patterns. It does not wait and yields an empty array without a table, so it is mostly polled.
 */
const rows = (page: Page) => panel(page).locator('tbody tr').allInnerTexts();

/**
 * Expects the list of polls to be in view, and ends with the form still open: saving is left to
 * the caller.
 */
async function write(page: Page, question: string, type: string) {
  await page.getByTestId('create-poll-button').click();
  await page.getByTestId('poll-form-question').fill(question);
  await chooseType(page, type);
}

async function chooseType(page: Page, type: string) {
  await page.locator('#poll-form-answer-type-select').click();
  await page.getByRole('option', { name: type }).click();
}

/**
 * The options are pressed in the order given, repeats included, so a second press can take a
 * choice back. Without options it sends what already stands in the open field. The thanks are
 * awaited, so this cannot be used for an answer that is to be refused.
 */
async function answer(page: Page, ...options: string[]) {
  for (const option of options) await panel(page).getByText(option, { exact: true }).click();
  await page.getByTestId('poll-question-submit').click();
  await page.getByRole('alert').getByText('Thank you').waitFor();
}

check('a test is written, run, answered by two and ended; its results stay', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const anna = await come('Anna');
  const boris = await come('Boris');

  await write(olga, 'What next?', 'A / B / C / D');
  // The next one is begun before it is stored.
  const isNextBegun = async (route: Route) => {
    await expect.poll(() => olga.getByTestId('poll-form-question').inputValue()).toBe('Two and two?');
    await route.continue();
  };
  // Just the first request is held. The handler waits for a form that says "Two and two?", and
  // once that poll is saved itself the form may no longer be there.
  await olga.route('**/polls/create', isNextBegun, { times: 1 });
  const isStored = olga.waitForResponse('**/polls/create');
  await olga.getByTestId('poll-form-save').click();
  await olga.getByTestId('polls-back').click();
  await write(olga, 'Two and two?', 'A / B / C / D');
  await isStored;
  await olga.locator('#poll-form-with-answer-toggle').check();
  // `nth` counts from zero, so this marks the second option, B, as the right one.
  await olga.locator('[name=poll-option-valid]').nth(1).check();
  await olga.getByTestId('poll-form-settings').click();
  await olga.locator('#poll-settings-show-correct-answer-toggle').check();
  // The second click comes when the same place leads out of the editor.
  await olga.getByTestId('polls-back').dblclick({ delay: 200 });
  await olga.getByTestId('poll-form-save').click();
  // Two polls are in the list by now, so the button is looked for within the article of this one.
  await olga.getByRole('article').filter({ hasText: 'Two and two?' }).getByTestId('start-poll-button').click();

  // The second choice takes the place of the first.
  await answer(anna, 'A', 'B');
  // The table names options by number from one: A is 1 and B is 2. Anna's last choice was B, the
  // right one; Boris's C below is 3 and wrong.
  await expect.poll(() => rows(olga)).toContainEqual(expect.stringMatching(/Anna\s+2\s+✅/));
  await answer(boris, 'C');
  await expect.poll(() => rows(olga)).toContainEqual(expect.stringMatching(/Boris\s+3\s+❌/));
  // Olga has not answered, which shows as a dash and a clock while the poll runs. After its end
  // the same row carries an exclamation mark instead.
  expect(await rows(olga)).toContainEqual(expect.stringMatching(/Olga\s+–\s+⏰/));
  const highlights = panel(boris).locator('[data-highlight]');
  await expect
    .poll(() => highlights.evaluateAll((all) => all.map((one) => one.dataset.highlight)))
    .toEqual(['correct', 'incorrect']);
  // For people who don't tell the colours apart.
  expect(await panel(boris).ariaSnapshot()).toMatch(/B\s✓/);
  // Results are the moderator's here.
  expect(await boris.getByRole('tab').count()).toBe(0);

  await olga.getByRole('tab', { name: 'Answers distribution' }).click();
  // Three people are counted, silent Olga among them. B and C have one voice each, and 1 of 3 is
  // 33%, so the text stands there twice.
  expect(await panel(olga).getByText('1 (33%)').count()).toBe(2);
  await olga.getByTestId('polls-back').click();
  // The second click comes when the same place offers to start the next poll.
  await olga.getByTestId('stop-poll-button').dblclick({ delay: 200 });
  await expect.poll(() => panel(anna).count()).toBe(0);
  await olga.getByTestId('restart-poll-button').waitFor();
  await olga.getByRole('button', { name: 'Two and two?' }).click();
  await olga.getByText('Poll has ended').waitFor();
  // The emoji is followed by the invisible variation selector U+FE0F, which the pattern has to
  // name because no white space or letter stands for it.
  await expect.poll(() => rows(olga)).toContainEqual(expect.stringMatching(/Olga\s+–\s+❗\ufe0f/));
  await olga.getByRole('tab', { name: 'Answers distribution' }).click();
  // Anna and Boris answered, Olga did not: two of three.
  await olga.getByText('2/3').waitFor();

  // An answer that comes after the end is refused, and the panel has closed by then.
  await olga.getByTestId('polls-back').click();
  await olga.getByTestId('restart-poll-button').click();
  await olga.getByTestId('apply-dialog-button').click();
  // Anna's vote is held until her panel has gone, which happens when Olga stops the poll. The vote
  // therefore arrives after the end, though it was sent before.
  await anna.route('**/polls/vote', async (route) => {
    await panel(anna).waitFor({ state: 'detached' });
    await route.continue();
  });
  await panel(anna).getByText('B', { exact: true }).click();
  // Pressed directly and not through `answer`, which would wait for thanks that do not come.
  await anna.getByTestId('poll-question-submit').click();
  await olga.getByTestId('polls-back').click();
  await olga.getByTestId('stop-poll-button').click();
  await anna.getByText('Failed to send answer').waitFor();

  // What was answered goes before the question is changed.
  const card = olga.getByRole('article').filter({ hasText: 'Two and two?' });
  await card.getByTestId('poll-actions-dropdown').click();
  await olga.locator('#edit-poll-button').click();
  await olga.getByTestId('poll-reset-stats-and-edit').click();
  await olga.getByTestId('poll-form-save').click();
  // The button to start, not the one to restart: with its answers gone the poll counts as one that
  // has not been run.
  await card.getByTestId('start-poll-button').waitFor();
});

check('several answers may be chosen, and who comes later is asked as well', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  await write(olga, 'What to eat?', 'A / B / C / D');
  await olga.getByPlaceholder('Answer choice').last().fill('Cake');
  // The same type is chosen once more over a changed option. There must still be four options
  // afterwards, because the one added later is expected to be number 5.
  await chooseType(olga, 'A / B / C / D');
  await olga.getByTestId('poll-form-save').click();
  // One more is wanted before it starts.
  await olga.getByTestId('poll-actions-dropdown').click();
  await olga.locator('#edit-poll-button').click();
  await olga.locator('#poll-form-multiselect-toggle').check();
  await olga.getByTestId('poll-form-add-option').click();
  await olga.getByPlaceholder('Answer choice').last().fill('Soup');
  await olga.getByTestId('poll-form-save').click();
  await olga.getByTestId('start-poll-button').click();
  await olga.getByTestId('poll-question-submit').waitFor();

  const anna = await come('Anna');
  // The third one is taken back.
  await answer(anna, 'Soup', 'A', 'B', 'B');
  // B was pressed twice and is out again, which leaves Soup and A. They are listed in the order of
  // choosing, 5 before 1, and not sorted.
  await expect.poll(() => rows(olga)).toContainEqual(expect.stringMatching(/Anna\s+5, 1/));
  await anna.reload();
  await join(anna);
  await anna.getByText('Thank you').waitFor();
  // The reloaded page has to get both choices back from what was stored, as nothing is pressed
  // after the reload.
  expect(await panel(anna).locator('input:checked').count()).toBe(2);
});

check('a poll that was left running ends with the call, and asks nobody in the next one', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const anna = await come('Anna');
  await write(olga, 'Who has done the homework?', 'Open-ended answer');
  await olga.getByTestId('poll-form-save').click();
  await olga.getByTestId('start-poll-button').click();
  await anna.getByTestId('poll-question-submit').waitFor();

  await olga.getByTestId('leave-room').click();
  await olga.locator('#end-call').click();
  await olga.getByTestId('apply-dialog-button').click();
  for (const page of [olga, anna]) await page.waitForURL('**/end-call/**');
  const boris = await come('Boris');
  // A poll left over would need a moment to show itself. After that the chat must still be what
  // Boris sees, with its text field.
  await boris.waitForTimeout(1000);
  await boris.locator('[data-panel-name=chat]').getByRole('textbox').waitFor();
  for (const page of [olga, anna]) {
    // The notice of the start is expected and left out. Anything else, such as an error from
    // ending the poll together with the call, would fail the test.
    const notices = page.locator('.Toastify__toast').filter({ hasNotText: 'Poll started' });
    expect(await notices.allInnerTexts()).toEqual([]);
  }
});

check("people read each other's open answers without names", async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const anna = await come('Anna');
  await write(olga, 'What is missing?', 'Open-ended answer');
  await olga.getByTestId('poll-form-settings').click();
  await olga.locator('#poll-settings-show-answers-to-participants-toggle').check();
  await olga.locator('#poll-settings-auto-finish-timer-toggle').check();
  await olga.getByTestId('polls-back').click();
  await olga.getByTestId('poll-form-save').click();
  await olga.getByTestId('start-poll-button').click();
  // The seconds are left open, since some time passes between the start and the look at the clock.
  await anna.getByText(/Poll will finish in 4:\d\d/).waitFor();

  await olga.getByTestId('poll-question-open-ended').fill('More light');
  await answer(olga);
  // The answer must have arrived before its absence from the panel means anything. Without this
  // wait the count of zero could pass merely because nothing had come yet.
  await anna.waitForFunction(() => room!.polls.participantAnswers.length === 1);
  expect(await panel(anna).getByText('More light').count()).toBe(0);
  await anna.getByTestId('poll-question-open-ended').fill('Quiet');
  await answer(anna);
  for (const page of [olga, anna]) {
    // Sorted, so it does not matter whose answer comes first. The texts must match entirely, which
    // leaves no room for a name beside them.
    await expect
      .poll(async () => (await panel(page).locator('li').allInnerTexts()).toSorted())
      .toEqual(['More light', 'Quiet']);
  }
});

check('who is made a moderator while a poll runs finds it in the list', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const anna = await come('Anna');
  await write(olga, 'What next?', 'Open-ended answer');
  await olga.getByTestId('poll-form-save').click();
  await olga.getByTestId('start-poll-button').click();
  await anna.getByTestId('poll-question-submit').waitFor();

  // The new role starts the chat anew, and meanwhile nobody can ask for the list.
  for (const path of ['**/polls/current*', '**/get-initial*']) {
    await anna.route(path, async (route) => {
      // A second's delay on both requests keeps the gap open long enough for the new role to fall
      // into it.
      await new Promise((resolve) => setTimeout(resolve, 1000));
      await route.continue();
    });
  }
  // Done through the page's own `room`, as Olga, so the people panel need not be opened. This call
  // takes the peer itself and not its id.
  await olga.evaluate(async () => {
    const { roomCall, participantPeers } = room!;
    const peer = participantPeers.find(({ name }) => name === 'Anna')!;
    await roomCall!.moderation.grantTemporaryRole(peer, 'role_room_co-moderator');
  });
  // This button belongs to a running poll in the moderator's list, so seeing it means that the
  // list was loaded after all.
  await anna.getByTestId('stop-poll-button').waitFor();
});

check('a poll that begins while the chat begins anew is shown once it is there', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const anna = await come('Anna');
  await olga.getByTestId('users-button').click();
  await choose(olga, 'Anna', 'toggle-moderator-role');
  // Taken as the sign that Anna's role has arrived. The route is set after it, so the chat's start
  // for the first change is not held up.
  await anna.getByTestId('announcements').waitFor();

  // Whoever loses the role joins the chat again.
  let goOn = () => {};
  // A promise runs its executor at once, so `goOn` is the real `resolve` before anything can call
  // it.
  const isPollSeen = new Promise<void>((resolve) => (goOn = resolve));
  await anna.route('**/get-initial*', async (route) => {
    await isPollSeen;
    await route.continue();
  });
  // Both begin together, so the request is not missed. When this is over, Anna has asked for the
  // chat but has no reply yet, and the poll starts in that gap.
  await Promise.all([anna.waitForRequest(/get-initial/), choose(olga, 'Anna', 'toggle-moderator-role')]);
  await startPoll(olga, 'What next?', 'Open-ended answer');
  // The poll has to be running before the chat is let go, or Anna could simply receive it in the
  // usual way.
  await olga.getByTestId('poll-question-submit').waitFor();
  goOn();
  await panel(anna).getByText('What next?').waitFor();
});

check('every moderator sees which answers are right while a test runs, and nobody else does', async ({ come }) => {
  const [olga, vera, anna] = [await come('Olga', { isOwner: true }), await come('Vera'), await come('Anna')];
  await olga.getByTestId('users-button').click();
  await choose(olga, 'Vera', 'toggle-moderator-role');
  await vera.getByTestId('announcements').waitFor();

  await olga.getByTestId('polls-button').click();
  await write(olga, 'Two and two?', 'A / B / C / D');
  await olga.locator('#poll-form-with-answer-toggle').check();
  await olga.locator('[name=poll-option-valid]').nth(1).check();
  await olga.getByTestId('poll-form-settings').click();
  await olga.locator('#poll-settings-show-answers-to-participants-toggle').check();
  await olga.getByTestId('polls-back').click();
  await olga.getByTestId('poll-form-save').click();
  // A look at it goes with a click beside it.
  await olga.getByTestId('view-poll-button').click();
  await olga.mouse.click(4, 400);
  await olga.getByTestId('start-poll-button').click();

  await answer(anna, 'B');
  await answer(vera, 'B');
  // Vera has her role from Olga and does not own the room, yet both must see the same marks. B is
  // option 2 for Anna and Vera alike.
  for (const page of [olga, vera]) {
    for (const name of ['Anna', 'Vera']) {
      await expect.poll(() => rows(page)).toContainEqual(expect.stringMatching(new RegExp(`${name}\\s+2\\s+✅`)));
    }
  }
  const highlights = (page: Page) => panel(page).locator('[data-highlight]').count();
  // Vera sees one mark, on the right option she chose. Anna chose the same and may read the
  // others' answers, but gets no mark, since showing the right answer was not switched on here.
  expect([await highlights(vera), await highlights(anna)]).toEqual([1, 0]);
});

check(
  'nothing that somebody writes goes when others act or the line is lost',
  { timeout: 240_000 },
  async ({ come, cut }) => {
    const [olga, vera, anna] = [await come('Olga', { isOwner: true }), await come('Vera'), await come('Anna')];
    await olga.getByTestId('users-button').click();
    // The chat begins anew with the new role, and takes no poll meanwhile.
    const isChatThere = vera.waitForResponse('**/chat/get-initial*');
    await choose(olga, 'Vera', 'toggle-moderator-role');
    await vera.getByTestId('polls-button').click();
    await write(vera, 'What next?', 'Open-ended answer');
    await isChatThere;
    await vera.getByTestId('poll-form-save').click();

    await olga.getByTestId('polls-button').click();
    await olga.getByTestId('create-poll-button').click();
    const question = olga.getByTestId('poll-form-question');
    // Left unfinished on purpose: the question mark is typed after the connection was lost, and
    // "Where to?" must come out whole.
    await question.fill('Where to');
    await vera.getByTestId('start-poll-button').click();
    const answerField = anna.getByTestId('poll-question-open-ended');
    // The same for an answer: "More li" before the loss and "ght" after it make "More light".
    await answerField.fill('More li');
    for (const page of [olga, anna]) {
      const reconnect = await cut(page);
      await page.waitForTimeout(2000);
      // The wait is set up before `reconnect` is called, so the loading of the polls that follows
      // is not missed. Going on earlier would not show whether that loading spares the drafts.
      await Promise.all([page.waitForResponse(/polls.current.*includeAnswered/), reconnect()]);
    }
    await question.pressSequentially('?');
    // Leaving for the chat and coming back is a second trial for the draft, besides the lost
    // connection.
    await anna.getByTestId('chat-button').click();
    await anna.getByTestId('polls-button').click();
    // Puts the caret behind the restored text, so the rest is added at its end.
    await answerField.press('End');
    await answerField.pressSequentially('ght');
    await anna.getByTestId('poll-question-submit').click();

    await olga.getByTestId('chat-button').click();
    await olga.getByTestId('polls-button').click();
    expect(await question.inputValue()).toBe('Where to?');
    await olga.getByTestId('polls-back').click();
    await olga.getByRole('button', { name: 'What next?' }).click();
    await panel(olga).getByText('More light').waitFor();

    // Somebody else was faster: the list says so at once.
    await vera.getByTestId('polls-back').click();
    await vera.getByTestId('stop-poll-button').click();
    await olga.getByTestId('polls-back').click();
    await olga.getByTestId('restart-poll-button').waitFor();
    await vera.getByTestId('restart-poll-button').waitFor();
    // A moment after the end of a poll the lists are loaded once more.
    await olga.waitForTimeout(3000);
    await vera.getByTestId('poll-actions-dropdown').click();
    await vera.locator('#delete-poll-button').click();
    await vera.getByTestId('poll-delete-ok').click();
    await vera.getByText('Poll was deleted').waitFor();
    await vera.getByTestId('poll-delete-ok').waitFor({ state: 'detached' });
    // Olga's list still offers the poll that Vera has deleted. The attempt must fail with a notice
    // and also take the stale entry out of her list.
    await olga.getByTestId('restart-poll-button').click();
    await olga.getByTestId('apply-dialog-button').click();
    await olga.getByText('Failed to start poll').waitFor();
    await olga.getByTestId('restart-poll-button').waitFor({ state: 'detached' });
  },
);
