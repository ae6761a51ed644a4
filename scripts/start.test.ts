/*
 * Runs the scripts as separate Node processes and checks how they end: the exit status and the
 * advice on stderr. The refusals tested for start.mjs come before it installs or builds anything.
 */
import { spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';

const run = (words: string[], environment = {}) =>
  spawnSync(process.execPath, words, { encoding: 'utf8', env: { ...process.env, ...environment }, timeout: 20_000 });

test('a taken port ends the start with the command to try instead', async () => {
  const other = createServer().listen(0, '127.0.0.1');
  onTestFinished(() => void other.close());
  await once(other, 'listening');
  const { port } = other.address() as AddressInfo;

  // The system hands out a port above 8400 here, so the advice is the next one: 40001 for 40000.
  expect(run(['scripts/start.mjs'], { PORT: String(port) })).toMatchObject({
    status: 1,
    stderr: `Port ${port} is taken: choose another one with PORT=${port + 1} npm start.\n`,
  });
});

test.each([
  ['scripts/start.mjs', 'EMBED'],
  ['scripts/desktop.mjs', 'SERVICE'],
])('%s takes no address without its scheme as %s: nobody would be told that it leads nowhere', (script, name) => {
  const stderr = `${name} must be a whole address, such as http://localhost:3000.\n`;
  expect(run([script], { [name]: 'localhost:3000' })).toMatchObject({ status: 1, stderr });
});

test.each([
  ['20.18.3', false],
  ['20.19.0', true],
  ['21.7.3', false],
  ['22.11.0', false],
  ['22.12.0', true],
  ['24.0.0', true],
])('Node %s will do: %s', (version, willDo) => {
  // Modules given with --import run before the script, so it already finds the pretended version.
  const pretend = `data:text/javascript,Object.defineProperty(process.versions,'node',{value:'${version}'})`;
  const { status, stderr } = run(['--import', pretend, 'scripts/checkNode.mjs']);
  expect([status, stderr.includes(`this is ${version}: install it`)]).toEqual(willDo ? [0, false] : [1, true]);
});
