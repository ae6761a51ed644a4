/*
 * Sets up rooms in the settings dialog and checks what comes of it for the owner, the service and
 * the guests. `own` signs the owner in on a plain page and then opens the address under test,
 * while `button`, `toggle` and `section` turn short names into the ids of the dialog. One check
 * follows a webinar from its making to the page after it, one changes every section and compares
 * it after a reload, and one changes a room while a guest is in it. Settings are changed section
 * by section and sent with one press of the save button.
 */
import type { Page, Route } from 'playwright-core';
import { becomeOwner } from '../support/person.ts';
import { check as base, expect, join, waitForCall } from '../support/visitor.ts';

/** `own` brings the owner to a page of the service. */
const check = base.extend('own', async ({ open, service }) => async (address: string) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await page.goto(address);
  return page;
});

const button = (page: Page, id: string) => page.locator(`[id="${id}-icon-button"]`);
/**
 * The suffix is added even to a name that already has it: 'waiting-room-toggle' presses the
 * element with the id 'waiting-room-toggle-toggle'.
 */
const toggle = (page: Page, id: string) => page.locator(`[id="${id}-toggle"]`).click();
const section = (page: Page, name: string) => page.locator(`#menu-${name}`).click();

async function makeEvent(page: Page, type: string, name: string) {
  // The arrival of the list would close the dialog.
  await page.getByTestId('rooms-list').waitFor();
  await button(page, 'create-room').click();
  await page.locator(`#check-${type}`).check();
  // Blanks alone do not count as a name, so the next step stays locked. The real name is then
  // typed with a blank on either side, which must not lock it.
  await page.locator('#add-event-name-input').fill('   ');
  await expect.poll(() => button(page, 'next-step').isDisabled()).toBe(true);
  await page.locator('#add-event-name-input').fill(` ${name} `);
  await makeNarrowForAMoment(page);
  await button(page, 'next-step').click();
}

/** The window is put beside another one, and back. */
async function makeNarrowForAMoment(page: Page) {
  // The back button is there only in the narrow layout. Waiting for it to come and go proves that
  // both layouts were really drawn, so whatever was typed before has been through the switch
  // twice. The page needs a fixed viewport that is wide enough to have no such button.
  const { width, height } = page.viewportSize()!;
  await page.setViewportSize({ width: 640, height });
  await page.locator('#dialog-back-button').waitFor();
  await page.setViewportSize({ width, height });
  await page.locator('#dialog-back-button').waitFor({ state: 'detached' });
}

