/*
 * Drives sign-up, sign-in, password recovery and the profile through browser pages, and checks the
 * outcome on the page as well as in the service behind it. Tests read users, spaces and rooms from
 * `service.hosted`, look up what was sent with `service.requests`, and prepare a failing reply
 * with `service.answer`, which has to be set before the press that should meet it. Links from
 * letters are put together from what the service recorded. Where a password is typed, some tests
 * end by searching the page's log for it.
 */
import { message, write } from '../chat/check.ts';
import { becomeOwner, becomeUser, fillSignUp } from '../support/person.ts';
import { check, expect } from '../support/visitor.ts';

const password = 'correct-horse';

/** Where the letter that the service sent last would lead. */
async function readLetter(service: { control(name: string): Promise<unknown> }, about: 'email' | 'password') {
  const letters = (await service.control('letters')) as { about: string; to: string; confirmationToken: string }[];
  // The newest letter on the subject counts, so a test may ask for several. Without one the next
  // line throws on `letter.to`.
  const letter = letters.findLast((sent) => sent.about === about)!;
  return { to: letter.to, link: `/change-${about}/apply?confirm=${letter.confirmationToken}` };
}

check('a newcomer signs up and finds a space with two rooms', async ({ open, service }) => {
  // The two parameters travel differently: `utm_source` arrives in the request as a field of its
  // own, while `meta_team=blue` becomes `meta: { team: 'blue' }`.
  const page = await open('/auth/signup?utm_source=friend&meta_team=blue');
  const submit = page.getByTestId('register');
  await page.waitForFunction(() => 'grecaptcha' in window);
  // The owner's address is taken, so the first press has to end in the message about an existing
  // account.
  await fillSignUp(page, service.owner.email, password);
  // A bare calling code is no number yet and must keep the button disabled.
  await page.getByTestId('phone').fill('+7');
  await expect.poll(() => submit.isDisabled()).toBe(true);
  await page.getByTestId('phone').fill('+7 912 345 67 89');
  await submit.click();
  await page.getByText('An account with such an e-mail already exists.').waitFor();

  // Nothing but the address changes, so the form must still be usable after the refusal.
  await page.getByTestId('email').fill('nina@mail.example');
  await submit.click();
  await page.waitForURL(/\/space\/[\da-f]{24}\?/);
  const user = service.hosted.userByEmail('nina@mail.example')!;
  // Found by its owner and not by its position, so that spaces of other users in the map do not
  // matter.
  const space = [...service.hosted.spaces.values()].find(({ ownerId }) => ownerId === user.id)!;
  expect(page.url()).toContain(space.id);
  expect([...service.hosted.rooms.values()].filter(({ spaceId }) => spaceId === space.id)).toHaveLength(2);

  // The last request is the one that made Nina's account, since the press with the taken address
  // came earlier.
  const request = (await service.requests('POST /v1/users')).at(-1)!;
  expect(request.headers['x-captcha-provider']).toBe('google');
  // The number reaches the service without its spaces: "+7 912 345 67 89" is sent as
  // "+79123456789".
  expect(request.body).toMatchObject({
    phone: '+79123456789',
    isEmailSubscriptionEnabled: false,
    utm_source: 'friend',
    meta: { team: 'blue' },
    captchaToken: expect.stringMatching(/^google-register-/),
  });
  expect(page.log.filter((line) => line.includes(password))).toEqual([]);
});

// Three presses, three outcomes: the first stops at the captcha, the second makes the account but
// gets a 500 for its token, and the third has just the sign-in left to do. That is why one request
// to make a user is expected at the end.
check('an account whose first sign-in fails is not made again by the next press', async ({ open, service }) => {
  const page = await open('/auth/signup');
  // The captcha object must be there before the test can replace its `execute` below.
  await page.waitForFunction(() => 'grecaptcha' in window);
  await fillSignUp(page, 'nina@mail.example', password);
  const submit = page.getByTestId('register');
  // On a low screen too the button is in sight.
  expect(await submit.evaluate((button) => button.getBoundingClientRect().bottom < innerHeight - 20)).toBe(true);
  // A captcha whose own requests are kept back gives no reason.
  await page.evaluate(() => {
    const captcha = (globalThis as unknown as { grecaptcha: { execute(): Promise<string> } }).grecaptcha;
    const { execute } = captcha;
    // The replacement puts the real function back before it throws, so one press fails and the
    // next one meets the real captcha.
    captcha.execute = async () => {
      captcha.execute = execute;
      throw null;
    };
  });
  await submit.click();
  await page.getByText('Something went wrong').waitFor();
  await service.answer({ method: 'POST', path: '/v1/auth/token', status: 500 });
  await submit.click();
  await page.getByText('Something went wrong').waitFor();
  await submit.click();
  await page.waitForURL(/\/space\/[\da-f]{24}/);
  expect(await service.requests('POST /v1/users')).toHaveLength(1);
});

