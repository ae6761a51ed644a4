import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  root: 'client',
  plugins: [react()],
  build: { outDir: '../dist/client', emptyOutDir: true, target: 'es2022' },
  test: {
    root: '.',
    environment: 'node',
    include: ['{client,chat,workers,overlay,media-client,host,service,scripts}/**/*.test.{ts,tsx}'],
  },
});
