/*
 * Drives the plans page in a real browser while the state behind it stays within reach of the
 * checks: they write `planId` straight into the user held by `service.hosted` and read back the
 * requests that the service has recorded. Each check but the last signs somebody in on a page that
 * stands at `/v1/health`, and only then opens the page it is about. Purchases go through the form
 * in the `#pay-form` frame, and the plan changes when the service hears of the payment, not when
 * the form closes. The last check follows the free plan into a call and past its time limit.
 */
import type { Page } from 'playwright-core';
import { PlanId } from '#shared/accounts.ts';
import { plans } from '../../service/state/plans.ts';
import { check, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

/**
 * Finds the card by its heading. A name given as a string matches any part of the heading,
 * whatever the case, and the locator is looked up anew at each use, so it outlives a reload.
 */
const planCard = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) });
const congratulationOn = (page: Page) => page.getByRole('dialog').filter({ hasText: 'The plan has been purchased :)' });

/** Pays in the form that has opened over the page, and closes it. */
async function pay(page: Page) {
  const form = page.frameLocator('#pay-form');
  // The form turns its button into "Paid" once the payment has gone through. Closing before that
  // is another case, which has a check of its own below.
  await form.getByRole('button', { name: 'Pay' }).click();
  await form.getByRole('button', { name: 'Paid' }).waitFor();
  // The driver may wait in vain for the end of a click that takes its frame away.
  const isGone = page.locator('#pay-form').waitFor({ state: 'detached' });
  // Whichever comes first ends the wait. `Promise.race` also handles the promise that loses, so a
  // click that fails later, because its frame has gone, raises no unhandled rejection.
  await Promise.race([isGone, form.getByRole('button', { name: 'Close' }).click()]);
}

check('an owner compares the plans, buys one as a subscription and sees it in force', async ({ open, service }) => {
  const owner = service.hosted.userByEmail(service.owner.email)!;
  // Set before the page opens, so that the first plan it reads is the free one.
  owner.planId = PlanId.vortaxel_free;
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  // The address inside a space must lead to the common one and keep its query: `ORDERSUM=1500` is
  // needed again when the form opens.
  await page.goto('/space/some/plans?ORDERSUM=1500');
  await page.waitForURL('/plans?ORDERSUM=1500');
  await page.getByText('Your current plan is Free').waitFor();

  const card = (name: string) => planCard(page, name);
  expect(await card('Free').getByRole('button').isDisabled()).toBe(true);
  // The price on the card follows the chosen period: 882 ₽ before the click, 930 ₽ for three
  // months.
  await card('Personal').getByText('882 ₽').waitFor();
  await page.getByRole('button', { name: '3 months' }).click();
  await card('Personal').getByText('930 ₽').waitFor();

  const buy = card('Personal').getByRole('button', { name: 'Purchase subscription' });
  // The hyphen is refused, and a refused code blocks the purchase altogether instead of being left
  // out of it.
  await page.getByLabel('Promo code').fill('START-10');
  await page.getByText('Invalid characters').waitFor();
  expect(await buy.isDisabled()).toBe(true);
  // As Windows copies a word.
  await page.getByLabel('Promo code').fill('START10 ');
  // The click waits until the button is enabled again, so it also proves that the space after the
  // code does no harm. The request below carries `START10` without it.
  await buy.click();

  // The sum comes from the address: the card says 930 ₽, the form 1500 RUB.
  await page.frameLocator('#pay-form').getByText('1500 RUB').waitFor();
  // Nothing is bought before it is paid.
  expect(owner.planId).toBe(PlanId.vortaxel_free);
  await pay(page);
  const congratulation = congratulationOn(page);
  await congratulation.getByTestId('dialog-close').click();
  // `page.request` shares the cookies of the page, so the service answers for the same person. The
  // date is taken from it because it depends on the day of the run.
  const { subscriptionEndsAt } = await (await page.request.get('/v1/users/me')).json();
  // The German medium style gives day, month and year with dots, as in 05.03.2030.
  const end = new Date(subscriptionEndsAt).toLocaleDateString('de', { dateStyle: 'medium' });
  await page.getByText(`Your current plan is Personal. Subscription will automatically renew on ${end}`).waitFor();
  expect(await card('Personal').getByRole('button', { name: 'Current plan' }).isDisabled()).toBe(true);
  // Matching against an array also compares its length, so this proves that there was a single
  // payment as well as what it held.
  expect((await service.requests('POST /v1/payments')).map(({ body }) => body)).toMatchObject([
    { planId: PlanId.vortaxel_personal_may26_3m, isRecurrent: true, promoCode: 'START10', paymentSystem: 'prodamus' },
  ]);

  // Once: neither a reload nor another visit brings it again.
  await page.reload();
  // `count()` doesn't wait. Without this line it could return 0 merely because the page was still
  // empty.
  await page.getByText('Your current plan is Personal').waitFor();
  expect(await congratulation.count()).toBe(0);
});