check('without the script of the captcha a press says so, and the next one tries again', async ({ open, service }) => {
  // This address comes first so that the route below is in place before the recovery page can ask
  // for the script.
  const page = await open('/v1/health');
  let isBlocked = true;
  // The flag is read anew for each request, so the same route first aborts the script and later
  // lets it through.
  await page.route(/captcha\/yandex/, (route) => (isBlocked ? route.abort() : route.continue()));
  await page.goto('/auth/recover?forcedCaptcha=yandex');
  await page.getByTestId('recovery-email').fill(service.owner.email);
  await page.getByTestId('recover-password').click();
  await page.getByText('Something went wrong').waitFor();
  // The page is not reloaded here. The next press succeeds only if the client asks for the script
  // again instead of keeping the failed load.
  isBlocked = false;
  await page.getByTestId('recover-password').click();
  await page.getByRole('button', { name: 'I am not a robot' }).click();
  await page.getByText(service.owner.email).waitFor();
});

check('whoever closes the captcha sends nothing and may try again', async ({ open, service }) => {
  // The `to` parameter names another site. The test ends in a space of the service, so that
  // address is not followed.
  const page = await open('/auth/signup?forcedCaptcha=yandex&to=https://elsewhere.example');
  await page.waitForFunction(() => 'smartCaptcha' in window);
  await fillSignUp(page, 'nina@mail.example', password);
  await page.getByTestId('register').click();
  await page.getByRole('button', { name: 'Close' }).click();
  // The button coming back shows that the closed captcha has been dealt with. Looking for requests
  // before that could pass too early.
  await expect.poll(() => page.getByTestId('register').isEnabled()).toBe(true);
  expect(await service.requests('POST /v1/users')).toEqual([]);

  await page.getByTestId('register').click();
  // Once for the account and once for the sign-in.
  for (const _ of [1, 2]) await page.getByRole('button', { name: 'I am not a robot' }).click();
  await page.waitForURL(/\/space\//);
});

check('who has an account already only takes up the subscription of a sign-up link', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto('/auth/signup?trf=gift');
  // Somebody signed in is led out of the sign-up pages, and the link's parameter is gone from the
  // address.
  await page.waitForURL((url) => !url.search && !url.pathname.startsWith('/auth'));
  expect(await service.requests('POST /v1/subscription-activation-links/gift')).toHaveLength(1);
});

check('an invited moderator signs up into the space of the invite', async ({ open, service }) => {
  const owner = await open('/v1/health');
  await becomeOwner(owner, service);
  const [space] = service.hosted.spaces.values();
  // Invites are made through `owner.request`, which shares its cookies with the owner's page, so
  // the owner has to be signed in before the first call.
  const invite = async (role: string) => {
    const address = `/v1/spaces/${space!.id}/invites`;
    const response = await owner.request.post(address, { data: { role } });
    return `/invite/${space!.id}/${((await response.json()) as { id: string }).id}`;
  };

  // The path behind the invite names the room "demo". The moderator still lands in the space
  // itself, while Ivan, invited as a user further down, is taken to the room.
  const page = await open(`/auth/signup?to=${await invite('role_space_moderator')}/demo`);
  // Whoever has an account after all keeps the invite.
  await page.locator('#button-select-signin-icon-button').click();
  await page.waitForURL(/signin\?to=.*invite/);
  await page.goBack();
  await fillSignUp(page, 'nina@mail.example', password);
  await page.getByTestId('register').click();
  await page.waitForURL(`/space/${space!.id}`);
  // A sign-up through an invite makes no space of its own, unlike the plain sign-up in the first
  // test.
  expect(service.hosted.spaces.size).toBe(1);

  // Those who have an account only follow the link.
  service.hosted.addUser({ email: 'ivan@mail.example', username: 'Ivan', password });
  const ivan = await open('/v1/health');
  // The spread swaps the credentials, so that the helper for the owner signs Ivan in.
  await becomeOwner(ivan, { ...service, owner: { email: 'ivan@mail.example', password } });
  const link = await invite('role_space_user');
  await ivan.goto(`${link}/demo`);
  await ivan.waitForURL('/room/demo');
  await ivan.goto('/invite/nowhere/nothing');
  await ivan.getByText('The invite to the space is invalid').waitFor();
});

