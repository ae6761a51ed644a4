/*
 * Checks what is read from a user agent: device, browser, system, and what follows for call
 * support. The module works out constants such as `isIOS` once, on import, so each case stubs
 * `navigator` and imports a fresh copy through `load`. Modules that depend on it are imported
 * after that call, so that they see the same stub and share the same copy.
 */
import { afterEach, expect, test, vi } from 'vitest';

const engine = 'AppleWebKit/537.36 (KHTML, like Gecko)';
/**
 * Versions sit on the far side of the limits tested below: Safari 15.3 is under the minimum of
 * 15.4, Android 8.1.0 under 9. The application's text also names Chrome and Safari, so it shows
 * that its own name wins.
 */
const agents = {
  chrome: `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${engine} Chrome/140.0.0.0 Safari/537.36`,
  safari:
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/15.3 Safari/605.1.15',
  iphone:
    'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Mobile/15E148 Safari/604.1',
  pixel: `Mozilla/5.0 (Linux; Android 8.1.0; Pixel 2) ${engine} Chrome/140.0.0.0 Mobile Safari/537.36`,
  desktopApp: `Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) ${engine} Vortaxel/1.68.0 Chrome/140.0.0.0 Electron/45.8.2 Safari/537.36`,
};

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['chrome', { deviceType: 'desktop', browser: 'Chrome', browserVersion: '140.0.0.0', platform: 'Windows' }],
  ['safari', { deviceType: 'desktop', browser: 'Safari', browserVersion: '15.3', platform: 'macOS' }],
  ['iphone', { deviceType: 'mobile', deviceModel: 'iPhone', browser: 'Mobile Safari', platform: 'iOS' }],
  ['pixel', { deviceType: 'mobile', deviceModel: 'Pixel 2', platform: 'Android', platformVersion: '8.1.0' }],
  ['desktopApp', { deviceType: 'desktop-app', browser: 'vortaxel', browserVersion: '1.68.0', platform: 'macOS' }],
] as const)('%s is told apart', async (agent, expected) => {
  const { getClientInfo } = await load(agents[agent]);
  expect(getClientInfo()).toMatchObject({ ...expected, userAgent: agents[agent] });
});

test('the desktop application is known by its own name and the shell after it', async () => {
  const { isDesktopApp, getDesktopAppVersion, isSafari, isMacOS, isChrome } = await load(agents.desktopApp);
  expect([isDesktopApp(), getDesktopAppVersion(), isSafari(), isMacOS, isChrome]).toEqual([
    true,
    '1.68.0',
    false,
    true,
    false,
  ]);

  // Two numbers are enough to recognise the application, but its version needs three, so 1.68
  // gives undefined.
  const short = await load(agents.desktopApp.replace('1.68.0', '1.68'));
  expect([short.isDesktopApp(), short.getDesktopAppVersion()]).toEqual([true, undefined]);
  // Without the shell's name after it, the application's name counts for nothing.
  const shellless = await load(agents.desktopApp.replace('Electron', 'Other'));
  expect([shellless.isDesktopApp(), shellless.getDesktopAppVersion()]).toEqual([false, undefined]);
});

test.each([
  ['chrome', true, 'Supported'],
  ['chrome', false, 'MissingCapabilities'],
  ['safari', true, 'OldSafariBrowserVersion'],
  ['iphone', true, 'Supported'],
  ['desktopApp', false, 'Supported'],
] as const)('%s with calls %s is %s', async (agent, hasCalls, expected) => {
  // With both globals present, `getUserMedia` alone decides about capabilities. Safari 15.3 is
  // turned down for its age before they are looked at, and the application passes without them.
  vi.stubGlobal('RTCPeerConnection', vi.fn());
  vi.stubGlobal('WebSocket', vi.fn());
  await load(agents[agent], hasCalls ? { mediaDevices: { getUserMedia: () => undefined } } : {});
  const { checkBrowserSupport } = await import('./browserSupport.ts');
  expect(await checkBrowserSupport()).toMatchObject({ result: expected });
});

// Parts are compared as numbers, so 10 is not below 9. In 12.4.9 against 12.5.5 the second part
// decides, 4 < 5. In 12.5 against 12.5.5 the third part is missing and becomes NaN, for which
// every comparison is false; "unknown" ends the same way at its first part.
test.each([
  ['8.1.0', '9', true],
  ['9', '9', false],
  ['10', '9', false],
  ['12.4.9', '12.5.5', true],
  ['12.5', '12.5.5', false],
  ['13.0', '12.5.5', false],
  ['unknown', '9', false],
])('version %s is lower than %s: %s', async (version, than, expected) => {
  const { isVersionLower } = await load('');
  expect(isVersionLower(version, than)).toBe(expected);
});

test('a system that is too old is named with what it needs', async () => {
  const { getUnsupportedOSInfo } = await load(agents.pixel);
  expect(getUnsupportedOSInfo()).toEqual({
    isUnSupportedOS: true,
    requirements: { os: 'Android', minVersion: '9' },
  });
  // Windows has no minimum version, so no requirements are returned either.
  expect((await load(agents.chrome)).getUnsupportedOSInfo()).toEqual({ isUnSupportedOS: false });
});

test('a tablet that calls itself a computer is found by touch without screen capture', async () => {
  const capture = { getDisplayMedia: vi.fn() };
  // The values are mobile, smartphone, tablet. A Mac's user agent with touch and no screen capture
  // is a tablet; touch together with capture stays a computer.
  expect(await kinds(agents.safari, { maxTouchPoints: 5 })).toEqual([true, false, true]);
  expect(await kinds(agents.chrome, { maxTouchPoints: 5, mediaDevices: capture })).toEqual([false, false, false]);
  expect(await kinds(agents.iphone, {})).toEqual([true, true, false]);
});

// `isIOS` is true for the platform iOS, or for macOS on a device that the detector calls mobile.
// The iPad case takes the second way.
test.each([
  ['an iPad, which calls itself a Mac', 'safari', { maxTouchPoints: 5 }, true],
  ['a Mac', 'safari', { maxTouchPoints: 0 }, false],
  ['the application on a Mac', 'desktopApp', { mediaDevices: { getDisplayMedia: vi.fn() } }, false],
] as const)('%s counts among iPhones or not', async (_, agent, more, expected) => {
  expect((await load(agents[agent], more)).isIOS).toBe(expected);
});

async function kinds(userAgent: string, more: object) {
  await load(userAgent, more);
  // Imported without another reset, so this is the instance that `clientInfo.ts` has just loaded.
  const { deviceDetector } = await import('./deviceDetector.ts');
  return [deviceDetector.isMobileDevice, deviceDetector.isSmartphone, deviceDetector.isTablet];
}

/** The module as a page with this user agent starts it. */
function load(userAgent: string, more: object = {}) {
  // Without the reset the import would return the cached module, with constants from the previous
  // user agent.
  vi.resetModules();
  vi.stubGlobal('navigator', { userAgent, ...more });
  return import('./clientInfo.ts');
}
