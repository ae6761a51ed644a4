import { basename } from 'node:path';
import { build, type Plugin, type Rolldown } from 'vite';

/**
 * Writes scripts for other threads to the root of the client's files, by their own names. Each is built by itself: in the
 * client's bundle they would import what they share with the page, which a thread for sound can't run.
 */
export function threadScripts(...sources: string[]): Plugin {
  return {
    name: 'thread-scripts',
    apply: 'build',
    buildStart() {
      for (const source of sources) this.addWatchFile(source);
    },
    async generateBundle() {
      await Promise.all(
        sources.map(async (source) => {
          const { target } = this.environment.config.build;
          const { output } = (await build({
            configFile: false,
            logLevel: 'error',
            publicDir: false,
            build: { write: false, target, rolldownOptions: { input: source, output: { format: 'iife' } } },
          })) as Rolldown.RolldownOutput;
          const fileName = `${basename(source, '.ts')}.js`;
          this.emitFile({ type: 'asset', fileName, source: output[0].code });
        }),
      );
    },
  };
}
