// @ts-check
import { createServer } from 'node:net';
import { prepare, stop } from './setup.mjs';

const port = Number(process.env.PORT || 8400);
if (!Number.isInteger(port) || port < 1 || port > 65535) stop(`PORT must be a number from 1 to 65535.`);

prepare();
await checkPort();

const { build, runnerImport } = await import('vite');
// One build per port, so that several services can run side by side.
const clientDirectory = `${process.cwd()}/dist/client-${port}`;
await build({ logLevel: 'error', build: { outDir: clientDirectory } });

// Tests and curious developers steer the service with CONTROL=1 (service/steering.ts).
const { startService } = (await runnerImport('./service/main.ts')).module;
const { origin, owner } = await startService({ port, clientDirectory, isSteered: process.env.CONTROL === '1' });

console.log(`Sign in as ${owner.email} with the password ${owner.password}`);
console.log(`Vortaxel is ready: ${origin}/`);

/** Before the build, so that nobody waits for a service that can't start. */
async function checkPort() {
  const probe = createServer();
  await new Promise((resolve) => {
    probe.once('error', (error) => {
      const { code } = /** @type {NodeJS.ErrnoException} */ (error);
      const trouble = code === 'EADDRINUSE' ? 'is taken' : "can't be opened";
      stop(`Port ${port} ${trouble}: choose another one with PORT=${port < 8400 ? 8400 : port + 1} npm start.`);
    });
    probe.listen(port, '127.0.0.1', () => probe.close(resolve));
  });
}
