import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{shared,app,older,server,objects,studios,tools,worker}/**/*.test.ts'],
    testTimeout: 60_000,
    // Accounts hash their passwords slowly, and all files do so at once.
    hookTimeout: 60_000,
  },
});
