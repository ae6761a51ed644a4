// @ts-check
import { createServer } from 'node:net';
import { findChromium } from './chromium.mjs';
import { originIn, prepare, printLetter, stop } from './setup.mjs';

const port = Number(process.env.PORT || 8400);
if (!Number.isInteger(port) || port < 1 || port > 65535) stop(`PORT must be a number from 1 to 65535.`);

// Whose pages may frame the client, and hear of the call in it.
const site = originIn('EMBED');

await checkPort();
prepare();

const { build, runnerImport } = await import('vite');
// One build per port, so that several services can run side by side.
const clientDirectory = `${process.cwd()}/dist/client-${port}`;
// Tests and curious developers steer the service with CONTROL=1 (service/http/steering.ts), and see /kit.
const isSteered = process.env.CONTROL === '1';
await build({ mode: isSteered ? 'test' : 'production', logLevel: 'error', build: { outDir: clientDirectory } });

const { startService } = (await runnerImport('./service/main.ts')).module;
const browser = findChromium();
const settings = { embeddingOrigins: site ? [site] : [] };
const { origin, owner, hosted, close } = await startService({ port, clientDirectory, isSteered, settings, browser });

// A browser that films takes its files along only when it is closed. Who can't wait for that asks again.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.on(signal, () => close().finally(() => process.exit()));
}

hosted.onLetter = printLetter;

console.log(`Sign in as ${owner.email} with the password ${owner.password}`);
const { id: channel, appId: app } = hosted.roomByAlias('demo');
console.log(`The text chat alone: ${origin}/chat.html?${new URLSearchParams({ app, channel })}`);
console.log(`Vortaxel is ready: ${origin}/`);

/** Before the installation and the build, so that nobody waits for a service that can't start. */
async function checkPort() {
  const refusal = await tryListening('127.0.0.1');
  // Browsers look for "localhost" at this address first, and would show whatever other program listens there.
  const isTaken = refusal === 'EADDRINUSE' || (await tryListening('::1')) === 'EADDRINUSE';
  if (!isTaken && !refusal) return;

  const trouble = isTaken ? 'is taken' : "can't be opened";
  stop(`Port ${port} ${trouble}: choose another one with PORT=${port < 8400 ? 8400 : port + 1} npm start.`);
}

/**
 * @param {string} host
 * @returns {Promise<string | undefined>} The code with which the system refuses.
 */
function tryListening(host) {
  return new Promise((resolve) => {
    const probe = createServer();
    probe.once('error', (error) => resolve(/** @type {NodeJS.ErrnoException} */ (error).code));
    probe.listen(port, host, () => probe.close(() => resolve(undefined)));
  });
}
