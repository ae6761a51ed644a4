/*
 * Builds the Chromium runtime for this version and launches it only after the host has started on
 * it.
 */
import { dirname, join } from 'node:path';
import { startHost } from '../../start.ts';
import { ChromiumRuntime } from './ChromiumRuntime.ts';
import { version } from '../../../package.json';

const resourcesFolder = join(dirname(import.meta.dirname), '..');
const runtime = new ChromiumRuntime(version, resourcesFolder);
await startHost(runtime);
await runtime.launch();
