/*
 * Checks what the application does with the machine around it: screen capture, downloads, message
 * boxes, updates and wrong requests. Calls go through `desktopApi` in the page, and many of its
 * callbacks write into the page's title, which the checks then read. Boxes are separate pages that
 * `box` finds after the call that opens them, so a call that waits for an answer must not be
 * awaited before its box is pressed. `serve` provides the local servers, and `serveFeed` builds an
 * update feed on top of it.
 */
import { createHash } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { press, type Application } from './application.ts';
import { check, expect } from './check.ts';

/**
 * Only a part of the client's texts. The Russian table has none for updates, so the question about
 * a new version has to come from the application itself.
 */
const texts = {
  en: {
    common: {
      ok: 'Ok',
      warnings: {
        callTimeRestrictionPlansButton: 'Continue without limits',
        callTimeRestrictionWarning: { messageDesktop: '{{ time }} left until the end of the call' },
      },
    },
  },
  ru: { desktop: { closeApp: 'Закрыть приложение?' }, common: { no: 'Нет', yes: 'Да' } },
};

check('the page gets a picture of the screen that was picked, and else hears why not', async ({ start }) => {
  const { page } = await start();
  await page.evaluate(() => desktopApi!.setSharingErrorNotification((message) => (document.title = message)));
  // The page's script hears just the browser's usual refusal. The reason arrives separately
  // through the notification.
  expect(await share(page)).toBe('NotAllowedError');
  expect(await page.title()).toBe('Failed to start screen sharing: no selectedSourceId provided');

  // A well-formed choice that names no existing window, so it fails later than a missing choice
  // and with another message.
  await page.evaluate(() =>
    desktopApi!.setSelectedScreenSource({ selectedSourceId: 'window:99:0', selectedKind: 'window' }),
  );
  expect(await share(page)).toBe('NotAllowedError');
  expect(await page.title()).toBe('Failed to start screen sharing: source not found');

  await pickScreen(page);
  // The shape is width divided by height, so a screen of 1440 by 900 gives 1.6.
  expect(await share(page)).toEqual({ surface: 'monitor', shape: 1.6 });
});

check('another site gets neither the bridge nor the screen, in whatever window it stands', async ({ start }) => {
  const { origin: stranger } = await serve((_, response) =>
    response.setHeader('content-type', 'text/html').end('<h1>Other</h1>'),
  );
  const application = await start();
  const { page } = application;
  // A screen is picked first, so that a missing choice can't be the reason why the others get
  // nothing.
  await pickScreen(page);
  // Two rows, because `reach` looks from the page's own window and from a new frame in it.
  const nothing = [
    ['undefined', 'undefined'],
    ['undefined', 'undefined'],
  ];

  await page.evaluate((address) => {
    // The frame is allowed to capture the display, so the page around it holds nothing back.
    document.body.append(Object.assign(document.createElement('iframe'), { src: address, allow: 'display-capture' }));
    window.open(address, '', 'width=400,height=300');
  }, stranger);
  await expect.poll(() => application.pages()).toHaveLength(2);
  const frame = () => page.frames().find((other) => other.url().startsWith(stranger));
  await expect.poll(frame).toBeDefined();
  expect(await reach(frame()!)).toEqual(nothing);
  await application.pages()[1]!.waitForURL(`${stranger}/`);
  expect(await reach(application.pages()[1]!)).toEqual(nothing);

  // Now the main window itself goes to the other site, in the place where the bridge was available
  // before.
  await page.evaluate((address) => location.assign(address), stranger);
  await page.waitForURL(`${stranger}/`);
  expect(await reach(page)).toEqual(nothing);
});