check('a payment that takes its time is not made twice, and congratulated with the plan', async ({ open, service }) => {
  service.hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_free;
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/plans');
  // The form says that it is paid, and the service doesn't hear of it yet.
  const payments: string[] = [];
  // Answers in place of the service with an empty success: the form believes that it is paid,
  // while the plan stays as it was. The address is kept to deliver the same payment later.
  await page.route('**/pay-form/*', (route) => {
    payments.push(route.request().url());
    return route.fulfill();
  });
  const buy = planCard(page, 'Personal').getByRole('button');
  await buy.click();
  await pay(page);
  // The button must stay blocked while the payment is on its way, after a reload too, so the page
  // can't keep this in its memory alone. Other plans remain open to purchase.
  await expect.poll(() => buy.isDisabled()).toBe(true);
  await page.reload();
  await page.getByText('Your current plan is Free').waitFor();
  await expect.poll(() => buy.isDisabled()).toBe(true);
  expect(await planCard(page, 'Business').getByRole('button').isEnabled()).toBe(true);
  expect(await congratulationOn(page).count()).toBe(0);

  // Sent from the runner and not from the page, so the route above doesn't catch it and the
  // service hears of the payment at last. The page has to notice without a reload.
  await fetch(payments[0]!, { method: 'POST' });
  await congratulationOn(page).waitFor();
  await page.getByText('Your current plan is Personal').waitFor();
});

check('who closes the form before the bank has answered buys the plan once', async ({ open, service }) => {
  service.hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_free;
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/plans');
  const buy = planCard(page, 'Personal').getByRole('button');
  // Closes the form without paying and returns the number of its order. The number is read first,
  // since it stands in the address of a frame that is about to vanish.
  const closeForm = async () => {
    const form = page.locator('#pay-form');
    const order = new URL((await form.getAttribute('src'))!).searchParams.get('order')!;
    const isGone = form.waitFor({ state: 'detached' });
    await Promise.race([isGone, form.contentFrame().getByRole('button', { name: 'Close' }).click()]);
    return order;
  };
  // Whoever has only looked may buy at once.
  await buy.click();
  await closeForm();
  await buy.click();
  // This second order is the one that gets paid. The first is abandoned for good.
  const order = await closeForm();
  await page.reload();
  await page.getByText('Your current plan is Free').waitFor();
  // The page reads the person's plan once more when it opens.
  await page.waitForLoadState('networkidle');
  await fetch(`${service.origin}/pay-form/${order}`, { method: 'POST' });
  // The page still believes in the free plan, so its button can be pressed. The press must
  // discover the paid order and congratulate instead of opening another form.
  await buy.click();
  await congratulationOn(page).waitFor();
  await page.getByText('Your current plan is Personal').waitFor();
  // Three presses, two payments: the last press made none.
  expect(await service.requests('POST /v1/payments')).toHaveLength(2);
});

check("another brand's plans are the free one and its own for firms", async ({ open, service }) => {
  // Borrows every other field from the first real plan, so that the answers keep the shape that
  // the page expects.
  const describe = (alias: PlanId, price: number) => ({ ...plans[0]!, id: alias, alias, price });
  const free = describe(PlanId.free, 0);
  const personal = [PlanId.personal_feb1925_1m, PlanId.personal_feb1925_12m].map((alias) => describe(alias, 690));
  const items = [free, ...personal, describe(PlanId.enterprise_feb17, -1)];
  await service.answer({ path: '/v1/plans', status: 200, body: { items } });
  // The page reads the own plan more than once, hence `times`.
  await service.answer({ path: '/v1/plans/current', status: 200, body: free, times: 9 });
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/plans?client=skarnovetic');
  await planCard(page, 'Basic').waitFor();
  // Four plans are served and two are shown: both personal ones are left out, and the free one is
  // headed "Basic". `allInnerTexts` doesn't wait, which is why a card is awaited first.
  expect(await page.getByRole('article').getByRole('heading').allInnerTexts()).toEqual(['Basic', 'Enterprise']);
  expect(await planCard(page, 'Enterprise').getByRole('button').isEnabled()).toBe(true);
});

check('a plan that is bought from the profile holds in the space behind it', async ({ open, service }) => {
  service.hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_free;
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(`/space/${[...service.hosted.spaces.keys()][0]}`);
  await page.getByText('Plan: Free').waitFor();
  // Waiting for "Plan: Free" makes sure that the dialog has shown the old plan before anything is
  // bought.
  const openProfile = async () => {
    await page.locator('#basic-user-menu').click();
    await page.getByTestId('profile-edit-menu-item').click();
    await page.getByRole('dialog').getByText('Plan: Free').waitFor();
  };
  await openProfile();
  // Listens before the click, or the new window could open unnoticed.
  const plansWindow = page.waitForEvent('popup');
  await page.getByTestId('change-plan').click();
  // From here on `plans` is the new window and hides the imported list of the same name.
  const plans = await plansWindow;
  // The profile is open again during the purchase, so the dialog and the space behind it both have
  // to change without a reload.
  await openProfile();
  await planCard(plans, 'Personal').getByRole('button').click();
  await pay(plans);
  await congratulationOn(plans).waitFor();
  await plans.close();
  await page.getByRole('dialog').getByText('Plan: Personal').waitFor();
  await page.getByTestId('dialog-close').click();
  await page.getByText('Plan: Personal').waitFor();
});

