/*
 * Plays the desktop host inside a page. An init script puts one recording proxy behind three
 * global names, so calls through any of them land in one list, `hostCalls`, which the other
 * helpers read from within the page. The script takes effect with the next navigation, and each
 * new document starts with an empty list.
 */
import type { Page } from 'playwright-core';

export interface HostCall {
  name: string;
  args: unknown[];
}

/** Gives the page the bridge of the desktop application: it remembers every call, and shares a picture that moves. */
export async function fakeHost(page: Page) {
  await page.addInitScript(() => {
    const userAgent = `${navigator.userAgent} Vortaxel/2.1.0 Electron/45.0.0`;
    Object.defineProperty(navigator, 'userAgent', { get: () => userAgent });

    const calls: HostCall[] = [];
    const answers: Record<string, unknown> = {
      getScreenSources: [{ id: 'screen:1:0', name: 'Screen 1' }],
      hasScreenAccess: true,
      hasCameraAccess: true,
      hasMicrophoneAccess: true,
      getOSInfo: { platform: 'linux', arch: 'x64', osVersion: '1' },
      getRegion: null,
      getFullScreenState: false,
    };
    // Every property name yields a function, so a method without an entry in `answers` is recorded
    // too and resolves to undefined.
    const record = (_: object, name: string) =>
      function call(...args: unknown[]) {
        calls.push({ name, args });
        return Promise.resolve(answers[name]);
      };
    const bridge = new Proxy({}, { get: record });
    Object.assign(globalThis, {
      hostCalls: calls,
      desktopApi: bridge,
      desktopRemoteControlApi: bridge,
      sketchApi: bridge,
    });

    navigator.mediaDevices.getDisplayMedia = () => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 720 });
      const context = canvas.getContext('2d')!;
      setInterval(() => {
        // The hue moves one degree every 50 ms: about two per repaint, a full circle in 18
        // seconds.
        context.fillStyle = `hsl(${(Date.now() / 50) % 360} 60% 60%)`;
        context.fillRect(0, 0, 1280, 720);
      }, 100);
      return Promise.resolve(canvas.captureStream(10));
    };
  });
}

/** What the page asked of the host under these names. */
export const callsTo = (page: Page, ...names: string[]) =>
  page.evaluate(
    (names) =>
      (globalThis as unknown as { hostCalls: HostCall[] }).hostCalls
        .filter(({ name }) => names.includes(name))
        .map(({ args }) => args),
    names,
  );

/** The person answers the host's question. */
export const answerRequest = (page: Page, isAccepted: boolean) =>
  page.evaluate((isAccepted) => {
    // The callbacks are functions of the page and can't be handed out to the test, so they are
    // called here.
    const { hostCalls } = globalThis as unknown as { hostCalls: HostCall[] };
    for (const { name, args } of hostCalls) {
      if (name === 'requestCallback') (args[0] as (isAccepted: boolean) => void)(isAccepted);
    }
  }, isAccepted);
