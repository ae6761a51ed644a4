/*
 * Checks that somebody who was offline for a while ends up with the right picture of the room,
 * whatever the others did meanwhile. Each row of a table supplies the steps, and the one check at
 * the end runs them in a fixed order: both enter, `before` sets the stage, Anna's line is cut,
 * `change` runs, the line comes back, and `seen` judges the result. Olga makes the changes as the
 * owner, so a row passes only if Anna's page catches up on what it could not be told at the time.
 */
import type { Page } from 'playwright-core';
import { sharePdf } from '../support/pdfOf.ts';
import { cardOf, check, choose, expect, startPoll } from '../support/visitor.ts';

interface People {
  olga: Page;
  anna: Page;
}

/** Something that the others do while Anna has no network. */
interface Missed {
  /** While all are connected. */
  before?(people: People): Promise<unknown>;
  /**
   * Runs with Anna's line already cut, so it should wait for things on Olga's page only: news of
   * the change can't reach Anna's yet.
   */
  change(people: People): Promise<unknown>;
  /** What Anna sees once her line is back. */
  seen(people: People): Promise<unknown>;
}

const chatButton = (page: Page) => page.getByTestId('chat-button');
const handButton = (page: Page) => page.getByTestId('raise-hand');
const pollsPanel = (page: Page) => page.locator('[data-panel-name=polls]');
/** People move after a delay by chance, and a session can't be changed for a while. */
const inTime = { timeout: 25_000 };

/**
 * Only assigns Anna to room 1. Nobody moves before `startSession`, and the number typed here is
 * the one that `isMoved` looks for.
 */
async function chooseBreakoutRoom({ olga }: People) {
  await olga.getByTestId('users-button').click();
  await olga.getByTestId('breakout-rooms').click();
  await olga.getByTestId('breakout-participant-card').filter({ hasText: 'Anna' }).getByRole('textbox').click();
  await olga.keyboard.type('1');
  await olga.keyboard.press('Enter');
}
const startSession = ({ olga }: People) => olga.getByRole('button', { name: 'Start session' }).click();
const isMoved = ({ anna }: People) => anna.getByText('You have been moved to Breakout Room 1').waitFor(inTime);

async function openPoll({ olga }: People) {
  await startPoll(olga, 'Shall we?', 'Yes / No');
  // Ends only when the question is on Olga's own page, so the poll has really begun before a row
  // goes on.
  await olga.getByTestId('poll-question-submit').waitFor();
}

/** Clicks through the settings of the room: each toggle with the section that it stands in. */
async function switchSettings(olga: Page, ...toggles: [section: string, id: string][]) {
  await olga.getByTestId('user-drop-down').click();
  await olga.locator('#edit-room-settings').click();
  for (const [section, id] of toggles) {
    await olga.locator(`#menu-${section}`).click();
    // A click flips the toggle whatever its state, so naming the same one in two calls puts it
    // back as it was.
    await olga.locator(`#${id}-toggle`).click();
  }
  await olga.getByTestId('save').click();
  // The save button goes away with the settings. Without this wait a following step could start
  // while they are still open.
  await olga.getByTestId('save').waitFor({ state: 'detached' });
}

/**
 * The first part completes `#menu-…`, the second `#…-toggle`: `chat` leads to `#menu-ChatSettings`
 * and `#disable-chat-toggle`.
 */
const hand: [string, string] = ['NotificationAndReactionSettings', 'toggle-hand-raising'];
const chat: [string, string] = ['ChatSettings', 'disable-chat'];

