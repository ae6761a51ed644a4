/*
 * Drives several browser pages against one test service to check the way from a room's closed door
 * into its call. Guests reach the door through `knock` or `visit`, the moderator's page takes the
 * decision, and the effect is awaited on the guest's page or read from the service. `waiting`
 * reads the moderator's list from the page's global `room`. Most waits have an order to keep: a
 * request has to show on the moderator's page before it is answered, and listeners for network
 * traffic are set before the click that causes it.
 */
import type { Page } from 'playwright-core';
import { WebSocket } from 'ws';
import { PlanId } from '#shared/accounts.ts';
import { WaitingRoomAudience } from '#shared/rooms.ts';
import type { Devices } from '../support/person.ts';
import { check as base, expect, idOf, join, namesOn, sleepFor, waitForCall } from '../support/visitor.ts';

/** `knock` brings a guest to the closed door of a room. */
const check = base.extend('knock', async ({ visit }) => async (name: string, devices?: Devices) => {
  // The page comes back still at the door. A caller that needs the request to have arrived waits
  // for the moderator's notice.
  const page = await visit({ room: 'lobby' });
  await join(page, name, devices);
  return page;
});

/**
 * An empty list reads as '', and two guests would read as 'Anna,Boris', so one string comparison
 * covers both who waits and in what order.
 */
const waiting = (page: Page) =>
  page.evaluate(() => room!.waitingRoomManagement.waitingUsers.map(({ name }) => name).join());

check('a moderator sees who waits, lets one in for the day and refuses another', async ({ enter, knock, service }) => {
  const { freeCall } = service.hosted.calls;
  // The plan and the limit are changed in the service's own objects before Olga enters, because
  // the countdown awaited below depends on the call that starts then.
  service.hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_free;
  freeCall.kickOutTimeSec = freeCall.timeToRoomKickOutNotificationSec;
  const olga = await enter('Olga', { isOwner: true, room: 'lobby' });
  const anna = await knock('Anna');
  await olga.getByText('Anna is waiting to enter the room').waitFor();
  await olga.locator('#waiting-user-allow-icon-button').click();
  await waitForCall(anna);
  await expect.poll(() => waiting(olga)).toBe('');
  const countdown = anna.getByText('Session will end in');
  await countdown.waitFor();
  // Screen readers don't count along.
  expect((await anna.getByRole('alert').allTextContents()).join()).not.toMatch(/\d:\d\d/);

  // Somebody else may be here after so long a sleep: nobody comes back into that without a press.
  await sleepFor(anna, 11);
  // The id has to be read while Anna is still in the call, since the message is meant for that
  // participant.
  await service.control('requireRejoin', { participantId: await idOf(anna) });
  await anna.getByTestId('join').waitFor();
  await countdown.waitFor({ state: 'detached' });
  // Olga's page must have dropped Anna first, so that what follows is a real return and not a
  // remnant of the first stay.
  await expect.poll(() => namesOn(olga)).toEqual(['Olga']);
  await anna.getByTestId('join').press('Space');
  await waitForCall(anna);
  // Anna is back without a second decision by Olga, so the first one still counts and no new
  // request was made.
  expect(await waiting(olga)).toBe('');

  const boris = await knock('Boris', { hasDevices: true });
  await olga.getByText('Boris is waiting to enter the room').waitFor();
  // The notice is put away and the list opened instead, so that the refusal is made from the list
  // and not from the notice.
  await olga.locator('#waiting-user-hide-icon-button').click();
  await olga.evaluate(() => room!.rootStore.uiStore.openWaitingRooms());
  await olga.locator('#waiting-room-reject-icon-button').click();
  await boris.getByRole('alert').getByText('Your request to enter has been rejected').waitFor();
  await expect.poll(() => waiting(olga)).toBe('');
  await boris.locator('#back-to-devices-icon-button').click();
  // The two buttons are expected in opposite states, so a way back that set both alike would fail
  // here.
  await boris.locator('[data-testid=microphone][aria-pressed=true]').waitFor();
  await boris.locator('[data-testid=camera][aria-pressed=false]').waitFor();
});

