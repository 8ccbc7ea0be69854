import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// For tests that run in Node: those of the desktop host, the tools, the local cloud, and the page's
// `.model.ts` files.
export default defineConfig({
  resolve: {
    tsconfigPaths: true,
    alias: { electron: fileURLToPath(new URL('src/testing/electron.ts', import.meta.url)) },
  },
  // Repeats a setting of tsconfig.page.json, because Vite doesn't read that file.
  oxc: { decorator: { legacy: true } },
  test: {
    include: ['{src,bridge,dev,tools}/**/*.spec.ts', 'renderer/**/*.model.spec.ts'],
    globals: true,
    // Most tests take less than a second, but a busy machine can be much slower.
    testTimeout: 30_000,
  },
});