check('a webinar asks, lets wait and leads on as its owner has set it up', async ({ own, open, service }) => {
  // The first space of the service is the one that the owner works in.
  const [spaceId] = service.hosted.spaces.keys();
  const olga = await own(`/space/${spaceId}`);
  await makeEvent(olga, 'webinar', 'Open lecture');
  await toggle(olga, 'waiting-room-toggle');
  await section(olga, 'JoinFieldsSettings');
  await olga.getByTestId('phone-checkbox').check();
  await section(olga, 'EndCallSettings');
  await toggle(olga, 'toggle-redirect-url');
  const address = olga.locator('#redirect-url-input');
  await address.fill('thanks');
  await olga.getByText('The URL is not valid').waitFor();
  await address.fill('https://thanks.example/ ');
  // Enter ends the editing, and the button to edit the address again shows that it was accepted,
  // in spite of the blank at its end.
  await address.press('Enter');
  await button(olga, 'edit-url').waitFor();
  // What does not hold keeps its section open.
  await section(olga, 'CommonSettings');
  // A blank name locks the way to the other sections until a valid one is typed.
  await olga.locator('#change-event-name-input').fill(' ');
  await expect.poll(() => olga.locator('#menu-ChatSettings').isDisabled()).toBe(true);
  await olga.locator('#change-event-name-input').fill('Open lecture');
  await button(olga, 'save').click();

  const card = olga.locator('[data-qa=roomCard]', { hasText: 'Open lecture' });
  await card.waitFor();
  // The service chose the alias when it made the room, so it has to be read from the card before
  // anyone can go there.
  const alias = (await card.getAttribute('data-qa-alias'))!;

  const anna = await open(`/room/${alias}?participantName=Anna`);
  await anna.getByTestId('phone').waitFor();
  // The name comes with the address, yet Anna can't join before she has given her email.
  expect(await button(anna, 'join').isDisabled()).toBe(true);
  await anna.getByTestId('email').fill('anna@example.org');
  await join(anna);
  await anna.getByText('You are in the waiting room').waitFor();

  // Without a waiting room, those who wait in it come in.
  await olga.goto(`/room/${alias}`);
  await join(olga);
  await waitForCall(olga);
  await button(olga, 'user-drop-down').click();
  await olga.locator('#edit-room-settings').click();
  await toggle(olga, 'waiting-room-toggle');
  // The settings that are opened from within the call offer no way to delete the room.
  expect(await button(olga, 'delete-room').count()).toBe(0);
  await button(olga, 'save').click();
  await waitForCall(anna);

  // The address leads nowhere, so the test answers it. The route belongs to the context, because
  // the address opens in a new page, which a route of Anna's own page would not cover.
  await anna.context().route('https://thanks.example/', (route) => route.fulfill({ body: 'Thanks' }));
  // Listened for before the clicks that lead to it, and awaited after them.
  const opened = anna.context().waitForEvent('page');
  await anna.getByTestId('leave-room').click();
  await anna.getByTestId('apply-dialog-button').click();
  await (await opened).getByText('Thanks').waitFor();
});

check('every setting of a room is kept by "Save settings" alone', async ({ own, service }) => {
  await service.control('flags', { hideParticipantsCounter: true });
  const [spaceId] = service.hosted.spaces.keys();
  const page = await own(`/space/${spaceId}`);
  const openSettings = () => page.locator('[data-qa-alias=demo]').getByTestId('edit-room').click();
  const fields = page.locator('[id$="-edit-form"]');
  // Reactions are pressed rather than checked, so they are found by their ids beside the inputs.
  const controls = fields.locator('input, [id^=reaction-]');
  // Gives a pair of id and state for each control. A checkbox gives whether it is checked, a
  // filled text field its text. A reaction has an empty value, so it falls through to
  // `ariaPressed` and gives true or false; an empty text field ends up as false in the same way.
  const read = () =>
    controls.evaluateAll((all) =>
      all.map((control) => {
        const { type, checked, value, id, ariaPressed } = control as HTMLInputElement;
        return [id, type === 'checkbox' ? checked : value || ariaPressed === 'true'];
      }),
    );
  const sections = ['Common', 'JoinFields', 'Devices', 'Demo', 'Chat', 'EndCall', 'NotificationAndReaction'];

  await openSettings();
  const chosen: Record<string, unknown> = {};
  for (const name of sections) {
    await section(page, `${name}Settings`);
    const before = await read();
    for (const control of await fields.getByRole('checkbox').or(fields.getByRole('switch')).all()) {
      // A switch that is disabled can't be pressed and keeps its state.
      const isFixed = await control.isDisabled();
      // Without reactions there are none to choose from.
      if (!isFixed && (await control.getAttribute('id')) !== 'toggle-reactions-toggle') await control.click();
    }
    if (name === 'Common') await page.locator('#change-event-name-input').fill('Monday lesson');
    if (name === 'NotificationAndReaction') await page.locator('#reaction-fire').click();
    if (name === 'EndCall') {
      await page.locator('#redirect-url-input').fill('thanks');
      // An address that is not valid locks the other sections, so a valid one has to follow before
      // the loop goes on.
      await expect.poll(() => page.locator('#menu-ChatSettings').isDisabled()).toBe(true);
      await page.locator('#redirect-url-input').fill('https://thanks.example/');
    }
    chosen[name] = await read();
    // Without a change here, the comparison after the reload would prove nothing.
    expect(chosen[name]).not.toEqual(before);
  }
  // The last thing that is typed counts as well.
  await section(page, 'EndCallSettings');
  await button(page, 'edit-url').click();
  await page.locator('#redirect-url-input').fill('https://thanks.example/all');
  // Replaces what was noted in the loop, as the address has changed since.
  chosen.EndCall = await read();
  // The unsaved changes of all sections have to survive the change of layout just before they are
  // sent.
  await makeNarrowForAMoment(page);
  await button(page, 'save').click();
  await page.getByText('Meeting successfully saved').waitFor();

  // The reload drops what the page remembers, so the second reading shows what the service has
  // kept.
  await page.reload();
  await openSettings();
  for (const name of sections) {
    await section(page, `${name}Settings`);
    expect(await read()).toEqual(chosen[name]);
  }
});

