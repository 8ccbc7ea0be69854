import { defineConfig } from 'vitest/config';

// Everything that runs in Node: the desktop host, the tools, the local cloud, and the page's pure rules.
export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    include: ['{src,bridge,dev,tools}/**/*.spec.ts', 'renderer/**/*.model.spec.ts'],
    globals: true,
  },
});