// The same link is used through a mismatch, a failed request and a success, and is then opened
// again. A failure of the service must not spend it, but a success must.
check('a forgotten password is replaced through a letter', async ({ open, service }) => {
  const page = await open('/auth/recover');
  await page.getByTestId('recovery-email').fill(service.owner.email);
  await page.getByTestId('recover-password').click();
  await page.getByText(service.owner.email).waitFor();

  const { link } = await readLetter(service, 'password');
  await page.goto(link);
  await page.getByTestId('new-password').fill(password);
  await page.getByTestId('password-confirm-password-changing').fill(password);
  await expect.poll(() => page.getByTestId('change-password').isEnabled()).toBe(true);
  // Changing the first field alone has to bring up the mismatch, although both were equal and the
  // button enabled a moment ago.
  await page.getByTestId('new-password').fill(`${password}?`);
  await page.getByText('Password mismatch').waitFor();
  // The confirmation is changed first, so it is the edit of the new password that makes the two
  // equal again.
  await page.getByTestId('password-confirm-password-changing').fill(`${password}!`);
  await page.getByTestId('new-password').fill(`${password}!`);
  // One reply fails. The second press sends the same form again and must get through.
  await service.answer({ path: '/v1/users/me/change-password', status: 500 });
  await page.getByTestId('change-password').click();
  await page.getByText('Something went wrong').waitFor();
  await page.getByTestId('change-password').click();
  await page.getByText('Password changed').waitFor();
  const { hosted, owner } = service;
  expect(hosted.isPasswordOf(hosted.userByEmail(owner.email)!, `${password}!`)).toBe(true);

  await page.goto(link);
  await page.getByTestId('new-password').fill(password);
  await page.getByTestId('password-confirm-password-changing').fill(password);
  await page.getByTestId('change-password').click();
  await page.getByText('has already been used').waitFor();
  // The part of the link behind "=" is the confirmation token, which must stay out of the log like
  // the password. The longer passwords typed above contain the short one, so one search finds them
  // too.
  expect(page.log.filter((line) => line.includes(password) || line.includes(link.split('=')[1]!))).toEqual([]);
});