const missed: Record<string, Missed> = {
  'a breakout session begins': { before: chooseBreakoutRoom, change: startSession, seen: isMoved },
  'a breakout session ends': {
    async before(people) {
      await chooseBreakoutRoom(people);
      await startSession(people);
      await isMoved(people);
      // A trial click waits until the button can be clicked but doesn't press it. The time in
      // which a session can't be changed thus passes here, and `change` can end it at once while
      // Anna is away.
      await people.olga.getByRole('button', { name: 'Stop session' }).click({ trial: true, ...inTime });
    },
    change: ({ olga }) => olga.getByRole('button', { name: 'Stop session' }).click(),
    seen: ({ anna }) => anna.getByText('Session is over, you have been returned to Demo').waitFor(inTime),
  },
  'a breakout session begins and ends': {
    before: chooseBreakoutRoom,
    async change(people) {
      await startSession(people);
      // Waits for the button to be enabled, so Anna stays cut off for as long as that takes.
      await people.olga.getByRole('button', { name: 'Stop session' }).click(inTime);
    },
    async seen({ anna }) {
      // Who hears of the beginning alone has gone by then.
      await anna.waitForTimeout(7000);
      expect(await anna.getByText('You have been moved').count()).toBe(0);
    },
  },
  'a poll begins': {
    change: openPoll,
    seen: ({ anna }) => pollsPanel(anna).getByText('Shall we?').waitFor(),
  },
  'a poll ends': {
    async before(people) {
      await openPoll(people);
      // It leads to the results once more.
      await people.olga.getByText('Poll started').waitFor();
      // Anna must have the poll before the cut. A wait for `detached` is met at once by a panel
      // that was never there, and `seen` would prove nothing.
      await pollsPanel(people.anna).getByText('Shall we?').waitFor();
      await people.olga.getByTestId('polls-back').click();
    },
    change: ({ olga }) => olga.getByTestId('stop-poll-button').click(),
    seen: ({ anna }) => pollsPanel(anna).waitFor({ state: 'detached' }),
  },
  'hands are allowed and the chat is not': {
    async before({ olga, anna }) {
      // Shows that the button was there at first, so that its absence in `seen` is due to the
      // change.
      await chatButton(anna).waitFor();
      await switchSettings(olga, hand);
      await handButton(anna).waitFor({ state: 'detached' });
    },
    // Hands were switched off in `before`, so this second flip allows them again, while the chat
    // is flipped for the first time. Both go out with one save.
    change: ({ olga }) => switchSettings(olga, hand, chat),
    async seen({ anna }) {
      await handButton(anna).waitFor();
      await chatButton(anna).waitFor({ state: 'detached' });
    },
  },
  'the role of a moderator is taken back, and a poll begins': {
    async before({ olga, anna }) {
      await olga.getByTestId('users-button').click();
      await choose(olga, 'Anna', 'toggle-moderator-role');
      await anna.getByTestId('announcements').waitFor();
      // Leaves Anna with a half-written poll of her own, which has to give way to Olga's poll when
      // she returns without the role.
      await anna.getByTestId('polls-button').click();
      await anna.getByTestId('create-poll-button').click();
      await anna.getByTestId('poll-form-question').fill('Mine?');
    },
    async change(people) {
      // The same menu item gave the role in `before`; chosen again, it takes it back.
      await choose(people.olga, 'Anna', 'toggle-moderator-role');
      await openPoll(people);
    },
    async seen({ anna }) {
      await anna.getByText('Your role moderator has been revoked').waitFor();
      await pollsPanel(anna).getByText('Shall we?').waitFor();
      await anna.getByTestId('announcements').waitFor({ state: 'detached' });
    },
  },
  'they are let draw, as they asked, and made a moderator': {
    async before({ olga, anna }) {
      await sharePdf(olga, ['0 1 0']);
      // Anna has to ask while she is still connected, since Olga approves this request during the
      // cut.
      await anna.locator('#in-slot-take-demo-drawing-icon-button').click();
      await olga.getByTestId('users-button').click();
    },
    async change({ olga }) {
      await choose(olga, 'Anna', 'toggle-moderator-role');
      await olga.locator('#user-requests-icon-button').click();
      await olga.locator('#remote-drawing-approve-icon-button').first().click();
    },
    async seen({ anna }) {
      await anna.getByTestId('slot-annotations-panel').waitFor();
      await anna.getByTestId('announcements').waitFor();
    },
  },
  'the right to draw is taken back': {
    async before({ olga, anna }) {
      await sharePdf(olga, ['0 1 0']);
      await olga.getByTestId('users-button').click();
      await cardOf(olga, 'Anna').hover();
      await cardOf(olga, 'Anna').getByTestId('give-participant-drawing').click();
      await anna.getByTestId('slot-annotations-panel').waitFor();
    },
    change: ({ olga }) => olga.getByTestId('finish-participant-drawing').click(),
    async seen({ olga, anna }) {
      await anna.getByTestId('slot-annotations-panel').waitFor({ state: 'detached' });
      // And can be let draw anew.
      await cardOf(olga, 'Anna').hover();
      // Giving the right a second time shows that Olga's page, too, regards it as taken back, and
      // that Anna's page still reacts to it.
      await cardOf(olga, 'Anna').getByTestId('give-participant-drawing').click();
      await anna.getByTestId('slot-annotations-panel').waitFor();
    },
  },
};

check.for(Object.entries(missed))('who had no network while %s finds it so', async ([, row], { enter, cut }) => {
  const people = { olga: await enter('Olga', { isOwner: true }), anna: await enter('Anna') };
  await people.anna.waitForFunction(() => room!.chat.isChatReady);
  await row.before?.(people);
  const reconnect = await cut(people.anna);
  // Anna is away for at least five seconds, or longer if the change needs it: one of 1 second
  // leaves her offline for 5, one of 12 seconds for 12.
  await Promise.all([row.change(people), people.anna.waitForTimeout(5000)]);
  await reconnect();
  await row.seen(people);
});
