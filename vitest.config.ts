import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{shared,app,older,server,objects,studios,tests,tools,worker}/**/*.test.ts'],
    globalSetup: './tools/build-assets.ts',
    setupFiles: './tests/patience.ts',
    // Accounts hash their passwords slowly, all files do so at once, and the machine may have other work.
    testTimeout: 240_000,
    hookTimeout: 240_000,
  },
});
