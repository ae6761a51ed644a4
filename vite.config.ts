import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

const repository = fileURLToPath(new URL('.', import.meta.url));

export default defineConfig(({ mode }) => ({
  root: 'client',
  envDir: repository,
  plugins: [react()],
  build: {
    outDir: `${repository}dist/client`,
    emptyOutDir: true,
    target: 'es2022',
    rolldownOptions: {
      // The bench page shows single pieces to developers and to the checks in a browser; nobody else gets it.
      input: ['client/index.html', ...(mode === 'production' ? [] : ['client/bench.html'])],
    },
  },
  test: {
    root: repository,
    environment: 'node',
    include: ['{client,chat,workers,overlay,media-client,host,service,scripts}/**/*.test.{ts,tsx}'],
  },
}));
