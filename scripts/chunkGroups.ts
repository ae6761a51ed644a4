import { fileURLToPath } from 'node:url';
import { normalizePath, type Rolldown } from 'vite';

/** What somebody who comes by the link of a room loads, one step after the other. Each is there before the next. */
const steps = {
  client: ['main.tsx'],
  joinForm: ['components/RoomPage/RoomPage.tsx'],
  call: [
    'components/Room/Layout/CallScreen.tsx',
    'components/Room/RoomCompanions.tsx',
    'components/Room/RoomSettingsDialog.tsx',
  ],
};

/** Their imports lead to all other pages. */
const crossroads = ['components/App/Routes/pages.tsx', 'components/App/Routes/RootPage.tsx'];
/** The page of the cloud recorder shows the same tiles as the call. */
const roomPages = [...steps.joinForm, ...steps.call, 'components/RoomRecord/RoomRecord.tsx'].map(inSources);

/**
 * Names the chunk of a module that the way into a call needs. By itself the build makes a file of every few modules that
 * the same pages share, and over a slow line each of a hundred small files costs more than what is in it. Here a step
 * has two: what only the room needs, and what other pages share with it.
 */
export function createChunkNames(): Rolldown.CodeSplittingNameFunction {
  let names: Map<string, string> | undefined;
  return (id, build) => {
    names ??= nameChunks(build);
    return names.get(id) ?? null;
  };
}

function nameChunks(build: Rolldown.ChunkingContext): Map<string, string> {
  const importsOf = (id: string) => build.getModuleInfo(id)?.importedIds ?? [];
  const laterImportsOf = (id: string) => build.getModuleInfo(id)?.dynamicallyImportedIds ?? [];

  const client = reach(steps.client.map(inSources), importsOf);
  const chatAlone = reach([inSources('../../chat/page/page.tsx')], importsOf);
  const otherPages = crossroads.flatMap((page) => laterImportsOf(inSources(page)));
  const elsewhere = reach(
    otherPages.filter((id) => !roomPages.includes(id)),
    (id) => (client.has(id) ? [] : [...importsOf(id), ...laterImportsOf(id)].filter((id) => !roomPages.includes(id))),
  );

  const kindOf = (id: string) => {
    if (chatAlone.has(id)) return 'Chat';
    if (!elsewhere.has(id)) return '';
    // Nothing here may import what is shared: files that import each other start with parts of them undefined.
    return /\/node_modules\/|\/src\/(ui-kit|shared)\//.test(id) ? 'Kit' : 'Shared';
  };

  const names = new Map<string, string>();
  for (const id of client) names.set(id, chatAlone.has(id) ? 'indexChat' : 'index');
  for (const step of ['joinForm', 'call'] as const) {
    for (const id of reach(steps[step].map(inSources), importsOf)) {
      if (!names.has(id)) names.set(id, `${step}${kindOf(id)}`);
    }
  }
  // Every page has a file by its own name.
  for (const page of steps.joinForm) names.delete(inSources(page));
  return names;
}

function reach(starts: readonly string[], importsOf: (id: string) => readonly string[]): Set<string> {
  const reached = new Set(starts);
  // A set goes on with what is added to it on the way.
  for (const id of reached) for (const next of importsOf(id)) reached.add(next);
  return reached;
}

/** As the build names its modules. */
function inSources(path: string) {
  return normalizePath(fileURLToPath(new URL(`../client/src/${path}`, import.meta.url)));
}