check('who was let in while their computer slept comes in by one press', async ({ enter, visit }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'lobby' });
  let isAsleep = false;
  // Assigned anew for every connection, so it closes the latest one. It has no value until the
  // page has opened its socket.
  let loseLine!: () => Promise<void>;
  const anna = await visit({
    room: 'lobby',
    // Playwright routes only sockets created after the call, so this has to be in place before the
    // page connects.
    prepare: (page) =>
      page.routeWebSocket(/connection\/websocket/, (line) => {
        // Only messages from the server are held back. Playwright itself passes on what the page
        // sends, so Anna's request still reaches Olga.
        line.connectToServer().onMessage((message) => isAsleep || line.send(message));
        loseLine = () => line.close();
      }),
  });
  await join(anna, 'Anna', { hasDevices: true });
  await olga.getByText('Anna is waiting to enter the room').waitFor();
  // Set after the request has arrived and before the click: the service takes the decision, but
  // the news of it is lost on the way to Anna.
  isAsleep = true;
  const decision = olga.waitForResponse(/waitroom\/accept/);
  await olga.locator('#waiting-user-allow-icon-button').click();
  await decision;

  await sleepFor(anna, 11);
  // The flag falls before the line is cut, or the answers to the new connection would be dropped
  // as well.
  isAsleep = false;
  await loseLine();
  // Being let in does not bring Anna into the call by itself: she finds both devices unpressed and
  // the join button still to be pressed.
  for (const device of ['camera', 'microphone']) {
    await anna.locator(`[data-testid=${device}][aria-pressed=false]`).waitFor();
  }
  await anna.getByTestId('join').click();
  await waitForCall(anna);
});

check('a stranger whose name is none can be refused', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'lobby' });
  const { hosted } = service;
  // Name, email and image are an object, a list and a number where a text would be expected, so
  // the moderator's page has to cope with each.
  const token = hosted.realtime.connectionToken({
    user: JSON.stringify({ waitId: 'stranger', name: { a: 1 }, email: [], image: 7 }),
    channels: [`waitroom:${hosted.roomByAlias('lobby')!.id}`],
  });
  // Only the first match is replaced, so "http" becomes "ws" and "https" becomes "wss".
  const stranger = new WebSocket(`${service.origin.replace('http', 'ws')}/connection/websocket`);
  // `ws` throws when something is sent before the socket is open.
  stranger.on('open', () => stranger.send(JSON.stringify({ id: 1, connect: { token } })));
  await olga.getByText('is waiting to enter the room').waitFor();
  await olga.locator('#waiting-user-hide-icon-button').click();
  await olga.evaluate(() => room!.rootStore.uiStore.openWaitingRooms());
  // The path ends in the `waitId` from the token, which shows that the refusal is meant for this
  // guest.
  const refusal = olga.waitForRequest(/waitroom\/decline\/stranger$/);
  await olga.locator('#remote-drawing-reject-icon-button').click();
  await refusal;
  stranger.terminate();
});

check('several who wait are announced together, and let in one by one or at once', async ({ enter, knock }) => {
  // They were there before the moderator.
  const guests = [await knock('Anna'), await knock('Boris')];
  const olga = await enter('Olga', { isOwner: true, room: 'lobby' });
  await olga.getByTestId('users-button').getByText('2', { exact: true }).waitFor();
  await olga.locator('#snackbar-open-waiting-room-icon-button').click();
  const first = olga.locator('#remote-drawing-approve-icon-button').first();
  // Started but not awaited: the button's place must be measured and watched before the click
  // removes it.
  const canBePressed = first.evaluate(watchPlace);
  // By the second click of a double one somebody else stands in this place.
  await first.dblclick({ delay: 200 });
  // Either guest may stand first in the list, so it is enough that one of them gets in.
  await Promise.any(guests.map(waitForCall));
  // Nothing can be pressed there right after the first click, which is what spares the second
  // guest. Later the place holds a button again.
  expect(await canBePressed).toEqual([false, true]);
  await olga.locator('#waiting-room-approve-icon-button').click();
  await Promise.all(guests.map(waitForCall));
  await expect.poll(() => waiting(olga)).toBe('');
  // No notice stands beside the list of requests.
  await expect.poll(() => olga.getByText('Participants are waiting').count()).toBe(0);
});

/** Runs in the page: whether a press finds a button in this one's place as soon as it has gone, and a moment later. */
async function watchPlace(button: Element) {
  // Measured now, because a detached element has a box of zeros. A button at x 100 with a width of
  // 40 is probed at 120.
  const { x, y, width, height } = button.getBoundingClientRect();
  // The point may hit an icon within the button, hence `closest`. Outside the window there is no
  // element at all, which counts as no button.
  const isButtonThere = () => Boolean(document.elementFromPoint(x + width / 2, y + height / 2)?.closest('button'));
  await new Promise<void>((resolve) => {
    const observer = new MutationObserver(() => {
      // Any change below the body ends up here, and only the removal of this very button ends the
      // wait.
      if (button.isConnected) return;
      observer.disconnect();
      resolve();
    });
    observer.observe(document.body, { childList: true, subtree: true });
  });
  // Still in the microtasks that follow the removal, so no timer or click has come in between.
  const isThereAtOnce = isButtonThere();
  await new Promise((resolve) => setTimeout(resolve, 400));
  return [isThereAtOnce, isButtonThere()];
}