check('a download ends with the file, the cancelled box or the failure', async ({ start, data }) => {
  const { origin: files } = await serve((request, response) => {
    if (request.url !== '/records/1') return response.writeHead(404).end();
    response.setHeader('content-disposition', `attachment; filename*=UTF-8''a%20b.mp4`).end('record');
  });
  const application = await start();
  const { page } = application;
  await page.evaluate(() => desktopApi!.onDownloadComplete(({ filename }) => (document.title = filename)));
  const download = (address: string) =>
    page.evaluate(
      (url) =>
        desktopApi!.downloadFileByUrl(url).then(
          () => 'ended',
          () => 'failed',
        ),
      address,
    );

  // Not awaited yet: the call ends only when the box has been answered, and awaiting it here would
  // hang.
  const cancelled = download(`${files}/records/1`);
  await press(await box(application), 'Cancel');
  // A cancelled box counts as an end, not as a failure.
  expect(await cancelled).toBe('ended');
  // Three ways to fail: the server answers 404, nothing accepts the connection, and the text is no
  // address at all.
  for (const address of [`${files}/gone`, 'http://localhost:1/', 'no address']) {
    expect(await download(address)).toBe('failed');
  }
  // Had a cancelled or failed download been reported as complete, the title would have changed.
  expect(await page.title()).toBe('Client');

  // The name is taken in advance. Choosing it must not overwrite the file but bring a second box
  // that offers `taken (1).mp4`.
  data.write('taken.mp4', 'older');
  const saved = download(`${files}/records/1`);
  const saveBox = await box(application);
  const field = saveBox.getByRole('textbox');
  // The name comes decoded from the header, where it stands as `a%20b.mp4`.
  expect(await field.inputValue()).toMatch(/[\\/]a b\.mp4$/);
  await field.fill(`${data.path}/taken.mp4`);
  await press(saveBox, 'Save');
  // Looks up the newest box on each try, as the first one may still be there for a moment.
  await expect.poll(async () => (await box(application)).getByRole('textbox').inputValue()).toContain('taken (1).mp4');
  await press(await box(application), 'Save');
  expect(await saved).toBe('ended');
  await expect.poll(() => page.title()).toBe('taken (1).mp4');
  expect([data.read('taken.mp4'), data.read('taken (1).mp4')]).toEqual(['older', 'record']);
});

check('the warning before the end of a call: a newer one replaces it, a reload dismisses it', async ({ start }) => {
  const application = await start();
  const { page } = application;
  await page.evaluate((table) => desktopApi!.setUserLanguage('en', table), texts.en);
  const warn = (secondsLeft: number) =>
    page.evaluate((seconds) => {
      desktopApi!.timeLimitWarningPaymentRequest((spaceId) => (document.title += ` ${spaceId}`));
      // `void` lets the evaluation return at once, without waiting until somebody answers the
      // warning.
      void desktopApi!.timeLimitWarning({
        kickOutTimeSec: 3000,
        callEndTime: new Date(Date.now() + seconds * 1000),
        spaceId: 'space',
        isModerator: true,
        freePlanName: 'Free',
      });
    }, secondsLeft);
  const message = async () => (await box(application)).locator('h1').textContent();

  await warn(95);
  // 95 seconds are about 1.6 minutes and are shown as 2.
  expect(await message()).toBe('2 minutes left until the end of the call');
  await warn(45);
  // Some time passes before the text is read, so any number from 40 to 49 will do.
  await expect.poll(message).toMatch(/^4\d seconds left/);
  // The page and one box: the newer warning has taken the place of the older.
  await expect.poll(() => application.pages()).toHaveLength(2);
  await page.reload();
  await expect.poll(() => application.pages()).toHaveLength(1);
  // Dismissal by a reload must not count as a request for payment, which would have added the
  // space's id.
  expect(await page.title()).toBe('Client');

  // The reload removed the page's listener too. `warn` registers it anew, so the id appears once.
  await warn(95);
  const last = await box(application);
  await last.locator('h1').waitFor();
  // Keys count after a pause. The box has gone before this one is up again.
  await last.waitForTimeout(1100);
  // The box may close while the key is still held, and the failure that this causes is ignored.
  // The title then shows that Escape led to the payment request.
  await last.keyboard.press('Escape').catch(() => {});
  await expect.poll(() => page.title()).toBe('Client space');
});

