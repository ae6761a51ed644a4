/*
 * Checks what follows a call: the rating, the survey for those who lead calls, the ways back into
 * the room, and that nothing is carried over from one room to the next. The checks leave through
 * the page's own controls and mostly return through the browser's history, because that keeps the
 * application running with whatever it still remembers. What people answered is read from the
 * requests that the service recorded.
 */
import type { Page } from 'playwright-core';
import { askAsOwner } from '../support/person.ts';
import { check, expect, join, leave, tileOf, waitForCall } from '../support/visitor.ts';

check('a poor rating is explained before the person goes on', async ({ enter, service }) => {
  const anna = await enter('Anna');
  await leave(anna);
  await anna.getByTestId('feedback-rate-star-2').click();
  await anna.getByTestId('feedback-send').click();
  await anna.getByTestId('feedback-audio-category').click();
  const send = anna.getByTestId('feedback-submit');
  // There is nothing to send until a problem is named. "Other" blocks the button again until it is
  // described, even though the echo is already chosen.
  expect(await send.isDisabled()).toBe(true);
  await anna.getByText('There was an echo').click();
  await anna.getByText('Other', { exact: true }).click();
  expect(await send.isDisabled()).toBe(true);
  await anna.getByTestId('issue-description').fill('Barking');
  await anna.getByTestId('tab-button-video').click();
  await anna.getByText("My camera didn't work").click();
  // Without words it goes with its tab.
  await anna.getByText('Other', { exact: true }).click();
  await anna.getByTestId('tab-button-demo').click();
  await send.click();
  await anna.waitForURL('**/auth/signup*');
  // Stars and problems travel together: two buttons were pressed on the way, but a single request
  // may arrive.
  const [feedback, ...more] = await service.requests('POST /v1/analytics/feedback');
  expect(more).toEqual([]);
  expect(feedback!.body).toMatchObject({
    score: 2,
    endCallReason: 'Left',
    echo: true,
    otherAudioIssue: 'Barking',
    myCameraDidNotWork: true,
  });
});

check('who has led a real call is asked how they use calls until they answer', async ({ enter, service }) => {
  await enter('Boris');
  const olga = await enter('Olga', { isOwner: true });
  const endCall = async () => {
    await tileOf(olga, 'Boris').waitFor();
    // Moves the moment of joining back by 301 seconds, just over five minutes, so that the call
    // counts as a real one without the wait. Boris's tile comes first, since the call needs
    // somebody else in it.
    await olga.evaluate(() => room!.roomCall!.setJoinedAt(Date.now() - 301_000));
    await leave(olga);
  };
  const comeBack = async () => {
    // The address of the page after the call names the space too.
    await olga.waitForURL(({ pathname }) => pathname.startsWith('/space/'));
    await olga.goBack();
    await join(olga);
    await waitForCall(olga);
  };
  await endCall();
  // Skipping is no answer, so the survey has to come back after the next call.
  await olga.getByTestId('skip-button').click();
  await comeBack();
  await endCall();
  // One answer for each of the five questions, in their order. The last one, "Other", also wants
  // words of its own.
  for (const answer of ['Clients', 'Webinar', 'Daily or more often', 'Screen sharing', 'Other']) {
    await olga.getByText(answer, { exact: true }).click();
    if (answer === 'Other') await olga.getByTestId('question5-other-input').fill('Nothing much');
    await olga.getByTestId('next-button').click();
  }
  await olga.getByTestId('close-button').click();
  await comeBack();
  const [survey] = await service.requests('POST /v1/analytics/vq-user');
  expect(survey!.body).toMatchObject({ q1_interaction_type: 'clients', q5_issue: 'other', q5_comment: 'Nothing much' });

  await endCall();
  // Once the survey is answered, a call ends with the usual stars again.
  await olga.getByTestId('feedback-rate-star-5').waitFor();
});

check('who turns back before the next page has loaded gets the room anew', async ({ enter }) => {
  const anna = await enter('Anna');
  // Holds the code of the next page back for three seconds. The address changes at once, so the
  // person can turn back while that page is still loading.
  await anna.route('**/assets/EndCallPage-*.js', (route) => void setTimeout(() => void route.continue(), 3000));
  await leave(anna);
  await anna.waitForURL('**/end-call/demo?**');
  await anna.goBack();
  await anna.locator('#join-icon-button').waitFor();
});

check('back to a meeting in the installed application, whose pages have no web address', async ({ enter }) => {
  const anna = await enter('Anna');
  await leave(anna);
  await anna.getByTestId('feedback-rate-star-5').waitFor();
  // No browser opens pages of such a scheme, so here it only asks for them.
  const roomUrl = 'vortaxel://app.vortaxel.example/room/demo';
  // Puts the other address into the state of this history entry, which survives the reload. The
  // empty second argument is the unused title, and the page's own address stays as it is.
  await anna.evaluate((address) => {
    history.state.usr.roomUrl = address;
    history.replaceState(history.state, '');
    location.reload();
  }, roomUrl);
  const session = await anna.context().newCDPSession(anna);
  // Without this the session reports no events of the page. They tell of a navigation that was
  // asked for, even if the browser can't carry it out.
  await session.send('Page.enable');
  const asked: string[] = [];
  session.on('Page.frameRequestedNavigation', ({ url }) => asked.push(url));
  await anna.getByTestId('feedback-return').click();
  await expect.poll(() => asked).toEqual([roomUrl]);
});

const chatOf = (page: Page) => page.locator('#side-panel [data-panel-name=chat]');
const banner = (page: Page) => page.locator('[data-qa-id=announcement-popup]');