check('a plan that ended while the page stood open can be bought again', async ({ open, service }) => {
  service.hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_personal_may26_6m;
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(`/space/${[...service.hosted.spaces.keys()][0]}`);
  await page.getByText('Plan: Personal').waitFor();
  // Set once the space has shown the plan as active. Later reads get the real answer with an end
  // in 2020 laid over it, while `planId` stays the same: the button must heed the dates and not
  // just the plan.
  await page.route('**/v1/users/me', async (route) => {
    const response = await route.fetch();
    const ended = { isSubscriptionActive: false, subscriptionEndsAt: '2020-01-01T00:00:00Z' };
    await route.fulfill({ response, json: { ...(await response.json()), ...ended } });
  });
  await page.getByText('Plan: Personal').click();
  const buy = planCard(page, 'Personal').getByRole('button');
  await expect.poll(() => buy.isEnabled()).toBe(true);
});

check('the plans can be asked for again, and show without the own one', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  // The own plan is refused time after time, but the list has to arrive on the second request, the
  // one that the reload button makes.
  await service.answer({ path: '/v1/plans/current', status: 400, times: 9 });
  await service.answer({ path: '/v1/plans', status: 400 });
  await page.goto('/plans');
  await page.getByTestId('reload-plans').click();
  await page.getByRole('heading', { name: 'Personal' }).waitFor();
});

check('in the experiment a trial shows how long it lasts, and what the free plan brings', async ({ open, service }) => {
  const nina = { email: 'nina@school.example', password: 'secret', username: 'Nina' };
  service.hosted.addUser(nina);
  await service.control('flags', { vqTariffPageUpgrade: true });
  const page = await open('/v1/health');
  // `becomeOwner` takes the person from `owner`, so this copy of the service signs Nina in
  // instead.
  await becomeOwner(page, { ...service, owner: nina });
  await page.route('**/support/widget.js', (route) => route.abort());
  await page.goto('/plans');
  // Three values are allowed, as the count of days left depends on the hour and on rounding.
  await page.getByText(/^[678] days left$/i).waitFor();
  await page.getByRole('button', { name: '3 mo.' }).click();
  await page.getByText('930 ₽').waitFor();
  // The support sells this one, and its chat is blocked.
  const request = page.getByRole('button', { name: 'Submit a request' });
  await request.click();
  await page.getByText('Something went wrong').waitFor();
  // After the failure the button must come to rest without a picture in it.
  await expect.poll(() => request.locator('svg').count()).toBe(0);

  await page.getByTestId('free-plan-info').first().click();
  await page.getByRole('dialog').getByText('Timeless').waitFor();
});

check(
  'a free call warns, ends at its limit, and lets nobody back for a while',
  async ({ open, service }) => {
    const { hosted } = service;
    hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_free;
    // Short enough to be warned of from its start.
    hosted.calls.freeCall.kickOutTimeSec = hosted.calls.freeCall.timeToRoomKickOutNotificationSec;
    await service.control('flags', { vq45MinutesLimitReEntryRestriction: true });

    const owner = await open('/v1/health');
    await becomeOwner(owner, service);
    await owner.goto('/room/demo');
    await owner.locator('#join-icon-button').click();
    const guest = await open('/room/demo?participantName=Gina');
    await guest.locator('#join-icon-button').click();

    // The warning shows the time that is left, such as 04:59. Waiting for it first gives meaning
    // to the next line: the guest is warned, but isn't offered a plan.
    await guest
      .getByRole('timer')
      .getByText(/^0[3-5]:\d\d$/)
      .waitFor();
    expect(await guest.getByTestId('warn-snackbar-buy-plan').count()).toBe(0);
    const plansWindow = owner.waitForEvent('popup');
    await owner.getByTestId('warn-snackbar-buy-plan').click();
    const plans = await plansWindow;
    // Only the address matters here, so the window needn't finish loading.
    await plans.waitForURL('/plans?noheader', { waitUntil: 'commit' });
    await plans.close();

    // Brings the limit about at once instead of sitting the minutes out.
    await service.control('reachTimeLimits');
    await owner.getByText('The meeting has ended due to time limit').waitFor();
    await owner.getByText('Return to room').click();
    // The owner meets a countdown that has just begun, such as 4:58. The guest is told to wait
    // too, without a way to the plans.
    await owner.getByText(/available in [45]:\d\d/).waitFor();
    await owner.close();
    await guest.waitForURL(/\/end-call\/demo/);
    await guest.goto('/room/demo');
    await guest.getByText('You can wait or return back to your groups.').waitFor();
    expect(await guest.getByTestId('to-plans-page').count()).toBe(0);

    // With a plan without limits the room is open at once.
    hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_personal_may26_3m;
    await guest.reload();
    await guest.locator('#join-icon-button').waitFor();
  },
  120_000,
);