check('an update is downloaded and offered once, in the page’s language', async ({ start, data }) => {
  const feed = await serveFeed('program');
  data.settings({ updateOrigin: feed.origin });
  const application = await start('vortaxel://room/abc');
  const { page } = application;
  await page.evaluate((table) => desktopApi!.setUserLanguage('ru', table), texts.ru);

  await checkForUpdates(page, true);
  const question = await box(application);
  expect(await question.locator('h1').textContent()).toBe('Доступна новая версия');
  await press(question, 'Позже');
  // The last progress report was 100, so the download was complete.
  await expect.poll(() => page.title()).toBe('Client 100');
  await expect.poll(() => application.pages()).toHaveLength(1);

  await checkForUpdates(page, true);
  // Waits for the second result in the log. Before that, a missing box would prove nothing.
  await expect.poll(() => data.log().match(/Update check result/g)).toHaveLength(2);
  expect(application.pages()).toHaveLength(1);
  expect(data.log()).not.toContain('installing an update');

  // Without asking, the update goes straight to installing, even in a room and after `Later`.
  await checkForUpdates(page, false);
  await expect.poll(data.log).toContain('installing an update');
  expect(application.pages()).toHaveLength(1);
});

check('the question before closing speaks the page’s language', async ({ start }) => {
  const application = await start('vortaxel://room/abc');
  await application.page.evaluate((table) => desktopApi!.setUserLanguage('ru', table), texts.ru);
  await application.close();
  const question = await box(application);
  expect(await question.locator('h1').textContent()).toBe('Закрыть приложение?');
  await press(question, 'Да');
  expect(await application.exit).toBe(0);
});

check('a changed update is never installed, and without a feed the page hears it', async ({ start, data }) => {
  // `program` and `changed` are both seven letters long, so the size agrees and just the checksum
  // can tell them apart.
  const feed = await serveFeed('program', 'changed');
  data.settings({ updateOrigin: feed.origin });
  const { page } = await start();
  await checkForUpdates(page, false);
  await expect.poll(() => page.title()).toContain('sha512 checksum mismatch');
  expect(data.log()).not.toContain('installing an update');

  // With the feed closed, the next check meets a refused connection.
  feed.close();
  await checkForUpdates(page, false);
  // The updater tries three times.
  await expect.poll(() => page.title(), { timeout: 10_000 }).toContain('ECONNREFUSED');
  // After both failures the bridge still answers other calls.
  expect(await page.evaluate(() => desktopApi!.getFullScreenState())).toBe(false);
});

check('a wrong value fails its own request only', async ({ start }) => {
  const { page } = await start();
  const failures = await page.evaluate(async () => {
    // The cast drops the bridge's types, since these wrong values wouldn't compile otherwise.
    const api = desktopApi as unknown as Record<string, (...values: unknown[]) => Promise<unknown>>;
    const requests = [
      api.setMainWindowSize!({ width: 'wide', height: 100, canResize: true }),
      api.getScreenSources!(),
      api.timeLimitWarning!({ callEndTime: 'soon' }),
      api.downloadFileByUrl!({}),
      api.getOSInfo!(),
    ];
    // Waits for each outcome, failed or not, and keeps the order of the requests. The list below
    // therefore matches them one by one.
    return (await Promise.allSettled(requests)).map((result) =>
      result.status === 'rejected' ? String(result.reason.message) : 'answered',
    );
  });
  expect(failures).toEqual([
    'Wrong request: width must be a number',
    'Wrong request: the value must be a record',
    'Wrong request: kickOutTimeSec must be a number',
    'Wrong request: the value must be a text',
    'answered',
  ]);
  const { gpu, processes } = await page.evaluate(async () => ({
    gpu: (await desktopApi!.getHostInfo()).gpu,
    processes: (await desktopApi!.getAppMetrics()).processes,
  }));
  expect(gpu.gpuFeatures).toBeTruthy();
  // The pattern allows a run time below ten minutes.
  expect(processes[0]).toMatchObject({ type: 'browser', runTime: expect.stringMatching(/^00:0\d:\d\d$/) });
  expect(processes[0]!.workingSetSetSize).toBeGreaterThan(10);
});

