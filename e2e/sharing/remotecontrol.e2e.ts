import { isDeepStrictEqual } from 'node:util';
import { MediaRefusal } from '../../service/media/refusal.ts';
import { cardOf, check as base, expect, idOf } from '../support/visitor.ts';
import { answerRequest, callsTo, fakeHost } from '../support/fakeHost.ts';
import { shuffle, spoil } from '../support/oddValues.ts';

const timeout = 120_000;

/** `share` brings two people into a call, the first of whom shares a screen from the desktop application. */
const check = base.extend('share', async ({ enter }) => async ({ isOwner = true } = {}) => {
  const [olga, boris] = [await enter('Olga', { isOwner, prepare: fakeHost }), await enter('Boris')];

  await olga.locator('#demo-button-icon-button').click();
  await olga.locator('#screen-screensharing').click();
  await olga.getByRole('button', { name: 'Screen 1' }).click();
  await olga.locator('#startScreensharing-icon-button').click();
  await olga.locator('#panel').waitFor();
  return [olga, boris] as const;
});

check('only who was let in reaches the mouse and the keys, and only until the end', { timeout }, async ({ share }) => {
  const [olga, boris] = await share();
  const takeControl = boris.locator('#in-slot-take-demo-control-icon-button');
  const surface = boris.locator('[data-testid=remote-control-input]');

  await takeControl.click();
  await expect.poll(() => callsTo(olga, 'request')).toEqual([['Boris']]);
  await answerRequest(olga, false);
  // The second click comes when the same place takes the request back.
  await takeControl.dblclick({ delay: 200 });
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(2);
  expect(await surface.count()).toBe(0);
  await answerRequest(olga, true);

  await surface.waitFor();
  for (const page of [olga, boris]) {
    await page.waitForFunction(
      () => room!.remoteControl.remoteControlSession?.channelSubscription.state === 'subscribed',
    );
  }
  // Before the first frame the pointer has no place on the picture.
  const video = boris.locator('[data-qa-username=Olga] video').first();
  await expect.poll(() => video.evaluate(({ videoWidth }: HTMLVideoElement) => videoWidth)).toBeGreaterThan(0);
  const { x, y, width, height } = (await video.boundingBox())!;
  await boris.mouse.click(x + width / 2, y + height / 2);
  await boris.keyboard.press('Shift+A');
  await expect.poll(() => callsTo(olga, 'keyDown')).toHaveLength(2);
  expect(await callsTo(olga, 'mouseMove', 'mouseDown', 'mouseUp')).toEqual([[0.5, 0.5], ['left'], ['left']]);
  expect((await callsTo(olga, 'keyDown')).at(-1)).toEqual([{ char: 65, modifiers: ['shift'] }]);

  await olga.locator('#finish-remote-control-icon-button').click();
  await takeControl.waitFor();
  expect(await surface.count()).toBe(0);

  const demoMenu = boris.locator('#demo-button-icon-button');
  await demoMenu.click();
  await boris.locator('#take-demo-control').click();
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(3);
  await demoMenu.click();
  await boris.locator('#cancel-waiting-for-demo-control-icon-button').waitFor();
  await boris.locator('#cancel-waiting-for-demo-control-icon-button').click();
  await takeControl.waitFor();
});

check('control that nobody asked for begins with "OK", and goes back without it', { timeout }, async ({ share }) => {
  const [olga, boris] = await share();
  const surface = boris.getByTestId('remote-control-input');
  const notice = boris.getByText('You have been given remote control');
  await olga.locator('#toggle-users-icon-button').click();
  const give = async () => {
    await cardOf(olga, 'Boris').hover();
    await cardOf(olga, 'Boris').locator('#give-participant-control-icon-button').click();
    await notice.waitFor();
  };
  await give();
  await notice.click();
  const field = boris.locator('[data-panel-name=chat]').getByRole('textbox');
  await field.click();
  await boris.keyboard.type('my own words');
  await field.getByText('my own words').waitFor();
  expect(await surface.count()).toBe(0);

  await boris.locator('.Toastify__close-button').click();
  await boris.locator('#in-slot-take-demo-control-icon-button').waitFor();
  await give();
  await boris.locator('#toast-remote-control-ok-icon-button').click();
  await surface.waitFor();
  await olga.locator('#finish-participant-control-icon-button').click();
  await boris.locator('#in-slot-take-demo-control-icon-button').waitFor();
  expect(await boris.getByText('Remote control error').count()).toBe(0);
});

