/*
 * Drives a room in an iframe from the page around it, sending commands with postMessage and
 * reading what the outer page has gathered in its global array heard. Reading empties that array,
 * so each read covers only what came since the one before, and a message left unread would be
 * counted with the next answer. The later checks leave the messages aside and look at what query
 * parameters such as iswhitelabel change in the frame. They also follow the visitor through
 * leaving, breakout rooms and signing in.
 */
import type { Page } from 'playwright-core';
import { expect } from '../support/check.ts';
import { askAsOwner, submitSignIn } from '../support/person.ts';
import { check } from '../support/site.ts';

/**
 * Runs in the outer page, where frames[0] is its first child frame. The target '*' delivers the
 * message whatever origin the frame has, so it is up to the frame to decide whether to listen.
 */
const tell = (page: Page, event: string, fields = {}) =>
  page.evaluate((message) => window.frames[0]!.postMessage(message, '*'), { event, ...fields });

/** What came since the last time. */
const hear = (page: Page) =>
  page.evaluate(() => (globalThis as unknown as { heard: Record<string, unknown>[] }).heard.splice(0));

// The steps build on each other: a command before joining, then the devices, then full screen with
// the id that the list of participants gave.
check('a page that frames a room steers it and learns how the call goes', async ({ embed }) => {
  const { page, frame } = await embed();
  const ask = async (event: string, fields = {}) => {
    await tell(page, event, fields);
    let answers: Record<string, unknown>[] = [];
    // Each poll takes away what it reads, so the one answer must arrive alone. Two messages in one
    // read give length 2, and the next polls find an empty array until the time is up.
    await expect.poll(async () => (answers = await hear(page))).toHaveLength(1);
    return answers[0]!;
  };

  expect(await ask('zk_enable_camera')).toEqual({ event: 'zk_room_error', code: 'not_in_call' });
  await frame.locator('#join-icon-button').click();
  // The start of the call comes as a bare string, not as an object with an event. Reading it here
  // also keeps it from being taken for the answer to the next command.
  await expect.poll(() => hear(page)).toEqual(['zk_start_call']);

  for (const device of ['camera', 'microphone']) {
    // The second enable asks for what is already so and must be answered like the first. For the
    // camera, disable is answered by zk_camera_disabled, the action with a d added.
    for (const action of ['disable', 'enable', 'enable']) {
      expect(await ask(`zk_${action}_${device}`)).toEqual({ event: `zk_${device}_${action}d`, device, action });
    }
  }
  // Both devices ended the loop with enable, so both must be reported as enabled.
  const state = { event: 'zk_devices_state', camera: 'enabled', microphone: 'enabled' };
  expect(await ask('zk_report_devices_state')).toEqual(state);

  const { participants } = (await ask('zk_get_participants')) as { participants: { id: string }[] };
  expect(participants).toEqual([{ id: expect.any(String), name: 'Anna', role: 'role_room_guest' }]);
  const participantId = participants[0]!.id;
  const changed = { event: 'zk_participant_fullscreen_changed', participantId };
  const nobody = { event: 'zk_room_error', code: 'participant_not_found' };
  expect(await ask('zk_participant_enter_fullscreen', { participantId: 'nobody' })).toEqual(nobody);
  expect(await ask('zk_participant_enter_fullscreen', { participantId })).toEqual({
    ...changed,
    view: 'enter_fullscreen',
  });
  // The first leave names the participant who was in full screen. The second finds nobody there
  // and still gets an ordinary answer, not an error.
  expect(await ask('zk_participant_leave_fullscreen')).toEqual({ ...changed, view: 'leave_fullscreen' });
  expect(await ask('zk_participant_leave_fullscreen')).toMatchObject({ view: 'leave_fullscreen', participantId: '' });
});

check('a page that is not on the list is neither obeyed nor told anything', async ({ embed }) => {
  const { page, frame } = await embed(undefined, { host: '127.0.0.1' });
  await frame.locator('#join-icon-button').click();
  await frame.locator('#grid-desktop').waitFor();
  await tell(page, 'zk_report_devices_state');
  // Silence cannot be polled for, as an empty array would pass at once. The frame gets 100 ms to
  // answer wrongly.
  await frame.locator('#grid-desktop').evaluate(() => new Promise((resolve) => setTimeout(resolve, 100)));
  // Nothing was read before, so this covers the joining as well as the command.
  expect(await hear(page)).toEqual([]);
});