check('who waits for a room is not let in by a change of another one', async ({ enter, knock, service }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'lobby' });
  const anna = await knock('Anna');
  await olga.getByText('Anna is waiting to enter the room').waitFor();
  await olga.getByTestId('leave-room').click();
  await olga.locator('#leave-call').click();
  await olga.locator('#apply-dialog-button-icon-button').click();
  await olga.locator('#dialog-close-icon-button').click();
  await olga.waitForURL('/space/*');

  // `change` runs between opening the form and saving it, so it can also alter the service behind
  // the form's back.
  const save = async (alias: string, change: () => Promise<void>) => {
    await olga.locator(`[data-qa-alias=${alias}] #edit-room-icon-button`).click();
    // A click waits until the room has come anew.
    await olga.getByLabel('Conference name').click();
    await change();
    await olga.locator('#save-icon-button').click();
    await olga.getByText('Meeting successfully saved').waitFor();
    // The next call uses the same selectors, which could otherwise find the form that is just
    // closing.
    await olga.locator('#save-icon-button').waitFor({ state: 'detached' });
  };
  await save('demo', () => olga.getByLabel('Conference name').fill('Renamed'));
  await olga.getByText('Renamed').waitFor();
  // Another host closes the door while these settings are open.
  const lobby = service.hosted.roomByAlias('lobby')!;
  lobby.waitingRoomAudience = WaitingRoomAudience.Nobody;
  await save('lobby', () => {
    // The form was opened with `Nobody` and the service now has `All`. If saving a new name sent
    // the old value along, the door would open and Anna would come in.
    lobby.waitingRoomAudience = WaitingRoomAudience.All;
    return olga.getByLabel('Conference name').fill('Closed');
  });
  await olga.getByText('Closed').waitFor();
  expect((await service.requests('PUT')).filter(({ path }) => path.endsWith('/accept'))).toEqual([]);
  expect(await anna.evaluate(() => room!.isRoomJoined)).toBe(false);

  const boris = await knock('Boris');
  // Boris must have been connected before he goes offline, so that he misses the change and has to
  // learn of it on his return.
  await boris.waitForFunction(() => room!.waitingRoom.isConnected);
  await boris.context().setOffline(true);
  await save('lobby', () => olga.locator('#waiting-room-toggle-toggle').click());
  await waitForCall(anna);
  await boris.context().setOffline(false);
  await waitForCall(boris);
});

check('a link lets its guest in under its name and with its role, until it is deleted', async ({ enter, open }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'stage' });
  // Matches by the end of the id, so whatever stands before it may differ from button to button.
  const button = (id: string) => olga.locator(`[id$="${id}-icon-button"]`);
  const cards = olga.getByTestId('access-link-card');
  const name = olga.locator('#add-participant-link-name-input');
  await button('invite').click();

  await button('create-link').click();
  // Three characters as typed but one without the spaces, so the error shows that the spaces do
  // not count.
  await name.fill(' V ');
  await olga.getByText('must not be shorter than 2 characters').waitFor();
  await name.fill('Vera Guest ');
  expect(await olga.locator('#check-speaker-role').isChecked()).toBe(true);
  await button('save-participant-role-link').click();
  await olga.getByText('Link with speaker role').waitFor();

  await button('copy-participant-link').click();
  await olga.getByText('Link copied to clipboard').waitFor();
  const guest = await open(await olga.evaluate(() => navigator.clipboard.readText()));
  await guest.locator('#join-icon-button').click();
  await waitForCall(guest);
  await expect
    .poll(() => guest.evaluate(() => [room!.myPeer?.name, room!.roleInRoom]))
    .toEqual(['Vera Guest', 'role_room_speaker']);

  await button('participant-extra-menu').click();
  await olga.locator('#edit-participant').click();
  // Nothing has been changed yet, so there is nothing to save until another role is chosen.
  expect(await button('save-participant-role-link').isDisabled()).toBe(true);
  await olga.locator('#check-co-moderator-role').click();
  await button('save-participant-role-link').click();
  await olga.getByText('Link with moderator role').waitFor();

  const search = olga.locator('#participant-name-input');
  await search.fill('nobody');
  await expect.poll(() => cards.count()).toBe(0);
  // What is typed on the way to a form counts behind it.
  await search.fill('');
  await button('create-link').click();
  await name.waitFor();
  await olga.locator('#dialog-close-icon-button').click();
  await expect.poll(() => cards.count()).toBe(1);
  expect(await search.inputValue()).toBe('');
  await search.fill('vera');
  await expect.poll(() => cards.count()).toBe(1);
  await button('participant-extra-menu').click();
  await olga.locator('#delete-link').click();
  // The search still says "vera", which found one card a moment ago, so the card is gone because
  // of the deletion and not because of the filter.
  await expect.poll(() => cards.count()).toBe(0);
});