/**
 * Returns only when the message stands in the chat, so the next step can't overtake it.
 */
async function write(page: Page, text: string) {
  await chatOf(page).locator('textarea').fill(text);
  await page.keyboard.press('Enter');
  await chatOf(page).getByText(text).waitFor();
}

/** Four pages of one browser and a call take a busy machine their time. */
const timeout = 240_000;

check('nothing of a room, a call or an event reaches the next page', { timeout }, async ({ enter, visit, service }) => {
  // Prepares a show whose chat greets with its own name at offset 0, so that each preview can be
  // told from the other.
  const prepareShow = async (name: string) => {
    const show = { name, type: 'webinar', assetId: 'welcome-show', readinessStatus: 'published' };
    const { id } = await (await askAsOwner(service, 'POST', 'playbacks', show)).json();
    await askAsOwner(service, 'PUT', `playbacks/${id}`, show);
    const chat = {
      users: [{ id: 'nora', displayName: 'Nora' }],
      messages: [{ offset: 0, data: { id, userId: 'nora', text: `Welcome to ${name}` } }],
    };
    await askAsOwner(service, 'PUT', `playbacks/${id}/timeline`, { duration: 240_000, announcements: [], chat });
  };
  for (const name of ['Monday', 'Tuesday']) await prepareShow(name);
  service.hosted.userByEmail(service.owner.email)!.username = 'Olga';

  const olga = await visit({ isOwner: true });
  // A mark that any full load of the page would wipe out. It is looked for near the end: had the
  // page been loaded anew, nothing could have been carried over and the check would prove nothing.
  await olga.evaluate(() => Object.assign(window, { isSamePage: true }));
  const preview = async (name: string) => {
    await olga.getByTestId('auto-webinars-link').click();
    await olga.locator('[data-qa=playbackCard]').filter({ hasText: name }).getByTestId('preview-playback').click();
    await olga.locator('button[type=submit]').click();
    await chatOf(olga).getByText(`Welcome to ${name}`).waitFor();
    await write(olga, `Only for ${name}`);
  };
  // Steps back through the history instead of opening the address, which would start the
  // application afresh.
  const joinByBack = async () => {
    while (!olga.url().endsWith('/room/demo')) await olga.goBack();
    await join(olga);
    await waitForCall(olga);
  };
  const leavePreview = async () => {
    await olga.getByTestId('leave-room').click();
    await olga.getByTestId('apply-dialog-button').click();
  };

  await olga.getByTestId('back-to-space').click();
  await preview('Monday');
  await leavePreview();

  const anna = await enter('Anna');
  await joinByBack();
  await write(olga, 'Only for the call');
  await chatOf(anna).getByText('Only for the call').waitFor();
  // From here to the end of the call as much as possible is left behind: a reaction, a banner, a
  // chat in its own window and an open panel of polls.
  await anna.getByTestId('heart').click();
  await olga.getByTestId('announcements').click();
  await olga.getByTestId('announcements-create').click();
  await olga.getByTestId('announcement-title').fill('New course');
  await olga.getByTestId('announcement-text').fill('Only today');
  await olga.getByTestId('announcement-button-text').fill('Read more');
  await olga.getByTestId('announcement-url').fill('example.com');
  await olga.getByTestId('announcement-save').click();
  await olga.getByTestId('announcementCard-action').click();
  await banner(olga).waitFor();
  await olga.getByTestId('chat-button').click();
  const opened = olga.waitForEvent('popup');
  await olga.locator('[data-stats=ui_chat_popup_window]').click();
  const chatWindow = await opened;
  await chatWindow.getByText('Only for the call').waitFor();
  await olga.getByTestId('polls-button').click();
  await leave(olga);
  await olga.getByTestId('feedback-rate-star-5').click();
  await olga.getByTestId('feedback-send').click();
  // The separate chat window belongs to the call and must close with it.
  expect(chatWindow.isClosed()).toBe(true);

  await preview('Monday');
  // The welcome of the show is already visible, so these zeros speak of a page that has been
  // drawn. The `id` given to `expect` names the control that fails.
  expect(await banner(olga).count()).toBe(0);
  for (const id of ['Camera', 'Microphone', 'announcements', 'polls-button', 'raise-hand'])
    expect(await olga.getByTestId(id).count(), id).toBe(0);
  expect(await olga.getByTestId('heart').textContent()).toBe('');
  await leavePreview();
  await preview('Tuesday');
  // "Only for Tuesday" is the one match allowed. A second would come from Monday's show or from
  // the call.
  expect(await chatOf(olga).getByText('Only for').count()).toBe(1);
  expect(await olga.evaluate(() => 'isSamePage' in window)).toBe(true);
  await olga.getByTestId('leave-room').click();
  // Goes back while the question about leaving is still open. The dialog must not stay over the
  // next page.
  await olga.goBack();
  await olga.getByTestId('space-link').waitFor();
  expect(await olga.getByTestId('apply-dialog-button').count()).toBe(0);

  await joinByBack();
  await write(olga, 'Back again');
  await chatOf(anna).getByText('Back again').waitFor();
  // Anna has kept the call going, so what belongs to it, here the banner, must return with Olga.
  await banner(olga).getByText('New course').waitFor();
  // The capital letters matter: "Only for Monday" and "Only for Tuesday" would match, while "Only
  // for the call" is at home here and doesn't.
  for (const page of [olga, anna])
    expect(
      await chatOf(page)
        .getByText(/Only for (M|T)/)
        .count(),
    ).toBe(0);
});