/** What a page has of the bridge and of screen capture, also by way of a frame of its own. */
const reach = (place: Pick<Page, 'evaluate'>) =>
  place.evaluate(() => {
    // A new frame has a `navigator` of its own, through which a page could reach what was removed
    // from its main window.
    const frame = document.body.appendChild(document.createElement('iframe'));
    const windows = [window, frame.contentWindow as unknown as typeof window];
    return windows.map(({ navigator }) => [typeof desktopApi, typeof navigator.mediaDevices.getDisplayMedia]);
  });

/** The box that the application has opened last. */
async function box(application: Application) {
  // Waits for a second page, not for a new one. While an older box is still open that one is
  // returned, so callers that expect a replacement poll.
  await expect.poll(() => application.pages().length).toBeGreaterThan(1);
  return application.pages().at(-1)!;
}

async function pickScreen(page: Page) {
  await page.evaluate(async () => {
    // Takes the first screen offered. With none, reading its id fails the check.
    const [screen] = await desktopApi!.getScreenSources({
      types: ['screen'],
      thumbnailSize: { width: 160, height: 90 },
    });
    await desktopApi!.setSelectedScreenSource({ selectedSourceId: screen!.id, selectedKind: 'screen' });
  });
}

/** What a page gets that asks for the screen, after a click as the browser wants it. */
async function share(page: Page) {
  await page.locator('h1').click();
  return page.evaluate(async () => {
    try {
      const stream = await navigator.mediaDevices.getDisplayMedia({ video: true });
      const video = Object.assign(document.createElement('video'), { srcObject: stream, muted: true });
      // The size of the picture is known once the video plays; before that, width and height are
      // 0.
      await video.play();
      const [track] = stream.getVideoTracks();
      const surface = track!.getSettings().displaySurface;
      // Ends the capture, so that it doesn't run on into the next steps.
      track!.stop();
      return { surface, shape: video.videoWidth / video.videoHeight };
    } catch (error) {
      return (error as Error).name;
    }
  });
}

/** The page's title tells what the host reports. */
const checkForUpdates = (page: Page, shouldAskToUpdate: boolean) =>
  page.evaluate((shouldAsk) => {
    // Not awaited. Callers poll the title, where each report replaces the one before.
    desktopApi!.checkForUpdates({
      shouldAskToUpdate: shouldAsk,
      onDownloadProgress: (percent) => (document.title = `Client ${percent}`),
      onError: (error) => (document.title = (error as Error).message),
      onUpdateNotAvailable: () => (document.title = 'Up to date'),
    });
  }, shouldAskToUpdate);

/** A feed with a newer version, whose file may be another than the one that was published. */
async function serveFeed(published: string, served = published) {
  // The sum and the size describe what was published. If other bytes are served, the description
  // stays as it was.
  const sum = createHash('sha512').update(published).digest('base64');
  const file = { url: 'vortaxel-2.bin', sha512: sum, size: published.length };
  // Sent as JSON, which a reader of YAML understands as well.
  const description = { version: '2.0.0', files: [file], path: file.url, sha512: sum, releaseDate: '2030-01-01' };
  return serve((request, response) => {
    // Cuts off a query, so that a request with one still finds its file.
    const name = request.url!.split('?')[0];
    if (name === `/vortaxel-desktop/${file.url}`) response.setHeader('content-length', served.length).end(served);
    else if (/^\/vortaxel-desktop\/latest.*\.yml$/.test(name!)) response.end(JSON.stringify(description));
    else response.writeHead(404).end();
  });
}

async function serve(answer: (request: IncomingMessage, response: ServerResponse) => unknown) {
  const server = createServer(answer);
  // Port 0 lets the system choose a free port, so servers of several checks don't collide.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`;
  const close = () => {
    server.closeAllConnections();
    server.close();
  };
  // A check may have called `close` already. Closing a second time does no harm, because without a
  // callback `close` reports nothing.
  onTestFinished(close);
  return { origin, close };
}