check('a moderator ends what goes on between two others', { timeout }, async ({ share, enter }) => {
  const [olga, boris] = await share({ isOwner: false });
  const owner = await enter('Vera', { isOwner: true });
  await boris.locator('#in-slot-take-demo-control-icon-button').click();
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(1);
  await answerRequest(olga, true);
  await boris.getByTestId('remote-control-input').waitFor();

  await owner.locator('#demo-button-icon-button').click();
  await owner.locator('#stop-remote-control').click();
  await boris.locator('#in-slot-take-demo-control-icon-button').waitFor();
  await olga.locator('#finish-remote-control-icon-button').waitFor({ state: 'detached' });
  expect(await owner.getByText('Remote control error').count()).toBe(0);
});

const place = { x: 0.5, y: 0.5 };
const press = { key: 'a', char: 65, modifiers: ['shift'] };
/** What a controller's client sends when all is well. */
const inputs = {
  mousemove: place,
  mousedown: { button: 'left' },
  mouseup: { button: 'left' },
  mouseclick: { button: 'left', location: place, isDblClick: false },
  doubleclick: {},
  keydown: press,
  keyup: press,
  keytap: press,
  typetext: { text: 'a' },
  wheel: { deltaX: 1, deltaY: 1 },
};

check('nothing odd that a controller sends reaches the application', { timeout }, async ({ share }) => {
  const [olga, boris] = await share();
  await boris.locator('#in-slot-take-demo-control-icon-button').click();
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(1);
  await answerRequest(olga, true);
  for (const page of [olga, boris]) {
    await page.waitForFunction(
      () => room!.remoteControl.remoteControlSession?.channelSubscription.state === 'subscribed',
    );
  }

  const odd = shuffle(Object.entries(inputs).flatMap(([type, payload]) => [...spoil({ type, payload })]));
  await boris.evaluate(
    async (sent) => {
      const { channelSubscription } = room!.remoteControl.remoteControlSession!;
      for (const message of sent) await channelSubscription.publish(message ?? null);
    },
    [...odd, { type: 'typetext', payload: { text: 'the last' } }],
  );
  await expect.poll(() => callsTo(olga, 'typeText')).toEqual([['the last']]);
  const calls = await callsTo(
    olga,
    'mouseMove',
    'mouseDown',
    'mouseUp',
    'mouseClick',
    'mouseWheel',
    'keyDown',
    'keyTap',
  );
  expect(calls.length).toBeGreaterThan(0);
  expect(JSON.stringify(calls)).not.toMatch(/null|"a":1/);
  expect(olga.log.filter((line) => line.startsWith('uncaught'))).toEqual([]);
  await olga.locator('#finish-remote-control-icon-button').click();
  await boris.locator('#in-slot-take-demo-control-icon-button').waitFor();
});