check(
  'a frame that is to look like its site never names the product, not even afterwards',
  async ({ embed, service }) => {
    const { page, frame } = await embed('/room/demo?participantName=Anna&iswhitelabel=1');
    const texts = () => frame.locator('body').innerText();
    // Texts are gathered at every stage and compared only at the end, where a failure shows the
    // whole text that names the product.
    const seen = [await texts()];
    await frame.locator('#join-icon-button').click();
    await frame.locator('#grid-desktop').waitFor();
    seen.push(await texts());
    await frame.getByTestId('leave-room').click();
    await frame.getByTestId('apply-dialog-button').click();
    // Index 0 of frames() is the page itself, so 1 is the embedded frame.
    await expect.poll(() => page.frames()[1]!.url()).toContain('/thanks/demo');
    await frame.getByText('Thank').waitFor();
    seen.push(await texts());

    const showing = { playbackId: 'welcome-show', startDate: new Date() };
    const { id } = (await (await askAsOwner(service, 'POST', 'playback-events', showing)).json()) as { id: string };
    // Only the frame goes to the event; the outer page stays, and the parameter has to be given
    // again.
    await page.frames()[1]!.goto(`${service.origin}/event/${id}?iswhitelabel=1`);
    await frame.locator('button[type=submit]').click();
    await frame.getByTestId('leave-room').click();
    await frame.getByTestId('apply-dialog-button').click();
    await frame.getByText('Thank').waitFor();
    expect(page.context().pages()).toHaveLength(1);
    expect([...seen, await texts()].filter((text) => text.includes('Vortaxel'))).toEqual([]);
  },
);

check(
  'without the chat and the button to leave no space is empty, and nobody stays in a breakout room',
  async ({ embed, service }) => {
    const { frame } = await embed('/room/demo?participantName=Anna&hideLeaveButton=1&nochat=1');
    const leave = frame.locator('#leave-room-icon-button');
    await frame.locator('#join-icon-button').click();
    await frame.locator('#grid-desktop').waitFor();
    await frame.getByTestId('raise-hand').waitFor();
    // An element that exists but is hidden counts as missing here. count() does not wait, hence
    // the waiting for the grid and the raised hand before.
    for (const missing of [leave, frame.locator('#side-panel'), frame.getByTestId('chat-button')]) {
      expect(await missing.filter({ visible: true }).count()).toBe(0);
    }

    const { hosted } = service;
    const demo = hosted.roomByAlias('demo')!;
    const path = `rooms/${demo.id}/breakout-rooms`;
    const rooms = await askAsOwner(service, 'POST', path, { namePrefix: 'Group ', amount: 1 });
    const [{ id: roomId }] = ((await rooms.json()) as { items: [{ id: string }] }).items;
    const participantIds = hosted.calls.participantsIn(demo.id).map(({ id }) => id);
    await askAsOwner(service, 'POST', `${path}/session`, { groups: [{ roomId, participantIds }] });
    // The click waits until the way back is offered, which shows that the guest has been moved.
    // Only then does the count of one participant in the main room mean that they have returned.
    await frame.getByText('Main room').click();
    await expect.poll(() => hosted.calls.participantsIn(demo.id)).toHaveLength(1);
    await frame.getByText('Main room').waitFor({ state: 'detached' });
    expect(await leave.count()).toBe(0);
  },
);

check('a guest in a frame signs in in a new tab, which leads on to the room', async ({ embed, service }) => {
  const { page, frame } = await embed('/room/demo?participantName=Anna&iswhitelabel=1');
  /** The tab that a click in the frame opens. */
  const follow = async (id: string) => {
    // The wait for the new tab starts together with the click, since a tab that opened before
    // anyone listened would be missed.
    const [tab] = await Promise.all([page.context().waitForEvent('page'), frame.getByTestId(id).click()]);
    return tab;
  };
  const tab = await follow('login');
  await tab.getByTestId('sign-in').click();
  await submitSignIn(tab, service.owner);
  await tab.waitForURL('/room/demo?*');
  await tab.locator('#basic-user-menu').waitFor();
  await frame.locator('#join-icon-button').waitFor();

  // A page that wants an account.
  await page.context().clearCookies();
  // Without cookies the visitor is signed out again, so the plans page offers a sign-in whose
  // address carries the way back, /plans written as %2Fplans.
  await page.frames()[1]!.goto(`${service.origin}/plans`);
  await (await follow('sign-in')).waitForURL(`${service.origin}/auth/signin?to=%2Fplans`);
  await frame.getByTestId('sign-in').waitFor();
});

check('a frame that is to look like its site asks newcomers for no consents', async ({ embed }) => {
  const { frame } = await embed('/auth/signup?iswhitelabel=1');
  await frame.getByTestId('email').fill('nina@mail.example');
  await frame.getByTestId('phone').fill('+7 912 345 67 89');
  await frame.getByTestId('username').fill('Nina New');
  await frame.getByTestId('password').fill('correct-horse');
  // The button becoming usable with no box ticked shows that no consent is required, and the count
  // below that none is shown.
  await expect.poll(() => frame.getByTestId('register').isEnabled()).toBe(true);
  expect(await frame.locator('[type=checkbox]').count()).toBe(0);
});
