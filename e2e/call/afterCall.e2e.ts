import { check, expect, leave, tileOf } from '../support/visitor.ts';

check('a poor rating is explained before the person goes on', async ({ enter, service }) => {
  const anna = await enter('Anna');
  await leave(anna);
  await anna.getByTestId('feedback-rate-star-2').click();
  await anna.getByTestId('feedback-send').click();
  await anna.getByTestId('feedback-audio-category').click();
  const send = anna.getByTestId('feedback-submit');
  expect(await send.isDisabled()).toBe(true);
  await anna.getByText('There was an echo').click();
  await anna.getByText('Other', { exact: true }).click();
  expect(await send.isDisabled()).toBe(true);
  await anna.getByTestId('issue-description').fill('Barking');
  await anna.getByTestId('tab-button-video').click();
  await anna.getByText("My camera didn't work").click();
  await send.click();
  await anna.waitForURL('**/auth/signup*');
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

check('who has led a real call is asked once how they use calls', async ({ enter, service }) => {
  await enter('Boris');
  const leadCall = async () => {
    const olga = await enter('Olga', { isOwner: true });
    await tileOf(olga, 'Boris').waitFor();
    await olga.evaluate(() => room!.roomCall!.setJoinedAt(Date.now() - 301_000));
    await leave(olga);
    return olga;
  };
  const olga = await leadCall();
  for (const answer of ['Clients', 'Webinar', 'Daily or more often', 'Screen sharing', 'Other']) {
    await olga.getByText(answer, { exact: true }).click();
    if (answer === 'Other') await olga.getByTestId('question5-other-input').fill('Nothing much');
    await olga.getByTestId('next-button').click();
  }
  await olga.getByTestId('close-button').click();
  await olga.waitForURL('**/space/*');
  const [survey] = await service.requests('POST /v1/analytics/vq-user');
  expect(survey!.body).toMatchObject({ q1_interaction_type: 'clients', q5_issue: 'other', q5_comment: 'Nothing much' });

  await (await leadCall()).getByTestId('feedback-rate-star-5').waitFor();
});

check('who turns back before the next page has loaded gets the room anew', async ({ enter }) => {
  const anna = await enter('Anna');
  await anna.route('**/assets/EndCallPage-*.js', (route) => void setTimeout(() => void route.continue(), 3000));
  await leave(anna);
  await anna.waitForURL('**/end-call/demo?**');
  await anna.goBack();
  await anna.locator('#join-icon-button').waitFor();
});