check('requests that cross an answer begin nothing and end nothing', { timeout }, async ({ share, enter, service }) => {
  const [olga, boris] = await share();
  const vera = await enter('Vera');
  const takeControl = '#in-slot-take-demo-control-icon-button';
  const surface = boris.getByTestId('remote-control-input');
  const delay = (step: string) =>
    service.answer({ path: `/v1/spaces/:spaceId/rooms/:roomId/remote-control/${step}`, delayMs: 2000 });

  // He takes his request back while her answer is on its way.
  await delay('accept');
  await boris.locator(takeControl).click();
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(1);
  await answerRequest(olga, true);
  await boris.locator('#in-slot-cancel-waiting-for-demo-control-icon-button').click();
  await boris.locator(takeControl).waitFor();
  const finishes = () => service.requests('POST /v1/spaces').then((sent) => sent.filter(isFinish).length);
  await expect.poll(finishes).toBe(2);
  await boris.getByText('You have been given').waitFor({ state: 'detached' });
  expect(await surface.count()).toBe(0);

  // Another request comes when she has just given him control.
  await boris.locator(takeControl).click();
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(2);
  await delay('request');
  await vera.locator(takeControl).click();
  await answerRequest(olga, true);
  // Together: her notice goes by itself.
  await Promise.all([surface.waitFor(), vera.getByText('Remote control request is alredy sent').waitFor()]);
  await olga.locator('#finish-remote-control-icon-button').click();
  await boris.locator(takeControl).waitFor();
});

const isFinish = ({ path }: { path: string }) => path.endsWith('/remote-control/finish');

check(
  'whoever has the mouse can be sent away, also when nobody else knows',
  { timeout },
  async ({ share, service }) => {
    const [olga, boris] = await share();
    const { id } = service.hosted.roomByAlias('demo')!;
    service.hosted.media.channel(id).find(await idOf(olga)).takeAppData = () => {
      throw new MediaRefusal('refused');
    };
    const takeControl = boris.locator('#in-slot-take-demo-control-icon-button');
    await takeControl.click();
    await expect.poll(() => callsTo(olga, 'request')).toHaveLength(1);
    await answerRequest(olga, true);
    await boris.getByTestId('remote-control-input').waitFor();
    await olga.locator('#finish-remote-control-icon-button').click();
    await takeControl.waitFor();
    await olga.locator('#finish-remote-control-icon-button').waitFor({ state: 'detached' });
  },
);

check('what is agreed or ended while a line is lost holds when it is back', { timeout }, async ({ share, cut }) => {
  const [olga, boris] = await share();
  const takeControl = boris.locator('#in-slot-take-demo-control-icon-button');
  const surface = boris.getByTestId('remote-control-input');
  const finish = olga.locator('#finish-remote-control-icon-button');

  await takeControl.click();
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(1);
  let comeBack = await cut(boris);
  await answerRequest(olga, true);
  await finish.waitFor();
  await comeBack();
  await surface.waitFor();

  comeBack = await cut(boris);
  await finish.click();
  await finish.waitFor({ state: 'detached' });
  await comeBack();
  await takeControl.click();
  await expect.poll(() => callsTo(olga, 'request')).toHaveLength(2);
});

check(
  'the window is as large as the panel, and is given back with the end of sharing',
  { timeout },
  async ({ share }) => {
    const [olga] = await share();
    const windowSize = async () => (await callsTo(olga, 'setMainWindowSize')).at(-1)![0];
    const panelSize = () =>
      olga.locator('#panel').evaluate(({ offsetWidth: width, offsetHeight: height }: HTMLElement) => ({
        width,
        height,
        canResize: false,
      }));
    const fitsPanel = () =>
      expect.poll(async () => isDeepStrictEqual(await windowSize(), await panelSize())).toBe(true);
    await fitsPanel();
    const { height } = await panelSize();

    await olga.locator('#toggle-users-icon-button').click();
    await expect.poll(async () => (await panelSize()).height).toBeGreaterThan(height + 500);
    await fitsPanel();
    await olga.locator('#toggle-users-icon-button').click();

    // The window grows for a menu, which must not close because of that.
    const menuItem = olga.locator('#screen-screensharing');
    await olga.locator('#panel #demo-button-icon-button').click();
    await expect.poll(async () => ((await windowSize()) as { height: number }).height).toBeGreaterThan(height + 50);
    await olga.setViewportSize({ width: 800, height: 600 });
    await menuItem.click();
    await olga.locator('#room-layout').waitFor();
    await expect.poll(windowSize).toEqual({ width: 1280, height: 800, canResize: true });
    expect(await olga.evaluate(() => room!.isScreenSharingOpenByMe)).toBe(false);
  },
);