check('what an owner changes during a conference holds for its guests at once', async ({ enter, service }) => {
  const [olga, boris] = [await enter('Olga', { isOwner: true }), await enter('Boris')];
  await button(boris, 'chat-button').waitFor();

  // Another administrator has changed the room since this page read it: that stays.
  service.hosted.roomByAlias('demo')!.isHandRaisingAllowed = false;
  await button(olga, 'user-drop-down').click();
  await olga.locator('#edit-room-settings').click();
  await section(olga, 'ChatSettings');
  // Nothing has been changed yet, so there is nothing to save.
  expect(await button(olga, 'save').isDisabled()).toBe(true);
  await toggle(olga, 'disable-chat');
  await section(olga, 'DemoSettings');
  await toggle(olga, 'forbid-demo');
  await section(olga, 'DevicesSettings');
  await toggle(olga, 'forbid-audio');

  // What is pressed while they are being saved could not count any more.
  const pressMeanwhile = async (route: Route) => {
    // `force` skips the wait for a control that can be pressed. The save request is held until
    // this click is over. If the click counted, it would turn the switch back and the microphones
    // would be allowed in the end.
    await olga.locator('#forbid-audio-toggle').click({ force: true });
    await route.continue();
  };
  await olga.route('**/rooms/*', pressMeanwhile, { times: 1 });
  // The first save is refused. The second is pressed without setting anything again, so the dialog
  // must have kept the changes.
  await service.answer({ method: 'PUT', path: '/v1/spaces/:spaceId/rooms/:roomId', status: 400 });
  await button(olga, 'save').click();
  await olga.getByText('Room saving error').waitFor();
  await button(olga, 'save').click();
  await olga.getByText('Meeting successfully saved').waitFor();
  await button(olga, 'save').waitFor({ state: 'detached' });

  // Boris has not reloaded his page: the change reaches him within the call.
  await button(boris, 'chat-button').waitFor({ state: 'detached' });
  await expect.poll(() => boris.evaluate(() => room!.myPeer!.hasScreenSharingPermission)).toBe(false);
  // The microphones were forbidden by one press, the cameras were left alone, and the raising of
  // hands keeps what the other administrator chose.
  expect(service.hosted.roomByAlias('demo')).toMatchObject({
    isMicrophonePublishingAllowed: false,
    isCameraPublishingAllowed: true,
    isHandRaisingAllowed: false,
  });

  // The same two switches are turned back, to show that a guest also regains at once what was
  // taken away.
  await button(olga, 'user-drop-down').click();
  await olga.locator('#edit-room-settings').click();
  await section(olga, 'ChatSettings');
  await toggle(olga, 'disable-chat');
  await section(olga, 'DemoSettings');
  await toggle(olga, 'forbid-demo');
  await button(olga, 'save').click();
  await button(boris, 'chat-button').waitFor();
  await expect.poll(() => boris.evaluate(() => room!.myPeer!.hasScreenSharingPermission)).toBe(true);
});
