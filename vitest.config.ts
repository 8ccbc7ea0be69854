import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// Everything that runs in Node: the desktop host, the tools, the local cloud, and the page's pure rules.
export default defineConfig({
  resolve: {
    tsconfigPaths: true,
    alias: { electron: fileURLToPath(new URL('src/testing/electron.ts', import.meta.url)) },
  },
  // As in tsconfig.page.json, which Vite doesn't look for.
  oxc: { decorator: { legacy: true } },
  test: {
    include: ['{src,bridge,dev,tools}/**/*.spec.ts', 'renderer/**/*.model.spec.ts'],
    globals: true,
    // Only a busy machine needs more than a second.
    testTimeout: 30_000,
  },
});
