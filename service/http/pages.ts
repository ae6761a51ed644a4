import { existsSync, readFileSync, statSync } from 'node:fs';
import { extname, join, normalize } from 'node:path';
import type { Answer } from './module.ts';

/**
 * Finds the built client's file for an address. Addresses of pages get `index.html`, unless they name another
 * page, with the settings that point the client at this service.
 */
export function createPages(directory: string, settings: object) {
  return (path: string, origin: string, accept = ''): Answer & { file?: string } => {
    const file = join(directory, normalize(safeDecode(path)));
    const isFile = file.startsWith(join(directory, '/')) && existsSync(file) && statSync(file).isFile();
    if (isFile && extname(file) !== '.html') {
      const isHashed = path.startsWith('/assets/');
      return {
        file,
        headers: {
          'content-type': contentTypes[extname(file)] ?? 'application/octet-stream',
          'cache-control': isHashed ? 'max-age=31536000, immutable' : 'no-cache',
        },
      };
    }
    // A page's address may end like a file's name too: the window of a chat has the person's name in it.
    if (extname(path) && !accept.includes('text/html')) return { status: 404, body: Buffer.from('Not found') };

    const page = readFileSync(isFile ? file : join(directory, 'index.html'), 'utf8');
    return {
      body: Buffer.from(fillSettings(page, { ...localOrigins(origin), ...settings })),
      headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
    };
  };
}

const contentTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webm': 'video/webm',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** What points a client at the local service. */
export function localOrigins(origin: string) {
  const { host } = new URL(origin);
  // What other firms would serve has another origin here as well.
  const elsewhere = origin.replace('//localhost', '//127.0.0.1');
  return {
    apiOrigin: origin,
    analyticsOrigin: origin,
    signalingOrigin: origin,
    realtimeOrigin: origin,
    chatApiUrl: `${origin}/v1/chat`,
    errorTrackerOrigin: origin,
    telemetryOrigin: origin,
    flagsOrigin: origin,
    signInPage: `${origin}/sign-in`,
    productSite: `${origin}/hosted/site`,
    helpSite: `${origin}/hosted/help`,
    analyticsSite: `${origin}/hosted/statistics`,
    monitoringOrigin: `${origin}/hosted/monitoring`,
    appStoreLink: `${origin}/hosted/apps`,
    googlePlayLink: `${origin}/hosted/apps`,
    isLoopbackSignInAllowed: true,
    googleCaptchaScript: `${origin}/captcha/google.js`,
    yandexCaptchaScript: `${origin}/captcha/yandex.js`,
    webAppDomains: { vortaxel: host, skarnovetic: host, draviloneth: host },
    payFormWidgetOrigin: elsewhere,
    supportWidgetScript: `${elsewhere}/support/widget.js`,
    boardHosts: [new URL(elsewhere).hostname],
    miroPickerScript: `${elsewhere}/boards/picker.js`,
    kinescopeOrigin: elsewhere,
    kinescopeApiScript: `${elsewhere}/video/player.js`,
    kinescopePlayerScript: `${elsewhere}/video/player.js`,
  };
}

/** Escaped so that no value can end the element. */
function fillSettings(page: string, settings: object) {
  const text = JSON.stringify(settings).replaceAll('<', '\\u003c');
  return page.replace(/(<script[^>]*id="settings"[^>]*>)[^<]*/, (_, tag: string) => tag + text);
}

function safeDecode(path: string) {
  try {
    return decodeURIComponent(path);
  } catch {
    return '/';
  }
}