check('people change how they appear and how they sign in', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const user = service.hosted.userByEmail(service.owner.email)!;
  // Waiting for the plan button to be enabled keeps the tests from editing a profile that is not
  // ready yet.
  const openProfile = async () => {
    await page.locator('#basic-user-menu').click();
    await page.getByTestId('profile-edit-menu-item').click();
    await expect.poll(() => page.getByTestId('change-plan').isEnabled()).toBe(true);
  };
  await page.goto('/plans');
  await openProfile();

  const name = page.locator('#user-name-input');
  // Three characters are typed, but one is left without the spaces around it, so the name counts
  // as too short. In the next name the outer spaces are dropped on saving as well.
  await name.fill(' O ');
  await page.getByText('Name is too short').waitFor();
  await name.fill(' Olga Renamed ');
  await page.getByTestId('save-username').click();
  await expect.poll(() => user.username).toBe('Olga Renamed');

  // Browsers open a file that nothing on the page takes.
  const browser = await page.context().newCDPSession(page);
  const data = { items: [], files: [`${process.cwd()}/call.png`], dragOperationsMask: 1 };
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await browser.send('Input.dispatchDragEvent', { type, x: 300, y: 300, data });
  }

  // A picture that is given up leaves everything as it was; the next one is sent once.
  const choose = async () => {
    // A screenshot serves as a picture that can really be decoded. The damaged file below has the
    // same name and type, so its content must be what gets it refused.
    const picture = { name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() };
    await page.locator('#change-photo-btn input').setInputFiles(picture);
    await page.getByTestId('crop-frame').waitFor();
  };
  const damaged = { name: 'me.png', mimeType: 'image/png', buffer: Buffer.from('no picture') };
  await page.locator('#change-photo-btn input').setInputFiles(damaged);
  await page.getByText('Invalid file format').waitFor();
  await choose();
  await page.getByTestId('cancel-change-avatar').click();
  await choose();
  await page.getByTestId('change-avatar').click();
  await expect.poll(() => user.image).toContain('/v1/files/');
  // Two pictures were chosen and one was cancelled, so one upload shows that giving up sends
  // nothing.
  expect(await service.requests('PUT /v1/files/')).toHaveLength(1);
  const portrait = page.locator('#basic-user-menu [style*=background-image]');
  await portrait.waitFor();
  await page.getByTestId('remove-avatar-btn').click();
  await expect.poll(() => user.image).toBeNull();

  await page.getByTestId('language-menu').click();
  await page.getByText('Русский').click();
  await page.getByText('Пароль', { exact: true }).waitFor();
  // The file dropped earlier has not been opened in another tab.
  expect(page.context().pages()).toHaveLength(1);

  await page.getByTestId('change-email').click();
  await page.getByTestId('new-email').fill('olga@new.example');
  // The button that opened this form has the same test id, so the search is narrowed to the form.
  await page.locator('form').getByTestId('change-email').click();
  await page.locator('dialog').getByText(service.owner.email).waitFor();
  const letter = await readLetter(service, 'email');
  // The letter goes to the old address, and the account changes when its link is opened, not when
  // the form is sent.
  expect(letter.to).toBe(service.owner.email);
  await page.goto(letter.link);
  await expect.poll(() => user.email).toBe('olga@new.example');

  await page.goto('/plans');
  await openProfile();
  await page.getByTestId('change-password').click();
  await page.getByTestId('request-change-password').click();
  await page.locator('dialog').getByText('olga@new.example').waitFor();
  await page.goto((await readLetter(service, 'password')).link);
  await page.getByTestId('new-password').fill(password);
  await page.getByTestId('password-confirm-password-changing').fill(password);
  // The second browser has to be signed in before the password changes, because the test is about
  // what the change does to a session that exists already.
  const elsewhere = await open('/v1/health');
  await becomeUser(elsewhere, service, user.email);
  await elsewhere.goto('/plans');
  await elsewhere.locator('#basic-user-menu').waitFor();
  await page.getByTestId('change-password').click();
  // The countdown ends on the main page, for somebody who is still signed in. Every other browser asks them anew.
  await page.locator('#basic-user-menu').waitFor();
  // The reload makes the other browser use its old session again. It is sent to sign in, with the
  // page it was on kept in `to`.
  await elsewhere.reload();
  await elsewhere.waitForURL('/auth/signin?to=%2Fplans*');
  expect(page.log.filter((line) => line.includes(password))).toEqual([]);
});

check('an account named after its e-mail address is asked for a name and a purpose', async ({ open, service }) => {
  const email = 'nina@mail.example';
  const user = service.hosted.addUser({ email, username: email, password });
  const page = await open('/v1/health');
  await becomeOwner(page, { ...service, owner: { email, password } });
  await page.goto('/auth/signup/step2?to=/plans');
  // The address in capitals is refused too, so the comparison does not depend on case.
  await page.getByTestId('username').fill(email.toUpperCase());
  await page.getByText('The username cannot be equal to the email').waitFor();
  await page.getByTestId('username').fill('Nina New');
  await page.locator('#target-use-select').click();
  await page.getByRole('option', { name: 'For company use' }).click();
  await page.getByTestId('register').click();
  const submit = page.getByTestId('ui_signup_activity_type');
  await page.getByTestId('customActivityChecked-checkbox').check();
  await page.getByTestId('customActivityType').waitFor();
  // Ticking the box for an activity of one's own is not enough; the button waits for the text.
  await expect.poll(() => submit.isDisabled()).toBe(true);
  await page.getByTestId('customActivityType').fill('Choirs');
  await submit.click();
  await page.waitForURL('/plans');
  expect(user.username).toBe('Nina New');
  const { body } = (await service.requests('PUT /v1/users/me')).at(-1)!;
  // The comparison is exact, so a further field in the request would fail here.
  expect(body).toEqual({ username: 'Nina New', targetUse: 'company', customActivityType: 'Choirs' });
});

check('whose profile can not be had is not kept at its questions', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  // The reply is repeated up to nine times, so that a client that asks again still gets no
  // profile.
  await service.answer({ method: 'GET', path: '/v1/users/me', status: 400, times: 9 });
  await page.goto('/auth/signup/step2?to=/plans');
  await page.waitForURL('/plans');
});

