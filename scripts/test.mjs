// @ts-check
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { providePrograms } from './chromium.mjs';
import { prepare, stop } from './setup.mjs';

prepare();
const advice = providePrograms('Chromium', 'Xvfb', 'openbox');
if (advice) stop(advice);

rmSync('e2e/failures', { recursive: true, force: true });
const reports = `${process.cwd()}/.cache/reports-${process.pid}`;
mkdirSync(reports, { recursive: true });
process.on('exit', () => rmSync(reports, { recursive: true, force: true }));

/** @type {{ passed: number, failed: string[] }[]} */
const results = [];

// The checks in browsers measure time, so they run when everything else is done.
results.push(
  ...(await Promise.all([
    runTool('types', 'typescript/bin/tsc'),
    runTool('lint', 'oxlint/bin/oxlint', '--deny-warnings'),
    runTool('promises', 'oxlint/bin/oxlint', '--deny-warnings', '-c', '.oxlintrc.promises.json'),
    runTool('format', 'oxfmt/bin/oxfmt', '--check'),
    runNode('texts', 'scripts/run.mjs', 'scripts/check-texts.ts'),
    runTool('unused code', 'knip/bin/knip.js'),
    runTests('unit tests'),
  ])),
);
const browserChecks = ['--config', 'e2e/vitest.config.ts', '--reporter=./scripts/progress.mjs'];
// Real calls on a busy machine can miss a moment: a check gets a second try, and is named when it needed it.
results.push(await runTests('checks in the browser', ...browserChecks, '--retry=1'));

const failed = results.flatMap((result) => result.failed);
const passed = results.reduce((sum, result) => sum + result.passed, 0);
console.log(failed.map((name) => `FAILED ${name}`).join('\n'));
console.log(`${passed} passed, ${failed.length} failed`);
process.exitCode = failed.length ? 1 : 0;

/**
 * One check that passes or fails as a whole; its output shows only when it fails.
 * @param {string} name
 * @param {string[]} words
 */
async function runNode(name, ...words) {
  const { code, output } = await run(words);
  console.log(code === 0 ? `── ${name}: passed` : `── ${name}: failed\n${output}`);
  if (code === 0) return { passed: 1, failed: [] };
  return { passed: 0, failed: [name] };
}

/**
 * @param {string} name
 * @param {string} file
 * @param {string[]} words
 */
function runTool(name, file, ...words) {
  return runNode(name, `node_modules/${file}`, ...words);
}

/**
 * @param {string} name
 * @param {string[]} words
 */
async function runTests(name, ...words) {
  const file = `${reports}/${name}.json`;
  const reporters = ['--silent=passed-only', '--reporter=dot', '--reporter=json', `--outputFile.json=${file}`];
  const { code, output } = await run(['node_modules/vitest/vitest.mjs', 'run', ...words, ...reporters]);
  console.log(code === 0 ? `── ${name}: passed` : `── ${name}: failed\n${output}`);
  if (!existsSync(file)) return { passed: 0, failed: [`${name}: they did not run to the end`] };

  /** @type {{ testResults: { name: string, status: string, assertionResults: { status: string, fullName: string, failureMessages: string[] }[] }[] }} */
  const { testResults } = JSON.parse(readFileSync(file, 'utf8'));
  const failures = testResults.flatMap(({ name: path, status, assertionResults }) => {
    const place = path.replace(`${process.cwd()}/`, '');
    const names = assertionResults.filter((test) => test.status === 'failed').map(({ fullName }) => fullName.trim());
    // A file that can't even be loaded has no tests to blame.
    if (status === 'failed' && !names.length) return [place];
    return names.map((test) => `${place}: ${test}`);
  });
  const passes = testResults.flatMap(({ assertionResults }) =>
    assertionResults.filter((test) => test.status === 'passed'),
  );
  for (const { fullName, failureMessages } of passes) {
    if (failureMessages.length) console.log(`PASSED ONLY AT THE SECOND TRY ${fullName.trim()}\n${failureMessages[0]}`);
  }
  // Errors outside of any test fail the run too.
  if (code !== 0 && !failures.length) failures.push(`${name}: an error outside of the tests`);
  return { passed: passes.length, failed: failures };
}

/**
 * @param {string[]} words
 * @returns {Promise<{ code: number | null, output: string }>}
 */
function run(words) {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, words, { stdio: ['ignore', 'pipe', 'pipe', 'ipc'] });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream?.on('data', (chunk) => (output += chunk));
    child.on('message', (line) => console.log(line));
    child.on('close', (code) => resolve({ code, output }));
  });
}