check('the browser hands a sign-in over to the application that asked, and tells no log', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const opened: string[] = [];
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Page.enable');
  // The page cannot load an address with the application's own scheme, so the test listens for the
  // request to navigate. The listener must be there before the page opens.
  devTools.on('Page.frameRequestedNavigation', ({ url }) => opened.push(url));
  await page.goto(`/auth/signin?redirect_uri=${encodeURIComponent('vortaxel://auth/signin?state=s1')}`);
  // The code is appended to a query that exists already: `state=s1` stays and `&code=` follows.
  await expect.poll(() => opened.find((url) => url.startsWith('vortaxel:'))).toMatch(/signin\?state=s1&code=.+/);
  // Opened afresh at the address it has by now, the page finds no parameters, so a reload cannot
  // hand the sign-in over again.
  await page.goto(page.url());
  await page.getByText('Authorization parameters not found').waitFor();
});

check('in the desktop application the sign-in page opens the browser, once for two clicks', async ({ open }) => {
  const page = await open('/v1/health');
  const asked: unknown[] = [];
  let finishOpening!: () => void;
  // The host's answer is held back until the test calls `finishOpening`, which gives time to see
  // the button disabled and the second click ignored.
  const opening = new Promise<void>((resolve) => (finishOpening = resolve));
  await page.exposeFunction('tellHost', (name: string, options: unknown) => {
    if (name !== 'openBrowserAuth') return undefined;
    asked.push(options);
    return opening;
  });
  // A host that answers everything with nothing.
  await page.addInitScript(() => {
    const { tellHost } = window as unknown as { tellHost(name: string, options: unknown): Promise<unknown> };
    // Names that begin with "on" get a function back at once. Other calls go to the test, with
    // null in place of a function, as functions cannot be passed out of the page.
    const call = (name: string) => (options: unknown) =>
      name.startsWith('on') ? () => undefined : tellHost(name, typeof options === 'function' ? null : options);
    // The proxy answers to whatever name the client asks for, so the host need not be written out.
    // It has to be installed before the page's own scripts run.
    Object.assign(window, { desktopApi: new Proxy({}, { get: (_, name) => call(String(name)) }) });
  });
  await page.goto('/auth/signin');
  await page.getByTestId('browser-auth').dblclick();
  expect(await page.getByTestId('browser-auth').isDisabled()).toBe(true);
  finishOpening();
  await expect.poll(() => page.getByTestId('browser-auth').isEnabled()).toBe(true);
  expect(asked).toEqual([{ path: '/auth/signin' }]);
});

check('in the chat of a call an account has its name and picture, and new ones at once', async ({ enter, service }) => {
  // The picture is set before Olga enters, so the first half of the test sees what the call starts
  // with.
  service.hosted.userByEmail(service.owner.email)!.image = '/favicon.svg';
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  await write(olga, 'Hello Anna');
  // A locator is resolved each time it is read, so the same one finds the new picture at the end.
  const picture = message(anna, 'Hello Anna').locator('[style*=background-image]');
  await expect.poll(() => picture.getAttribute('style')).toContain('favicon.svg');

  await olga.locator('#user-drop-down-icon-button').click();
  await olga.getByTestId('edit-profile-menu-item').click();
  // The refused removal must be reported, and the profile must still accept a new name and picture
  // after it.
  await service.answer({ method: 'DELETE', path: '/v1/users/me/image', status: 403 });
  await olga.getByTestId('remove-avatar-btn').click();
  await olga.getByText('Failed to update profile').waitFor();
  await olga.locator('#user-name-input').fill('Olga Renamed');
  await olga.getByTestId('save-username').click();
  // The message was sent under the old name, so what is already in the chat has to change too.
  await message(anna, 'Hello Anna').getByText('Olga Renamed').waitFor();
  await olga.locator('#change-photo-btn input').setInputFiles('call.png');
  await olga.getByTestId('change-avatar').click();
  await expect.poll(() => picture.getAttribute('style')).toContain('/v1/files/');
});

check('a guest in a call may change only their name, also in the chat', async ({ enter, service }) => {
  const page = await enter('Gina');
  await page.locator('#user-drop-down-icon-button').click();
  await page.getByTestId('edit-profile-menu-item').click();
  await page.locator('#user-name-input').fill('Gina Guest');
  // These counts do not wait, so they come after the name field was filled, when the profile is
  // known to be open.
  for (const id of ['change-email', 'change-password', 'change-plan']) {
    expect(await page.getByTestId(id).count()).toBe(0);
  }
  expect(await page.locator('#change-photo-btn').count()).toBe(0);
  await page.getByTestId('save-username').click();
  await page.locator('#grid-desktop').getByText('Gina Guest').first().waitFor();
  await expect.poll(() => service.requests('PUT /v1/users/me/update-chat-user/')).toHaveLength(1);
  expect(await page.getByText('Something went wrong').count()).toBe(0);
});
